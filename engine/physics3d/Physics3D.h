/*
 * Declares the conversions between the engine's vectors, quaternions and matrices and Bullet's,
 * which colliders, rigid bodies, components and the debug drawer use wherever a value passes from
 * one side to the other.
 */
#pragma once

#include "engine/math/Mat4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vec3.h"

#include <LinearMath/btTransform.h>

namespace engine {

const char* physics3dVersion();

btVector3 convertVec3TobtVector3(const Vec3& vector);
Vec3 convertbtVector3ToVec3(const btVector3& vector);
btQuaternion convertQuatTobtQuat(const Quaternion& rotation);
Quaternion convertbtQuatToQuat(const btQuaternion& rotation);
/// A scale stays in the basis.
btTransform convertMat4TobtTransform(const Mat4& matrix);
Mat4 convertbtTransformToMat4(const btTransform& transform);

} // namespace engine
