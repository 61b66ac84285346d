/*
 * Joins a linked program with a vertex layout and a blend state, so that one call to use() sets
 * all three for the draws that follow. The layout is recorded once, in a vertex array object that
 * the constructor fills; the blend state is kept and sent again on each use().
 */
#include "platform/metal/RenderPipelineState.h"

#include "platform/metal/Device.h"
#include "platform/metal/Program.h"

namespace metal {

namespace {

struct Components {
    GLint count;
    GLenum type;
    GLboolean isNormalized = GL_FALSE;
};

/// By VertexFormat.
constexpr Components components[] = {
    {4, GL_FLOAT},
    {3, GL_FLOAT},
    {2, GL_FLOAT},
    {1, GL_FLOAT},
    {4, GL_INT},
    {3, GL_INT},
    {2, GL_INT},
    {1, GL_INT},
    {4, GL_UNSIGNED_SHORT},
    {2, GL_UNSIGNED_SHORT},
    {4, GL_UNSIGNED_BYTE},
    {4, GL_UNSIGNED_BYTE, GL_TRUE},
};

} // namespace

// The vertex length is the stride of the first attribute, as all share one; without attributes it
// is 0.
RenderPipelineState::RenderPipelineState(std::shared_ptr<Program> program,
                                         const RenderPipelineDescriptor& descriptor)
    : _program(std::move(program)),
      _blendState(descriptor.blendState),
      _vertexLength(descriptor.attributes.empty() ? 0 : descriptor.attributes.front().stride) {
    glGenVertexArrays(1, &_vertexArray);
    glBindVertexArray(_vertexArray);
    // The element buffer binding belongs to the vertex array, so the array must be bound first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Device::systemDefault()->_indexBuffer);
    for (const VertexAttribute& attribute : descriptor.attributes) {
        // The enum value is the index, so the table must keep the order of VertexFormat.
        const Components& format = components[static_cast<std::size_t>(attribute.format)];
        glEnableVertexAttribArray(attribute.index);
        glVertexAttribDivisor(attribute.index, attribute.isPerInstance ? 1 : 0);
        // Integers reach the shader as floats: a byte of 255 arrives as 255.0, or as 1.0 if
        // normalized. The call also records the buffer bound to GL_ARRAY_BUFFER at this moment.
        glVertexAttribPointer(attribute.index, format.count, format.type, format.isNormalized,
                              static_cast<GLsizei>(attribute.stride),
                              reinterpret_cast<const void*>(static_cast<std::size_t>(attribute.offset)));
    }
}

RenderPipelineState::~RenderPipelineState() {
    Device::discard([name = _vertexArray] { glDeleteVertexArrays(1, &name); });
}

void RenderPipelineState::use(std::span<const char> vertexUniforms,
                              std::span<const char> fragmentUniforms) const {
    applyBlendState();
    _program->use(vertexUniforms, fragmentUniforms);
    glBindVertexArray(_vertexArray);
}

void RenderPipelineState::applyBlendState() const {
    const BlendState& blend = _blendState;
    // Set before the early return, since the mask counts without blending too.
    glColorMask(blend.writesChannel[0], blend.writesChannel[1], blend.writesChannel[2],
                blend.writesChannel[3]);
    if (!blend.isEnabled) {
        glDisable(GL_BLEND);
        return;
    }
    glEnable(GL_BLEND);
    glBlendEquationSeparate(static_cast<GLenum>(blend.rgbOperation),
                            static_cast<GLenum>(blend.alphaOperation));
    glBlendFuncSeparate(
        static_cast<GLenum>(blend.sourceRGBFactor), static_cast<GLenum>(blend.destinationRGBFactor),
        static_cast<GLenum>(blend.sourceAlphaFactor), static_cast<GLenum>(blend.destinationAlphaFactor));
}

} // namespace metal
