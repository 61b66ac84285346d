#pragma once

#include <cstddef>
#include <span>
#include <vector>

// Vertices are x in points and the level in dBm, in turn, as PowerHistory keeps them.

/// A triggered sweep across the whole width. A short one is smoothed, with four vertices to a sample.
std::vector<float> makeSweepVertices(std::span<const float> levels, float width);

/// The newest levels that fit, as they are, the last of them at the right edge.
std::vector<float> makeVertices(std::span<const float> levels, std::size_t samplesAcross, float width);
