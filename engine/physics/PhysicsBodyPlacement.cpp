/*
 * Keeps a body and its node in the same place. Before a step, beforeSimulation carries the node's
 * scale, position and rotation over to the body; after it, afterSimulation writes the body's
 * result back in the parent's space. Outside a step, followNode does the first half on demand. The
 * recorded scale, position and rotation tell these passes what has really changed, so that a body
 * at rest isn't woken and an unmoved node isn't written. Positions and rotations go through two
 * offsets that callers don't see.
 */
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"

#include <cmath>

namespace engine {

namespace {

// In degrees. setRotationOffset ignores a change up to and including this size.
constexpr float SMALLEST_ROTATION_OFFSET_CHANGE = 0.5f;
/// In points and in degrees: more than rounding changes on the way into a node and back.
constexpr float ROUNDING_TOLERANCE = 0.01f;

// The point is taken by value because transformPoint overwrites it.
Vec2 transformed(const Mat4& transform, Vec3 point) {
    transform.transformPoint(&point);
    return {point.x, point.y};
}

} // namespace

void PhysicsBody::setPosition(float x, float y) {
    cpBodySetPosition(getCPBody(), PhysicsHelper::point2cpv(Vec2(x, y) + _positionOffset));
}

Vec2 PhysicsBody::getPosition() const {
    return PhysicsHelper::cpv2point(cpBodyGetPosition(getCPBody())) - _positionOffset;
}

// Reads the position with the old offset and writes it with the new one, so only the Chipmunk body
// moves: at 10, going from offset 0 to 3 puts it at 13 while getPosition() still gives 10.
void PhysicsBody::setPositionOffset(const Vec2& offset) {
    if (_positionOffset.equals(offset))
        return;
    const Vec2 position = getPosition();
    _positionOffset = offset;
    setPosition(position.x, position.y);
}

// Nodes turn clockwise in degrees and Chipmunk counterclockwise in radians, hence the sign: 90
// without an offset becomes -pi/2. Both forms are recorded so that getRotation() can return
// exactly what was set.
void PhysicsBody::setRotation(float degrees) {
    _recordedRotation = degrees;
    _recordedAngle = -(degrees + _rotationOffset) * PhysicsHelper::RADIANS_PER_DEGREE;
    cpBodySetAngle(getCPBody(), _recordedAngle);
}

float PhysicsBody::getRotation() {
    // Converts only when Chipmunk has turned the body since; converting each time would let
    // rounding make an unchanged rotation look new to place().
    if (const cpFloat angle = cpBodyGetAngle(getCPBody()); angle != _recordedAngle) {
        _recordedAngle = angle;
        _recordedRotation =
            PhysicsHelper::cpfloat2float(-angle / PhysicsHelper::RADIANS_PER_DEGREE - _rotationOffset);
    }
    return _recordedRotation;
}

void PhysicsBody::setRotationOffset(float degrees) {
    if (std::abs(_rotationOffset - degrees) <= SMALLEST_ROTATION_OFFSET_CHANGE)
        return;
    // Must be read before the offset changes, or the conversion could use the wrong one.
    const float rotation = getRotation();
    _rotationOffset = degrees;
    setRotation(rotation);
}

Vec2 PhysicsBody::world2Local(const Vec2& point) const {
    return PhysicsHelper::cpv2point(cpBodyWorldToLocal(getCPBody(), PhysicsHelper::point2cpv(point)));
}

Vec2 PhysicsBody::local2World(const Vec2& point) const {
    return PhysicsHelper::cpv2point(cpBodyLocalToWorld(getCPBody(), PhysicsHelper::point2cpv(point)));
}

// Keeping in step with the node

void PhysicsBody::followNode() {
    const PhysicsWorld* world = simulatingWorld();
    if (!_owner || (world && world->isLocked())) // a step is ahead of the nodes
        return;
    Vec2 scale = Vec2::ONE;
    float rotation = 0;
    // Scales multiply and rotations add up along the parents: 2 inside 3 gives 6, and 30 degrees
    // inside 15 gives 45.
    for (const Node* node = _owner; node; node = node->getParent()) {
        scale.x *= node->getScaleX();
        scale.y *= node->getScaleY();
        rotation += node->getRotation();
    }
    if (_recordedScale != scale) {
        setScale(scale.x, scale.y);
        _recordedScale.reset(); // the next update also scales what is added until then
    }
    place(_owner->getNodeToWorldTransform(), rotation);
}

void PhysicsBody::beforeSimulation(const Mat4&, const Mat4& nodeToWorldTransform, float scaleX, float scaleY,
                                   float rotation) {
    // An empty record differs from every scale, so the first pass always sets it.
    if (_recordedScale != Vec2(scaleX, scaleY)) {
        _recordedScale = {scaleX, scaleY};
        setScale(scaleX, scaleY);
    }
    place(nodeToWorldTransform, rotation);
    // Read back rather than taken from the node, so that afterSimulation compares two values that
    // went through the same rounding.
    _recordedPosition = getPosition();
}

void PhysicsBody::place(const Mat4& nodeToWorldTransform, float rotation) {
    // Placing a body wakes it.
    const Vec2 center = transformed(nodeToWorldTransform, _ownerCenter);
    // The tolerance applies only to a resting body: one that is 0.004 points off sleeps on, while
    // a moving one is corrected for any difference.
    const bool staysAtRest = isResting() && center.fuzzyEquals(getPosition(), ROUNDING_TOLERANCE) &&
                             std::abs(rotation - _recordedRotation) <= ROUNDING_TOLERANCE;
    if (!staysAtRest) {
        if (rotation != _recordedRotation)
            setRotation(rotation);
        if (center != getPosition())
            setPosition(center.x, center.y);
    }
}

void PhysicsBody::afterSimulation(const Mat4& parentToWorldTransform, float parentRotation) {
    if (!_recordedPosition) // a callback has brought the node in during the step
        return;
    const float rotationBefore = _owner->getRotation();
    // The rotation goes first, since the node's transform used below depends on it. A body at 70
    // degrees under a parent at 30 gives the node 40.
    _owner->setRotation(getRotation() - parentRotation);

    // A node turns about its anchor point and a body about its centre, so that turning may move the node.
    const bool centered = isCenteredOnOwnersPosition();
    const Vec2 position = getPosition();
    if (position == *_recordedPosition && (centered || _owner->getRotation() == rotationBefore))
        return;
    Vec2 target = position;
    if (!parentToWorldTransform.isIdentity()) {
        Mat4 worldToParent = parentToWorldTransform;
        // A parent scaled to zero has no inverse; the node then keeps its position.
        if (!worldToParent.inverse())
            return;
        target = transformed(worldToParent, {position.x, position.y, 0});
    }
    if (!centered)
        target -= transformed(_owner->getNodeToParentTransform(), _ownerCenter) - _owner->getPosition();
    _owner->setPosition(target.x, target.y);
}

bool PhysicsBody::isCenteredOnOwnersPosition() const {
    return _owner->getAnchorPointInPoints() == Vec2(_ownerCenter.x, _ownerCenter.y) &&
           !_owner->isIgnoreAnchorPointForPosition();
}

// Joining and leaving

void PhysicsBody::onAdd() {
    _owner->_physicsBody = this;
    const Size& size = _owner->getContentSize();
    // Taken from the content size at this moment; place() and afterSimulation both measure from
    // it.
    _ownerCenter = {size.width / 2, size.height / 2, 0};
    addToPhysicsWorld();
}

void PhysicsBody::onRemove() {
    ENGINE_ASSERT(_owner != nullptr, "_owner can't be nullptr");
    _owner->_physicsBody = nullptr;
    removeFromPhysicsWorld();
}

void PhysicsBody::addToPhysicsWorld() {
    // Until beforeSimulation records a position again, afterSimulation leaves the node alone.
    _recordedPosition.reset();
    const Scene* scene = _owner ? _owner->getScene() : nullptr;
    if (PhysicsWorld* world = scene ? scene->getPhysicsWorld() : nullptr)
        world->addBody(this);
}

void PhysicsBody::removeFromPhysicsWorld() {
    if (_world)
        _world->removeBody(this);
}

} // namespace engine
