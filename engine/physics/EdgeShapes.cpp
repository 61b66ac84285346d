/*
 * Builds shapes out of Chipmunk segments, one for each pair of neighbouring points. The create()
 * functions lead through init() to initEdge(), which sets the type, adds the segments and makes
 * the mass infinite. No points are stored beside the segments: vertices() reads them back, so the
 * getters follow a change of scale.
 */
#include "engine/physics/EdgeShapes.h"

#include <chipmunk/chipmunk_unsafe.h>

namespace engine {

bool PhysicsShapeEdge::initEdge(Type type, const Vec2* points, int count, const PhysicsMaterial& material,
                                float border) {
    // Must come before isClosed(), which reads it.
    _type = type;
    // Four points give 4 segments when closed and 3 when open. The modulo below matters only to
    // the closed kind, where it leads from point 3 back to point 0. An open shape of one point
    // gets no segment and still succeeds.
    const int segments = isClosed() ? count : count - 1;
    for (int i = 0; i < segments; ++i) {
        cpShape* segment = cpSegmentShapeNew(sharedBody(), PhysicsHelper::point2cpv(points[i]),
                                             PhysicsHelper::point2cpv(points[(i + 1) % count]), border);
        if (!segment)
            return false;
        addShape(segment);
    }
    _mass = _moment = PHYSICS_INFINITY;
    setMaterial(material);
    return true;
}

// Takes the start of each segment, which is enough for a closed shape, as its last segment ends
// where the first begins. An open one needs the end of its last segment too: 2 segments give 2
// starts and 1 end, the 3 points it was made from.
std::vector<cpVect> PhysicsShapeEdge::vertices() const {
    std::vector<cpVect> result;
    for (const cpShape* segment : _cpShapes)
        result.push_back(cpSegmentShapeGetA(segment));
    if (!isClosed() && !_cpShapes.empty())
        result.push_back(cpSegmentShapeGetB(_cpShapes.back()));
    return result;
}

void PhysicsShapeEdge::getPoints(Vec2* outPoints) const {
    // Writes as many points as getPointsCount() tells, with no check of the room in outPoints.
    std::ranges::transform(vertices(), outPoints, PhysicsHelper::cpv2point);
}

void PhysicsShapeEdge::updateScale() {
    // Applied to endpoints that earlier calls have already scaled, so it has to be the change
    // since then and not the whole scale.
    const cpTransform factor = scaleFactor();
    for (cpShape* segment : _cpShapes)
        cpSegmentShapeSetEndpoints(segment, cpTransformPoint(factor, cpSegmentShapeGetA(segment)),
                                   cpTransformPoint(factor, cpSegmentShapeGetB(segment)));
    PhysicsShape::updateScale();
}

PhysicsShapeEdgeSegment* PhysicsShapeEdgeSegment::create(const Vec2& a, const Vec2& b,
                                                         const PhysicsMaterial& material, float border) {
    auto* shape = new PhysicsShapeEdgeSegment;
    return finishCreate(shape, shape->init(a, b, material, border));
}

bool PhysicsShapeEdgeSegment::init(const Vec2& a, const Vec2& b, const PhysicsMaterial& material,
                                   float border) {
    const Vec2 ends[] = {a, b};
    return initEdge(Type::EDGESEGMENT, ends, std::size(ends), material, border);
}

Vec2 PhysicsShapeEdgeSegment::getPointA() const {
    // Two ends make exactly one segment, so front() is the whole shape here and in getPointB().
    return PhysicsHelper::cpv2point(cpSegmentShapeGetA(_cpShapes.front()));
}

Vec2 PhysicsShapeEdgeSegment::getPointB() const {
    return PhysicsHelper::cpv2point(cpSegmentShapeGetB(_cpShapes.front()));
}

PhysicsShapeEdgePolygon* PhysicsShapeEdgePolygon::create(const Vec2* points, int count,
                                                         const PhysicsMaterial& material, float border) {
    auto* shape = new PhysicsShapeEdgePolygon;
    return finishCreate(shape, shape->init(points, count, material, border));
}

PhysicsShapeEdgeBox* PhysicsShapeEdgeBox::create(const Size& size, const PhysicsMaterial& material,
                                                 float border, const Vec2& offset) {
    auto* shape = new PhysicsShapeEdgeBox;
    return finishCreate(shape, shape->init(size, material, border, offset));
}

bool PhysicsShapeEdgeBox::init(const Size& size, const PhysicsMaterial& material, float border,
                               const Vec2& offset) {
    const float x = size.width / 2;
    const float y = size.height / 2;
    // The corners go around the box, so that each neighbouring pair is a side. A size of 10 by 4
    // with offset (1, 0) gives (-4, -2), (6, -2), (6, 2) and (-4, 2).
    const Vec2 corners[] = {offset + Vec2(-x, -y), offset + Vec2(x, -y), offset + Vec2(x, y),
                            offset + Vec2(-x, y)};
    return initEdge(Type::EDGEBOX, corners, std::size(corners), material, border);
}

PhysicsShapeEdgeChain* PhysicsShapeEdgeChain::create(const Vec2* points, int count,
                                                     const PhysicsMaterial& material, float border) {
    auto* shape = new PhysicsShapeEdgeChain;
    return finishCreate(shape, shape->init(points, count, material, border));
}

} // namespace engine
