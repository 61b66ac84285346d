/*
 * Helpers for power-of-two sizes, clip-space depth and normals.
 */
#include "engine/renderer/RenderMath.h"

#include "engine/math/Mat4.h"

#include <bit>

namespace engine {

// 5 gives 8, and 8 stays 8.
unsigned int nextPOT(int x) {
    return x > 0 ? std::bit_ceil(static_cast<unsigned int>(x)) : 0;
}

namespace utils {

// The new depth is z / 2 + w / 2, so with w = 1, -1 becomes 0 and 1 stays 1.
const Mat4& getAdjustMatrix() {
    static constexpr Mat4 adjustMatrix(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0.5f, 0.5f, 0, 0, 0, 1);
    return adjustMatrix;
}

// This is the inverse transpose, which keeps normals perpendicular under uneven scaling:
// stretching x by 2 halves a normal's x.
std::vector<float> getNormalMat3OfMat4(const Mat4& mat) {
    Mat4 normal(mat);
    normal.m[12] = normal.m[13] = normal.m[14] = 0;
    normal.inverse();
    normal.transpose();
    const float* m = normal.m;
    return {m[0], m[1], m[2], m[4], m[5], m[6], m[8], m[9], m[10]};
}

} // namespace utils
} // namespace engine
