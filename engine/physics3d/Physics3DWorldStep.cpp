/*
 * Runs one frame of the simulation and then tells the engine what came of it. Components are
 * called before and after Bullet's step, next the queued trigger events are delivered, and last
 * the collisions are reported if some object listens. Each stage works from copies or held
 * references, because a callback may change the lists it came from or let go of the world.
 */
#include "engine/physics3d/Physics3DWorld.h"

#include "engine/base/CallIfSet.h"
#include "engine/physics3d/Physics3D.h"
#include "engine/physics3d/Physics3DComponent.h"
#include "engine/scene/Snapshot.h"

#include <btBulletDynamicsCommon.h>

namespace engine {

namespace {

// One call simulates at most 3/60 = 0.05 s. A dt of 0.11 s asks for 6 substeps; 3 are run and
// Bullet drops the time of the others.
constexpr int MAX_SUBSTEPS = 3;
constexpr float SUBSTEP_SECONDS = 1.0f / 60;

// Copies the points, so that they outlast the manifold, which Bullet may change or free.
std::vector<Physics3DCollisionInfo::CollisionPoint> pointsOf(const btPersistentManifold& manifold) {
    std::vector<Physics3DCollisionInfo::CollisionPoint> points;
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
        const btManifoldPoint& point = manifold.getContactPoint(i);
        points.push_back(
            {convertbtVector3ToVec3(point.m_localPointA), convertbtVector3ToVec3(point.m_positionWorldOnA),
             convertbtVector3ToVec3(point.m_localPointB), convertbtVector3ToVec3(point.m_positionWorldOnB),
             convertbtVector3ToVec3(point.m_normalWorldOnB)});
    }
    return points;
}

bool listens(const Physics3DObject* object) {
    return object && object->needCollisionCallback();
}

} // namespace

void Physics3DWorld::stepSimulate(float dt) {
    // There is nothing to step before init() has run.
    if (!_dynamicsWorld)
        return;
    const Held<Physics3DWorld> held(this);
    setGhostPairCallback();
    forEachComponent(&Physics3DComponent::preSimulate);
    _dynamicsWorld->stepSimulation(dt, MAX_SUBSTEPS, SUBSTEP_SECONDS);
    forEachComponent(&Physics3DComponent::postSimulate);
    deliverTriggerEvents();
    if (needCollisionChecking())
        collisionChecking();
}

void Physics3DWorld::setGhostPairCallback() {
    // The flag is set by objectsChanged(), so the search runs only after an object has come or
    // gone.
    if (!std::exchange(_ghostPairCallbackStale, false))
        return;
    const bool needed = std::ranges::any_of(_objects, [](const Physics3DObject* object) {
        return object->getObjType() == Physics3DObject::OBJTYPE_COLLIDER;
    });
    _dynamicsWorld->getPairCache()->setInternalGhostPairCallback(needed ? &_ghostPairCallback : nullptr);
}

void Physics3DWorld::forEachComponent(void (Physics3DComponent::*step)()) {
    // A step may add or remove components. One added now waits for the next round, and one that
    // has left this world is skipped by the test below.
    const Snapshot<Physics3DComponent> components(_components);
    for (Physics3DComponent* component : components)
        if (component->_world == this)
            (component->*step)();
}

/// A callback that removes an object comes back here, and the events that are left are delivered in their
/// order while the nodes that they speak of still live.
void Physics3DWorld::deliverTriggerEvents() {
    const Held<Physics3DWorld> held(this);
    while (!_triggerEvents.empty()) {
        const TriggerEvent& first = _triggerEvents.front();
        // Copied before the pop, which destroys the event that first refers to. The pop precedes
        // the callback, so that a nested call goes on with the next event and does not deliver
        // this one again.
        const TriggerEvent event(first.collider, first.other, first.entered);
        _triggerEvents.pop_front();
        callIfSet(event.entered ? event.collider->triggerEnterCallback : event.collider->triggerExitCallback,
                  event.other);
    }
}

bool Physics3DWorld::needCollisionChecking() {
    // The answer is kept until objectsChanged() marks it as stale, which spares the search on most
    // frames.
    if (std::exchange(_collisionCheckStale, false))
        _collisionCheckNeeded = std::ranges::any_of(_objects, listens);
    return _collisionCheckNeeded;
}

std::vector<Physics3DCollisionInfo> Physics3DWorld::collectCollisions() const {
    std::vector<Physics3DCollisionInfo> collisions;
    for (int i = 0; i < _dispatcher->getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *_dispatcher->getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0)
            continue;
        Physics3DObject* a = getPhysicsObject(manifold.getBody0());
        Physics3DObject* b = getPhysicsObject(manifold.getBody1());
        // One listening side is enough. The other may be null, if the world does not list it.
        if (listens(a) || listens(b))
            collisions.push_back({a, b, pointsOf(manifold)});
    }
    return collisions;
}

void Physics3DWorld::collisionChecking() {
    const Snapshot<Physics3DObject> held(_objects);
    // The collisions are collected in full before the first callback runs, since removing an
    // object in one would change the manifolds being read.
    for (const Physics3DCollisionInfo& collision : collectCollisions()) {
        for (Physics3DObject* object : {collision.objectA, collision.objectB}) {
            // One that has left may have lost the node that its callback speaks of.
            if (object && object->isIn(this))
                callIfSet(object->_collisionCallback, collision);
        }
    }
}

} // namespace engine
