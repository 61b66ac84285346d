/*
 * Asks the physics space which shapes a ray, a rectangle or a point meets. The queries that take a
 * callback pack it with the world and the caller's data on the stack, and runQuery brings pending
 * bodies in before Chipmunk searches. Chipmunk answers through plain functions, which unpack that
 * record from a void pointer and turn the cpShape into its PhysicsShape. The two lookups that
 * return shapes directly skip runQuery, so they search the space as it stands.
 */
#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {

// Relies on the user data of the Chipmunk shape pointing to its PhysicsShape. Where a PhysicsShape
// has several Chipmunk parts, a query can yield the same wrapper once per part.
PhysicsShape* wrapperOf(const cpShape* shape) {
    auto* physicsShape = static_cast<PhysicsShape*>(cpShapeGetUserData(shape));
    ENGINE_ASSERT(physicsShape != nullptr, "physicsShape != nullptr");
    return physicsShape;
}

/// Chipmunk cannot end a query early, so the shapes that come after a false answer are passed over.
template <class Callback>
struct CallbackInfo {
    template <class Found>
    void report(Found& found) {
        // The test of continues comes first, so if the second of five hits answers false, the last
        // three never reach the callback.
        continues = continues && callback(world, found, data);
    }

    PhysicsWorld& world;
    Callback callback;
    void* data;
    bool continues = true;
};

using ShapeCallbackInfo = CallbackInfo<PhysicsQueryCallbackFunc>;

// Carries the ends of the ray along, because Chipmunk hands its callback just the point, the
// normal and the fraction.
struct RayCastCallbackInfo : CallbackInfo<PhysicsRayCastCallbackFunc> {
    Vec2 start;
    Vec2 end;
};

// Hits come in the order in which Chipmunk finds them, not sorted by distance. The fraction runs
// from 0 at the start to 1 at the end: on a ray from (0, 0) to (100, 0), a hit at x = 25 has 0.25.
void rayCastCallbackFunc(cpShape* shape, cpVect point, cpVect normal, cpFloat fraction, void* data) {
    auto* info = static_cast<RayCastCallbackInfo*>(data);
    const PhysicsRayCastInfo hit{wrapperOf(shape),
                                 info->start,
                                 info->end,
                                 PhysicsHelper::cpv2point(point),
                                 PhysicsHelper::cpv2point(normal),
                                 PhysicsHelper::cpfloat2float(fraction),
                                 nullptr};
    info->report(hit);
}

void queryRectCallbackFunc(cpShape* shape, void* info) {
    static_cast<ShapeCallbackInfo*>(info)->report(*wrapperOf(shape));
}

void queryPointFunc(cpShape* shape, cpVect, cpFloat, cpVect, void* info) {
    queryRectCallbackFunc(shape, info);
}

void getShapesAtPointFunc(cpShape* shape, cpVect, cpFloat, cpVect, void* shapes) {
    static_cast<Vector<PhysicsShape*>*>(shapes)->pushBack(wrapperOf(shape));
}

} // namespace

template <class Query>
void PhysicsWorld::runQuery(bool hasCallback, Query query) {
    ENGINE_ASSERT(hasCallback, "func shouldn't be nullptr");
    // Bodies wait in a queue after addBody, so without this step a query would miss those added
    // since the last update. In a locked world updateBodies returns at once, so a query made from
    // inside a callback still misses them.
    if (hasPendingBodies())
        updateBodies();
    whileLocked(query);
}

void PhysicsWorld::rayCast(const PhysicsRayCastCallbackFunc& func, const Vec2& start, const Vec2& end,
                           void* data) {
    RayCastCallbackInfo info{{*this, func, data}, start, end};
    runQuery(func != nullptr, [&] {
        cpSpaceSegmentQuery(_space, PhysicsHelper::point2cpv(info.start), PhysicsHelper::point2cpv(info.end),
                            0, CP_SHAPE_FILTER_ALL, rayCastCallbackFunc, &info);
    });
}

void PhysicsWorld::queryRect(const PhysicsQueryCallbackFunc& func, const Rect& rect, void* data) {
    ShapeCallbackInfo info{*this, func, data};
    runQuery(func != nullptr, [&] {
        // Chipmunk compares bounding boxes here, so a shape can be reported although its outline
        // stays clear of the rectangle.
        cpSpaceBBQuery(_space, PhysicsHelper::rect2cpbb(rect), CP_SHAPE_FILTER_ALL, queryRectCallbackFunc,
                       &info);
    });
}

void PhysicsWorld::queryPoint(const PhysicsQueryCallbackFunc& func, const Vec2& point, void* data) {
    ShapeCallbackInfo info{*this, func, data};
    runQuery(func != nullptr, [&] {
        cpSpacePointQuery(_space, PhysicsHelper::point2cpv(point), 0, CP_SHAPE_FILTER_ALL, queryPointFunc,
                          &info);
    });
}

Vector<PhysicsShape*> PhysicsWorld::getShapes(const Vec2& point) const {
    Vector<PhysicsShape*> shapes;
    // A greatest distance of 0 leaves just the shapes that have the point inside them.
    cpSpacePointQuery(_space, PhysicsHelper::point2cpv(point), 0, CP_SHAPE_FILTER_ALL, getShapesAtPointFunc,
                      &shapes);
    return shapes;
}

// Where shapes overlap, the one with the lowest signed distance wins, which is the one that the
// point lies deepest in: 15 inside one outline beats 10 inside another. Chipmunk passes over
// sensors in this search, though getShapes reports them.
PhysicsShape* PhysicsWorld::getShape(const Vec2& point) const {
    const cpShape* shape =
        cpSpacePointQueryNearest(_space, PhysicsHelper::point2cpv(point), 0, CP_SHAPE_FILTER_ALL, nullptr);
    return shape ? wrapperOf(shape) : nullptr;
}

} // namespace engine
