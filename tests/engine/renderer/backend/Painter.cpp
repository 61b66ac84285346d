/*
 * Draws a rectangle with a given program and brings pixels back to the test. A Painter keeps the
 * state that tests change and turns each draw() into a complete render pass with a pipeline of its
 * own; the caller begins and ends the frame around it. A Picture hands out a callback for the
 * pixels and makes its readers wait until that callback has run. The other functions create
 * textures and program states with the settings that tests share.
 */
#include "tests/engine/renderer/backend/Painter.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/Program.h"
#include "engine/renderer/backend/RenderPipeline.h"
#include "engine/renderer/backend/RenderPipelineDescriptor.h"
#include "engine/renderer/backend/VertexLayout.h"

#include <algorithm>
#include <cstring>

namespace engine::backend {

// The callback keeps a pointer to this picture, so the picture must stay in place until the
// callback has run.
PixelCallback Picture::receiver() {
    return [this](const unsigned char* pixels, int width, int height) {
        _width = static_cast<std::size_t>(width);
        // Null pixels give an empty picture, for which rows() returns no strings.
        _pixels.resize(pixels ? _width * static_cast<std::size_t>(height) : 0);
        std::memcpy(_pixels.data(), pixels, _pixels.size() * sizeof(Pixel));
        // Comes last, so that a waiting reader finds the size and the pixels complete.
        _delivered.set_value();
    };
}

// Blocks until the receiver has been called, and forever if it never is. Later calls return at
// once.
const std::vector<Pixel>& Picture::pixels() {
    _isDelivered.wait();
    return _pixels;
}

std::vector<std::string> Picture::rows() {
    std::vector<std::string> rows;
    // pixels() waits before the loop reads _width, which is not set until delivery.
    for (const Pixel& pixel : pixels()) {
        if (rows.empty() || rows.back().size() == _width)
            rows.emplace_back();
        // The first channel that is not zero decides, so a mix of red and blue counts as R. Alpha
        // is ignored: a dot means black, transparent or not.
        rows.back() += pixel[0] ? 'R' : pixel[1] ? 'G' : pixel[2] ? 'B' : '.';
    }
    return rows;
}

// Returns null if the device cannot create the texture.
Owned<Texture2DBackend> newTexture(PixelFormat format, std::uint32_t width, std::uint32_t height,
                                   TextureUsage usage) {
    TextureDescriptor descriptor;
    descriptor.textureFormat = format;
    descriptor.textureUsage = usage;
    descriptor.width = width;
    descriptor.height = height;
    return Owned<Texture2DBackend>(
        static_cast<Texture2DBackend*>(Device::getInstance()->newTexture(descriptor)));
}

Owned<ProgramState> newProgramState(const char* vertexShader, const char* fragmentShader) {
    Owned<ProgramState> state(new ProgramState(vertexShader, fragmentShader));
    // The identity matrix makes vertex positions clip coordinates, so -1 to 1 spans the viewport.
    setUniform(*state, "u_MVPMatrix", {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    return state;
}

void setUniform(ProgramState& state, const char* name, const std::vector<float>& value) {
    // Passes on as many bytes as there are values, even if the uniform is larger.
    state.setUniform(state.getUniformLocation(name), value.data(), value.size() * sizeof(float));
}

Owned<ProgramState> newColorState(const std::vector<float>& color) {
    Owned<ProgramState> state = newProgramState(positionUColor_vert, positionUColor_frag);
    setUniform(*state, "u_color", color);
    return state;
}

Painter::Painter()
    : commands(Device::getInstance()->newCommandBuffer()),
      vertices(
          Device::getInstance()->newBuffer(4 * sizeof(Vertex), BufferType::VERTEX, BufferUsage::DYNAMIC)) {
    // In the order of a triangle strip. The lower corners have v = 1, so the first row of a
    // texture appears at the top.
    const Vertex corners[] = {{-1, -1, 0, 1}, {1, -1, 1, 1}, {-1, 1, 0, 0}, {1, 1, 1, 0}};
    vertices->updateData(corners, sizeof corners);
}

void Painter::draw(ProgramState& programState) {
    // Declared first and so emptied last, after the pass has ended: objects autoreleased below
    // live that long.
    const AutoreleasePool pool;
    VertexLayout layout;
    // Describes just the attributes that the program uses, so one vertex format serves all the
    // shaders.
    for (const auto& [name, attribute] : programState.getProgram()->getActiveAttributes()) {
        const auto index = static_cast<std::uint32_t>(attribute.location);
        // Four bytes, normalized: 204 reaches the shader as 0.8.
        if (name == "a_color")
            layout.setAttribute(name, index, VertexFormat::UBYTE4, offsetof(Vertex, color), true);
        else
            layout.setAttribute(name, index, VertexFormat::FLOAT2,
                                name == "a_position" ? offsetof(Vertex, x) : offsetof(Vertex, u), false);
    }
    layout.setLayout(sizeof(Vertex), VertexStepMode::VERTEX);
    RenderPipelineDescriptor descriptor;
    descriptor.programState = &programState;
    descriptor.vertexLayouts = {&layout, 1};
    const Owned<RenderPipeline> pipeline(Device::getInstance()->newRenderPipeline(descriptor));

    commands->beginRenderPass(pass);
    commands->setViewport(viewport[0], viewport[1], static_cast<unsigned int>(viewport[2]),
                          static_cast<unsigned int>(viewport[3]));
    // The scissor is on for every draw, so a viewport larger than it is cut.
    commands->setScissorRect(true, scissor[0], scissor[1], scissor[2], scissor[3]);
    commands->setRenderPipeline(pipeline.get());
    commands->setDepthStencilState(Device::getInstance()->createDepthStencilState(depthStencil));
    // The value that stencil operations write and compare with.
    commands->setStencilReferenceValue(1);
    commands->setVertexBuffer(0, vertices.get());
    commands->setProgramState(&programState);
    commands->drawArrays(PrimitiveType::TRIANGLE_STRIP, 0, 4);
    commands->endRenderPass();
}

} // namespace engine::backend
