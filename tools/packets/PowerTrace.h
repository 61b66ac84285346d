#pragma once

#include <random>
#include <vector>

enum class Signal { Wifi, Dect, Dsss, None };

/// What a power meter samples after its trigger: the start of a transmission of that kind, in dBm. `before`
/// and `length` are in microseconds.
std::vector<float> tracePower(Signal signal, unsigned points, float before, float length,
                              std::mt19937& random);
