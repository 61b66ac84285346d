/*
 * Measures the scheduler with per-frame updates and with keyed timers, once for running them and
 * once for adding and removing them. Each benchmark is a template over the function that registers
 * a target, so both kinds go through the same loops. The number of targets is passed on as N, from
 * which the library fits how the cost grows.
 */
#include "engine/director/Scheduler.h"

#include <benchmark/benchmark.h>

#include <vector>

using engine::Scheduler;

namespace {

struct Target {
    void update(float dt) { time += dt; }
    float time = 0;
};

void addUpdate(Scheduler& scheduler, Target& target) {
    scheduler.scheduleUpdate(&target, 0, false);
}

void addTimer(Scheduler& scheduler, Target& target) {
    scheduler.schedule([&target](float dt) { target.update(dt); }, &target, 0, false, "timer");
}

using Add = void (*)(Scheduler&, Target&);

/// One frame of as many targets as the argument says; an item is one call.
template <Add add>
void frame(benchmark::State& state) {
    // Declared before the scheduler, so the targets outlive it. It holds their addresses, so the
    // vector mustn't grow after this.
    std::vector<Target> targets(state.range());
    Scheduler scheduler;
    for (Target& target : targets)
        add(scheduler, target);
    for (auto _ : state)
        scheduler.update(0.016f);
    state.SetItemsProcessed(state.iterations() * state.range());
    state.SetComplexityN(state.range());
}

/// All targets come and go.
template <Add add>
void turnover(benchmark::State& state) {
    std::vector<Target> targets(state.range());
    Scheduler scheduler;
    for (auto _ : state) {
        for (Target& target : targets)
            add(scheduler, target);
        for (Target& target : targets)
            scheduler.unscheduleAllForTarget(&target);
    }
    // An item is one registration together with its removal.
    state.SetItemsProcessed(state.iterations() * state.range());
    state.SetComplexityN(state.range());
}

void counts(benchmark::internal::Benchmark* benchmark) {
    // Runs with 100, 1,000, 10,000 and 100,000 targets.
    benchmark->RangeMultiplier(10)->Range(100, 100'000)->Complexity();
}

BENCHMARK(frame<addUpdate>)->Name("updates")->Apply(counts);
BENCHMARK(frame<addTimer>)->Name("timers")->Apply(counts);
BENCHMARK(turnover<addUpdate>)->Name("adding and removing updates")->Apply(counts);
BENCHMARK(turnover<addTimer>)->Name("adding and removing timers")->Apply(counts);

} // namespace

BENCHMARK_MAIN();
