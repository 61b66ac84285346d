/*
 * Keeps a node and its physics object in step, and the object in the world of the node's scene.
 * onEnter() registers the component with that world and as a rule inserts the object; onExit() and
 * onRemove() undo both through leaveWorld(). preSimulate() carries the node's transform to the
 * object and postSimulate() carries the object's back, as far as the sync flag allows. _world is
 * set only while the component is registered, whereas the object remembers its world by itself, so
 * the two can differ.
 */
#include "engine/physics3d/Physics3DComponent.h"

#include "engine/math/Tolerances.h"
#include "engine/physics3d/Physics3D.h"
#include "engine/physics3d/Physics3DRigidBody.h"
#include "engine/physics3d/Physics3DWorld.h"
#include "engine/scene/Scene.h"

namespace engine {

namespace {

/// False, and nothing changed, when an axis has no length.
bool stripScale(Mat4& transform) {
    // The length of each axis is its scale: lengths of 2, 1 and 4 lead to the factors 0.5, 1 and
    // 0.25 below.
    const Vec3 lengths(Vec3(transform.m).length(), Vec3(transform.m + 4).length(),
                       Vec3(transform.m + 8).length());
    if (std::min({lengths.x, lengths.y, lengths.z}) < MATH_TINY_LENGTH)
        return false;
    transform.scale(1 / lengths.x, 1 / lengths.y, 1 / lengths.z);
    return true;
}

/// By more than rounding changes on the way into a node and back.
bool isMoved(const btTransform& from, const btTransform& to) {
    constexpr float TOLERANCE = 0.001f; // units and radians
    return from.getOrigin().distance(to.getOrigin()) > TOLERANCE ||
           from.getRotation().angleShortestPath(to.getRotation()) > TOLERANCE;
}

Mat4 movedTo(Mat4 transform, const Vec3& translation) {
    transform.m[12] = translation.x;
    transform.m[13] = translation.y;
    transform.m[14] = translation.z;
    return transform;
}

} // namespace

Physics3DComponent* Physics3DComponent::create(Physics3DObject* object, const Vec3& translationInPhysics,
                                               const Quaternion& rotationInPhysics) {
    auto* component = new Physics3DComponent;
    const bool initialised = component->init();
    // _world is still null here, so this only stores the object; onEnter() or addToPhysicsWorld()
    // puts it into a world.
    component->setPhysics3DObject(object);
    component->setTransformInPhysics(translationInPhysics, rotationInPhysics);
    return finishCreate(component, initialised);
}

const std::string& Physics3DComponent::getPhysics3DComponentName() {
    static const std::string name = "___Physics3DComponent___";
    return name;
}

bool Physics3DComponent::init() {
    setName(getPhysics3DComponentName());
    return Component::init();
}

Physics3DComponent::~Physics3DComponent() {
    unregister();
}

void Physics3DComponent::setPhysics3DObject(Physics3DObject* object) {
    const Held<Physics3DComponent> held(this); // trigger callbacks run meanwhile
    // Keeps the former object alive until it is out of the world, though _object lets go of it in
    // the next line.
    const Held<Physics3DObject> former(_object.get());
    _object = object;
    if (!_world || former.get() == object)
        return;
    if (former)
        _world->removePhysics3DObject(former);
    // Asks for _world again, since a callback during the removal may have taken the component out
    // of it.
    if (_world && _object && isEnabled())
        insertObject(_world);
}

void Physics3DComponent::setTransformInPhysics(const Vec3& translation, const Quaternion& rotation) {
    Mat4 turned;
    Mat4::createRotation(rotation, &turned);
    _transformInPhysics = movedTo(turned, translation);
    // Kept ready for syncNodeToPhysics(); the way back uses the transform itself.
    _inverseTransformInPhysics = _transformInPhysics.getInversed();
}

// Membership

void Physics3DComponent::setEnabled(bool enabled) {
    const bool changed = enabled != isEnabled();
    Component::setEnabled(enabled);
    // A call from outside overrides what leaveWorld() noted for the node's return. leaveWorld()
    // calls this too, and so sets the flag only afterwards.
    _disabledByLeaving = false;
    // The object's own world serves here, because leaveWorld() has already cleared _world when it
    // calls this.
    Physics3DWorld* world = _object ? _object->getPhysicsWorld() : nullptr;
    if (!changed || !world)
        return;
    if (enabled)
        insertObject(world);
    else
        world->removePhysics3DObject(_object);
}

void Physics3DComponent::onEnter() {
    Component::onEnter();
    // Goes through the base class, so that the object is not inserted here, perhaps into its last
    // world, but below into the scene's.
    if (std::exchange(_disabledByLeaving, false))
        Component::setEnabled(true);
    const Scene* scene = _owner ? _owner->getScene() : nullptr;
    Physics3DWorld* world = scene ? scene->getPhysics3DWorld() : nullptr;
    if (!world || !_object || _world)
        return;

    // A disabled component whose object already knows a world stays out of this one: the object is
    // merely told which world to join once it is enabled. An object that has known no world goes
    // in even if the component is disabled.
    const bool returnsDisabled = !isEnabled() && _object->getPhysicsWorld();
    if (returnsDisabled) {
        _object->setPhysicsWorld(world);
        registerWith(world);
    } else {
        addToPhysicsWorld(world);
    }
}

// Inserts the object whether or not the component is enabled.
void Physics3DComponent::addToPhysicsWorld(Physics3DWorld* world) {
    if (!_object)
        return;
    registerWith(world);
    insertObject(world);
}

void Physics3DComponent::insertObject(Physics3DWorld* world) {
    preSimulate(); // or triggers would find the object where it never was
    world->addPhysics3DObject(_object);
}

void Physics3DComponent::registerWith(Physics3DWorld* world) {
    if (_world == world)
        return;
    // A component is on the list of one world at a time, so it leaves the former before joining
    // the next.
    unregister();
    _world = world;
    world->addComponent(this);
}

void Physics3DComponent::unregister() {
    // _world is cleared before the call, so that a second call finds nothing left to do.
    if (Physics3DWorld* world = std::exchange(_world, nullptr))
        world->removeComponent(this);
}

void Physics3DComponent::onExit() {
    Component::onExit();
    leaveWorld();
}

void Physics3DComponent::onRemove() {
    Component::onRemove();
    // After onExit() _world is null, and the leaving is not done twice.
    if (_world)
        leaveWorld();
}

void Physics3DComponent::leaveWorld() {
    const Held<Physics3DComponent> held(this); // trigger callbacks run meanwhile
    // The flag counts as well, so that leaving twice without a return does not forget that the
    // component was enabled.
    const bool wasEnabled = isEnabled() || _disabledByLeaving;
    // With _world cleared first, a callback that calls setPhysics3DObject() during the removal
    // puts nothing into the world being left.
    unregister();
    setEnabled(false);
    _disabledByLeaving = wasEnabled;
    // One that entered disabled has its object in the world all the same.
    if (Physics3DWorld* world = _object ? _object->getPhysicsWorld() : nullptr)
        world->removePhysics3DObject(_object);
}

// Synchronisation

void Physics3DComponent::preSimulate() {
    // SYNC_BOTH is 3, the two directions 1 and 2 together, and so passes both this test and the
    // one in postSimulate().
    if (_syncFlag & SYNC_NODE_TO_PHYSICS)
        syncNodeToPhysics();
}

void Physics3DComponent::postSimulate() {
    if (_syncFlag & SYNC_PHYSICS_TO_NODE)
        syncPhysicsToNode();
}

void Physics3DComponent::syncNodeToPhysics() {
    if (!canSynchronise())
        return;
    // The scale has to go, since the conversion would leave it in the basis, which Bullet takes
    // for a rotation.
    Mat4 node = _owner->getNodeToWorldTransform();
    if (!stripScale(node)) // a flat node tells its place, but no rotation
        node = movedTo(_object->getWorldTransform() * _transformInPhysics, Vec3(node.m + 12));
    // The node is the object times _transformInPhysics, so the object is the node times the
    // inverse: with an offset of (0, 1, 0) and no rotation, a node at height 5 puts the object at
    // height 4.
    const btTransform transform = convertMat4TobtTransform(node * _inverseTransformInPhysics);
    // Waking the object at every call would keep a resting body from ever falling asleep.
    if (isMoved(_object->getCollisionObject()->getWorldTransform(), transform)) {
        _object->getCollisionObject()->activate(); // one that sleeps would hang in the air
        if (Physics3DWorld* world = _object->getPhysicsWorld())
            world->wakeNeighbours(_object->getCollisionObject());
    }

    if (btRigidBody* body = btRigidBody::upcast(_object->getCollisionObject())) {
        // Bullet reads a kinematic body's place from its motion state, so the transform has to be
        // there and not only in the body.
        body->getMotionState()->setWorldTransform(transform);
        body->setMotionState(body->getMotionState()); // makes the body read it
    } else {
        _object->getCollisionObject()->setWorldTransform(transform);
    }
}

void Physics3DComponent::syncPhysicsToNode() {
    if (!canSynchronise())
        return;
    const Held<Node> owner(_owner);
    // Position and rotation of a node are relative to its parent, hence the inverse of the
    // parent's transform. A parent flattened to nothing has none, and the node then stays as it
    // is.
    Mat4 worldToParent = owner->getParent() ? owner->getParent()->getNodeToWorldTransform() : Mat4::IDENTITY;
    if (!worldToParent.inverse())
        return;
    Mat4 local = worldToParent * _object->getWorldTransform();
    Quaternion rotation;
    Vec3 position;
    // The inverse brings the parent's scale along: a parent scaled by 2 leaves axes of length 0.5,
    // which are stretched back to 1 before the rotation is read.
    if (!stripScale(local) || !(local * _transformInPhysics).decompose(nullptr, &rotation, &position))
        return;
    owner->setPosition3D(position);
    owner->setRotationQuat(rotation.getNormalized());
}

} // namespace engine
