/*
 * Keeps a node's position, rotation, scale, skew and anchor, and turns them into matrices between
 * node, parent and world. Setters store a value and mark the cached matrices as outdated;
 * getNodeToParentTransform composes the matrix when it is next asked for, and
 * getParentToNodeTransform caches its inverse. World transforms are not cached but multiplied up
 * the parent chain on each call. Code that writes one of these fields directly must call
 * markTransformChanged, or the getters return the old matrix.
 */
#include "engine/director/Director.h"
#include "engine/events/Touch.h"
#include "engine/math/AffineTransform.h"
#include "engine/scene/Node.h"

#include <cmath>

namespace engine {

namespace {

constexpr float RADIANS_PER_DEGREE = 0.017453292f;
constexpr float DEGREES_PER_RADIAN = 57.29578f;

AffineTransform toAffine(const Mat4& matrix) {
    AffineTransform affine;
    GLToCGAffine(matrix.m, &affine);
    return affine;
}

} // namespace

// _transformDirty asks for a new composition and _inverseDirty for a new inverse.
// _transformUpdated stays set after the getters have run, so it can't stand in for either.
void Node::markTransformChanged() {
    _transformUpdated = _transformDirty = _inverseDirty = true;
}

// Writing an equal value keeps the cached matrices. The result tells the caller whether anything
// changed.
template <class T>
bool Node::change(T& field, const T& value) {
    if (field == value)
        return false;
    field = value;
    markTransformChanged();
    return true;
}

// Position

void Node::setPosition(float x, float y) {
    // An explicit position ends the use of the normalized one, but only if it differs from the
    // current position.
    if (change(_position, Vec2(x, y)))
        _usingNormalizedPosition = false;
}

void Node::setPosition(const Vec2& position) {
    setPosition(position.x, position.y);
}

void Node::setPositionX(float x) {
    setPosition(x, _position.y);
}

void Node::setPositionY(float y) {
    setPosition(_position.x, y);
}

void Node::getPosition(float* x, float* y) const {
    *x = _position.x;
    *y = _position.y;
}

void Node::setPositionZ(float positionZ) {
    change(_positionZ, positionZ);
}

void Node::setPosition3D(const Vec3& position) {
    setPositionZ(position.z);
    setPosition(position.x, position.y);
}

Vec3 Node::getPosition3D() const {
    return {_position.x, _position.y, _positionZ};
}

void Node::setPositionNormalized(const Vec2& position) {
    if (_normalizedPosition.equals(position))
        return;
    _normalizedPosition = position;
    // Only the wish is noted here: _position keeps its old value until the dirty flag is dealt
    // with.
    _usingNormalizedPosition = _normalizedPositionDirty = true;
    markTransformChanged();
}

void Node::setNormalizedPosition(const Vec2& position) {
    setPositionNormalized(position);
}

const Vec2& Node::getNormalizedPosition() const {
    return getPositionNormalized();
}

// Scale and skew

void Node::setScaleX(float scaleX) {
    change(_scaleX, scaleX);
}

void Node::setScaleY(float scaleY) {
    change(_scaleY, scaleY);
}

void Node::setScaleZ(float scaleZ) {
    change(_scaleZ, scaleZ);
}

void Node::setScale(float scale) {
    change(_scaleX, scale);
    change(_scaleY, scale);
    change(_scaleZ, scale);
}

void Node::setScale(float scaleX, float scaleY) {
    change(_scaleX, scaleX);
    change(_scaleY, scaleY);
}

float Node::getScale() const {
    // X and Y must agree for a single answer to exist; Z is not checked.
    ENGINE_ASSERT(_scaleX == _scaleY, "Node#scale. ScaleX != ScaleY. Don't know which one to return");
    return _scaleX;
}

void Node::setSkewX(float skewX) {
    change(_skewX, skewX);
}

void Node::setSkewY(float skewY) {
    change(_skewY, skewY);
}

// Rotation

void Node::setRotation(float rotation) {
    setRotationAngles(_rotationX, _rotationY, rotation, rotation);
}

void Node::setRotationSkewX(float rotationX) {
    setRotationAngles(_rotationX, _rotationY, rotationX, _rotationZ_Y);
}

void Node::setRotationSkewY(float rotationY) {
    setRotationAngles(_rotationX, _rotationY, _rotationZ_X, rotationY);
}

void Node::setRotation3D(const Vec3& rotation) {
    setRotationAngles(rotation.x, rotation.y, rotation.z, rotation.z);
}

// Angles are in degrees. The Z angle is stored twice: equal values are a plain rotation, different
// ones tilt the two axes separately. All rotation setters but setRotationQuat come through here,
// which keeps the quaternion in step with the angles.
void Node::setRotationAngles(float x, float y, float zOfX, float zOfY) {
    if (_rotationX == x && _rotationY == y && _rotationZ_X == zOfX && _rotationZ_Y == zOfY)
        return;
    _rotationX = x;
    _rotationY = y;
    _rotationZ_X = zOfX;
    _rotationZ_Y = zOfY;
    markTransformChanged();
    updateRotationQuat();
}

float Node::getRotation() const {
    ENGINE_ASSERT(_rotationZ_X == _rotationZ_Y,
                  "Node#rotation. RotationX != RotationY. Don't know which one to return");
    return _rotationZ_X;
}

Vec3 Node::getRotation3D() const {
    ENGINE_ASSERT(_rotationZ_X == _rotationZ_Y, "_rotationZ_X != _rotationZ_Y");
    return {_rotationX, _rotationY, _rotationZ_X};
}

void Node::setRotationQuat(const Quaternion& quat) {
    _rotationQuat = quat;
    // Derives the angles from the quaternion, so that getRotation3D agrees with it. Both Z angles
    // come out equal, which ends any separate tilt of the axes.
    updateRotation3D();
    markTransformChanged();
}

void Node::updateRotationQuat() {
    // Different Z angles are no rotation; the transform mixes them in.
    const float z = _rotationZ_X == _rotationZ_Y ? -_rotationZ_X : 0;
    // A quaternion is built from half angles. Z is negated because positive rotations turn
    // clockwise: setRotation(90) gives z = -90, a half angle of -45 degrees and the quaternion (0,
    // 0, -0.707, 0.707).
    const float halfX = _rotationX / 2 * RADIANS_PER_DEGREE;
    const float halfY = _rotationY / 2 * RADIANS_PER_DEGREE;
    const float halfZ = z / 2 * RADIANS_PER_DEGREE;
    const float cx = std::cos(halfX), sx = std::sin(halfX);
    const float cy = std::cos(halfY), sy = std::sin(halfY);
    const float cz = std::cos(halfZ), sz = std::sin(halfZ);
    _rotationQuat = {sx * cy * cz - cx * sy * sz, cx * sy * cz + sx * cy * sz, cx * cy * sz - sx * sy * cz,
                     cx * cy * cz + sx * sy * sz};
}

// The reverse of updateRotationQuat: (0, 0, -0.707, 0.707) gives atan2(-1, 0), which is -90
// degrees, and the minus sign turns it back into 90.
void Node::updateRotation3D() {
    // The binding goes by position, so Quaternion has to declare its members in the order x, y, z,
    // w.
    const auto [x, y, z, w] = _rotationQuat;
    _rotationX = std::atan2(2 * (w * x + y * z), 1 - 2 * (x * x + y * y)) * DEGREES_PER_RADIAN;
    // Rounding can push the sine slightly past 1, where asin would return NaN; the clamp prevents
    // that.
    _rotationY = std::asin(clampf(2 * (w * y - z * x), -1, 1)) * DEGREES_PER_RADIAN;
    _rotationZ_X = _rotationZ_Y =
        -std::atan2(2 * (w * z + x * y), 1 - 2 * (y * y + z * z)) * DEGREES_PER_RADIAN;
}

// Size and anchor

void Node::setAnchorPoint(const Vec2& anchorPoint) {
    if (_anchorPoint.equals(anchorPoint))
        return;
    _anchorPoint = anchorPoint;
    // _anchorPointInPoints is always size times anchor, so setContentSize has to update it too:
    // 200 x 100 with anchor (0.5, 0.5) gives (100, 50).
    _anchorPointInPoints = {_contentSize.width * anchorPoint.x, _contentSize.height * anchorPoint.y};
    markTransformChanged();
}

void Node::setContentSize(const Size& contentSize) {
    if (_contentSize.equals(contentSize))
        return;
    _contentSize = contentSize;
    _anchorPointInPoints = {contentSize.width * _anchorPoint.x, contentSize.height * _anchorPoint.y};
    _contentSizeDirty = true;
    markTransformChanged();
}

void Node::setIgnoreAnchorPointForPosition(bool ignore) {
    change(_ignoreAnchorPoint, ignore);
}

void Node::setVisible(bool visible) {
    if (_visible == visible)
        return;
    _visible = visible;
    // Hiding leaves the cached matrices valid; showing the node has them composed anew.
    if (visible)
        markTransformChanged();
}

// The box is in the parent's coordinates and parallel to its axes, so it grows when the node is
// rotated.
Rect Node::getBoundingBox() const {
    return RectApplyAffineTransform(Rect(Vec2::ZERO, _contentSize), getNodeToParentAffineTransform());
}

// Node and parent

Mat4 Node::composeTransform() const {
    Mat4 result;
    Mat4::createRotation(_rotationQuat, &result);
    float* m = result.m;
    m[12] = _position.x;
    m[13] = _position.y;
    m[14] = _positionZ;
    // Makes up for the anchor shift at the end. With position (10, 20) and the anchor at (100,
    // 50), the translation is (110, 70), and an unrotated node has its corner at (10, 20).
    // Rotation and scale still work around the anchor.
    if (_ignoreAnchorPoint) {
        m[12] += _anchorPointInPoints.x;
        m[13] += _anchorPointInPoints.y;
    }

    // The quaternion has no Z part in this case, so it is applied here. _rotationZ_Y turns the x
    // axis and _rotationZ_X the y axis: with _rotationZ_X at 30 and the rest 0, the x axis stays
    // (1, 0) and the y axis becomes (0.5, 0.866).
    if (_rotationZ_X != _rotationZ_Y) {
        const float angleX = -_rotationZ_X * RADIANS_PER_DEGREE;
        const float angleY = -_rotationZ_Y * RADIANS_PER_DEGREE;
        const float cx = std::cos(angleX), sx = std::sin(angleX);
        const float cy = std::cos(angleY), sy = std::sin(angleY);
        // Covers the three axis columns and stops before the fourth, so that the position is not
        // turned as well.
        for (float* column = m; column != m + 12; column += 4) {
            const float x = column[0], y = column[1];
            column[0] = cy * x - sx * y;
            column[1] = sy * x + cx * y;
        }
    }

    if (_scaleX != 1 || _scaleY != 1 || _scaleZ != 1)
        result.scale(_scaleX, _scaleY, _scaleZ);

    if (_skewX != 0 || _skewY != 0) {
        Mat4 skew;
        // Only two entries are written, so the new matrix must start as the identity. A _skewY of
        // 45 gives m[1] = 1, which moves (10, 0) to (10, 10).
        skew.m[1] = std::tan(_skewY * RADIANS_PER_DEGREE);
        skew.m[4] = std::tan(_skewX * RADIANS_PER_DEGREE);
        result *= skew;
    }

    // The anchor point moves to the origin before all else.
    if (!_anchorPointInPoints.isZero())
        result.translate(-_anchorPointInPoints.x, -_anchorPointInPoints.y, 0);
    return result;
}

const Mat4& Node::getNodeToParentTransform() const {
    const bool composed = _transformDirty;
    if (composed)
        _transform = composeTransform();
    // The product always starts from own, the matrix without the addition; starting from
    // _transform would apply the addition again on each call.
    if (_additionalTransform) {
        if (composed)
            _additionalTransform->own = _transform;
        if (composed || _transformUpdated)
            _transform = _additionalTransform->own * _additionalTransform->additional;
    }
    _transformDirty = false;
    return _transform;
}

// The matrix holds until a setter marks the transform dirty; then it is composed from the fields
// again, which this call does not touch.
void Node::setNodeToParentTransform(const Mat4& transform) {
    _transform = transform;
    _transformDirty = false;
    _transformUpdated = _inverseDirty = true;
    if (_additionalTransform)
        _additionalTransform->own = transform;
}

void Node::setAdditionalTransform(const Mat4* additionalTransform) {
    if (additionalTransform) {
        // Keeps the present matrix as own, so that passing null later can bring it back. If it is
        // outdated, the getter replaces it after composing.
        if (!_additionalTransform)
            _additionalTransform = std::make_unique<AdditionalTransform>(AdditionalTransform{{}, _transform});
        _additionalTransform->additional = *additionalTransform;
    } else if (_additionalTransform) {
        _transform = _additionalTransform->own;
        _additionalTransform.reset();
    }
    _transformUpdated = _inverseDirty = true;
}

void Node::setAdditionalTransform(const Mat4& additionalTransform) {
    setAdditionalTransform(&additionalTransform);
}

void Node::setAdditionalTransform(const AffineTransform& additionalTransform) {
    Mat4 matrix;
    CGAffineToGL(additionalTransform, matrix.m);
    // The pointer overload copies the matrix, so a local one is enough.
    setAdditionalTransform(&matrix);
}

const Mat4& Node::getParentToNodeTransform() const {
    if (_inverseDirty) {
        _inverse = getNodeToParentTransform().getInversed();
        _inverseDirty = false;
    }
    return _inverse;
}

AffineTransform Node::getNodeToParentAffineTransform() const {
    return toAffine(getNodeToParentTransform());
}

AffineTransform Node::getParentToNodeAffineTransform() const {
    return toAffine(getParentToNodeTransform());
}

// Node and world

Mat4 Node::getNodeToParentTransform(Node* ancestor) const {
    Mat4 transform = getNodeToParentTransform();
    for (const Node* parent = _parent; parent && parent != ancestor; parent = parent->getParent())
        transform = parent->getNodeToParentTransform() * transform;
    return transform;
}

// AffineTransformConcat takes the transform applied first as its first argument, the opposite of
// the matrix product above.
AffineTransform Node::getNodeToParentAffineTransform(Node* ancestor) const {
    AffineTransform transform = getNodeToParentAffineTransform();
    for (const Node* parent = _parent; parent && parent != ancestor; parent = parent->getParent())
        transform = AffineTransformConcat(transform, parent->getNodeToParentAffineTransform());
    return transform;
}

Mat4 Node::getNodeToWorldTransform() const {
    return getNodeToParentTransform(nullptr);
}

AffineTransform Node::getNodeToWorldAffineTransform() const {
    return getNodeToParentAffineTransform(nullptr);
}

Mat4 Node::getWorldToNodeTransform() const {
    return getNodeToWorldTransform().getInversed();
}

AffineTransform Node::getWorldToNodeAffineTransform() const {
    return AffineTransformInvert(getNodeToWorldAffineTransform());
}

Vec2 Node::convertToNodeSpace(const Vec2& worldPoint) const {
    return PointApplyTransform(worldPoint, getWorldToNodeTransform());
}

Vec2 Node::convertToWorldSpace(const Vec2& nodePoint) const {
    return PointApplyTransform(nodePoint, getNodeToWorldTransform());
}

Vec2 Node::convertToNodeSpaceAR(const Vec2& worldPoint) const {
    // Points in node space count from the lower left corner, those of the AR methods from the
    // anchor: with the anchor at (100, 50), (120, 60) becomes (20, 10).
    return convertToNodeSpace(worldPoint) - _anchorPointInPoints;
}

Vec2 Node::convertToWorldSpaceAR(const Vec2& nodePoint) const {
    // The offset belongs to node space, so it is added before the conversion, while the way back
    // subtracts it afterwards.
    return convertToWorldSpace(nodePoint + _anchorPointInPoints);
}

Vec2 Node::convertToWindowSpace(const Vec2& nodePoint) const {
    return _director->convertToUI(convertToWorldSpace(nodePoint));
}

Vec2 Node::convertTouchToNodeSpace(Touch* touch) const {
    return convertToNodeSpace(touch->getLocation());
}

Vec2 Node::convertTouchToNodeSpaceAR(Touch* touch) const {
    return convertToNodeSpaceAR(touch->getLocation());
}

} // namespace engine
