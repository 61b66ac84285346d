/*
 * Builds a Metal pipeline state from a program, its vertex layouts and a blend state, all in the
 * constructor. It gathers them into one Metal descriptor, hands that to the device and keeps the
 * result with the uniform bytes of both stages. The descriptor's program state has to be set and
 * its program has to be a ProgramMTL, as neither is checked.
 */
#include "engine/renderer/backend/metal/RenderPipelineMTL.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/RenderPipelineDescriptor.h"
#include "engine/renderer/backend/VertexLayout.h"
#include "engine/renderer/backend/metal/BlendStateMTL.h"
#include "engine/renderer/backend/metal/ProgramMTL.h"
#include "platform/metal/Device.h"

#include <iterator>

namespace engine::backend {

namespace {

metal::VertexFormat toMTLVertexFormat(const VertexLayout::Attribute& attribute) {
    using Format = metal::VertexFormat;
    // Indexed by the number of the backend's VertexFormat, so the two orders have to agree.
    constexpr Format formats[] = {Format::Float4,  Format::Float3,  Format::Float2, Format::Float,
                                  Format::Int4,    Format::Int3,    Format::Int2,   Format::Int,
                                  Format::UShort4, Format::UShort2, Format::UChar4};
    const auto index = static_cast<std::size_t>(attribute.format);
    ENGINE_ASSERT(index < std::size(formats), "");
    // The flag counts for UBYTE4 alone and is ignored for other formats. A byte of 255 reaches the
    // shader as 1.0 when normalized and as 255 otherwise.
    const bool isNormalized = attribute.format == VertexFormat::UBYTE4 && attribute.normalized;
    return isNormalized ? Format::UChar4Normalized : formats[index];
}

} // namespace

RenderPipelineMTL::RenderPipelineMTL(metal::Device& mtlDevice, const RenderPipelineDescriptor& descriptor) {
    const auto* program = static_cast<const ProgramMTL*>(descriptor.programState->getProgram());
    _vertexUniformBuffer = program->getVertexShader()->getUniformBuffer();
    _fragmentUniformBuffer = program->getFragmentShader()->getUniformBuffer();

    metal::RenderPipelineDescriptor mtlDescriptor;
    mtlDescriptor.vertexFunction = program->getVertexShader()->getMTLFunction();
    mtlDescriptor.fragmentFunction = program->getFragmentShader()->getMTLFunction();
    for (const VertexLayout& layout : descriptor.vertexLayouts) {
        if (!layout.isValid())
            continue;
        // The attributes of all valid layouts go into one flat list, so each carries the stride
        // and step mode of its layout along.
        for (const auto& [name, attribute] : layout.getAttributes())
            mtlDescriptor.attributes.push_back({attribute.index, toMTLVertexFormat(attribute),
                                                attribute.offset, layout.getStride(),
                                                layout.getVertexStepMode() == VertexStepMode::INSTANCE});
    }
    // Blending needs a colour attachment to blend into. Without one, or without a blend state, the
    // Metal descriptor keeps its default.
    if (descriptor.blendState && descriptor.colorAttachmentsFormat[0] != PixelFormat::NONE)
        mtlDescriptor.blendState =
            static_cast<const BlendStateMTL*>(descriptor.blendState)->getBlendDescriptorMTL();

    std::string error;
    _mtlRenderPipelineState = mtlDevice.newRenderPipelineState(mtlDescriptor, error);
    // A failure is only logged. The object still exists, with a null state that its users have to
    // check for.
    if (!_mtlRenderPipelineState)
        log("Can not create renderpipeline state: %s", error.c_str());
}

} // namespace engine::backend
