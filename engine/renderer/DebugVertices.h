#pragma once

#include "engine/math/Vec3.h"
#include "engine/math/Vec4.h"
#include "engine/renderer/backend/Types.h"

#include <cstddef>
#include <vector>

namespace engine {

struct BlendFunc;
class CustomCommand;
class Mat4;

namespace backend {
class Buffer;
class ProgramState;
} // namespace backend

/// Coloured vertices in world coordinates that a debug view collects anew for each frame, with the shader and
/// the GPU buffer that its commands draw them from.
class DebugVertices {
public:
    struct Vertex {
        Vec3 position;
        Vec4 color;
    };

    explicit DebugVertices(backend::BufferUsage usage) : _usage(usage) {}
    ~DebugVertices();
    DebugVertices(const DebugVertices&) = delete;
    DebugVertices& operator=(const DebugVertices&) = delete;

    /// Makes the shader state, which takes a device.
    void init();

    void reserve(std::size_t count) { _vertices.reserve(count); }
    void clear() { _vertices.clear(); }
    void add(const Vec3& position, const Vec4& color);
    std::size_t size() const { return _vertices.size(); }

    /// Hands the vertices to the GPU, to be seen through the projection. False when there is nothing to draw.
    bool upload(const Mat4& viewProjection);
    /// Makes the command draw uploaded vertices in their order. Which of them, and as what, is the caller's.
    void setUp(CustomCommand& command, const BlendFunc& blendFunc) const;

private:
    std::vector<Vertex> _vertices;
    bool _changed = true;
    backend::BufferUsage _usage;
    backend::Buffer* _buffer = nullptr; // only ever grows
    backend::ProgramState* _programState = nullptr;
    backend::UniformLocation _matrixLocation;
};

} // namespace engine
