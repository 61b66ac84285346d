#pragma once

#include <vector>

namespace engine {

/// The margin that a distance field has around its letter, in pixels.
inline constexpr int DistanceMapSpread = 3;

/// Turns the coverage of a letter, one byte for each pixel, into the distance from its edge: 128 on the edge,
/// 16 more for each pixel inwards, 16 less for each outwards.
std::vector<unsigned char> makeDistanceMap(const unsigned char* img, int width, int height);

} // namespace engine
