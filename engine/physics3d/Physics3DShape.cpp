/*
 * Wraps a Bullet shape and works out its kind afresh on each request.
 */
#include "engine/physics3d/Physics3DShape.h"

namespace engine {

Physics3DShape* Physics3DShape::create(std::unique_ptr<btCollisionShape> shape) {
    return shape ? finishCreate(new Physics3DShape(std::move(shape)), true) : nullptr;
}

Physics3DShape::ShapeType Physics3DShape::getShapeType() const {
    // Bullet counts terrain as neither convex nor compound, so without this test it would come out
    // as MESH.
    if (_shape->getShapeType() == TERRAIN_SHAPE_PROXYTYPE)
        return ShapeType::HEIGHT_FIELD;
    if (_shape->isConvex())
        return ShapeType::CONVEX;
    return _shape->isCompound() ? ShapeType::COMPOUND : ShapeType::MESH;
}

} // namespace engine
