/*
 * Assembles bodies from shapes and keeps Chipmunk's body in line with them. Adding, removing and
 * scaling shapes changes the totals of mass, moment and area; changed masses and moments go on to
 * Chipmunk through applyMassAndMoment(). Switches are recorded at once, but a change of type waits
 * while a space involved is locked. Removing a shape can call contact listeners, which may change
 * this body in turn, so those methods hold what they work on and look again afterwards.
 */
#include "engine/physics/PhysicsBody.h"

#include "engine/base/Held.h"
#include "engine/physics/PhysicsJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Snapshot.h"

namespace engine {

PhysicsBody* PhysicsBody::create() {
    return create(0, 0);
}

PhysicsBody* PhysicsBody::create(float mass) {
    return create(mass, 0);
}

PhysicsBody* PhysicsBody::create(float mass, float moment) {
    auto* body = new PhysicsBody;
    // Set before init(), which creates Chipmunk's body from these totals. An amount of 0 is
    // refused and leaves the default of 1, or 200 for the moment.
    body->_mass.set(mass);
    body->_moment.set(moment);
    return finishCreate(body, body->init());
}

// A null shape is ignored by addShape(), so the result is then a body without shapes.
PhysicsBody* PhysicsBody::createWith(PhysicsShape* shape, bool dynamic) {
    PhysicsBody* body = create();
    if (body) {
        body->addShape(shape);
        body->setDynamic(dynamic);
    }
    return body;
}

PhysicsBody* PhysicsBody::createCircle(float radius, const PhysicsMaterial& material, const Vec2& offset) {
    return createWith(PhysicsShapeCircle::create(radius, material, offset), true);
}

PhysicsBody* PhysicsBody::createBox(const Size& size, const PhysicsMaterial& material, const Vec2& offset) {
    return createWith(PhysicsShapeBox::create(size, material, offset), true);
}

PhysicsBody* PhysicsBody::createPolygon(const Vec2* points, int count, const PhysicsMaterial& material,
                                        const Vec2& offset) {
    return createWith(PhysicsShapePolygon::create(points, count, material, offset), true);
}

PhysicsBody* PhysicsBody::createEdgeSegment(const Vec2& a, const Vec2& b, const PhysicsMaterial& material,
                                            float border) {
    return createWith(PhysicsShapeEdgeSegment::create(a, b, material, border), false);
}

PhysicsBody* PhysicsBody::createEdgeBox(const Size& size, const PhysicsMaterial& material, float border,
                                        const Vec2& offset) {
    return createWith(PhysicsShapeEdgeBox::create(size, material, border, offset), false);
}

PhysicsBody* PhysicsBody::createEdgePolygon(const Vec2* points, int count, const PhysicsMaterial& material,
                                            float border) {
    return createWith(PhysicsShapeEdgePolygon::create(points, count, material, border), false);
}

PhysicsBody* PhysicsBody::createEdgeChain(const Vec2* points, int count, const PhysicsMaterial& material,
                                          float border) {
    return createWith(PhysicsShapeEdgeChain::create(points, count, material, border), false);
}

bool PhysicsBody::init() {
    _cpBody.reset(cpBodyNew(_mass.value, _moment.value), cpBodyFree);
    if (!_cpBody)
        return false;
    // Leads from Chipmunk's body back to this object.
    cpBodySetUserData(getCPBody(), this);
    cpBodySetVelocityUpdateFunc(getCPBody(), updateVelocity);
    applyMassAndMoment();
    return true;
}

PhysicsBody::~PhysicsBody() {
    // A copy, because a joint that goes away strikes itself from _joints.
    for (PhysicsJoint* joint : std::vector(_joints)) {
        if (PhysicsWorld* world = joint->getWorld())
            world->removeJoint(joint, true);
        else
            delete joint;
    }
    for (PhysicsShape* shape : _shapes) {
        // Someone else may still hold the shape. The link is cut first, so that followBody() finds
        // it without a body.
        shape->_body = nullptr;
        shape->followBody();
    }
    if (_cpBody)
        cpBodySetUserData(getCPBody(), nullptr);
}

// Shapes

PhysicsShape* PhysicsBody::addShape(PhysicsShape* shape, bool addMassAndMoment) {
    if (!shape || _shapes.contains(shape))
        return shape;
    // The shape's old body ends its contacts, whose listeners may do anything.
    const Held<PhysicsBody> self(this);
    const Held<PhysicsShape> coming(shape);
    shape->setBody(this);
    _shapes.pushBack(shape);
    if (addMassAndMoment) {
        // removeShape() takes off the same amounts. A shape added without its mass should be
        // removed without it too, or the totals lose what they never gained.
        _area += shape->getArea();
        addMass(shape->getMass());
        addMoment(shape->getMoment());
    }
    return shape;
}

void PhysicsBody::removeShape(PhysicsShape* shape, bool reduceMassAndMoment) {
    if (!_shapes.contains(shape))
        return;
    const Held<PhysicsBody> self(this);
    const Held<PhysicsShape> leaving(shape);
    _shapes.eraseObject(shape);
    if (reduceMassAndMoment) {
        _area -= shape->getArea();
        addMass(-shape->getMass());
        addMoment(-shape->getMoment());
    }

    // Where it can, the shape ends its contacts while it still names its body. A listener may add it again.
    if (PhysicsWorld* world = simulatingWorld(); world && !world->isLocked())
        world->removeShape(shape);
    // A listener may meanwhile have given the shape to another body, or back to this one; in both
    // cases the link is right and must stay.
    if (shape->_body == this && !_shapes.contains(shape))
        shape->_body = nullptr;
    // Needed also when the world was locked above and the shape could not be taken out there.
    shape->followBody();
}

void PhysicsBody::removeShape(int tag, bool reduceMassAndMoment) {
    // An unknown tag gives null, which is never in the list, so nothing happens.
    removeShape(getShape(tag), reduceMassAndMoment);
}

void PhysicsBody::removeAllShapes(bool reduceMassAndMoment) {
    const Held<PhysicsBody> self(this);
    // Goes through a snapshot, as each removal shortens _shapes and a listener may change it
    // further.
    for (PhysicsShape* shape : Snapshot<PhysicsShape>(_shapes))
        removeShape(shape, reduceMassAndMoment);
}

PhysicsShape* PhysicsBody::getShape(int tag) const {
    // If several shapes have the tag, the first one added wins.
    const auto found = std::ranges::find(_shapes, tag, &PhysicsShape::getTag);
    return found == _shapes.end() ? nullptr : *found;
}

void PhysicsBody::setScale(float scaleX, float scaleY) {
    // Takes a shape's share off before scaling and puts the new one on afterwards. If a shape goes
    // from 4 to 16 in a total of 10, that gives 6 and then 22. If it is the only one, the total
    // falls back to the default in between, which the second step replaces by 16. Totals set by
    // the user are left alone, the area never is.
    const auto addShare = [this](const PhysicsShape* shape, float sign) {
        _area += sign * shape->getArea();
        if (!_mass.setByUser)
            addMass(sign * shape->getMass());
        if (!_moment.setByUser)
            addMoment(sign * shape->getMoment());
    };
    for (PhysicsShape* shape : _shapes) {
        addShare(shape, -1);
        shape->setScale(scaleX, scaleY);
        addShare(shape, 1);
    }
}

// Filtering

void PhysicsBody::setCategoryBitmask(int bitmask) {
    for (PhysicsShape* shape : _shapes)
        shape->setCategoryBitmask(bitmask);
}

int PhysicsBody::getCategoryBitmask() const {
    return _shapes.empty() ? PhysicsShape::ALL_CATEGORIES : _shapes.front()->getCategoryBitmask();
}

void PhysicsBody::setCollisionBitmask(int bitmask) {
    for (PhysicsShape* shape : _shapes)
        shape->setCollisionBitmask(bitmask);
}

int PhysicsBody::getCollisionBitmask() const {
    return _shapes.empty() ? PhysicsShape::ALL_CATEGORIES : _shapes.front()->getCollisionBitmask();
}

void PhysicsBody::setContactTestBitmask(int bitmask) {
    for (PhysicsShape* shape : _shapes)
        shape->setContactTestBitmask(bitmask);
}

int PhysicsBody::getContactTestBitmask() const {
    return _shapes.empty() ? 0 : _shapes.front()->getContactTestBitmask();
}

void PhysicsBody::setGroup(int group) {
    for (PhysicsShape* shape : _shapes)
        shape->setGroup(group);
}

int PhysicsBody::getGroup() const {
    return _shapes.empty() ? 0 : _shapes.front()->getGroup();
}

// Mass and moment

bool PhysicsBody::Total::set(cpFloat amount) {
    // Put this way round, the test refuses NaN as well, which would pass a check for amount <= 0.
    if (!(amount > 0))
        return false;
    value = std::min<cpFloat>(amount, PHYSICS_INFINITY);
    isDefault = false;
    return true;
}

void PhysicsBody::Total::add(cpFloat amount) {
    // Infinity leaves no remainder to return to, so an infinite total stays and an infinite share
    // taken off is ignored. Otherwise set() tries the sum, counting a default as 0, and refuses it
    // when nothing is left. From the default moment of 200, adding 50 gives 50; taking 50 off
    // again gives 0, which is refused, and 200 returns below.
    if (amount == -PHYSICS_INFINITY || value == PHYSICS_INFINITY || set((isDefault ? 0 : value) + amount))
        return;
    value = fallback;
    isDefault = true;
}

void PhysicsBody::addMass(float mass) {
    _mass.add(mass);
    applyMassAndMoment();
}

void PhysicsBody::addMoment(float moment) {
    _moment.add(moment);
    applyMassAndMoment();
}

void PhysicsBody::setMass(float mass) {
    // A refused amount must not mark the total as the user's, or setScale() would stop adjusting
    // it.
    if (!_mass.set(mass))
        return;
    _mass.setByUser = true;
    applyMassAndMoment();
}

void PhysicsBody::setMoment(float moment) {
    if (!_moment.set(moment))
        return;
    _moment.setByUser = true;
    applyMassAndMoment();
}

float PhysicsBody::getDensity() const {
    if (_mass.value == PHYSICS_INFINITY)
        return PHYSICS_INFINITY;
    // Without an area, as with no shapes at all, the answer is 0 instead of a division by zero.
    return _area > 0 ? PhysicsHelper::cpfloat2float(_mass.value / _area) : 0;
}

void PhysicsBody::applyMassAndMoment() {
    // Chipmunk allows a mass and moment to be set only on dynamic bodies. For others the totals
    // wait until applyType() calls this again.
    if (cpBodyGetType(getCPBody()) != CP_BODY_TYPE_DYNAMIC)
        return;
    // Beside a finite moment an infinite mass is lost in rounding, and Chipmunk finds joints unsolvable.
    constexpr cpFloat MAX_MASS_PER_MOMENT = 1e6;
    // An infinite moment keeps torques from turning the body. The real one stays in _moment for
    // when rotation is enabled again.
    const cpFloat moment = _rotationEnabled ? _moment.value : PHYSICS_INFINITY;
    // With a moment of 200 the mass is limited to 2e8, while getMass() still tells the full total.
    cpBodySetMass(getCPBody(), cpfmin(_mass.value, moment * MAX_MASS_PER_MOMENT));
    cpBodySetMoment(getCPBody(), moment);
}

// Switches

PhysicsWorld* PhysicsBody::simulatingWorld() const {
    return PhysicsWorld::of(cpBodyGetSpace(getCPBody()));
}

std::vector<PhysicsJoint*> PhysicsBody::activeJoints() const {
    // Captures nothing, since Chipmunk takes a plain function pointer; the list travels as the
    // void pointer. The cast of the user data is unchecked, so a constraint on this body has to
    // carry its PhysicsJoint there.
    const auto collect = [](cpBody*, cpConstraint* constraint, void* list) {
        auto* joint = static_cast<PhysicsJoint*>(cpConstraintGetUserData(constraint));
        static_cast<std::vector<PhysicsJoint*>*>(list)->push_back(joint);
    };
    std::vector<PhysicsJoint*> joints;
    cpBodyEachConstraint(getCPBody(), collect, &joints);
    return joints;
}

void PhysicsBody::setDynamic(bool dynamic) {
    // The flag changes at once, so isDynamic() can be ahead of Chipmunk's type while the change is
    // postponed.
    if (std::exchange(_dynamic, dynamic) != dynamic)
        applyType();
}

void PhysicsBody::applyType() {
    // Chipmunk forbids a change of type while the space is locked. As _dynamic is read only
    // further down, a later call applies the latest wish, however often it changed in between.
    if (PhysicsWorld* world = simulatingWorld(); world && world->isLocked())
        return world->postpone(this);
    // A joint's constraint can be in a space that does not hold this body, so the locks of the
    // joints' worlds are checked as well.
    for (const PhysicsJoint* joint : activeJoints())
        if (joint->getWorld()->isLocked())
            return joint->getWorld()->postpone(this);
    cpBodyActivate(getCPBody()); // once it is kinematic, nothing could wake it
    cpBodySetType(getCPBody(), _dynamic ? CP_BODY_TYPE_DYNAMIC : CP_BODY_TYPE_KINEMATIC);
    // Chipmunk resets mass and moment when the type changes, so a body that has become dynamic
    // needs its totals again.
    applyMassAndMoment();
}

void PhysicsBody::setRotationEnable(bool enable) {
    if (std::exchange(_rotationEnabled, enable) != enable)
        applyMassAndMoment();
}

void PhysicsBody::setEnabled(bool enable) {
    // Without a world only the flag is recorded. With one, the world adds or removes the body, now
    // or later.
    if (std::exchange(_enabled, enable) == enable || !_world)
        return;
    if (enable)
        _world->addBodyOrDelay(this);
    else
        _world->removeBodyOrDelay(this);
}

bool PhysicsBody::isResting() const {
    return cpBodyIsSleeping(getCPBody());
}

void PhysicsBody::setResting(bool rest) {
    if (rest == isResting())
        return;
    // Waking goes straight to Chipmunk. Putting to rest needs a space, so a body that is in none
    // stays awake.
    if (!rest)
        cpBodyActivate(getCPBody());
    else if (PhysicsWorld* world = simulatingWorld())
        world->putToRest(this);
}

} // namespace engine
