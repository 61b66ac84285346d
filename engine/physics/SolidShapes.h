/*
 * Declares the filled shapes: a disc, a convex polygon and a box that is a polygon with corners
 * derived from a size. Objects come from the static create functions, since the constructors and
 * init are protected. The static area and moment functions work on plain numbers and need no
 * shape, while the overrides without parameters feed them or their helpers with the shape's
 * current geometry.
 */
#pragma once

#include "engine/physics/PhysicsShape.h"

namespace engine {

/// A disc. It can be scaled only by the same factor on both axes.
class PhysicsShapeCircle : public PhysicsShape {
public:
    static PhysicsShapeCircle* create(float radius,
                                      const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                      const Vec2& offset = Vec2::ZERO);
    static float calculateArea(float radius);
    static float calculateMoment(float mass, float radius, const Vec2& offset = Vec2::ZERO);

    float getRadius() const;
    Vec2 getOffset() override;
    float calculateArea() override { return calculateArea(getRadius()); }
    // The offset is passed on, so the moment is taken about the origin that the offset is measured
    // from, not about the disc's own centre.
    float calculateDefaultMoment() override { return calculateMoment(_mass, getRadius(), getOffset()); }

protected:
    PhysicsShapeCircle() = default;
    bool init(float radius, const PhysicsMaterial& material, const Vec2& offset);
    void updateScale() override;
};

/// The convex hull of at least one point, thickened by a radius.
class PhysicsShapePolygon : public PhysicsShape {
public:
    static PhysicsShapePolygon* create(const Vec2* points, int count,
                                       const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                       const Vec2& offset = Vec2::ZERO, float radius = 0);
    // Takes no radius, unlike the member version: for a square of side 10 with radius 1 this gives
    // 100, the member about 143.14.
    static float calculateArea(const Vec2* points, int count);
    static float calculateMoment(float mass, const Vec2* points, int count, const Vec2& offset = Vec2::ZERO,
                                 float radius = 0);

    /// The corners include the offset and run counter-clockwise, in whatever order they were given.
    int getPointsCount() const;
    Vec2 getPoint(int i) const;
    void getPoints(Vec2* outPoints) const;

    Vec2 getCenter() override { return centerOf(vertices()); }
    float calculateArea() override;
    float calculateDefaultMoment() override;

protected:
    PhysicsShapePolygon() = default;
    bool init(const Vec2* points, int count, const PhysicsMaterial& material, const Vec2& offset,
              float radius);
    void updateScale() override;
    std::vector<cpVect> vertices() const;
};

// A box keeps no size of its own; getSize derives it from the corners. The radius lies outside the
// size, so a width of 10 with radius 1 covers 12.
class PhysicsShapeBox : public PhysicsShapePolygon {
public:
    static PhysicsShapeBox* create(const Size& size,
                                   const PhysicsMaterial& material = PHYSICSSHAPE_MATERIAL_DEFAULT,
                                   const Vec2& offset = Vec2::ZERO, float radius = 0);

    Size getSize() const;
    // The offset is already part of the corners, so it is recovered as their centre: a width of 10
    // at offset 3 spans x = -2 to 8, with its middle at 3.
    Vec2 getOffset() override { return getCenter(); }

protected:
    PhysicsShapeBox() = default;
    bool init(const Size& size, const PhysicsMaterial& material, const Vec2& offset, float radius);
};

} // namespace engine
