#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>
#include <cstdlib>
#include <new>

/// Blocks of memory that the program has asked for. A benchmark includes this once, for the whole program.
inline std::size_t allocations = 0;

// Not inlined: the compiler would warn of memory from new that free receives.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* block = std::malloc(size))
        return block;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* block) noexcept {
    std::free(block);
}
[[gnu::noinline]] void operator delete(void* block, std::size_t) noexcept {
    std::free(block);
}

/// Times a piece of work once it has settled, and counts what it still allocates each time.
template <class Work>
void measureRepeated(benchmark::State& state, const Work& work) {
    work();
    allocations = 0;
    for (auto _ : state)
        work();
    state.counters["allocations"] =
        static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
