#pragma once

#include <vector>

namespace engine {

class Mat4;

/// The smallest power of two not below x; 0 when x is not positive.
unsigned int nextPOT(int x);

namespace utils {

/// Takes clip-space depth from -1..1 to 0..1.
const Mat4& getAdjustMatrix();
/// The matrix that transforms normals, as 9 floats column by column.
std::vector<float> getNormalMat3OfMat4(const Mat4& mat);

} // namespace utils
} // namespace engine
