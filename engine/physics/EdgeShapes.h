/*
 * Declares the shapes that consist of line segments and share one way of being built, read back
 * and scaled. Each kind differs in the points and the type that it hands to initEdge(); the type
 * alone then decides whether the row is closed. Objects come from the static create() functions,
 * as constructors and init() are protected.
 */
#pragma once

#include "engine/physics/PhysicsShape.h"

namespace engine {

/// Line segments through a row of points: no area, infinite mass. The border reaches to both sides of them.
class PhysicsShapeEdge : public PhysicsShape {
public:
    static constexpr float DEFAULT_BORDER = 1;

    /// A shape with too few points for a segment has none.
    int getPointsCount() const { return static_cast<int>(vertices().size()); }
    // The caller provides room for getPointsCount() points. They come in the order in which they
    // were given, with the present scale applied.
    void getPoints(Vec2* outPoints) const;
    Vec2 getCenter() override { return centerOf(vertices()); }

protected:
    PhysicsShapeEdge() = default;
    // False if Chipmunk yields no segment; those added before the failure stay in the shape. For
    // count points it makes count segments if the type is closed, otherwise one fewer.
    bool initEdge(Type type, const Vec2* points, int count, const PhysicsMaterial& material, float border);
    void updateScale() override;

private:
    // A new closed kind has to be named here, or its last side is left out and vertices() reports
    // one point too many.
    bool isClosed() const { return _type == Type::EDGEPOLYGON || _type == Type::EDGEBOX; }
    // Built anew at each call, so a loop should keep the result instead of asking again for each
    // point.
    std::vector<cpVect> vertices() const;
};

class PhysicsShapeEdgeSegment : public PhysicsShapeEdge {
public:
    static PhysicsShapeEdgeSegment* create(const Vec2& a, const Vec2& b,
                                           const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                           float border = DEFAULT_BORDER);

    Vec2 getPointA() const;
    Vec2 getPointB() const;

protected:
    PhysicsShapeEdgeSegment() = default;
    bool init(const Vec2& a, const Vec2& b, const PhysicsMaterial& material, float border);
};

/// The last point is joined to the first.
class PhysicsShapeEdgePolygon : public PhysicsShapeEdge {
public:
    static PhysicsShapeEdgePolygon* create(const Vec2* points, int count,
                                           const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                           float border = DEFAULT_BORDER);

protected:
    PhysicsShapeEdgePolygon() = default;
    bool init(const Vec2* points, int count, const PhysicsMaterial& material, float border) {
        return initEdge(Type::EDGEPOLYGON, points, count, material, border);
    }
};

// Has a type of its own although it is an edge polygon by inheritance, so a test for EDGEPOLYGON
// alone does not find it.
class PhysicsShapeEdgeBox : public PhysicsShapeEdgePolygon {
public:
    static PhysicsShapeEdgeBox* create(const Size& size,
                                       const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                       float border = DEFAULT_BORDER, const Vec2& offset = Vec2::ZERO);

    // The offset is not stored. The corners lie evenly around it, so their center gives it back.
    Vec2 getOffset() override { return getCenter(); }

protected:
    PhysicsShapeEdgeBox() = default;
    bool init(const Size& size, const PhysicsMaterial& material, float border, const Vec2& offset);
};

class PhysicsShapeEdgeChain : public PhysicsShapeEdge {
public:
    static PhysicsShapeEdgeChain* create(const Vec2* points, int count,
                                         const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                         float border = DEFAULT_BORDER);

protected:
    PhysicsShapeEdgeChain() = default;
    // Passes the points on as they are; to close a chain, the caller repeats the first point at
    // the end.
    bool init(const Vec2* points, int count, const PhysicsMaterial& material, float border) {
        return initEdge(Type::EDGECHAIN, points, count, material, border);
    }
};

} // namespace engine
