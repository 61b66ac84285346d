#include "engine/renderer/RenderTarget.h"

#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/Device.h"
#include "engine/renderer/backend/TextureBackend.h"

namespace engine {

Texture2D* RenderTarget::newTexture(std::uint32_t width, std::uint32_t height, backend::PixelFormat format) {
    backend::TextureDescriptor descriptor;
    descriptor.width = width;
    descriptor.height = height;
    descriptor.textureFormat = format;
    descriptor.textureUsage = backend::TextureUsage::RENDER_TARGET;
    backend::TextureBackend* storage = backend::Device::getInstance()->newTexture(descriptor);
    if (!storage)
        return nullptr;

    auto* texture = new Texture2D;
    const bool initialised = texture->initWithBackendTexture(storage);
    storage->release();
    if (!initialised) {
        texture->release();
        return nullptr;
    }
    texture->setRenderTarget(true);
    return texture;
}

RenderTarget RenderTarget::current() {
    const Renderer* renderer = Director::getInstance()->getRenderer();
    return {renderer->getRenderTargetFlag(),  renderer->getColorAttachment(), renderer->getDepthAttachment(),
            renderer->getStencilAttachment(), renderer->getDepthTest(),       renderer->getStencilTest(),
            renderer->getScissorTest(),       renderer->getScissorRect()};
}

void RenderTarget::switchTo(const RenderTarget& target) {
    Renderer* renderer = Director::getInstance()->getRenderer();
    renderer->setRenderTarget(target.flags, target.color, target.depth, target.stencil);
    renderer->setDepthTest(target.depthTest);
    renderer->setStencilTest(target.stencilTest);
    renderer->setScissorTest(target.scissorTest);
    const ScissorRect& scissor = target.scissorRect;
    renderer->setScissorRect(scissor.x, scissor.y, scissor.width, scissor.height);
}

} // namespace engine
