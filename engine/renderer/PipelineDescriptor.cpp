/*
 * Fills in the blending and the vertex layout of a pipeline description. Attributes are resolved
 * by name in the program, so programState must be set before setVertexAttribute or
 * setSpriteVertexLayout is called.
 */
#include "engine/renderer/PipelineDescriptor.h"

#include "engine/math/Vertex.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ProgramState.h"

#include <cstddef>

namespace engine {

void PipelineDescriptor::setBlendFunc(const BlendFunc& blendFunc) {
    // The write mask and the blend operations keep the values they had.
    blendDescriptor.blendEnabled = true;
    blendDescriptor.sourceRGBBlendFactor = blendDescriptor.sourceAlphaBlendFactor = blendFunc.src;
    blendDescriptor.destinationRGBBlendFactor = blendDescriptor.destinationAlphaBlendFactor = blendFunc.dst;
}

void PipelineDescriptor::setVertexAttribute(const std::string& name, backend::VertexFormat format,
                                            std::uint32_t offset, bool normalized) {
    const auto& attributes = programState->getProgram()->getActiveAttributes();
    const auto attribute = attributes.find(name);
    if (attribute != attributes.end())
        vertexLayout.setAttribute(name, attribute->second.location, format, offset, normalized);
}

void PipelineDescriptor::setSpriteVertexLayout() {
    // Starting from an empty layout drops attributes that were set for an earlier program and that
    // the present one may not have.
    vertexLayout = {};
    setVertexAttribute("a_position", backend::VertexFormat::FLOAT3, offsetof(V3F_C4B_T2F, position));
    // Normalized bytes reach the shader as 0 to 1, so 255 arrives as 1.0.
    setVertexAttribute("a_color", backend::VertexFormat::UBYTE4, offsetof(V3F_C4B_T2F, color), true);
    setVertexAttribute("a_texCoord", backend::VertexFormat::FLOAT2, offsetof(V3F_C4B_T2F, texCoord));
    // The stride is the whole vertex, even if the program lacks one of the inputs above.
    vertexLayout.setLayout(sizeof(V3F_C4B_T2F), backend::VertexStepMode::VERTEX);
}

} // namespace engine
