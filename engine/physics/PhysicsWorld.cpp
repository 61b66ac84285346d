/*
 * Runs the 2D physics of a scene frame by frame. An update brings in pending bodies, copies the
 * node tree's placement to the bodies, settles pending joints, steps the space, and copies the
 * results back to the nodes. Time is either taken exactly as a caller gives it or collected and
 * spent at a fixed rate or every few updates. Each step passes through stepSpace(), which locks
 * the world so that changes asked for by callbacks wait until it is over.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Log.h"
#include "engine/math/Tolerances.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/scene/Scene.h"

extern "C" {
#include <chipmunk/cpHastySpace.h>
}

namespace engine {

namespace {

constexpr unsigned long CHIPMUNK_CHOOSES_THREADS = 0;

// Scale and rotation build up on the way down: a child scaled by 3 under a parent scaled by 2
// hands its body 6. The parent's body is told before those of its children.
void copyNodesToBodies(Node* node, const Mat4& parentToWorld, const Vec2& parentScale, float parentRotation) {
    PhysicsBody* body = node->getPhysicsBody();
    const Vec2 scale(parentScale.x * node->getScaleX(), parentScale.y * node->getScaleY());
    const float rotation = parentRotation + node->getRotation();
    const Mat4 nodeToWorld = parentToWorld * node->getNodeToParentTransform();
    if (body)
        body->beforeSimulation(parentToWorld, nodeToWorld, scale.x, scale.y, rotation);
    for (Node* child : node->getChildren())
        copyNodesToBodies(child, nodeToWorld, scale, rotation);
}

void copyBodiesToNodes(Node* node, const Mat4& parentToWorld, float parentRotation) {
    // Children first: they are placed against their parent as it stood before the step.
    if (const Vector<Node*>& children = node->getChildren(); !children.empty()) {
        const Mat4 nodeToWorld = parentToWorld * node->getNodeToParentTransform();
        const float rotation = parentRotation + node->getRotation();
        for (Node* child : children)
            copyBodiesToNodes(child, nodeToWorld, rotation);
    }
    if (PhysicsBody* body = node->getPhysicsBody())
        body->afterSimulation(parentToWorld, parentRotation);
}

} // namespace

// construct() may return null, and the scene then has no physics world.
void Scene::createPhysicsWorld() {
    _physicsWorld.reset(PhysicsWorld::construct(this));
}

PhysicsWorld* Scene::getPhysicsWorld() const {
    return static_cast<PhysicsWorld*>(_physicsWorld.get());
}

PhysicsWorld* PhysicsWorld::construct(Scene* scene) {
    // If init() fails, the unique_ptr destroys the unfinished world, so the destructor must cope
    // with a null _space.
    std::unique_ptr<PhysicsWorld> world(new PhysicsWorld(scene));
    return world->init() ? world.release() : nullptr;
}

bool PhysicsWorld::init() {
    _space = cpHastySpaceNew();
    if (!_space)
        return false;
    cpHastySpaceSetThreads(_space, CHIPMUNK_CHOOSES_THREADS);
    // of() finds the world through this pointer, so it has to be set before anything in the space
    // calls back.
    cpSpaceSetUserData(_space, this);
    setGravity(_gravity);
    listenToCollisions();
    return true;
}

PhysicsWorld::~PhysicsWorld() {
    // Freeing the space would end no contact. The listeners of those that end here may ask for more changes.
    do {
        removePendingJoints();
        // The list is emptied before the walk, and these joints lose their world without being
        // deleted here.
        for (PhysicsJoint* joint : std::exchange(_jointsToAdd, {}))
            joint->_world = nullptr;
        removeAllJoints(true);
        removePendingBodies();
        removeAllBodies();
    } while (!_bodies.empty() || hasPendingBodies() || !_jointsToAdd.empty() || !_jointsToRemove.empty());
    if (_space)
        cpHastySpaceFree(_space);
}

PhysicsWorld* PhysicsWorld::of(const cpSpace* space) {
    return space ? static_cast<PhysicsWorld*>(cpSpaceGetUserData(space)) : nullptr;
}

void PhysicsWorld::setGravity(const Vec2& gravity) {
    _gravity = gravity;
    cpSpaceSetGravity(_space, PhysicsHelper::point2cpv(gravity));
}

void PhysicsWorld::setSubsteps(int substeps) {
    // A count of 0 would become a divisor in stepAtUpdateRate(), so it is ignored along with
    // negative ones.
    if (substeps > 0)
        _substeps = substeps;
    if (substeps > 1)
        _updateRate = 1;
}

void PhysicsWorld::step(float delta) {
    if (_autoStep)
        return log("Physics Warning: You need to close auto step( setAutoStep(false) ) first");
    update(delta, true);
}

void PhysicsWorld::update(float delta, bool userCall) {
    // A callback that runs inside a step may come here, and Chipmunk's space cannot be stepped
    // from within a step.
    if (isLocked())
        return;
    callIfSet(_preUpdateCallback);
    removeStrayBodies();
    if (hasPendingBodies())
        updateBodies();
    // Taken once, after the pre-update callback, so that both walks over the tree use the same
    // transform.
    const Mat4 sceneToWorld = _scene->getNodeToParentTransform();
    copyNodesToBodies(_scene, sceneToWorld, Vec2::ONE, 0);
    if (!_jointsToAdd.empty() || !_jointsToRemove.empty())
        updateJoints();
    // With no time to simulate, pending bodies and joints have still been dealt with, but no step,
    // drawing or post-update callback follows.
    if (delta < MATH_FLOAT_EPSILON)
        return;

    // A caller's time goes in whole, without _speed, substeps or accumulation.
    if (userCall) {
        stepSpace(delta);
    } else {
        _accumulatedTime += delta;
        if (_fixedUpdateRate > 0)
            stepAtFixedRate();
        else
            stepAtUpdateRate();
    }

    if (_debugDrawMask != DEBUGDRAW_NONE)
        debugDraw();
    copyBodiesToNodes(_scene, sceneToWorld, 0);
    callIfSet(_postUpdateCallback);
}

// Speed changes the length of a step, not their number. At a rate of 60, an accumulated 0.04 s
// gives two steps and leaves about 0.0067 s for the next update.
void PhysicsWorld::stepAtFixedRate() {
    const float interval = 1.0f / static_cast<float>(_fixedUpdateRate);
    const float dt = interval * _speed;
    while (_accumulatedTime > interval) {
        _accumulatedTime -= interval;
        stepSpace(dt);
    }
}

void PhysicsWorld::stepAtUpdateRate() {
    if (++_updateRateCount < _updateRate)
        return;
    // Copied because a callback during a step may call setSubsteps(), and the count must keep
    // matching dt. With 4 substeps, 0.02 s at speed 1 becomes four steps of 0.005 s.
    const int substeps = _substeps;
    const float dt = _accumulatedTime * _speed / static_cast<float>(substeps);
    for (int step = 0; step < substeps; ++step) {
        stepSpace(dt);
        for (std::int64_t i = 0; i < _bodies.size(); ++i)
            _bodies.at(i)->update(dt);
    }
    _updateRateCount = 0;
    _accumulatedTime = 0;
}

void PhysicsWorld::stepSpace(float dt) {
    placeConstraints();
    whileLocked([&] { cpHastySpaceStep(_space, dt); });
}

} // namespace engine
