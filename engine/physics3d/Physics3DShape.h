#pragma once

#include "engine/base/Ref.h"

#include <BulletCollision/CollisionShapes/btCollisionShape.h>

#include <memory>

namespace engine {

/// Owns a collision shape of Bullet's, which several objects can share. What that shape only points to
/// (triangles, heights, child shapes) the caller keeps alive.
class Physics3DShape : public Ref {
public:
    enum class ShapeType { CONVEX, COMPOUND, MESH = 6, HEIGHT_FIELD = 7 };

    /// Null without a shape.
    static Physics3DShape* create(std::unique_ptr<btCollisionShape> shape);

    virtual ShapeType getShapeType() const;
    btCollisionShape* getbtShape() const { return _shape.get(); }

protected:
    explicit Physics3DShape(std::unique_ptr<btCollisionShape> shape) : _shape(std::move(shape)) {}

private:
    std::unique_ptr<btCollisionShape> _shape;
};

} // namespace engine
