#pragma once

#include "engine/math/Vec3.h"

#include <xmmintrin.h>

namespace engine {

class Quaternion;
class Vec4;

/// A 4 x 4 transform, stored column by column: row r, column c is m[4 * c + r], the translation m[12] to
/// m[14].
///
/// Vectors are columns on the right, so of a product the right matrix is applied first. Angles are in
/// radians. Projections look along -z and map the near plane to depth 0, the far plane to depth 1.
class Mat4 {
public:
    static const Mat4 IDENTITY;
    static const Mat4 ZERO;

    constexpr Mat4() : Mat4(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1) {}
    /// Takes the elements row by row.
    constexpr Mat4(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24,
                   float m31, float m32, float m33, float m34, float m41, float m42, float m43, float m44)
        : m{m11, m21, m31, m41, m12, m22, m32, m42, m13, m23, m33, m43, m14, m24, m34, m44} {}
    /// Takes the elements column by column, as they are stored.
    explicit Mat4(const float* mat) { set(mat); }

    void set(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24,
             float m31, float m32, float m33, float m34, float m41, float m42, float m43, float m44);
    void set(const float* mat);
    void set(const Mat4& mat) { *this = mat; }
    void setIdentity() { *this = IDENTITY; }
    void setZero() { *this = ZERO; }

    static void createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* dst);
    static void createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ,
                             float upX, float upY, float upZ, Mat4* dst);
    /// The field of view is in degrees; a multiple of 180 is refused, with dst left alone.
    static void createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane,
                                  Mat4* dst);
    static void createOrthographic(float width, float height, float zNearPlane, float zFarPlane, Mat4* dst);
    static void createOrthographicOffCenter(float left, float right, float bottom, float top,
                                            float zNearPlane, float zFarPlane, Mat4* dst);
    /// Turns an object towards the camera. Its position goes into the bottom row (m[3], m[7], m[11]).
    static void createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition,
                                const Vec3& cameraUpVector, Mat4* dst);
    /// The forward vector serves when the object is where the camera is.
    static void createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition,
                                const Vec3& cameraUpVector, const Vec3& cameraForwardVector, Mat4* dst);
    static void createScale(const Vec3& scale, Mat4* dst) { createScale(scale.x, scale.y, scale.z, dst); }
    static void createScale(float xScale, float yScale, float zScale, Mat4* dst);
    static void createRotation(const Quaternion& q, Mat4* dst);
    static void createRotation(const Vec3& axis, float angle, Mat4* dst);
    static void createRotationX(float angle, Mat4* dst);
    static void createRotationY(float angle, Mat4* dst);
    static void createRotationZ(float angle, Mat4* dst);
    static void createTranslation(const Vec3& t, Mat4* dst) { createTranslation(t.x, t.y, t.z, dst); }
    static void createTranslation(float xTranslation, float yTranslation, float zTranslation, Mat4* dst);

    // Every dst may be one of the operands.
    void add(float scalar) { add(scalar, this); }
    void add(float scalar, Mat4* dst) const;
    void add(const Mat4& mat) { add(*this, mat, this); }
    static void add(const Mat4& m1, const Mat4& m2, Mat4* dst);
    void subtract(const Mat4& mat) { subtract(*this, mat, this); }
    static void subtract(const Mat4& m1, const Mat4& m2, Mat4* dst);
    void multiply(float scalar) { multiply(*this, scalar, this); }
    void multiply(float scalar, Mat4* dst) const { multiply(*this, scalar, dst); }
    static void multiply(const Mat4& mat, float scalar, Mat4* dst);
    void multiply(const Mat4& mat) { multiply(*this, mat, this); }
    static void multiply(const Mat4& m1, const Mat4& m2, Mat4* dst);
    Mat4 operator*(const Mat4& mat) const;
    Mat4& operator*=(const Mat4& mat);

    void negate();
    Mat4 getNegated() const;
    void transpose();
    Mat4 getTransposed() const;
    /// False, and nothing changed, when the matrix is singular.
    bool inverse();
    /// An unchanged copy when the matrix is singular.
    Mat4 getInversed() const;
    float determinant() const;
    /// Compares bytes, so that a -0 is enough to differ.
    bool isIdentity() const;

    // Each multiplies on the right: the new transform acts in the local frame, before the present one.
    void rotate(const Quaternion& q) { rotate(q, this); }
    void rotate(const Quaternion& q, Mat4* dst) const;
    void rotate(const Vec3& axis, float angle) { rotate(axis, angle, this); }
    void rotate(const Vec3& axis, float angle, Mat4* dst) const;
    void rotateX(float angle) { rotateX(angle, this); }
    void rotateX(float angle, Mat4* dst) const;
    void rotateY(float angle) { rotateY(angle, this); }
    void rotateY(float angle, Mat4* dst) const;
    void rotateZ(float angle) { rotateZ(angle, this); }
    void rotateZ(float angle, Mat4* dst) const;
    void scale(float value) { scale(value, value, value, this); }
    void scale(float value, Mat4* dst) const { scale(value, value, value, dst); }
    void scale(float xScale, float yScale, float zScale) { scale(xScale, yScale, zScale, this); }
    void scale(float xScale, float yScale, float zScale, Mat4* dst) const;
    void scale(const Vec3& s) { scale(s.x, s.y, s.z, this); }
    void scale(const Vec3& s, Mat4* dst) const { scale(s.x, s.y, s.z, dst); }
    void translate(float x, float y, float z) { translate(x, y, z, this); }
    void translate(float x, float y, float z, Mat4* dst) const;
    void translate(const Vec3& t) { translate(t.x, t.y, t.z, this); }
    void translate(const Vec3& t, Mat4* dst) const { translate(t.x, t.y, t.z, dst); }

    /// Splits translation * rotation * scale; each output may be null. A mirror shows as a negative z scale.
    /// False when the rotation was asked for and a scale is too small to tell it.
    bool decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const;
    void getScale(Vec3* scale) const { decompose(scale, nullptr, nullptr); }
    bool getRotation(Quaternion* rotation) const { return decompose(nullptr, rotation, nullptr); }
    void getTranslation(Vec3* translation) const { decompose(nullptr, nullptr, translation); }

    void getUpVector(Vec3* dst) const;
    void getDownVector(Vec3* dst) const;
    void getRightVector(Vec3* dst) const;
    void getLeftVector(Vec3* dst) const;
    void getBackVector(Vec3* dst) const;
    void getForwardVector(Vec3* dst) const;

    void transformPoint(Vec3* point) const;
    void transformPoint(const Vec3& point, Vec3* dst) const;
    void transformVector(Vec3* vector) const;
    void transformVector(const Vec3& vector, Vec3* dst) const;
    /// Nothing is divided by w.
    void transformVector(float x, float y, float z, float w, Vec3* dst) const;
    void transformVector(Vec4* vector) const;
    void transformVector(const Vec4& vector, Vec4* dst) const;

    union {
        float m[16];
        __m128 col[4];
    };
};

inline constexpr Mat4 Mat4::IDENTITY{};
inline constexpr Mat4 Mat4::ZERO(0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0);

} // namespace engine
