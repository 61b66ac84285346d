/*
 * Times how the action manager steps actions that keep running, and how it copes with actions that
 * are added and end at once. The first three benchmarks hand run() a function that makes one
 * action and the number of actions on a node; run() builds the load untimed, then measures the
 * manager's update alone. The fourth adds, steps and ends its actions inside the timed loop. Each
 * benchmark is registered with the same counts.
 */
#include "benchmarks/Allocations.h"
#include "engine/actions/ActionManager.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Repeat.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/TransformActions.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/scene/Node.h"
#include "tests/support/HeadlessDirector.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr float FRAME = 1 / 60.0f;

Action* turn() {
    return RepeatForever::create(RotateBy::create(1, 360));
}

/// As an indicator or a popover uses them.
Action* moveInSteps() {
    auto* there = EaseSineInOut::create(MoveBy::create(1, Vec2(100, 0)));
    // One round lasts 1 + 0.5 + 1 = 2.5 seconds, 150 frames, as the callback takes no time. The
    // reversed move brings the node back, so its position stays within 100 of its start however
    // long this runs.
    return RepeatForever::create(
        Sequence::create(there, CallFunc::create([] {}), DelayTime::create(0.5f), there->reverse(), nullptr));
}

/// Steps endless actions, spread over as many nodes as it says. An item is one action.
void run(benchmark::State& state, Action* (*create)(), std::int64_t actionsOnNode) {
    const HeadlessDirector director;
    Vector<Node*> nodes;
    {
        const AutoreleasePool pool;
        for (std::int64_t i = 0; i < state.range(0); ++i) {
            // A new node begins at every actionsOnNode-th action: 5,000 actions with 50 to a node
            // make 100 nodes.
            if (i % actionsOnNode == 0)
                nodes.pushBack(Node::create());
            director->getActionManager()->addAction(create(), nodes.back(), false);
        }
    }
    measureRepeated(state, [&] { director->getActionManager()->update(FRAME); });
    state.SetItemsProcessed(state.iterations() * state.range(0));
    // The actions go while their nodes still exist; the vector is destroyed after this, and the
    // director last.
    director->getActionManager()->removeAllActions();
}

void turns(benchmark::State& state) {
    run(state, turn, 1);
}
void turnsOnSharedNodes(benchmark::State& state) {
    run(state, turn, 50);
}
void sequences(benchmark::State& state) {
    run(state, moveInSteps, 1);
}

/// Actions that come, end in the next frame and go.
void turnover(benchmark::State& state) {
    const HeadlessDirector director;
    Vector<Node*> nodes;
    for (std::int64_t i = 0; i < state.range(0); ++i)
        nodes.pushBack(Node::create());
    for (auto _ : state) {
        // One pool for each iteration, or what is created here would pile up over the whole run.
        const AutoreleasePool pool;
        // With a duration of 0 the move ends in the single update below.
        for (Node* node : nodes)
            director->getActionManager()->addAction(MoveTo::create(0, Vec2(1, 2)), node, false);
        director->getActionManager()->update(FRAME);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void counts(benchmark::internal::Benchmark* benchmark) {
    for (const int count : {5000, 10000, 20000, 40000})
        benchmark->Arg(count)->Unit(benchmark::kMillisecond);
}

BENCHMARK(turns)->Apply(counts);
BENCHMARK(turnsOnSharedNodes)->Apply(counts);
BENCHMARK(sequences)->Apply(counts);
BENCHMARK(turnover)->Apply(counts);

} // namespace

BENCHMARK_MAIN();
