/*
 * Creates pipelines and depth-stencil states on first use and finds them again by what they were
 * made from. getRenderPipeline has makeKey pack the description and the attachment formats into a
 * Key, whose bytes KeyHash hashes for the map. Depth-stencil states sit in a plain list that is
 * searched by comparing descriptors. Nothing is dropped before the destructor, which gives back
 * the references to pipelines, programs and states.
 */
#include "engine/renderer/RenderPipelineCache.h"

#include "engine/base/Assert.h"
#include "engine/renderer/PipelineDescriptor.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/RenderPipeline.h"
#include "engine/renderer/backend/RenderPipelineDescriptor.h"

#include <xxhash.h>

#include <algorithm>

namespace engine {

RenderPipelineCache::~RenderPipelineCache() {
    for (const auto& [key, pipeline] : _pipelines) {
        // A null pipeline can be in the map, but its program was retained all the same and is
        // released either way.
        if (pipeline)
            pipeline->release();
        key.program->release();
    }
    for (const auto& [descriptor, state] : _depthStencilStates)
        state->release();
}

backend::RenderPipeline* RenderPipelineCache::getRenderPipeline(const PipelineDescriptor& descriptor,
                                                                const AttachmentFormats& formats) {
    const Key key = makeKey(descriptor, formats);
    // From here on the program state plays no part in a match: two states of the same program
    // share a pipeline if the rest of the key agrees.
    const auto known = _pipelines.find(key);
    if (known != _pipelines.end())
        return known->second;

    backend::Device* device = backend::Device::getInstance();
    backend::RenderPipelineDescriptor pipelineDescriptor;
    pipelineDescriptor.programState = descriptor.programState;
    pipelineDescriptor.blendState = device->createBlendState(descriptor.blendDescriptor);
    pipelineDescriptor.vertexLayouts = {&descriptor.vertexLayout, 1};
    pipelineDescriptor.colorAttachmentsFormat[0] = formats.color;
    pipelineDescriptor.depthAttachmentFormat = formats.depth;
    pipelineDescriptor.stencilAttachmentFormat = formats.stencil;

    // Another program at the same address would get this one's pipeline.
    key.program->retain();
    // The result is stored whatever it is, so the device is asked once for each key. The map keeps
    // the reference until the destructor, and callers get a plain pointer.
    return _pipelines[key] = device->newRenderPipeline(pipelineDescriptor);
}

backend::DepthStencilState*
RenderPipelineCache::getDepthStencilState(const backend::DepthStencilDescriptor& descriptor) {
    const auto known = std::find_if(_depthStencilStates.begin(), _depthStencilStates.end(),
                                    [&descriptor](const auto& entry) { return entry.first == descriptor; });
    if (known != _depthStencilStates.end())
        return known->second;

    backend::DepthStencilState* state = backend::Device::getInstance()->createDepthStencilState(descriptor);
    // This reference belongs to the list and is paired with the release in the destructor.
    state->retain();
    _depthStencilStates.emplace_back(descriptor, state);
    return state;
}

// Whatever changes the pipeline has to enter the key. A property added to the pipeline descriptor
// but not here would let two different pipelines pass for one.
RenderPipelineCache::Key RenderPipelineCache::makeKey(const PipelineDescriptor& descriptor,
                                                      const AttachmentFormats& formats) {
    Key key;
    key.program = descriptor.programState->getProgram();

    const backend::VertexLayout& layout = descriptor.vertexLayout;
    // Without a valid layout the attribute words stay 0.
    if (layout.isValid()) {
        // Step mode and stride belong to the whole layout but are repeated in each attribute's
        // word. From the top, a word holds 1 bit of step mode, 15 of stride, 10 of offset, 5 of
        // format and 1 for normalized. Stride 24, offset 12 and normalized give 0x180301, before
        // step mode and format are added. Strides up to 32767 and offsets up to 1023 keep their
        // full value.
        const std::uint32_t layoutBits = (static_cast<std::uint32_t>(layout.getVertexStepMode()) & 1) << 31 |
                                         (layout.getStride() & 0x7FFF) << 16;
        for (const auto& [name, attribute] : layout.getAttributes()) {
            // The index is used directly as the position in the array, so the order in which the
            // layout lists its attributes doesn't affect the key.
            ENGINE_ASSERT(attribute.index < MAX_ATTRIBUTES, "too many vertex attributes");
            key.attributes[attribute.index] = layoutBits | (attribute.offset & 0x3FF) << 6 |
                                              (static_cast<std::uint32_t>(attribute.format) & 0x1F) << 1 |
                                              (attribute.normalized ? 1 : 0);
        }
    }

    key.colorFormat = static_cast<std::int32_t>(formats.color);
    key.depthFormat = static_cast<std::int32_t>(formats.depth);
    key.stencilFormat = static_cast<std::int32_t>(formats.stencil);

    const backend::BlendDescriptor& blend = descriptor.blendDescriptor;
    key.blendEnabled = blend.blendEnabled;
    key.writeMask = static_cast<std::uint32_t>(blend.writeMask);
    key.rgbBlendOperation = static_cast<std::uint32_t>(blend.rgbBlendOperation);
    key.alphaBlendOperation = static_cast<std::uint32_t>(blend.alphaBlendOperation);
    key.sourceRGBBlendFactor = static_cast<std::uint32_t>(blend.sourceRGBBlendFactor);
    key.destinationRGBBlendFactor = static_cast<std::uint32_t>(blend.destinationRGBBlendFactor);
    key.sourceAlphaBlendFactor = static_cast<std::uint32_t>(blend.sourceAlphaBlendFactor);
    key.destinationAlphaBlendFactor = static_cast<std::uint32_t>(blend.destinationAlphaBlendFactor);
    return key;
}

// Two keys with the same hash are still told apart by the comparison of their members.
std::size_t RenderPipelineCache::KeyHash::operator()(const Key& key) const {
    // An 8-byte pointer, 32 attribute words and 12 further words make 8 + 128 + 48 = 184. The
    // reserved word fills the last 4 bytes, which would otherwise be padding with undefined
    // contents, and equal keys could then hash differently. A new member has to keep the size a
    // multiple of 8, and this number must follow it.
    static_assert(sizeof(Key) == 184, "padding would be hashed too");
    return XXH32(&key, sizeof(key), 0);
}

} // namespace engine
