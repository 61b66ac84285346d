#pragma once

#include "platform/metal/Types.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace metal {

class Function;
class Program;

enum class VertexFormat {
    Float4,
    Float3,
    Float2,
    Float,
    Int4,
    Int3,
    Int2,
    Int,
    UShort4,
    UShort2,
    UChar4,
    UChar4Normalized
};

struct VertexAttribute {
    unsigned int index = 0; ///< of the vertex function's input
    VertexFormat format = VertexFormat::Float4;
    unsigned int offset = 0;
    unsigned int stride = 0; ///< the same for all
    bool isPerInstance = false;
};

struct BlendState {
    std::array<bool, 4> writesChannel{true, true, true, true}; ///< red, green, blue, alpha
    bool isEnabled = false;
    BlendOperation rgbOperation = BlendOperation::Add;
    BlendOperation alphaOperation = BlendOperation::Add;
    BlendFactor sourceRGBFactor = BlendFactor::One;
    BlendFactor destinationRGBFactor = BlendFactor::Zero;
    BlendFactor sourceAlphaFactor = BlendFactor::One;
    BlendFactor destinationAlphaFactor = BlendFactor::Zero;
};

struct RenderPipelineDescriptor {
    std::shared_ptr<const Function> vertexFunction;
    std::shared_ptr<const Function> fragmentFunction;
    std::vector<VertexAttribute> attributes; ///< all read from one vertex buffer
    BlendState blendState;
};

/// A program together with how it reads vertices and how its colours are blended.
class RenderPipelineState {
public:
    RenderPipelineState(std::shared_ptr<Program> program, const RenderPipelineDescriptor& descriptor);
    ~RenderPipelineState();
    RenderPipelineState(const RenderPipelineState&) = delete;
    RenderPipelineState& operator=(const RenderPipelineState&) = delete;

    /// Draws that follow use it, with these values of the uniforms.
    void use(std::span<const char> vertexUniforms, std::span<const char> fragmentUniforms) const;
    std::size_t vertexLength() const { return _vertexLength; }

private:
    void applyBlendState() const;

    std::shared_ptr<Program> _program;
    BlendState _blendState;
    std::size_t _vertexLength;
    unsigned int _vertexArray = 0;
};

} // namespace metal
