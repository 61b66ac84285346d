#pragma once

#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/DebugVertices.h"

#include <LinearMath/btIDebugDraw.h>

namespace engine {

class Renderer;

/// Collects the lines in which Bullet draws its world, and queues them as one command.
class Physics3DDebugDrawer : public btIDebugDraw {
public:
    using V3F_V4F = DebugVertices::Vertex;

    Physics3DDebugDrawer() { init(); }
    void init();

    using btIDebugDraw::drawLine;
    void drawLine(const btVector3& from, const btVector3& to, const btVector3& color) override;
    void drawContactPoint(const btVector3& pointOnB, const btVector3& normalOnB, float distance, int lifeTime,
                          const btVector3& color) override;
    void reportErrorWarning(const char* text) override;
    void draw3dText(const btVector3&, const char*) override {}
    void setDebugMode(int mode) override { _debugMode = mode; }
    int getDebugMode() const override { return _debugMode; }

    void clear() { _vertices.clear(); }
    /// The director's projection has to be the camera's view-projection.
    void draw(Renderer* renderer);

private:
    void onBeforeDraw();
    void onAfterDraw();

    DebugVertices _vertices{backend::BufferUsage::DYNAMIC};
    CustomCommand _command;
    int _debugMode = DBG_DrawWireframe | DBG_DrawConstraints | DBG_DrawConstraintLimits;
    bool _savedDepthTest = false;
};

} // namespace engine
