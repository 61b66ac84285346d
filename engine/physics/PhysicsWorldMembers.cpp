#include "engine/base/Log.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Snapshot.h"

namespace engine {

namespace {

/// Empties a list from its front, also of what the function adds, and holds each object during its call.
template <class T, class Function>
void drain(Vector<T*>& list, Function function) {
    while (!list.empty()) {
        const Held<T> object(list.front());
        list.erase(list.begin());
        function(object.get());
    }
}

bool isTouching(cpBody* body) {
    bool found = false;
    cpBodyEachArbiter(
        body, [](cpBody*, cpArbiter*, void* flag) { *static_cast<bool*>(flag) = true; }, &found);
    return found;
}

} // namespace

// Bodies

PhysicsBody* PhysicsWorld::getBody(int tag) const {
    const auto found = std::ranges::find(_bodies, tag, &PhysicsBody::getTag);
    return found == _bodies.end() ? nullptr : *found;
}

void PhysicsWorld::addBody(PhysicsBody* body) {
    ENGINE_ASSERT(body != nullptr, "the body can not be nullptr");
    if (body->_world == this)
        return;
    const Held<PhysicsBody> coming(body);
    while (body->_world) // a listener of its last contacts may add it somewhere
        body->removeFromWorld();
    _bodies.pushBack(body);
    body->_world = this;
    addBodyOrDelay(body);
}

void PhysicsWorld::removeBody(PhysicsBody* body) {
    if (body->_world != this)
        return log("Physics Warning: this body doesn't belong to this world");
    for (PhysicsJoint* joint : std::vector(body->getJoints()))
        removeJoint(joint, true);

    // It has left by the time that its contacts end, so their listeners cannot remove it a second time.
    const Held<PhysicsBody> leaving(body);
    body->_world = nullptr;
    _bodies.eraseObject(body);
    removeBodyOrDelay(body);
}

void PhysicsWorld::removeBody(int tag) {
    if (PhysicsBody* body = getBody(tag))
        removeBody(body);
}

void PhysicsWorld::removeAllBodies() {
    const Vector<PhysicsBody*> leaving = std::move(_bodies);
    for (PhysicsBody* body : leaving)
        body->_world = nullptr;
    for (PhysicsBody* body : leaving)
        if (body->_world != this) // unless a listener has brought it back
            removeBodyOrDelay(body);
}

void PhysicsWorld::removeStrayBodies() {
    // A node that leaves a scene before that runs tells its components nothing.
    Vector<PhysicsBody*> strays;
    for (PhysicsBody* body : _bodies)
        if (const Node* node = body->getNode(); node && !node->isRunning() && node->getScene() != _scene)
            strays.pushBack(body);
    for (PhysicsBody* body : strays)
        if (body->_world == this)
            removeBody(body);
}

void PhysicsWorld::addBodyOrDelay(PhysicsBody* body) {
    if (!_bodiesToAdd.contains(body))
        _bodiesToAdd.pushBack(body);
    if (body->isEnabled())
        _bodiesToRemove.eraseObject(body);
}

void PhysicsWorld::removeBodyOrDelay(PhysicsBody* body) {
    _bodiesToAdd.eraseObject(body);
    if (body->simulatingWorld() != this)
        return;
    if (!isLocked())
        doRemoveBody(body);
    else if (!_bodiesToRemove.contains(body))
        _bodiesToRemove.pushBack(body);
}

void PhysicsWorld::updateBodies() {
    if (isLocked())
        return;
    removePendingJoints();
    for (PhysicsBody* body : Vector(std::move(_bodiesToAdd)))
        doAddBody(body);
    removePendingBodies();
}

void PhysicsWorld::removePendingBodies() {
    drain(_bodiesToRemove, [this](PhysicsBody* body) { doRemoveBody(body); });
}

void PhysicsWorld::doAddBody(PhysicsBody* body) {
    // A callback of another world has sent it here, and that world may never be updated again.
    if (PhysicsWorld* other = body->simulatingWorld(); other && other != this) {
        if (other->isLocked())
            return addBodyOrDelay(body);
        other->doRemoveBody(body);
    }
    if (!body->isEnabled() || body->_world != this)
        return;
    body->followNode(); // a query may look for it before an update places it
    if (!cpSpaceContainsBody(_space, body->getCPBody()))
        cpSpaceAddBody(_space, body->getCPBody());
    for (PhysicsShape* shape : body->getShapes())
        addShape(shape);
}

void PhysicsWorld::doRemoveBody(PhysicsBody* body) {
    ENGINE_ASSERT(body != nullptr, "the body can not be nullptr");
    const Held<PhysicsBody> leaving(body);
    whileLocked([&] {
        for (PhysicsShape* shape : Snapshot<PhysicsShape>(body->getShapes()))
            removeShape(shape);
        if (cpSpaceContainsBody(_space, body->getCPBody()))
            cpSpaceRemoveBody(_space, body->getCPBody());
    });
}

void PhysicsWorld::putToRest(PhysicsBody* body) {
    // Chipmunk's records break when a sleeping body keeps a constraint or a contact with one that is awake.
    cpBody* simulated = body->getCPBody();
    if (isLocked() || !body->activeJoints().empty() || !body->isDynamic())
        return;
    const Held<PhysicsBody> resting(body);
    if (isTouching(simulated)) {
        doRemoveBody(body);
        doAddBody(body);
    }
    if (body->simulatingWorld() != this || !body->isDynamic())
        return;
    // Sleeping slows every step down, so it is off until needed. No body is ever idle for this long.
    cpSpaceSetSleepTimeThreshold(_space, PHYSICS_INFINITY);
    cpBodySleep(simulated);
}

// Shapes

void PhysicsWorld::addShape(PhysicsShape* shape) {
    if (!shape)
        return;
    for (cpShape* part : shape->getCPShapes())
        if (!cpShapeGetSpace(part))
            cpSpaceAddShape(_space, part);
}

void PhysicsWorld::removeShape(PhysicsShape* shape) {
    if (!shape)
        return;
    whileLocked([&] {
        for (cpShape* part : shape->getCPShapes())
            if (cpSpaceContainsShape(_space, part))
                cpSpaceRemoveShape(_space, part);
    });
}

void PhysicsWorld::catchUp() {
    drain(_postponedBodies, [](PhysicsBody* body) { body->applyType(); });
    drain(_postponedShapes, [](PhysicsShape* shape) { shape->followBody(); });
}

// Joints

void PhysicsWorld::addJoint(PhysicsJoint* joint) {
    if (!joint)
        return;
    ENGINE_ASSERT(joint->_world == nullptr, "Can not add joint already add to other world!");
    joint->_world = this;
    joint->joinBodies();
    _jointsToAdd.push_back(joint);
}

void PhysicsWorld::removeJoint(PhysicsJoint* joint, bool destroy) {
    if (!joint)
        return;
    if (joint->_world != this) {
        if (destroy)
            log("physics warning: the joint is not in this world, it won't be destroyed until the body it "
                "connects is destroyed");
        return;
    }
    joint->_destroyMark = destroy;
    joint->leaveBodies();
    const bool wasOnlyPending = std::erase(_jointsToAdd, joint) > 0;
    if (wasOnlyPending || !isLocked())
        doRemoveJoint(joint);
    else if (std::ranges::find(_jointsToRemove, joint) == _jointsToRemove.end())
        _jointsToRemove.push_back(joint);
}

void PhysicsWorld::removeAllJoints(bool destroy) {
    for (PhysicsJoint* joint : std::vector(_joints))
        removeJoint(joint, destroy);
}

void PhysicsWorld::updateJoints() {
    if (isLocked())
        return;
    for (PhysicsJoint* joint : std::exchange(_jointsToAdd, {})) {
        if (joint->hasBodies() && joint->initJoint())
            _joints.push_back(joint);
        else
            delete joint;
    }
    removePendingJoints();
    for (PhysicsJoint* joint : _joints)
        joint->flushDelayTasks();
}

void PhysicsWorld::placeConstraints() {
    for (PhysicsJoint* joint : _joints)
        joint->placeConstraints();
    if (cpSpaceGetSleepTimeThreshold(_space) == INFINITY)
        return;

    // In search of what may sleep, Chipmunk would follow the joints of another world out of this space.
    for (const Vector<PhysicsBody*>* bodies : {&_bodies, &_bodiesToRemove})
        for (const PhysicsBody* body : *bodies)
            for (PhysicsJoint* joint : body->activeJoints())
                joint->placeConstraints();
}

void PhysicsWorld::removePendingJoints() {
    for (PhysicsJoint* joint : std::exchange(_jointsToRemove, {}))
        doRemoveJoint(joint);
}

void PhysicsWorld::doRemoveJoint(PhysicsJoint* joint) {
    std::erase(_joints, joint);
    std::erase(_jointsToRemove, joint);
    joint->_world = nullptr;
    joint->placeConstraints();
    if (joint->_destroyMark)
        delete joint;
}

} // namespace engine
