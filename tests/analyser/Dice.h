#pragma once

#include <cstdint>
#include <iterator>
#include <random>

/// Random choices that a seed repeats with every standard library, which its distributions don't promise.
class Dice {
public:
    explicit Dice(std::uint32_t seed) : _generator(seed) {}

    std::uint32_t bits() { return static_cast<std::uint32_t>(_generator()); }
    std::size_t below(std::size_t count) { return bits() % count; }
    /// Both ends are possible.
    int between(int low, int high) { return low + static_cast<int>(below(high - low + 1)); }
    bool oneIn(std::size_t count) { return below(count) == 0; }
    /// From 0 to 1.
    float fraction() { return static_cast<float>(between(0, 1000)) / 1000; }

    template <class List>
    const auto& pick(const List& list) {
        return std::data(list)[below(std::size(list))];
    }

private:
    std::mt19937 _generator;
};
