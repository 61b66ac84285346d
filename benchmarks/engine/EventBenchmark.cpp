/*
 * Times the event dispatcher as its listeners grow in number, for custom events and for touches
 * bound to nodes of a running scene. Each benchmark registers its listeners first and then sends
 * one and the same event object again and again. The listeners share a counter, which gives them
 * something to do that the compiler has to keep.
 */
#include "engine/events/EventCustom.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventTouch.h"
#include "engine/events/Touch.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

/// An item is one event, heard by as many listeners as the argument says.
void customEvents(benchmark::State& state) {
    const HeadlessDirector director;
    EventDispatcher* dispatcher = director->getEventDispatcher();
    std::int64_t heard = 0;
    for (int i = 0; i < state.range(); ++i)
        dispatcher->addCustomEventListener("event", [&heard](EventCustom*) { ++heard; });
    EventCustom event("event");
    for (auto _ : state)
        dispatcher->dispatchEvent(&event);
    benchmark::DoNotOptimize(heard);
    // Items are events, not calls of listeners, so the rate falls as listeners are added.
    state.SetItemsProcessed(state.iterations());
    state.SetComplexityN(state.range());
}

/// A touch that every node of the scene is asked about and none claims. Reordering the nodes has the
/// listeners sorted anew for each touch.
template <bool reordered>
void touches(benchmark::State& state) {
    const HeadlessDirector director;
    EventDispatcher* dispatcher = director->getEventDispatcher();
    Scene* scene = Scene::create();
    std::int64_t heard = 0;
    for (int i = 0; i < state.range(); ++i) {
        Node* node = Node::create();
        scene->addChild(node);
        auto* listener = EventListenerTouchOneByOne::create();
        // The counter starts at 0 and only rises, so the comparison is false and the touch is
        // declined: the first call compares 1 < 0. The dispatcher therefore has to go on to the
        // next listener.
        listener->onTouchBegan = [&heard](Touch*, Event*) { return ++heard < 0; };
        dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
    }
    director->runWithScene(scene);
    // One frame runs before the timing, so that the work of a scene's first frame stays out of it.
    director.frame();

    Touch touch;
    EventTouch event(EventTouch::EventCode::BEGAN, {&touch});
    for (auto _ : state) {
        if (reordered)
            dispatcher->setDirtyForNode(scene);
        dispatcher->dispatchEvent(&event);
    }
    benchmark::DoNotOptimize(heard);
    state.SetItemsProcessed(state.iterations());
    state.SetComplexityN(state.range());
}

void counts(benchmark::internal::Benchmark* benchmark) {
    // Gives 10, 100, 1,000 and 10,000 listeners. Without an argument, Complexity() looks for the
    // curve that fits the times best, using the N that each benchmark sets.
    benchmark->RangeMultiplier(10)->Range(10, 10'000)->Complexity();
}

BENCHMARK(customEvents)->Name("custom events")->Apply(counts);
BENCHMARK(touches<false>)->Name("touches")->Apply(counts);
BENCHMARK(touches<true>)->Name("touches after a reordering")->Apply(counts);

} // namespace

BENCHMARK_MAIN();
