/*
 * Draws the contents of the space for debugging. debugDraw() hands Chipmunk a table of drawing
 * functions and colours, and Chipmunk calls them back for the shapes, joints and contact points
 * that the mask selects. The DrawNode travels through as the untyped data pointer, which each
 * drawing function casts back. The node is made on the first drawing, refilled on later ones, and
 * dropped when the mask returns to none.
 */
#include "engine/director/Director.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"

#include <chipmunk/chipmunk_structs.h>

namespace engine {

namespace {

constexpr float LINE_WIDTH = 2;
constexpr float BORDER_WIDTH = 1;
constexpr float THIN_SEGMENT_RADIUS = 1;
constexpr float DOT_RADIUS = 2;
// Twelve corners put one every 30 degrees.
constexpr int CIRCLE_CORNERS = 12;

constexpr cpSpaceDebugColor RGBAColor(float r, float g, float b, float a) {
    return {r, g, b, a};
}

constexpr cpSpaceDebugColor LAColor(float luminance, float a) {
    return {luminance, luminance, luminance, a};
}

constexpr float FILL_ALPHA = 0.3f;
constexpr cpSpaceDebugColor SENSOR_FILL = LAColor(1, FILL_ALPHA);
constexpr cpSpaceDebugColor SLEEPING_FILL = LAColor(0.2f, FILL_ALPHA);
constexpr cpSpaceDebugColor IDLE_FILL = LAColor(0.66f, FILL_ALPHA);
constexpr cpSpaceDebugColor STATIC_FILL = RGBAColor(0.15f, 0, 0, FILL_ALPHA);
constexpr cpSpaceDebugColor MOVING_FILL = RGBAColor(0.75f, 0, 0, FILL_ALPHA);
constexpr cpSpaceDebugColor OUTLINE = RGBAColor(1, 0, 0, 1);
constexpr cpSpaceDebugColor CONSTRAINT = RGBAColor(0, 0.75f, 0, 1);
constexpr cpSpaceDebugColor COLLISION_POINT = RGBAColor(0, 0, 1, 1);

Color4F toColor(cpSpaceDebugColor color) {
    return {color.r, color.g, color.b, color.a};
}

// The unnamed number is the rounding radius of the polygon, which is not drawn, so a rounded shape
// looks smaller than it collides. The last argument must be the DrawNode set as data in
// debugDraw().
void DrawPolygon(int count, const cpVect* vertices, cpFloat, cpSpaceDebugColor outline,
                 cpSpaceDebugColor fill, void* node) {
    std::vector<Vec2> points(count);
    PhysicsHelper::cpvs2points(vertices, points.data(), count);
    static_cast<DrawNode*>(node)->drawPolygon(points.data(), count, toColor(fill), BORDER_WIDTH,
                                              toColor(outline));
}

// Approximates the circle by a polygon: corner 0 lies at angle 0, and corner 3 at 2π · 3 / 12, a
// quarter turn further. The circle's own angle is ignored, so its spin does not show.
void DrawCircle(cpVect center, cpFloat, cpFloat radius, cpSpaceDebugColor outline, cpSpaceDebugColor fill,
                void* node) {
    cpVect corners[CIRCLE_CORNERS];
    for (int i = 0; i < CIRCLE_CORNERS; ++i)
        corners[i] = cpvadd(center, cpvmult(cpvforangle(2 * std::numbers::pi * i / CIRCLE_CORNERS), radius));
    DrawPolygon(CIRCLE_CORNERS, corners, 0, outline, fill, node);
}

// A radius of 0 would leave nothing to see, so such a segment gets THIN_SEGMENT_RADIUS. The line
// takes the outline colour, and the fill goes unused.
void DrawFatSegment(cpVect a, cpVect b, cpFloat radius, cpSpaceDebugColor outline, cpSpaceDebugColor,
                    void* node) {
    static_cast<DrawNode*>(node)->drawSegment(
        PhysicsHelper::cpv2point(a), PhysicsHelper::cpv2point(b),
        radius == 0 ? THIN_SEGMENT_RADIUS : PhysicsHelper::cpfloat2float(radius), toColor(outline));
}

void DrawSegment(cpVect a, cpVect b, cpSpaceDebugColor color, void* node) {
    DrawFatSegment(a, b, 0, color, color, node);
}

// The size that Chipmunk suggests is ignored in favour of DOT_RADIUS.
void DrawDot(cpFloat, cpVect point, cpSpaceDebugColor color, void* node) {
    static_cast<DrawNode*>(node)->drawDot(PhysicsHelper::cpv2point(point), DOT_RADIUS, toColor(color));
}

// The first match wins, so a sensor keeps its colour even on a sleeping body. Whatever is left and
// not static counts as moving, kinematic bodies included.
cpSpaceDebugColor ColorForShape(cpShape* shape, void*) {
    cpBody* body = cpShapeGetBody(shape);
    if (cpShapeGetSensor(shape))
        return SENSOR_FILL;
    if (cpBodyIsSleeping(body))
        return SLEEPING_FILL;
    // Idle time is read straight from the body's struct, which is what chipmunk_structs.h is
    // included for.
    if (body->sleeping.idleTime > cpSpaceGetSleepTimeThreshold(cpShapeGetSpace(shape)))
        return IDLE_FILL;
    return cpBodyGetType(body) == CP_BODY_TYPE_STATIC ? STATIC_FILL : MOVING_FILL;
}

} // namespace

void PhysicsWorld::setDebugDrawMask(int mask) {
    // The node leaves its parent before the reference goes, otherwise the parent would go on
    // showing the last drawing. A later mask gets a fresh node.
    if (mask == DEBUGDRAW_NONE && _debugDrawNode) {
        _debugDrawNode->removeFromParent();
        _debugDrawNode = nullptr;
    }
    _debugDrawMask = mask;
}

void PhysicsWorld::debugDraw() {
    if (!_debugDrawNode) {
        _debugDrawNode = DrawNode::create(LINE_WIDTH);
        // A failed creation skips this drawing only, and the next update tries again.
        if (!_debugDrawNode)
            return;
        _debugDrawNode->setIsolated(true);
        Scene* running = Director::getInstance()->getRunningScene();
        (running ? running : _scene)->addChild(_debugDrawNode);
    }

    // The cast relies on the DEBUGDRAW constants having the same bits as Chipmunk's flags: 1 for
    // shapes, 2 for constraints, 4 for collision points. Other bits are cut off, so a mask of 9
    // draws shapes alone.
    cpSpaceDebugDrawOptions options{.drawCircle = DrawCircle,
                                    .drawSegment = DrawSegment,
                                    .drawFatSegment = DrawFatSegment,
                                    .drawPolygon = DrawPolygon,
                                    .drawDot = DrawDot,
                                    .flags =
                                        static_cast<cpSpaceDebugDrawFlags>(_debugDrawMask & DEBUGDRAW_ALL),
                                    .shapeOutlineColor = OUTLINE,
                                    .colorForShape = ColorForShape,
                                    .constraintColor = CONSTRAINT,
                                    .collisionPointColor = COLLISION_POINT,
                                    .data = _debugDrawNode.get()};
    // The node keeps what it was given, so without this each drawing would pile up on the ones
    // before.
    _debugDrawNode->clear();
    cpSpaceDebugDraw(_space, &options);
}

} // namespace engine
