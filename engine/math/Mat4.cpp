/*
 * Builds, combines, inverts and takes apart 4 x 4 transforms. The helpers at the top return basic
 * matrices by value; the create functions for scale, rotation and translation store them in dst,
 * while rotate, scale and translate multiply them onto the present matrix. Sums, products and
 * vector transforms are handed to MathUtil, which gets either the SSE columns or the floats of the
 * same storage. Inverse and determinant share the Minors struct, and decompose uses the
 * determinant for the sign of the scale and rotationTo for the quaternion.
 */
#include "engine/math/Mat4.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/math/MathUtil.h"
#include "engine/math/Normalize.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Tolerances.h"
#include "engine/math/Vec4.h"

#include <cmath>
#include <cstring>
#include <numbers>

namespace engine {

namespace {

constexpr float HALF_PI = std::numbers::pi_v<float> / 2;
constexpr float RADIANS_PER_DEGREE = std::numbers::pi / 180;

// The arguments are columns but the Mat4 constructor takes rows, so the values are listed
// crosswise here. The bottom row 0, 0, 0, 1 keeps w unchanged.
Mat4 fromColumns(const Vec3& x, const Vec3& y, const Vec3& z, const Vec3& translation = Vec3::ZERO) {
    return {x.x, y.x, z.x, translation.x, x.y, y.y, z.y, translation.y,
            x.z, y.z, z.z, translation.z, 0,   0,   0,   1};
}

Mat4 scaling(float x, float y, float z) {
    return fromColumns({x, 0, 0}, {0, y, 0}, {0, 0, z});
}

Mat4 translation(float x, float y, float z) {
    return fromColumns(Vec3::UNIT_X, Vec3::UNIT_Y, Vec3::UNIT_Z, {x, y, z});
}

// Expects a quaternion of length 1 and does not normalize it; another length would bring in scale
// or skew. For a quarter turn about z, q.z and q.w are both about 0.707, so zz2 and wz2 are 1 and
// the x axis becomes (0, 1, 0).
Mat4 rotation(const Quaternion& q) {
    const float x2 = q.x + q.x;
    const float y2 = q.y + q.y;
    const float z2 = q.z + q.z;
    const float xx2 = q.x * x2;
    const float yy2 = q.y * y2;
    const float zz2 = q.z * z2;
    const float xy2 = q.x * y2;
    const float xz2 = q.x * z2;
    const float yz2 = q.y * z2;
    const float wx2 = q.w * x2;
    const float wy2 = q.w * y2;
    const float wz2 = q.w * z2;
    return fromColumns({1 - yy2 - zz2, xy2 + wz2, xz2 - wy2}, {xy2 - wz2, 1 - xx2 - zz2, yz2 + wx2},
                       {xz2 + wy2, yz2 - wx2, 1 - xx2 - yy2});
}

// Rodrigues' formula, which holds only for an axis of length 1, hence the normalized copy. With
// the z axis and a quarter turn, c is 0 and s and t are 1, so the first column is (0, 1, 0), as
// from rotationZ.
Mat4 rotation(const Vec3& axis, float angle) {
    Vec3 unit = axis;
    normalize(unit, MATH_SMALL);
    const auto [x, y, z] = unit;
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    const float t = 1 - c;
    return fromColumns({c + t * x * x, t * x * y + s * z, t * x * z - s * y},
                       {t * x * y - s * z, c + t * y * y, t * y * z + s * x},
                       {t * x * z + s * y, t * y * z - s * x, c + t * z * z});
}

Mat4 rotationX(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return fromColumns({1, 0, 0}, {0, c, s}, {0, -s, c});
}

// The signs of s are the other way round from rotationX and rotationZ, because a positive turn
// about y takes z towards x.
Mat4 rotationY(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return fromColumns({c, 0, -s}, {0, 1, 0}, {s, 0, c});
}

Mat4 rotationZ(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return fromColumns({c, s, 0}, {-s, c, 0}, {0, 0, 1});
}

/// The rotation that turns the axes into these, which have length 1. The other components are worked out from
/// w or, near a half turn, where w is lost in rounding, from the largest of them.
Quaternion rotationTo(const Vec3& x, const Vec3& y, const Vec3& z) {
    // For a rotation this sum is 4 * w * w, so s is 1 / (4 * w) and 0.25 / s gives w back. The
    // identity has 4 here, s = 0.25 and w = 1.
    const float trace = x.x + y.y + z.z + 1;
    if (trace > MATH_SMALL) {
        const float s = 0.5f / std::sqrt(trace);
        return {(y.z - z.y) * s, (z.x - x.z) * s, (x.y - y.x) * s, 0.25f / s};
    }
    // The largest diagonal element belongs to the largest of x, y and z. With w near 0 its square
    // is at least about a third, so the root below stays well away from 0. A half turn about x has
    // the diagonal 1, -1, -1 and gives (1, 0, 0, 0).
    if (x.x > y.y && x.x > z.z) {
        const float s = 0.5f / std::sqrt(1 + x.x - y.y - z.z);
        return {0.25f / s, (y.x + x.y) * s, (z.x + x.z) * s, (y.z - z.y) * s};
    }
    if (y.y > z.z) {
        const float s = 0.5f / std::sqrt(1 + y.y - x.x - z.z);
        return {(y.x + x.y) * s, 0.25f / s, (z.y + y.z) * s, (z.x - x.z) * s};
    }
    const float s = 0.5f / std::sqrt(1 + z.z - x.x - y.y);
    return {(z.x + x.z) * s, (z.y + y.z) * s, 0.25f / s, (x.y - y.x) * s};
}

/// The 2 x 2 minors of the first two columns and of the last two.
struct Minors {
    explicit Minors(const float* m) {
        int k = 0;
        for (int i = 0; i < 3; ++i) {
            for (int j = i + 1; j < 4; ++j, ++k) {
                // The row pairs run (0,1), (0,2), (0,3), (1,2), (1,3), (2,3) for k from 0 to 5;
                // determinant and inverse rely on this order.
                a[k] = m[i] * m[4 + j] - m[j] * m[4 + i];
                b[k] = m[8 + i] * m[12 + j] - m[8 + j] * m[12 + i];
            }
        }
    }
    // Laplace expansion along the first two columns: each minor meets the one made of the two
    // other rows, so the indices of every product add up to 5.
    float determinant() const {
        return a[0] * b[5] - a[1] * b[4] + a[2] * b[3] + a[3] * b[2] - a[4] * b[1] + a[5] * b[0];
    }

