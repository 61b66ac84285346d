/*
 * Converts vectors, quaternions and transforms between the engine's types and Bullet's, component
 * by component or through the OpenGL matrix layout, and names the Bullet version.
 */
#include "engine/physics3d/Physics3D.h"

namespace engine {

const char* physics3dVersion() {
    return "bullet2.82";
}

btVector3 convertVec3TobtVector3(const Vec3& vector) {
    return {vector.x, vector.y, vector.z};
}

Vec3 convertbtVector3ToVec3(const btVector3& vector) {
    return {vector.x(), vector.y(), vector.z()};
}

btQuaternion convertQuatTobtQuat(const Quaternion& rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

Quaternion convertbtQuatToQuat(const btQuaternion& rotation) {
    return {rotation.x(), rotation.y(), rotation.z(), rotation.w()};
}

btTransform convertMat4TobtTransform(const Mat4& matrix) {
    btTransform transform;
    // Bullet fills its basis and origin from the 16 column-major values and ignores the bottom
    // row, so a projective part would be lost.
    transform.setFromOpenGLMatrix(matrix.m);
    return transform;
}

Mat4 convertbtTransformToMat4(const btTransform& transform) {
    Mat4 matrix;
    transform.getOpenGLMatrix(matrix.m);
    return matrix;
}

} // namespace engine
