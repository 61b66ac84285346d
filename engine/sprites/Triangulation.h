#pragma once

#include <clipper.hpp>

#include <vector>

namespace engine {

/// Cuts a polygon whose edges do not cross into triangles. Three indices of its corners make one; they run
/// counter-clockwise.
std::vector<unsigned short> triangulate(const ClipperLib::Path& polygon);

} // namespace engine