    float a[6];
    float b[6];
};

} // namespace

void Mat4::set(float m11, float m12, float m13, float m14, float m21, float m22, float m23, float m24,
               float m31, float m32, float m33, float m34, float m41, float m42, float m43, float m44) {
    *this = {m11, m12, m13, m14, m21, m22, m23, m24, m31, m32, m33, m34, m41, m42, m43, m44};
}

void Mat4::set(const float* mat) {
    ENGINE_ASSERT(mat, "");
    // Copies sixteen floats, so mat must point to that many, and they must not overlap this
    // matrix.
    std::memcpy(m, mat, sizeof m);
}

void Mat4::createLookAt(const Vec3& eye, const Vec3& target, const Vec3& up, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    Vec3 x;
    Vec3 y;
    // The z axis points from the target back to the eye, since the view looks along -z. Eye and
    // target must differ, and up must not be parallel to the line between them, or there is no
    // direction to build x from.
    const Vec3 z = (eye - target).getNormalized();
    Vec3::cross(up.getNormalized(), z, &x);
    // Needed because up may lean towards z, which makes the cross product shorter than 1.
    x.normalize();
    Vec3::cross(z, x, &y);
    y.normalize();
    *dst = fromColumns({x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z},
                       {-x.dot(eye), -y.dot(eye), -z.dot(eye)});
}

void Mat4::createLookAt(float eyeX, float eyeY, float eyeZ, float targetX, float targetY, float targetZ,
                        float upX, float upY, float upZ, Mat4* dst) {
    createLookAt({eyeX, eyeY, eyeZ}, {targetX, targetY, targetZ}, {upX, upY, upZ}, dst);
}

void Mat4::createPerspective(float fieldOfView, float aspectRatio, float zNearPlane, float zFarPlane,
                             Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    ENGINE_ASSERT(zFarPlane != zNearPlane, "");
    ENGINE_ASSERT(aspectRatio != 0, "");
    const float theta = fieldOfView * RADIANS_PER_DEGREE * 0.5f;
    // Half the angle at a multiple of a quarter turn has a tangent of 0 or none at all. The return
    // comes before setZero, so dst keeps its old contents.
    if (std::abs(std::fmod(theta, HALF_PI)) < MATH_SMALL) {
        log("Invalid field of view value (%f) causes attempted calculation tan(%f), which is undefined.",
            fieldOfView, theta);
        return;
    }
    const float factor = 1 / std::tan(theta);
    const float f_n = 1 / (zFarPlane - zNearPlane);
    dst->setZero();
    dst->m[0] = 1 / aspectRatio * factor;
    dst->m[5] = factor;
    // With w = -z from m[11], near 1 and far 3 make m[10] and m[14] both -1.5. At z = -1 the depth
    // is (1.5 - 1.5) / 1 = 0, at z = -3 it is (4.5 - 1.5) / 3 = 1.
    dst->m[10] = -zFarPlane * f_n;
    dst->m[11] = -1;
    dst->m[14] = -(zFarPlane * zNearPlane) * f_n;
}

void Mat4::createOrthographic(float width, float height, float zNearPlane, float zFarPlane, Mat4* dst) {
    createOrthographicOffCenter(-width / 2, width / 2, -height / 2, height / 2, zNearPlane, zFarPlane, dst);
}

void Mat4::createOrthographicOffCenter(float left, float right, float bottom, float top, float zNearPlane,
                                       float zFarPlane, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    ENGINE_ASSERT(right != left, "");
    ENGINE_ASSERT(top != bottom, "");
    ENGINE_ASSERT(zFarPlane != zNearPlane, "");
    dst->setIdentity();
    dst->m[0] = 2 / (right - left);
    dst->m[5] = 2 / (top - bottom);
    dst->m[10] = 1 / (zNearPlane - zFarPlane);
    // Moves the middle of the box to 0. For left 0 and right 800, m[0] is 1 / 400 and m[12] is -1,
    // so x = 0 goes to -1 and x = 800 to 1.
    dst->m[12] = (left + right) / (left - right);
    dst->m[13] = (top + bottom) / (bottom - top);
    dst->m[14] = zNearPlane / (zNearPlane - zFarPlane);
}

static void createBillboardHelper(const Vec3& objectPosition, const Vec3& cameraPosition,
                                  const Vec3& cameraUpVector, const Vec3* cameraForwardVector, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    const bool isFarEnough = cameraPosition.distanceSquared(objectPosition) > MATH_SMALL;
    // Stays as the orientation when the two positions nearly coincide and no forward vector was
    // given.
    dst->setIdentity();
    if (isFarEnough || cameraForwardVector) {
        const Vec3 target = isFarEnough ? cameraPosition : objectPosition - *cameraForwardVector;
        Mat4::createLookAt(objectPosition, target, cameraUpVector, dst);
        // The look-at matrix turns world axes into local ones; its transpose turns the object the
        // opposite way, with its -z side towards the camera. This also moves the look-at
        // translation into the bottom row, where the position then replaces it.
        dst->transpose();
    }
    dst->m[3] = objectPosition.x;
    dst->m[7] = objectPosition.y;
    dst->m[11] = objectPosition.z;
}

void Mat4::createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                           Mat4* dst) {
    createBillboardHelper(objectPosition, cameraPosition, cameraUpVector, nullptr, dst);
}

