#pragma once

#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/CustomCommand.h"
#include "engine/renderer/DebugVertices.h"

#include <recastnavigation/DebugDraw.h>

#include <optional>
#include <vector>

namespace engine {

class Renderer;

/// Collects the batches in which Recast draws navigation data, and queues a command for each of them that is
/// made of lines or triangles.
class NavMeshDebugDraw : public duDebugDraw {
public:
    using V3F_C4F = DebugVertices::Vertex;

    NavMeshDebugDraw();

    static Vec4 getColor(unsigned int color);
    /// Points stand for what is not drawn.
    static backend::PrimitiveType getPrimitiveType(duDebugDrawPrimitives kind);

    void depthMask(bool state) override { _depthMask = state; }
    void texture(bool) override {}
    void begin(duDebugDrawPrimitives kind, float size = 1) override;
    void vertex(const float* position, unsigned int color) override;
    void vertex(float x, float y, float z, unsigned int color) override;
    /// Textured vertices are left out.
    void vertex(const float* position, unsigned int color, const float* uv) override;
    void vertex(float, float, float, unsigned int, float, float) override {}
    void end() override;

    void clear();
    /// The director's projection has to be the camera's view-projection.
    void draw(Renderer* renderer);

private:
    struct Primitive {
        backend::PrimitiveType type;
        bool depthMask;
        std::size_t start;
        std::size_t end;
        float size;
    };

    struct RendererState {
        bool depthTest;
        backend::CompareFunction depthCompareFunction;
        backend::CullMode cullMode;
        backend::Winding winding;
        bool depthWrite;
    };

    void queueBatches(Renderer* renderer);
    void initCustomCommand(CustomCommand& command) const;
    void onBeforeVisitCmd();
    void onAfterVisitCmd();
    static void onBeforeEachCommand(bool depthMask);

    DebugVertices _vertices{backend::BufferUsage::STATIC};
    std::vector<Primitive> _batches;
    std::optional<Primitive> _openBatch;
    bool _depthMask = true;

    std::vector<CustomCommand> _commands;
    CallbackCommand _beforeCommand;
    CallbackCommand _afterCommand;
    RendererState _saved{};
};

} // namespace engine
