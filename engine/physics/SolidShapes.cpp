/*
 * Implements discs, convex polygons and boxes, each on top of a single Chipmunk shape. The create
 * functions allocate an object, let init make the Chipmunk shape and pass both the object and the
 * outcome to finishCreate. Sizes and corners are not stored a second time: the getters, areas and
 * moments read them back from the Chipmunk shape, so they follow its scale. A change of scale
 * rewrites that geometry in place and then runs the base class's part.
 */
#include "engine/physics/SolidShapes.h"

#include <chipmunk/chipmunk_unsafe.h>

#include <cmath>

namespace engine {

namespace {

// Chipmunk may compute in a wider type than float, so a moment above the limit is capped before
// the conversion. The mass is tested by itself because the moment need not reveal it: a disc of
// radius 1 has a moment of just half its mass.
float momentOrInfinity(float mass, cpFloat moment) {
    if (mass == PHYSICS_INFINITY || moment > PHYSICS_INFINITY)
        return PHYSICS_INFINITY;
    return PhysicsHelper::cpfloat2float(moment);
}

// The radius adds a rounded band around the outline: a square of side 10 with radius 1 gives 100 +
// 40 + 3.14, about 143.14.
float polygonArea(const std::vector<cpVect>& vertices, cpFloat radius) {
    const int count = static_cast<int>(vertices.size());
    return PhysicsHelper::cpfloat2float(cpAreaForPoly(count, vertices.data(), radius));
}

float polygonMoment(float mass, const std::vector<cpVect>& vertices, cpVect offset, cpFloat radius) {
    const int count = static_cast<int>(vertices.size());
    return momentOrInfinity(mass, cpMomentForPoly(mass, count, vertices.data(), offset, radius));
}

} // namespace

// Circle

PhysicsShapeCircle* PhysicsShapeCircle::create(float radius, const PhysicsMaterial& material,
                                               const Vec2& offset) {
    auto* shape = new PhysicsShapeCircle;
    return finishCreate(shape, shape->init(radius, material, offset));
}

bool PhysicsShapeCircle::init(float radius, const PhysicsMaterial& material, const Vec2& offset) {
    cpShape* circle = cpCircleShapeNew(sharedBody(), radius, PhysicsHelper::point2cpv(offset));
    return initSolid(Type::CIRCLE, circle, material);
}

float PhysicsShapeCircle::calculateArea(float radius) {
    // The inner radius of 0 makes this a full disc instead of a ring.
    return PhysicsHelper::cpfloat2float(cpAreaForCircle(0, radius));
}

float PhysicsShapeCircle::calculateMoment(float mass, float radius, const Vec2& offset) {
    // An offset adds its squared length times the mass: mass 2, radius 10 and offset (3, 4) give 2
    // * (50 + 25) = 150.
    return momentOrInfinity(mass, cpMomentForCircle(mass, 0, radius, PhysicsHelper::point2cpv(offset)));
}

float PhysicsShapeCircle::getRadius() const {
    return PhysicsHelper::cpfloat2float(cpCircleShapeGetRadius(_cpShapes.front()));
}

Vec2 PhysicsShapeCircle::getOffset() {
    return PhysicsHelper::cpv2point(cpCircleShapeGetOffset(_cpShapes.front()));
}

void PhysicsShapeCircle::updateScale() {
    cpShape* circle = _cpShapes.front();
    // The factor multiplies the present radius and offset, so it has to be the change since the
    // last call, not the total scale: a radius of 10 that meets a factor of 2 twice becomes 40.
    // The absolute value keeps the radius positive when the scale is mirrored.
    const cpFloat factor = std::abs(scaleFactor().a);
    cpCircleShapeSetOffset(circle, cpvmult(cpCircleShapeGetOffset(circle), factor));
    cpCircleShapeSetRadius(circle, cpCircleShapeGetRadius(circle) * factor);
    PhysicsShape::updateScale();
}

// Polygon

PhysicsShapePolygon* PhysicsShapePolygon::create(const Vec2* points, int count,
                                                 const PhysicsMaterial& material, const Vec2& offset,
                                                 float radius) {
    auto* shape = new PhysicsShapePolygon;
    return finishCreate(shape, shape->init(points, count, material, offset, radius));
}

bool PhysicsShapePolygon::init(const Vec2* points, int count, const PhysicsMaterial& material,
                               const Vec2& offset, float radius) {
    // Chipmunk needs at least one point to build a hull, so an empty list fails before the points
    // are read.
    if (count <= 0)
        return false;
    // Chipmunk copies the points, so the temporary array may go afterwards. It keeps just their
    // convex hull, so the polygon can end up with fewer corners than count. The offset is baked
    // into the corners here.
    cpShape* polygon = cpPolyShapeNew(sharedBody(), count, PhysicsHelper::points2cpvs(points, count).data(),
                                      cpTransformTranslate(PhysicsHelper::point2cpv(offset)), radius);
    return initSolid(Type::POLYGON, polygon, material);
}

float PhysicsShapePolygon::calculateArea(const Vec2* points, int count) {
    // The sign follows the winding: a 2 by 3 rectangle gives 6 if its points run
    // counter-clockwise, and -6 if they run clockwise.
    return polygonArea(PhysicsHelper::points2cpvs(points, count), 0);
}

float PhysicsShapePolygon::calculateMoment(float mass, const Vec2* points, int count, const Vec2& offset,
                                           float radius) {
    return polygonMoment(mass, PhysicsHelper::points2cpvs(points, count), PhysicsHelper::point2cpv(offset),
                         radius);
}

float PhysicsShapePolygon::calculateArea() {
    return polygonArea(vertices(), cpPolyShapeGetRadius(_cpShapes.front()));
}

float PhysicsShapePolygon::calculateDefaultMoment() {
    // The corners already include the offset, so passing it again would count it twice.
    return polygonMoment(_mass, vertices(), cpvzero, cpPolyShapeGetRadius(_cpShapes.front()));
}

int PhysicsShapePolygon::getPointsCount() const {
    return cpPolyShapeGetCount(_cpShapes.front());
}

Vec2 PhysicsShapePolygon::getPoint(int i) const {
    // The index must lie between 0 and getPointsCount() - 1.
    return PhysicsHelper::cpv2point(cpPolyShapeGetVert(_cpShapes.front(), i));
}

// The caller provides room for getPointsCount() points, which may differ from the number given to
// create.
void PhysicsShapePolygon::getPoints(Vec2* outPoints) const {
    PhysicsHelper::cpvs2points(vertices().data(), outPoints, getPointsCount());
}

std::vector<cpVect> PhysicsShapePolygon::vertices() const {
    std::vector<cpVect> result;
    for (int i = 0; i < getPointsCount(); ++i)
        result.push_back(cpPolyShapeGetVert(_cpShapes.front(), i));
    return result;
}

void PhysicsShapePolygon::updateScale() {
    const cpTransform factor = scaleFactor();
    std::vector<cpVect> scaled = vertices();
    for (cpVect& vertex : scaled)
        vertex = cpTransformPoint(factor, vertex);
    // Two mirrored axes amount to a half turn and keep the winding, hence the product: factors -1
    // and 1 reverse the list, -1 and -1 do not.
    if (factor.a * factor.d < 0) // a mirror turns the winding round
        std::ranges::reverse(scaled);
    // This call takes the corners as they are and computes no new hull, so they must already be
    // convex and counter-clockwise. It leaves the polygon's radius unscaled.
    cpPolyShapeSetVertsRaw(_cpShapes.front(), getPointsCount(), scaled.data());
    PhysicsShape::updateScale();
}

// Box

PhysicsShapeBox* PhysicsShapeBox::create(const Size& size, const PhysicsMaterial& material,
                                         const Vec2& offset, float radius) {
    auto* shape = new PhysicsShapeBox;
    return finishCreate(shape, shape->init(size, material, offset, radius));
}

bool PhysicsShapeBox::init(const Size& size, const PhysicsMaterial& material, const Vec2& offset,
                           float radius) {
    const float x = size.width / 2;
    const float y = size.height / 2;
    // A size of 10 by 4 gives corners at x = -5 and 5, y = -2 and 2. Their order is free, because
    // Chipmunk builds the hull from them.
    const Vec2 corners[] = {{-x, -y}, {-x, y}, {x, y}, {x, -y}};
    if (!PhysicsShapePolygon::init(corners, std::size(corners), material, offset, radius))
        return false;
    // The polygon's init has passed Type::POLYGON to initSolid, so the box type can only be set
    // after it.
    _type = Type::BOX;
    return true;
}

Size PhysicsShapeBox::getSize() const {
    // Chipmunk reorders the corners, and keeps only two of a box without height.
    const std::vector<cpVect> corners = vertices();
    const auto [left, right] = std::ranges::minmax(corners, {}, &cpVect::x);
    const auto [bottom, top] = std::ranges::minmax(corners, {}, &cpVect::y);
    // Taking differences cancels the offset: corners from x = -2 to 8 still give a width of 10.
    // The radius is not included.
    return PhysicsHelper::cpv2size({right.x - left.x, top.y - bottom.y});
}

} // namespace engine