void Mat4::createBillboard(const Vec3& objectPosition, const Vec3& cameraPosition, const Vec3& cameraUpVector,
                           const Vec3& cameraForwardVector, Mat4* dst) {
    createBillboardHelper(objectPosition, cameraPosition, cameraUpVector, &cameraForwardVector, dst);
}

void Mat4::createScale(float xScale, float yScale, float zScale, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = scaling(xScale, yScale, zScale);
}

void Mat4::createRotation(const Quaternion& q, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = rotation(q);
}

void Mat4::createRotation(const Vec3& axis, float angle, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = rotation(axis, angle);
}

void Mat4::createRotationX(float angle, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = rotationX(angle);
}

void Mat4::createRotationY(float angle, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = rotationY(angle);
}

void Mat4::createRotationZ(float angle, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = rotationZ(angle);
}

void Mat4::createTranslation(float xTranslation, float yTranslation, float zTranslation, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    *dst = translation(xTranslation, yTranslation, zTranslation);
}

void Mat4::add(float scalar, Mat4* dst) const {
    ENGINE_ASSERT(dst, "");
    MathUtil::addMatrix(col, scalar, dst->col);
}

void Mat4::add(const Mat4& m1, const Mat4& m2, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    MathUtil::addMatrix(m1.col, m2.col, dst->col);
}

