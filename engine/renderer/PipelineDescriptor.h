#pragma once

#include "engine/renderer/backend/BlendState.h"
#include "engine/renderer/backend/VertexLayout.h"

#include <cstdint>
#include <string>

namespace engine {

struct BlendFunc;

namespace backend {
class ProgramState;
}

/// How the vertices of a command become pixels. The command's owner fills it and keeps the program state
/// alive.
struct PipelineDescriptor {
    /// Turns blending on, for colour and alpha alike.
    void setBlendFunc(const BlendFunc& blendFunc);

    /// Says where a vertex holds an input of the program; does nothing when the program has no such input.
    void setVertexAttribute(const std::string& name, backend::VertexFormat format, std::uint32_t offset,
                            bool normalized = false);
    /// Describes vertices of the type V3F_C4B_T2F.
    void setSpriteVertexLayout();

    backend::ProgramState* programState = nullptr;
    backend::BlendDescriptor blendDescriptor;
    backend::VertexLayout vertexLayout;
};

} // namespace engine
