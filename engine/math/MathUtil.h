#pragma once

#include "engine/math/MathUtilC.h"

#include <xmmintrin.h>

namespace engine {

/// Smoothing, and matrix arithmetic: on plain floats, and on matrices of four SSE columns.
/// A destination may be one of the sources.
class MathUtil : public MathUtilC {
public:
    /// Moves x towards the target, half of the way when elapsedTime equals responseTime.
    static void smooth(float* x, float target, float elapsedTime, float responseTime);
    static void smooth(float* x, float target, float elapsedTime, float riseTime, float fallTime);
    static constexpr float lerp(float from, float to, float alpha) { return from * (1 - alpha) + to * alpha; }

    static constexpr bool isNeon32Enabled() { return false; }
    static constexpr bool isNeon64Enabled() { return false; }

    using MathUtilC::addMatrix;
    using MathUtilC::multiplyMatrix;
    using MathUtilC::negateMatrix;
    using MathUtilC::subtractMatrix;
    using MathUtilC::transformVec4;
    using MathUtilC::transposeMatrix;

    static void addMatrix(const __m128* m, float scalar, __m128* dst) {
        for (int i = 0; i < 4; ++i)
            dst[i] = m[i] + scalar;
    }
    static void addMatrix(const __m128* m1, const __m128* m2, __m128* dst) {
        for (int i = 0; i < 4; ++i)
            dst[i] = m1[i] + m2[i];
    }
    static void subtractMatrix(const __m128* m1, const __m128* m2, __m128* dst) {
        for (int i = 0; i < 4; ++i)
            dst[i] = m1[i] - m2[i];
    }
    static void multiplyMatrix(const __m128* m, float scalar, __m128* dst) {
        for (int i = 0; i < 4; ++i)
            dst[i] = m[i] * scalar;
    }
    static void multiplyMatrix(const __m128* m1, const __m128* m2, __m128* dst) {
        const __m128 m[4] = {m1[0], m1[1], m1[2], m1[3]};
        for (int i = 0; i < 4; ++i)
            transformVec4(m, m2[i], dst[i]);
    }
    /// Subtracts from 0, so that a 0 keeps its sign.
    static void negateMatrix(const __m128* m, __m128* dst) {
        for (int i = 0; i < 4; ++i)
            dst[i] = _mm_setzero_ps() - m[i];
    }
    static void transposeMatrix(const __m128* m, __m128* dst) {
        __m128 c0 = m[0], c1 = m[1], c2 = m[2], c3 = m[3];
        _MM_TRANSPOSE4_PS(c0, c1, c2, c3);
        dst[0] = c0;
        dst[1] = c1;
        dst[2] = c2;
        dst[3] = c3;
    }
    static void transformVec4(const __m128* m, const __m128& v, __m128& dst) {
        dst = (m[0] * v[0] + m[1] * v[1]) + (m[2] * v[2] + m[3] * v[3]);
    }
};

} // namespace engine
