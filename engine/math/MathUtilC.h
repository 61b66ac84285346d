#pragma once

namespace engine {

/// Matrix and vector arithmetic on plain floats. A destination may be one of the sources.
class MathUtilC {
public:
    static void addMatrix(const float* m, float scalar, float* dst);
    static void addMatrix(const float* m1, const float* m2, float* dst);
    static void subtractMatrix(const float* m1, const float* m2, float* dst);
    static void multiplyMatrix(const float* m, float scalar, float* dst);
    static void multiplyMatrix(const float* m1, const float* m2, float* dst);
    static void negateMatrix(const float* m, float* dst);
    static void transposeMatrix(const float* m, float* dst);
    /// Writes three components.
    static void transformVec4(const float* m, float x, float y, float z, float w, float* dst);
    /// Writes four components.
    static void transformVec4(const float* m, const float* v, float* dst);
    static void crossVec3(const float* a, const float* b, float* dst);
};

} // namespace engine
