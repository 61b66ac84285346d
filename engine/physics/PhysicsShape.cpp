/*
 * Ties one engine shape to the Chipmunk shapes that stand for it, and keeps mass, moment,
 * material, filter and scale in agreement on both sides. setBody() records the new body, and
 * followBody() then moves the Chipmunk shapes onto that body and into its space. While a space
 * involved is locked, the move is handed to its world to be finished later. Mass and moment are
 * derived from density and area, and the setters pass their changes on to the body, whereas
 * scaling changes only the shape's own figures.
 */
#include "engine/physics/PhysicsShape.h"

#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/math/Tolerances.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"

#include <cmath>
#include <numeric>

namespace engine {

PhysicsShape::~PhysicsShape() {
    for (cpShape* shape : _cpShapes)
        cpShapeFree(shape);
}

cpBody* PhysicsShape::sharedBody() {
    static cpBody* const s_sharedBody = cpBodyNewStatic(); // never freed: shapes may outlive static objects
    return s_sharedBody;
}

// User data is the way back from a Chipmunk shape to this object, which the collision callbacks
// rely on. The group filter is applied here too, so a shape added after setGroup() gets the same
// filter as the earlier ones.
void PhysicsShape::addShape(cpShape* shape) {
    if (!shape)
        return;
    cpShapeSetUserData(shape, this);
    applyGroup(shape);
    _cpShapes.push_back(shape);
}

// The order matters: the Chipmunk shape is stored before calculateArea() runs, the area feeds
// massFor(), and the mass is set before calculateDefaultMoment() is asked. A density of 0.1 on an
// area of 200 gives a mass of 20. Null means that Chipmunk made no shape, and nothing is changed.
bool PhysicsShape::initSolid(Type type, cpShape* shape, const PhysicsMaterial& material) {
    if (!shape)
        return false;
    _type = type;
    addShape(shape);
    _area = calculateArea();
    _mass = massFor(material.density);
    _moment = calculateDefaultMoment();
    setMaterial(material);
    return true;
}

// The body

void PhysicsShape::setBody(PhysicsBody* body) {
    // Null gets past this check even when there is no body, so that a shape whose link is already
    // cut still has its Chipmunk shapes moved to the shared body.
    if (body && body == _body)
        return;
    // Leaving the old body may drop the last other reference, and this one keeps the shape alive
    // until followBody() has returned.
    const Held<PhysicsShape> self(this);
    while (_body && _body->getShapes().contains(this)) // a listener of its last contacts may add it somewhere
        _body->removeShape(this, true);
    _body = body;
    followBody();
}

// Works towards a target that may move: target() is asked afresh in each round, because a listener
// may change _body during a removal. Chipmunk does not let a shape change its body while it is in
// a space, so the shape leaves the space in one round and gets its body in a later one. Looking at
// the first Chipmunk shape is enough, since they change bodies together.
void PhysicsShape::followBody() {
    if (_cpShapes.empty())
        return;
    const auto target = [this] { return _body ? _body->getCPBody() : sharedBody(); };
    while (cpShapeGetBody(_cpShapes.front()) != target()) {
        PhysicsWorld* former = simulatingWorld();
        if (former && former->isLocked())
            return former->postpone(this);
        if (former)
            former->removeShape(this); // the listeners of its last contacts may give it another body
        else
            for (cpShape* shape : _cpShapes)
                cpShapeSetBody(shape, target());
    }

    // A body outside any space yields no world, and the shapes then just stay on that body.
    PhysicsWorld* world = PhysicsWorld::of(cpBodyGetSpace(target()));
    if (world && world->isLocked())
        world->postpone(this);
    else if (world)
        world->addShape(this);
}

PhysicsWorld* PhysicsShape::simulatingWorld() const {
    // Only some of them are in the space when a listener comes here in the middle of a removal.
    const auto inSpace = std::ranges::find_if(_cpShapes, cpShapeGetSpace);
    return inSpace == _cpShapes.end() ? nullptr : PhysicsWorld::of(cpShapeGetSpace(*inSpace));
}

// Mass and material

float PhysicsShape::massFor(float density) const {
    // Infinity is tested first because an edge has no area, and 0 times PHYSICS_INFINITY would be
    // a mass of 0. The minimum catches products that overflow: 2e38 times 10 becomes
    // PHYSICS_INFINITY, not a float infinity.
    return density == PHYSICS_INFINITY ? PHYSICS_INFINITY : std::min(density * _area, PHYSICS_INFINITY);
}

void PhysicsShape::setMass(float mass) {
    if (mass < 0)
        return;
    // Two calls, not one with the difference: 5 - PHYSICS_INFINITY rounds to -PHYSICS_INFINITY,
    // and the 5 would be lost.
    if (_body) {
        _body->addMass(-_mass);
        _body->addMass(mass);
    }
    _mass = mass;
}

void PhysicsShape::setMoment(float moment) {
    if (moment < 0)
        return;
    if (_body) {
        _body->addMoment(-_moment);
        _body->addMoment(moment);
    }
    _moment = moment;
}

void PhysicsShape::setMaterial(const PhysicsMaterial& material) {
    setDensity(material.density);
    setRestitution(material.restitution);
    setFriction(material.friction);
}

void PhysicsShape::setDensity(float density) {
    if (density < 0)
        return;
    _material.density = density;
    // Without area, a finite density is only remembered and the present mass stays, so an
    // infinitely heavy edge does not drop to 0.
    if (density == PHYSICS_INFINITY || _area > 0)
        setMass(massFor(density));
}

void PhysicsShape::setRestitution(float restitution) {
    // Written as a negation so that NaN is turned away as well.
    if (!(restitution >= 0))
        return;
    _material.restitution = restitution;
    for (cpShape* shape : _cpShapes)
        cpShapeSetElasticity(shape, restitution);
}

void PhysicsShape::setFriction(float friction) {
    if (!(friction >= 0))
        return;
    _material.friction = friction;
    for (cpShape* shape : _cpShapes)
        cpShapeSetFriction(shape, friction);
}

// Filtering

void PhysicsShape::setSensor(bool sensor) {
    if (std::exchange(_sensor, sensor) == sensor)
        return;
    for (cpShape* shape : _cpShapes)
        cpShapeSetSensor(shape, sensor);
}

void PhysicsShape::setGroup(int group) {
    // To Chipmunk a shared group always means "never", so it learns only of the negative ones.
    const bool filterChanges = _group < 0 || group < 0;
    _group = group;
    if (filterChanges)
        for (cpShape* shape : _cpShapes)
            applyGroup(shape);
}

void PhysicsShape::applyGroup(cpShape* shape) const {
    // The cast turns a negative number into a large unsigned one, equal for equal groups and never
    // CP_NO_GROUP, which is 0.
    const cpGroup group = _group < 0 ? static_cast<cpGroup>(_group) : CP_NO_GROUP;
    cpShapeSetFilter(shape, cpShapeFilterNew(group, CP_ALL_CATEGORIES, CP_ALL_CATEGORIES));
}

// Geometry

bool PhysicsShape::containsPoint(const Vec2& point) const {
    // Chipmunk's distance is negative inside and 0 on the boundary. One piece that holds the point
    // is enough.
    return std::ranges::any_of(_cpShapes, [&](cpShape* shape) {
        cpShapeCacheBB(shape); // otherwise only a step works out where the shape is
        return cpShapePointQuery(shape, PhysicsHelper::point2cpv(point), nullptr) < 0;
    });
}

void PhysicsShape::setScale(float scaleX, float scaleY) {
    if (scaleX == 0 || scaleY == 0)
        return;
    if (std::abs(_scale.x - scaleX) <= MATH_FLOAT_EPSILON &&
        std::abs(_scale.y - scaleY) <= MATH_FLOAT_EPSILON)
        return;
    if (_type == Type::CIRCLE && scaleX != scaleY)
        return log("PhysicsShapeCircle WARNING: CANNOT support setScale with different x and y");

    // updateScale() compares _newScale with the old _scale and then overwrites the latter, so
    // _newScale must be set first, and the area taken only after the geometry has been stretched.
    _newScale = {scaleX, scaleY};
    updateScale();
    _area = calculateArea();
    if (_area > 0) { // an edge stays infinitely heavy
        // A mass given through setMass() is replaced here by the one that the density yields.
        _mass = massFor(_material.density);
        _moment = calculateDefaultMoment();
    }
}

// Relative to the scale already in the geometry: going from 2 to 3 stretches by 1.5. setScale()
// lets no 0 through, which keeps the divisors valid.
cpTransform PhysicsShape::scaleFactor() const {
    return cpTransformScale(cpFloat{_newScale.x} / _scale.x, cpFloat{_newScale.y} / _scale.y);
}

Vec2 PhysicsShape::centerOf(const std::vector<cpVect>& points) {
    if (points.empty())
        return Vec2::ZERO;
    const int count = static_cast<int>(points.size());
    const cpVect mean = cpvmult(std::accumulate(points.begin(), points.end(), cpvzero, cpvadd), 1.0 / count);

    // Rounding leaves points on a slanting line a sliver of area, whose centroid could lie anywhere.
    cpFloat reachSquared = 0;
    for (const cpVect& point : points)
        reachSquared = std::max(reachSquared, cpvdistsq(point, mean));
    // Measured against the squared reach, the test gives the same answer for small and large
    // outlines. The area is signed by winding, hence the absolute value. For a single point both
    // sides are 0, and <= picks the mean where the centroid would divide by zero.
    const bool flat = std::abs(cpAreaForPoly(count, points.data(), 0)) <= reachSquared * MATH_SMALL;
    return PhysicsHelper::cpv2point(flat ? mean : cpCentroidForPoly(count, points.data()));
}

Vec2 PhysicsShape::getPolygonCenter(const Vec2* points, int count) {
    return centerOf(PhysicsHelper::points2cpvs(points, count));
}

void PhysicsShape::recenterPoints(Vec2* points, int count, const Vec2& center) {
    const Vec2 shift = center - getPolygonCenter(points, count);
    for (int i = 0; i < count; ++i)
        points[i] += shift;
}

} // namespace engine
