/*
 * Gathers the lines that Bullet asks for as coloured vertices, then uploads them and queues one
 * command for the renderer. The callbacks set in init() switch the depth test on just before that
 * command is drawn and restore the former setting afterwards.
 */
#include "engine/physics3d/Physics3DDebugDrawer.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/physics3d/Physics3D.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/Renderer.h"

namespace engine {

void Physics3DDebugDrawer::init() {
    constexpr std::size_t FIRST_CAPACITY = 512;
    _vertices.init();
    _vertices.reserve(FIRST_CAPACITY);
    _command.setPrimitiveType(backend::PrimitiveType::LINE);
    _command.setBeforeCallback([this] { onBeforeDraw(); });
    _command.setAfterCallback([this] { onAfterDraw(); });
}

void Physics3DDebugDrawer::drawLine(const btVector3& from, const btVector3& to, const btVector3& color) {
    // Two vertices make one line of the LINE primitive. Alpha is fixed at 1.
    for (const btVector3& end : {from, to})
        _vertices.add(convertbtVector3ToVec3(end), {color.x(), color.y(), color.z(), 1});
}

void Physics3DDebugDrawer::drawContactPoint(const btVector3& pointOnB, const btVector3& normalOnB,
                                            float distance, int, const btVector3& color) {
    // The line is as long as the distance when the normal has length 1; a distance of -0.1 draws
    // it 0.1 long against the normal.
    drawLine(pointOnB, pointOnB + normalOnB * distance, color);
}

void Physics3DDebugDrawer::reportErrorWarning(const char* text) {
    log("%s", text);
}

void Physics3DDebugDrawer::draw(Renderer* renderer) {
    if (!_vertices.upload(Director::getInstance()->getMatrix(PROJECTION_STACK)))
        return;
    _command.init(0, Mat4::IDENTITY, 0);
    _vertices.setUp(_command, BlendFunc::DISABLE);
    _command.setVertexDrawInfo(0, _vertices.size());
    // The renderer receives a pointer to the member, so the drawer has to outlive the drawing.
    renderer->addCommand(&_command);
}

void Physics3DDebugDrawer::onBeforeDraw() {
    Renderer* renderer = Director::getInstance()->getRenderer();
    _savedDepthTest = renderer->getDepthTest();
    renderer->setDepthTest(true);
}

void Physics3DDebugDrawer::onAfterDraw() {
    Director::getInstance()->getRenderer()->setDepthTest(_savedDepthTest);
}

} // namespace engine
