#pragma once

#include "engine/renderer/PipelineDescriptor.h"

namespace engine {

class Mat4;

/// A piece of work that a node hands to the renderer while it is visited. The renderer keeps a pointer only:
/// the command stays alive and unchanged until the frame is rendered.
class RenderCommand {
public:
    enum class Type {
        UNKNOWN_COMMAND = 0,
        CUSTOM_COMMAND = 2,
        GROUP_COMMAND = 3,
        MESH_COMMAND = 4,
        TRIANGLES_COMMAND = 5,
        CALLBACK_COMMAND = 6,
        CAPTURE_SCREEN_COMMAND = 7,
    };

    virtual ~RenderCommand() = default;

    /// flags are those that the node was visited with; they decide whether the command is a 3D one.
    void init(float globalZOrder, const Mat4& modelViewTransform, unsigned int flags);

    Type getType() const { return _type; }
    float getGlobalOrder() const { return _globalOrder; }
    float getDepth() const { return _depth; }

    bool isTransparent() const { return _isTransparent; }
    void setTransparent(bool isTransparent) { _isTransparent = isTransparent; }
    bool is3D() const { return _is3D; }
    void set3D(bool is3D) { _is3D = is3D; }

    PipelineDescriptor& getPipelineDescriptor() { return _pipelineDescriptor; }
    const PipelineDescriptor& getPipelineDescriptor() const { return _pipelineDescriptor; }

protected:
    RenderCommand() = default;
    explicit RenderCommand(Type type) : _type(type) {}
    RenderCommand(const RenderCommand&) = default;
    RenderCommand& operator=(const RenderCommand&) = default;

    Type _type = Type::UNKNOWN_COMMAND;
    float _globalOrder = 0;
    bool _isTransparent = true;
    bool _is3D = false;
    float _depth = 0;
    PipelineDescriptor _pipelineDescriptor;
};

} // namespace engine
