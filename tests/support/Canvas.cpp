/*
 * Draws rectangles and nodes into a texture and copies its pixels to memory for tests to look at.
 * What fill() and draw() queue stays with the director's renderer until render() aims it at the
 * picture, runs a frame and reads the result back. The renderer is shared, so the destructor takes
 * the picture away from it before releasing the textures.
 */
#include "tests/support/Canvas.h"

#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/renderer/backend/TextureBackend.h"
#include "engine/scene/Node.h"

#include <future>
#include <utility>

namespace engine {

namespace {

// The caller owns the returned texture and has to release it, as the destructor of Canvas does.
Texture2D* newAttachment(int width, int height, backend::PixelFormat format) {
    backend::TextureDescriptor descriptor;
    descriptor.textureFormat = format;
    descriptor.textureUsage = backend::TextureUsage::RENDER_TARGET;
    descriptor.width = width;
    descriptor.height = height;
    backend::TextureBackend* storage = backend::Device::getInstance()->newTexture(descriptor);
    auto* texture = new Texture2D;
    texture->initWithBackendTexture(storage);
    storage->release();
    return texture;
}

} // namespace

Canvas::Canvas(int width, int height)
    : _width(width),
      _height(height),
      _picture(newAttachment(width, height, backend::PixelFormat::RGBA8888)),
      _depthStencil(newAttachment(width, height, backend::PixelFormat::DEPTH_STENCIL)),
      _white(new Texture2D),
      _programState(new backend::ProgramState(positionTextureColor_vert, positionTextureColor_frag)) {
    renderer().init();
    // The corners of a quad all have the texture coordinates 0, 0, so one pixel is enough.
    _white->initWithData(&Color4B::WHITE, 4, backend::PixelFormat::RGBA8888, 1, 1, Size(1, 1));

    // Maps a unit to a pixel: in a canvas 100 wide, x = 50 falls on the middle. The z of 0 that
    // quads have lies between the planes at -1 and 1.
    Mat4::createOrthographicOffCenter(0, width, 0, height, -1, 1, &_projection);
    _programState->setUniform(_programState->getUniformLocation("u_MVPMatrix"), _projection.m,
                              sizeof(_projection.m));
    _programState->setTexture(_programState->getUniformLocation("u_texture"), 0, _white->getBackendTexture());
}

Canvas::~Canvas() {
    renderer().setRenderTarget(attachment::COLOR, nullptr, nullptr, nullptr);
    for (Ref* object : std::initializer_list<Ref*>{_picture, _depthStencil, _white, _programState})
        object->release();
}

Renderer& Canvas::renderer() const {
    return *Director::getInstance()->getRenderer();
}

V3F_C4B_T2F_Quad Canvas::quad(const Rect& rect, const Color4B& color) {
    // The order is upper left, lower left, upper right, lower right, with y growing upwards.
    const auto corner = [&color](float x, float y) { return V3F_C4B_T2F{Vec3(x, y, 0), color, {0, 0}}; };
    return {corner(rect.getMinX(), rect.getMaxY()), corner(rect.getMinX(), rect.getMinY()),
            corner(rect.getMaxX(), rect.getMaxY()), corner(rect.getMaxX(), rect.getMinY())};
}

void Canvas::fill(std::vector<V3F_C4B_T2F_Quad> quads, float globalOrder) {
    // The command gets the address of these quads and the renderer that of the command. A deque
    // leaves its elements in place when it grows at the end, so both addresses hold until render()
    // clears the deques; a vector could move them.
    _quads.push_back(std::move(quads));

    QuadCommand& command = _quadCommands.emplace_back();
    PipelineDescriptor& pipeline = command.getPipelineDescriptor();
    pipeline.programState = _programState;
    pipeline.setSpriteVertexLayout();
    command.init(globalOrder, _white, BlendFunc::ALPHA_PREMULTIPLIED, _quads.back().data(),
                 _quads.back().size(), Mat4::IDENTITY, 0);
    renderer().addCommand(&command);
}

void Canvas::draw(Node& node) {
    Director* director = Director::getInstance();
    director->pushMatrix(PROJECTION_STACK);
    director->loadMatrix(PROJECTION_STACK, _projection);
    // The flag has the node work out its transform from the identity given here, even if it has
    // not changed since an earlier visit.
    node.visit(&renderer(), Mat4::IDENTITY, Node::FLAGS_TRANSFORM_DIRTY);
    director->popMatrix(PROJECTION_STACK);
}

void Canvas::render(const std::function<void()>& draw) {
    renderer().setRenderTarget(attachment::ALL, _picture, _depthStencil, _depthStencil);
    renderer().setViewPort(0, 0, _width, _height);
    // This comes after what is already queued, and the order of -10000 sorts it to the front.
    // Anything filled with a lower order would be wiped out.
    renderer().clear(attachment::ALL, Color4F(0, 0, 0, 0), 1, 0, -10000);
    renderer().beginFrame();
    draw();
    renderer().render();
    renderer().endFrame();
    _quadCommands.clear();
    _quads.clear();

    // The bytes may arrive later through the callback, so get() waits for them. The promise lives
    // on this stack and takes a value only once.
    std::promise<std::vector<Color4B>> pixels;
    _picture->getBackendTexture()->getBytes(
        0, 0, _width, _height, true, [&pixels](const unsigned char* bytes, int width, int height) {
            const auto* begin = reinterpret_cast<const Color4B*>(bytes);
            // The pixels are copied because the pointer is only lent to the callback. The cast
            // comes first so that the product is not computed as int.
            pixels.set_value(std::vector<Color4B>(begin, begin + static_cast<std::size_t>(width) * height));
        });
    _pixels = pixels.get_future().get();
}

} // namespace engine