void Mat4::subtract(const Mat4& m1, const Mat4& m2, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    MathUtil::subtractMatrix(m1.col, m2.col, dst->col);
}

void Mat4::multiply(const Mat4& mat, float scalar, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    MathUtil::multiplyMatrix(mat.col, scalar, dst->col);
}

void Mat4::multiply(const Mat4& m1, const Mat4& m2, Mat4* dst) {
    ENGINE_ASSERT(dst, "");
    MathUtil::multiplyMatrix(m1.col, m2.col, dst->col);
}

Mat4 Mat4::operator*(const Mat4& mat) const {
    Mat4 product;
    multiply(*this, mat, &product);
    return product;
}

Mat4& Mat4::operator*=(const Mat4& mat) {
    multiply(mat);
    return *this;
}

void Mat4::negate() {
    MathUtil::negateMatrix(col, col);
}

Mat4 Mat4::getNegated() const {
    Mat4 copy = *this;
    copy.negate();
    return copy;
}

void Mat4::transpose() {
    // Source and destination are the same array, so transposeMatrix has to cope with that.
    MathUtil::transposeMatrix(col, col);
}

Mat4 Mat4::getTransposed() const {
    Mat4 copy = *this;
    copy.transpose();
    return copy;
}

bool Mat4::inverse() {
    const Minors minors(m);
    const float determinant = minors.determinant();
    // The determinant shrinks with the cube of a uniform scale: 0.01 gives 0.000001. Small scales
    // therefore reach this limit sooner than their lengths suggest.
    if (std::abs(determinant) <= MATH_TINY_LENGTH)
        return false;

    const auto& [a0, a1, a2, a3, a4, a5] = minors.a;
    const auto& [b0, b1, b2, b3, b4, b5] = minors.b;
    // Listed column by column, as the Mat4 constructor from a pointer expects. For a scale of (2,
    // 4, 1) the determinant is 8 and the first element 4 * 1, which gives 4 / 8 = 0.5. All of it
    // is worked out before this matrix is overwritten.
    const float adjugate[16] = {
        m[5] * b5 - m[6] * b4 + m[7] * b3,     -m[1] * b5 + m[2] * b4 - m[3] * b3,
        m[13] * a5 - m[14] * a4 + m[15] * a3,  -m[9] * a5 + m[10] * a4 - m[11] * a3,
        -m[4] * b5 + m[6] * b2 - m[7] * b1,    m[0] * b5 - m[2] * b2 + m[3] * b1,
        -m[12] * a5 + m[14] * a2 - m[15] * a1, m[8] * a5 - m[10] * a2 + m[11] * a1,
        m[4] * b4 - m[5] * b2 + m[7] * b0,     -m[0] * b4 + m[1] * b2 - m[3] * b0,
        m[12] * a4 - m[13] * a2 + m[15] * a0,  -m[8] * a4 + m[9] * a2 - m[11] * a0,
        -m[4] * b3 + m[5] * b1 - m[6] * b0,    m[0] * b3 - m[1] * b1 + m[2] * b0,
        -m[12] * a3 + m[13] * a1 - m[14] * a0, m[8] * a3 - m[9] * a1 + m[10] * a0,
    };
    multiply(Mat4(adjugate), 1 / determinant, this);
    return true;
}

Mat4 Mat4::getInversed() const {
    Mat4 copy = *this;
    // The result is dropped here; a caller who must know whether an inverse exists should call
    // inverse() itself.
    copy.inverse();
    return copy;
}

float Mat4::determinant() const {
    return Minors(m).determinant();
}

bool Mat4::isIdentity() const {
    // Exact, so a matrix that came back to the identity through rounded arithmetic may fail.
    return std::memcmp(m, IDENTITY.m, sizeof m) == 0;
}

void Mat4::rotate(const Quaternion& q, Mat4* dst) const {
    multiply(*this, rotation(q), dst);
}

void Mat4::rotate(const Vec3& axis, float angle, Mat4* dst) const {
    multiply(*this, rotation(axis, angle), dst);
}

void Mat4::rotateX(float angle, Mat4* dst) const {
    multiply(*this, rotationX(angle), dst);
}

