/*
 * Sets up a Bullet world and keeps the engine's lists of objects, constraints and components in
 * step with it. An object is listed before Bullet gets it and unlisted after Bullet has let it go,
 * because Bullet can report overlaps during both calls and getPhysicsObject() resolves them from
 * that list. Such reports only queue trigger events, which the public calls that remove objects
 * deliver at their end. A constraint can be listed without acting: updateConstraint() brings
 * Bullet into line when the constraint, or a body of it, comes or goes.
 */
#include "engine/physics3d/Physics3DWorld.h"

#include "engine/physics3d/Physics3D.h"
#include "engine/physics3d/Physics3DComponent.h"
#include "engine/physics3d/Physics3DConstraint.h"
#include "engine/physics3d/Physics3DDebugDrawer.h"
#include "engine/physics3d/Physics3DRigidBody.h"
#include "engine/scene/Node.h"

#include <btBulletDynamicsCommon.h>

namespace engine {

namespace {

// The type tag is what makes the static_cast valid. The object may not be null.
Physics3DRigidBody* asRigidBody(Physics3DObject* object) {
    const bool isBody = object->getObjType() == Physics3DObject::OBJTYPE_RIGID_BODY;
    return isBody ? static_cast<Physics3DRigidBody*>(object) : nullptr;
}

} // namespace

Physics3DWorld* Physics3DWorld::create(const Physics3DWorldDes* description) {
    auto* world = new Physics3DWorld;
    return finishCreate(world, world->init(description));
}

// Defined here because the unique_ptr members need the complete types, which the header only
// declares ahead.
Physics3DWorld::Physics3DWorld() = default;

bool Physics3DWorld::init(const Physics3DWorldDes* description) {
    // Built in order of dependence: the dispatcher takes the configuration, and the dynamics world
    // takes all four parts as plain pointers that it does not own.
    _collisionConfiguration = std::make_unique<btDefaultCollisionConfiguration>();
    _dispatcher = std::make_unique<btCollisionDispatcher>(_collisionConfiguration.get());
    _broadphase = std::make_unique<btDbvtBroadphase>();
    _solver = std::make_unique<btSequentialImpulseConstraintSolver>();
    _dynamicsWorld = std::make_unique<btDiscreteDynamicsWorld>(_dispatcher.get(), _broadphase.get(),
                                                               _solver.get(), _collisionConfiguration.get());
    // Both setters work on _dynamicsWorld, so they can run only once it exists.
    setGravity(description->gravity);
    setDebugDrawEnable(description->debugDrawEnabled);
    return true;
}

Physics3DWorld::~Physics3DWorld() {
    // All of this happens in the body of the destructor, while the Bullet parts that the calls
    // below use are still there. Constraints go first, before the bodies they join.
    removeAllPhysics3DConstraints();
    dropAllObjects();
    // Letting go of an object can end a component, through what the object's callbacks hold.
    while (!_components.empty()) {
        // Read anew on each round, as the list shrinks under the loop: it ends only because
        // unregister() takes the component off _components.
        Physics3DComponent* component = _components.back();
        component->unregister();
        component->setPhysics3DObject(nullptr);
    }
    // Taking the colliders out may have queued exit events. They are dropped undelivered, and what
    // they hold is let go before the members are destroyed.
    _triggerEvents.clear();
}

Vec3 Physics3DWorld::getGravity() const {
    return convertbtVector3ToVec3(_dynamicsWorld->getGravity());
}

void Physics3DWorld::setGravity(const Vec3& gravity) {
    for (Physics3DObject* object : _objects) // a body that sleeps would keep the old one
        if (btCollisionObject* collisionObject = object->getCollisionObject())
            collisionObject->activate();
    _dynamicsWorld->setGravity(convertVec3TobtVector3(gravity));
}

// Objects

void Physics3DWorld::addPhysics3DObject(Physics3DObject* object) {
    // Keeps the object alive through setPhysicsWorld(), where a callback may let go of it.
    const Held<Physics3DObject> held(object);
    object->setPhysicsWorld(this);
    if (object->_listed || object->getPhysicsWorld() != this) // here already, or where a callback has put it
        return;
    // Listed before the insertion below, so that an overlap which Bullet finds there can already
    // be traced back to this object.
    _objects.pushBack(object);
    object->_listed = true;
    // Also marks the ghost pair callback as stale. Without that, setGhostPairCallback() below
    // would return at once and a first collider would miss the overlaps it starts with.
    objectsChanged();

    if (Physics3DRigidBody* body = asRigidBody(object)) {
        _dynamicsWorld->addRigidBody(body->getRigidBody());
        // Constraints that were added before their body have waited for this. Bullet gets them
        // after the body.
        updateConstraintsOf(body);
    } else if (object->getObjType() == Physics3DObject::OBJTYPE_COLLIDER) {
        setGhostPairCallback(); // the insertion finds the first overlaps
        // With this group and mask a collider meets static bodies too, since the mask that Bullet
        // gives those leaves out only StaticFilter.
        _dynamicsWorld->addCollisionObject(object->getCollisionObject(), btBroadphaseProxy::DefaultFilter,
                                           btBroadphaseProxy::AllFilter);
    }
}

/// Bullet decides at insertion whether a body has weight and meets static ones, so one that was kinematic
/// then has to be inserted again.
void Physics3DWorld::admitAsDynamic(btRigidBody* body) {
    // Nothing to do while the body still cannot move by itself, or when it was inserted as dynamic
    // in the first place. The body has to be in the world, for the broadphase handle is read
    // unchecked.
    if (body->isStaticOrKinematicObject() ||
        body->getBroadphaseHandle()->m_collisionFilterGroup != btBroadphaseProxy::StaticFilter)
        return;
    _dynamicsWorld->removeRigidBody(body);
    _dynamicsWorld->addRigidBody(body);
}

/// Bullet lets a body sleep on when what it lies on has left.
void Physics3DWorld::wakeNeighbours(const btCollisionObject* object) {
    // A manifold names its two bodies in either order, so both sides are compared. activate()
    // without force leaves static and kinematic bodies as they are.
    for (int i = 0; i < _dispatcher->getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *_dispatcher->getManifoldByIndexInternal(i);
        if (manifold.getBody0() == object)
            manifold.getBody1()->activate();
        else if (manifold.getBody1() == object)
            manifold.getBody0()->activate();
    }
}

void Physics3DWorld::removePhysics3DObject(Physics3DObject* object) {
    // Null and objects that are not in this world are ignored.
    if (!object || !object->isIn(this))
        return;
    dropObject(object);
    deliverTriggerEvents();
}

void Physics3DWorld::removeAllPhysics3DObjects() {
    dropAllObjects();
    deliverTriggerEvents();
}

void Physics3DWorld::dropObject(Physics3DObject* object) {
    takeOutOfSimulation(object);
    // Comes last, as the list may hold the last reference to the object.
    _objects.eraseObject(object);
}

void Physics3DWorld::dropAllObjects() {
    // _objects stays complete during the loop, so an overlap that ends between two objects on it
    // still finds both of them.
    for (Physics3DObject* object : _objects)
        takeOutOfSimulation(object);
    // Moved out in one go, so that whatever the release of an object sets off does not meet a
    // half-cleared list.
    const Vector<Physics3DObject*> dropped = std::move(_objects);
}

void Physics3DWorld::takeOutOfSimulation(Physics3DObject* object) {
    object->_listed = false;
    // Only sets flags. The list is looked through again later, when the object has gone from it.
    objectsChanged();
    // Done while Bullet still has the body, so that no constraint is left acting on one that is
    // gone.
    updateConstraintsOf(object);
    if (btCollisionObject* collisionObject = object->getCollisionObject()) {
        // Has to precede the removal, which destroys the manifolds that tell who the neighbours
        // are.
        wakeNeighbours(collisionObject);
        _dynamicsWorld->removeCollisionObject(collisionObject); // knows a rigid body from a ghost
    }
}

Physics3DObject* Physics3DWorld::getPhysicsObject(const btCollisionObject* collisionObject) const {
    // A linear search, run for both bodies of each touching pair when collisions are collected, so
    // its cost grows with the number of objects.
    const auto found = std::ranges::find(_objects, collisionObject, &Physics3DObject::getCollisionObject);
    // An object may have no collision object yet, and a null argument would match it. The test for
    // null keeps that from counting as found.
    return collisionObject && found != _objects.end() ? *found : nullptr;
}

// Components

void Physics3DWorld::addComponent(Physics3DComponent* component) {
    auto place = _components.end();
    // Starts at the component's own node and climbs until a node has a component on the list. With
    // P listed for a parent, its child's C gives C, P; an unrelated U then goes to the front: U,
    // C, P.
    for (const Node* node = component->getOwner(); node && place == _components.end();
         node = node->getParent())
        place = std::ranges::find(_components, node, &Component::getOwner);
    _components.insert(place == _components.end() ? _components.begin() : place, component);
}

// Constraints

void Physics3DWorld::addPhysics3DConstraint(Physics3DConstraint* constraint,
                                            bool disableCollisionsBetweenBodies) {
    // A second add changes nothing, not even whether the bodies collide.
    if (constraint->_world == this)
        return;
    // Listed here before dissolve() can make a former world erase it from its own list, so that
    // some list has it throughout.
    _constraints.pushBack(constraint);
    constraint->dissolve();
    // dissolve() has cut the old ties, so the bodies are told again. Either of them may be null.
    for (Physics3DRigidBody* body : {constraint->getBodyA(), constraint->getBodyB()})
        if (body)
            body->addConstraint(constraint);
    // Both fields have to be set before updateConstraint(), which decides by the first and hands
    // the second to Bullet.
    constraint->_world = this;
    constraint->_disablesCollisions = disableCollisionsBetweenBodies;
    updateConstraint(constraint);
}

void Physics3DWorld::removePhysics3DConstraint(Physics3DConstraint* constraint) {
    // One that belongs to no world is dissolved as well, while one of another world is left alone.
    if (!constraint->_world || constraint->_world == this)
        constraint->dissolve();
}

void Physics3DWorld::removeAllPhysics3DConstraints() {
    // Ends because dissolving takes the constraint off the list, as forgetConstraint() does.
    while (!_constraints.empty())
        _constraints.back()->dissolve();
    // Bodies can still have constraints that this world does not list.
    for (Physics3DObject* object : _objects)
        if (Physics3DRigidBody* body = asRigidBody(object))
            body->dissolveConstraints();
}

void Physics3DWorld::forgetConstraint(Physics3DConstraint* constraint) {
    // Cleared first, so that updateConstraint() finds that the constraint no longer acts and takes
    // it out of Bullet. The list lets go of it last.
    constraint->_world = nullptr;
    updateConstraint(constraint);
    _constraints.eraseObject(constraint);
}

/// Bullet looks the bodies of a constraint up among its own without asking whether they are there.
void Physics3DWorld::updateConstraint(Physics3DConstraint* constraint) {
    const bool acts = constraint->_world == this && constraint->hasBodiesIn(this);
    // _simulated remembers whether Bullet has the constraint. Repeated calls therefore stop here,
    // and Bullet never gets the same one twice in a row.
    if (std::exchange(constraint->_simulated, acts) == acts)
        return;
    for (const Physics3DRigidBody* body : {constraint->getBodyA(), constraint->getBodyB()})
        if (body)
            body->getRigidBody()->activate(); // it may have hung there asleep
    if (acts)
        _dynamicsWorld->addConstraint(constraint->getbtContraint(), constraint->_disablesCollisions);
    else
        _dynamicsWorld->removeConstraint(constraint->getbtContraint());
}

void Physics3DWorld::updateConstraintsOf(const Physics3DObject* object) {
    // updateConstraint() does not alter _constraints, so it may be called from within the loop.
    for (Physics3DConstraint* constraint : _constraints)
        if (constraint->getBodyA() == object || constraint->getBodyB() == object)
            updateConstraint(constraint);
}

// Queries

template <class Closest>
bool Physics3DWorld::fillHitResult(const Closest& closest, const btCollisionObject* hit,
                                   HitResult* result) const {
    // Written before the test for a hit: on a miss the pointer from Bullet is null, which makes
    // the object null too. The result itself may not be null.
    result->object = getPhysicsObject(hit);
    if (!closest.hasHit())
        return false;
    result->position = convertbtVector3ToVec3(closest.m_hitPointWorld);
    result->normal = convertbtVector3ToVec3(closest.m_hitNormalWorld);
    return true;
}

bool Physics3DWorld::rayCast(const Vec3& start, const Vec3& end, HitResult* result) const {
    const btVector3 from = convertVec3TobtVector3(start);
    const btVector3 to = convertVec3TobtVector3(end);
    btCollisionWorld::ClosestRayResultCallback closest(from, to);
    _dynamicsWorld->rayTest(from, to, closest);
    return fillHitResult(closest, closest.m_collisionObject, result);
}

bool Physics3DWorld::sweepShape(Physics3DShape* shape, const Mat4& start, const Mat4& end,
                                HitResult* result) const {
    ENGINE_ASSERT(shape->getShapeType() != Physics3DShape::ShapeType::HEIGHT_FIELD &&
                      shape->getShapeType() != Physics3DShape::ShapeType::MESH,
                  "");
    // The check above lets a compound through. This one stops it, because the cast to
    // btConvexShape below would be wrong for it.
    ENGINE_ASSERT(shape->getbtShape()->isConvex(), "Only a convex shape can be swept");
    const btTransform from = convertMat4TobtTransform(start);
    const btTransform to = convertMat4TobtTransform(end);
    btCollisionWorld::ClosestConvexResultCallback closest(from.getOrigin(), to.getOrigin());
    _dynamicsWorld->convexSweepTest(static_cast<btConvexShape*>(shape->getbtShape()), from, to, closest);
    return fillHitResult(closest, closest.m_hitCollisionObject, result);
}

// Debug view

void Physics3DWorld::setDebugDrawEnable(bool enabled) {
    // The drawer is made on first use and kept when drawing is switched off. Whether drawing is on
    // is told by Bullet having the drawer, not by its existence.
    if (enabled && !_debugDrawer)
        _debugDrawer = std::make_unique<Physics3DDebugDrawer>();
    _dynamicsWorld->setDebugDrawer(enabled ? _debugDrawer.get() : nullptr);
}

bool Physics3DWorld::isDebugDrawEnabled() const {
    return _dynamicsWorld->getDebugDrawer() != nullptr;
}

void Physics3DWorld::debugDraw(Renderer* renderer) {
    if (!_debugDrawer)
        return;
    // Bullet fills the drawer between these two calls. Without the clearing, the lines of the last
    // frame would be drawn again.
    _debugDrawer->clear();
    _dynamicsWorld->debugDrawWorld();
    _debugDrawer->draw(renderer);
}

} // namespace engine
