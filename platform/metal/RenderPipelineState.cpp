#include "platform/metal/RenderPipelineState.h"

#include "platform/metal/Device.h"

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

RenderPipelineState::RenderPipelineState(std::shared_ptr<Program> program,
                                         const RenderPipelineDescriptor& descriptor)
    : _program(std::move(program)), _attributes(descriptor.attributes), _blendState(descriptor.blendState) {
    glGenVertexArrays(1, &_vertexArray);
    glBindVertexArray(_vertexArray);
    for (const VertexAttribute& attribute : _attributes) {
        glEnableVertexAttribArray(attribute.index);
        glVertexAttribDivisor(attribute.index, attribute.isPerInstance ? 1 : 0);
    }
}

RenderPipelineState::~RenderPipelineState() {
    Device::discard([name = _vertexArray] { glDeleteVertexArrays(1, &name); });
}

void RenderPipelineState::applyBlendState() const {
    const BlendState& blend = _blendState;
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

void RenderPipelineState::readVertices() const {
    for (const VertexAttribute& attribute : _attributes) {
        const Components& format = components[static_cast<std::size_t>(attribute.format)];
        glVertexAttribPointer(attribute.index, format.count, format.type, format.isNormalized,
                              static_cast<GLsizei>(attribute.stride),
                              reinterpret_cast<const void*>(static_cast<std::size_t>(attribute.offset)));
    }
}

} // namespace metal