void Mat4::rotateY(float angle, Mat4* dst) const {
    multiply(*this, rotationY(angle), dst);
}

void Mat4::rotateZ(float angle, Mat4* dst) const {
    multiply(*this, rotationZ(angle), dst);
}

void Mat4::scale(float xScale, float yScale, float zScale, Mat4* dst) const {
    multiply(*this, scaling(xScale, yScale, zScale), dst);
}

void Mat4::translate(float x, float y, float z, Mat4* dst) const {
    multiply(*this, translation(x, y, z), dst);
}

// The parameters rotation and translation hide the helpers of the same names. Translation and
// scale are already written when the rotation fails. The columns are taken to be perpendicular;
// skew is not detected.
bool Mat4::decompose(Vec3* scale, Quaternion* rotation, Vec3* translation) const {
    if (translation)
        *translation = {m[12], m[13], m[14]};
    if (!scale && !rotation)
        return true;

    const Vec3 x(m);
    const Vec3 y(m + 4);
    const Vec3 z(m + 8);
    // Column lengths cannot show which axis was mirrored, so z takes the sign. A scale of (-1, 1,
    // 1) comes out as (1, 1, -1) with a half turn about y, which is the same transform.
    const Vec3 lengths(x.length(), y.length(), determinant() < 0 ? -z.length() : z.length());
    if (scale)
        *scale = lengths;
    if (!rotation)
        return true;
    // Guards the divisions below; z may be negative, hence its absolute value.
    if (lengths.x < MATH_TINY_LENGTH || lengths.y < MATH_TINY_LENGTH ||
        std::abs(lengths.z) < MATH_TINY_LENGTH)
        return false;

    *rotation = rotationTo(x * (1 / lengths.x), y * (1 / lengths.y), z * (1 / lengths.z));
    return true;
}

// Gives the second column, where the matrix sends the y axis. Like the other direction getters it
// does not normalize, so any scale remains in the length.
void Mat4::getUpVector(Vec3* dst) const {
    ENGINE_ASSERT(dst, "");
    dst->set(m + 4);
}

void Mat4::getDownVector(Vec3* dst) const {
    getUpVector(dst);
    dst->negate();
}

void Mat4::getRightVector(Vec3* dst) const {
    ENGINE_ASSERT(dst, "");
    dst->set(m);
}

void Mat4::getLeftVector(Vec3* dst) const {
    getRightVector(dst);
    dst->negate();
}

void Mat4::getBackVector(Vec3* dst) const {
    ENGINE_ASSERT(dst, "");
    dst->set(m + 8);
}

void Mat4::getForwardVector(Vec3* dst) const {
    getBackVector(dst);
    dst->negate();
}

void Mat4::transformPoint(Vec3* point) const {
    ENGINE_ASSERT(point, "");
    transformPoint(*point, point);
}

void Mat4::transformPoint(const Vec3& point, Vec3* dst) const {
    // With w = 1 the translation counts; the Vec3 overload of transformVector passes 0, so
    // directions are only turned and scaled.
    transformVector(point.x, point.y, point.z, 1, dst);
}

void Mat4::transformVector(Vec3* vector) const {
    ENGINE_ASSERT(vector, "");
    transformVector(*vector, vector);
}

void Mat4::transformVector(const Vec3& vector, Vec3* dst) const {
    transformVector(vector.x, vector.y, vector.z, 0, dst);
}

void Mat4::transformVector(float x, float y, float z, float w, Vec3* dst) const {
    ENGINE_ASSERT(dst, "");
    // Writes through the address of x, which relies on x, y and z lying next to each other in
    // Vec3. The inputs were passed by value, so dst may be the source vector.
    MathUtil::transformVec4(m, x, y, z, w, &dst->x);
}

void Mat4::transformVector(Vec4* vector) const {
    ENGINE_ASSERT(vector, "");
    transformVector(*vector, vector);
}

void Mat4::transformVector(const Vec4& vector, Vec4* dst) const {
    ENGINE_ASSERT(dst, "");
    __m128 transformed;
    // _mm_load_ps and _mm_store_ps need addresses aligned to 16 bytes, so both Vec4 objects must
    // be. The result is stored only once it is complete, which lets dst be the input.
    MathUtil::transformVec4(col, _mm_load_ps(&vector.x), transformed);
    _mm_store_ps(&dst->x, transformed);
}

} // namespace engine
