/*
 * Collects drawing state in _draw and turns each draw call into a Draw of its own, with its own
 * vertices, indices and uniform bytes. The constructor chooses the path: if the frame is for the
 * colour texture, the pass and its draws are added to that frame; otherwise the target is prepared
 * here and draws are carried out at once. Both public draw methods end in draw(), which needs a
 * pipeline and a vertex buffer to have been set.
 */
#include "platform/metal/RenderCommandEncoder.h"

#include "platform/metal/Buffer.h"
#include "platform/metal/Device.h"
#include "platform/metal/Frame.h"
#include "platform/metal/Program.h"
#include "platform/metal/RenderPipelineState.h"
#include "platform/metal/Texture.h"

#include <algorithm>
#include <cstring>

namespace metal {

namespace {

template <class Index>
std::vector<std::uint32_t> readIndices(const Buffer& buffer, std::size_t offset, std::size_t count) {
    const std::vector<char> bytes = buffer.read(offset, count * sizeof(Index));
    // The size follows the bytes that came back, not count.
    std::vector<std::uint32_t> indices(bytes.size() / sizeof(Index));
    for (std::size_t i = 0; i < indices.size(); ++i) {
        Index index;
        std::memcpy(&index, &bytes[i * sizeof index], sizeof index);
        indices[i] = index;
    }
    return indices;
}

} // namespace

RenderCommandEncoder::RenderCommandEncoder(const RenderPassDescriptor& descriptor) {
    Frame& frame = *Device::systemDefault()->_frame;
    if (frame.isFor(descriptor.colorTexture)) {
        _frame = &frame;
        frame.add(descriptor);
    } else {
        frame.interrupt();
        for (Texture* texture : {descriptor.colorTexture.get(), descriptor.depthStencilTexture.get()})
            if (texture)
                texture->beginChange();
        descriptor.begin();
    }
    // A pass with depth and stencil alone takes its size from that texture.
    const auto& target = descriptor.colorTexture ? descriptor.colorTexture : descriptor.depthStencilTexture;
    if (target) {
        setViewport(0, 0, target->width(), target->height());
        setScissorRect(0, 0, target->width(), target->height());
    }
}

void RenderCommandEncoder::setDepthStencilState(const DepthStencilState& state, std::uint32_t frontReference,
                                                std::uint32_t backReference) {
    _draw.depthStencil = state;
    _draw.frontReference = frontReference;
    _draw.backReference = backReference;
}

void RenderCommandEncoder::setUniformBytes(ShaderStage stage, std::span<const char> bytes) {
    _draw.uniforms[static_cast<std::size_t>(stage)].assign(bytes.begin(), bytes.end());
}

void RenderCommandEncoder::setTexture(ShaderStage stage, unsigned int index,
                                      std::shared_ptr<const Texture> texture,
                                      std::shared_ptr<const SamplerState> sampler) {
    // Same numbering as in Program::findUniforms: vertex texture 2 goes to unit 2 + 16 = 18.
    const unsigned int unit = index + (stage == ShaderStage::Vertex ? Program::VERTEX_TEXTURE_UNITS : 0);
    _draw.textures[unit] = {std::move(texture), std::move(sampler)};
}

void RenderCommandEncoder::drawPrimitives(PrimitiveType type, std::size_t start, std::size_t count) {
    draw(type, {}, start, count);
}

void RenderCommandEncoder::drawIndexedPrimitives(PrimitiveType type, std::size_t count, IndexType indexType,
                                                 const Buffer& buffer, std::size_t byteOffset) {
    std::vector<std::uint32_t> indices = indexType == IndexType::UInt16
                                             ? readIndices<std::uint16_t>(buffer, byteOffset, count)
                                             : readIndices<std::uint32_t>(buffer, byteOffset, count);
    if (indices.empty())
        return;
    // For a range, minmax returns copies, so first keeps its value while the loop changes the
    // indices. Indices 100, 102, 101 become 0, 2, 1 with three vertices from 100 on, so draw()
    // reads only that part of the vertex buffer.
    const auto [first, last] = std::ranges::minmax(indices);
    for (std::uint32_t& index : indices)
        index -= first;
    // Widened to std::size_t, since the span from 0 to 0xFFFFFFFF is one more than 32 bits hold.
    draw(type, std::move(indices), first, std::size_t{last} - first + 1);
}

void RenderCommandEncoder::draw(PrimitiveType type, std::vector<std::uint32_t> indices,
                                std::size_t firstVertex, std::size_t vertexCount) {
    if (!_draw.pipeline || !_vertexBuffer)
        return;
    const std::size_t length = _draw.pipeline->vertexLength();
    // A copy, so that _draw keeps its state for the next draw and later setters do not reach this
    // one.
    Draw draw = _draw;
    draw.type = type;
    draw.vertexCount = vertexCount;
    draw.vertices = _vertexBuffer->read(firstVertex * length, vertexCount * length);
    draw.indices = std::move(indices);
    // Notes the version that each texture has now; the textures set must not be null.
    for (auto& [unit, sampled] : draw.textures)
        sampled.version = sampled.texture->_version;
    if (_frame)
        _frame->add(std::move(draw));
    else
        draw.carryOut();
}

} // namespace metal
