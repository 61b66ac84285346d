/*
 * Does arithmetic on 4 by 4 matrices of 16 floats, with column c and row r at m[4 * c + r], and on
 * vectors. Sums, differences and scaling may write straight over a source, since each element
 * depends only on its own index. Products and transposes mix elements, so they are finished in
 * local storage before dst changes.
 */
#include "engine/math/MathUtilC.h"

#include <algorithm>

namespace engine {

void MathUtilC::addMatrix(const float* m, float scalar, float* dst) {
    for (int i = 0; i < 16; ++i)
        dst[i] = m[i] + scalar;
}

void MathUtilC::addMatrix(const float* m1, const float* m2, float* dst) {
    for (int i = 0; i < 16; ++i)
        dst[i] = m1[i] + m2[i];
}

void MathUtilC::subtractMatrix(const float* m1, const float* m2, float* dst) {
    for (int i = 0; i < 16; ++i)
        dst[i] = m1[i] - m2[i];
}

void MathUtilC::multiplyMatrix(const float* m, float scalar, float* dst) {
    for (int i = 0; i < 16; ++i)
        dst[i] = m[i] * scalar;
}

void MathUtilC::multiplyMatrix(const float* m1, const float* m2, float* dst) {
    float product[16];
    // Each column of the product is m1 applied to the same column of m2.
    for (int column = 0; column < 4; ++column)
        transformVec4(m1, m2 + 4 * column, product + 4 * column);
    std::copy_n(product, 16, dst);
}

void MathUtilC::negateMatrix(const float* m, float* dst) {
    for (int i = 0; i < 16; ++i)
        dst[i] = -m[i];
}

void MathUtilC::transposeMatrix(const float* m, float* dst) {
    float transposed[16];
    // Swaps row and column: i = 1 reads m[4], i = 4 reads m[1].
    for (int i = 0; i < 16; ++i)
        transposed[i] = m[i % 4 * 4 + i / 4];
    std::copy_n(transposed, 16, dst);
}

void MathUtilC::transformVec4(const float* m, float x, float y, float z, float w, float* dst) {
    for (int row = 0; row < 3; ++row)
        dst[row] = x * m[row] + y * m[4 + row] + z * m[8 + row] + w * m[12 + row];
}

void MathUtilC::transformVec4(const float* m, const float* v, float* dst) {
    // Taken before the call below, which overwrites v[0] to v[2] when dst is v.
    const float last = v[0] * m[3] + v[1] * m[7] + v[2] * m[11] + v[3] * m[15];
    transformVec4(m, v[0], v[1], v[2], v[3], dst);
    dst[3] = last;
}

void MathUtilC::crossVec3(const float* a, const float* b, float* dst) {
    const float x = a[1] * b[2] - a[2] * b[1];
    const float y = a[2] * b[0] - a[0] * b[2];
    const float z = a[0] * b[1] - a[1] * b[0];
    dst[0] = x;
    dst[1] = y;
    dst[2] = z;
}

} // namespace engine
