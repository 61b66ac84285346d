/*
 * Draws nodes into a texture, shows that texture through a sprite and reads it back for images and
 * files. The drawing calls only queue commands; their functions run later and then switch render
 * target, matrices and viewport. What is visited between begin() and end() lands in a render group
 * of its own, framed by a first and a last command. The two calls must come in pairs, because
 * end() pops the matrices and the group that begin() pushed. Queued commands are members of this
 * object, so it is retained when they are queued and given back once they have run.
 */
#include "engine/scene/RenderTexture.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/BlendFunc.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/TextureBackend.h"
#include "engine/sprites/Sprite.h"

#include <limits>

namespace engine {

namespace {

// Global orders before and after those of all nodes.
constexpr float FIRST = -std::numeric_limits<float>::infinity();
constexpr float LAST = std::numeric_limits<float>::infinity();

} // namespace

RenderTexture* RenderTexture::create(int w, int h) {
    return create(w, h, backend::PixelFormat::RGBA8888);
}

RenderTexture* RenderTexture::create(int w, int h, backend::PixelFormat format) {
    return create(w, h, format, backend::PixelFormat::NONE);
}

RenderTexture* RenderTexture::create(int w, int h, backend::PixelFormat format,
                                     backend::PixelFormat depthStencilFormat) {
    auto* texture = new RenderTexture;
    return finishCreate(texture, texture->initWithWidthAndHeight(w, h, format, depthStencilFormat));
}

bool RenderTexture::initWithWidthAndHeight(int w, int h, backend::PixelFormat format) {
    return initWithWidthAndHeight(w, h, format, backend::PixelFormat::NONE);
}

bool RenderTexture::initWithWidthAndHeight(int w, int h, backend::PixelFormat format,
                                           backend::PixelFormat depthStencilFormat) {
    ENGINE_ASSERT(format != backend::PixelFormat::A8,
                  "only RGB and RGBA formats are valid for a render texture");

    const float scale = _director->getContentScaleFactor();
    // Sizes come in points and the texture is made in pixels, with fractions cut off: 101 points
    // at a scale of 1.5 give 151 pixels. _fullRect stays in points while _fullViewport is in
    // pixels, and onBegin() relies on this difference to convert.
    const int width = static_cast<int>(w * scale);
    const int height = static_cast<int>(h * scale);
    _fullRect = _textureRect = Rect(0, 0, w, h);
    _fullViewport = Rect(0, 0, width, height);

    _texture2D = RenderTarget::newTexture(width, height, backend::PixelFormat::RGBA8888);
    if (!_texture2D)
        return false;
    if (depthStencilFormat == backend::PixelFormat::DEPTH_STENCIL) {
        // One texture serves as both depth and stencil attachment. Only when it exists do the
        // target flags cover more than the default.
        _depthStencilTexture = RenderTarget::newTexture(width, height, backend::PixelFormat::DEPTH_STENCIL);
        if (!_depthStencilTexture)
            return false;
        _renderTargetFlags = attachment::ALL;
    }
    _texture2D->setAntiAliasTexParameters();

    setSprite(Sprite::createWithTexture(_texture2D));
    if (!_sprite)
        return false;
    // What was blended into the texture has its colour already multiplied by alpha. The sprite
    // must not multiply it again, and fading it has to scale the colour along with the alpha.
    _sprite->setBlendFunc(BlendFunc::ALPHA_PREMULTIPLIED);
    _sprite->setOpacityModifyRGB(true);
    addChild(_sprite);

    // Nothing can fail from here on: queued commands are pointers into this object.
    clearColorAttachment();
    return true;
}

RenderTexture::~RenderTexture() {
    replaceHeld<Sprite>(_sprite, nullptr);
    replaceHeld<Texture2D>(_texture2D, nullptr);
    replaceHeld<Texture2D>(_depthStencilTexture, nullptr);
}

void RenderTexture::setSprite(Sprite* sprite) {
    replaceDrawn(_sprite, sprite);
}

void RenderTexture::setVirtualViewport(const Vec2& rtBegin, const Rect& fullRect, const Rect& fullViewport) {
    // Makes the texture a window onto a larger area: fullRect is that area, fullViewport its size
    // in pixels and rtBegin the corner where the texture starts. onBegin() reads these values when
    // its command runs, not when begin() is called.
    _textureRect.origin = rtBegin;
    _fullRect = fullRect;
    _fullViewport = fullViewport;
}

void RenderTexture::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    // Follows the steps of Node::visit(), but visits only the sprite in place of the children;
    // others added to this node are not drawn from here.
    const std::uint32_t flags = processParentFlags(parentTransform, parentFlags);
    _director->pushMatrix(MODELVIEW_STACK);
    _director->loadMatrix(MODELVIEW_STACK, _modelViewTransform);
    if (_sprite)
        _sprite->visit(renderer, _modelViewTransform, flags);
    if (isVisitableByVisitingCamera())
        draw(renderer, _modelViewTransform, flags);
    _director->popMatrix(MODELVIEW_STACK);
}

// Render targets

void RenderTexture::clearColorAttachment() {
    retain(); // until the commands have run
    Renderer* renderer = _director->getRenderer();

    // The two commands and the clear between them share one global order, so they are added in the
    // sequence in which they must run: switch, clear, switch back.
    _beforeClearAttachmentCommand.init(FIRST);
    _beforeClearAttachmentCommand.func = [this] {
        // Read when the command runs, because the target to return to is the one in use then, not
        // the one at queueing time.
        _savedTarget = RenderTarget::current();
        RenderTarget::switchTo({attachment::COLOR, _texture2D, nullptr, nullptr});
    };
    renderer->addCommand(&_beforeClearAttachmentCommand);

    renderer->clear(attachment::COLOR, Color4F(), 1, 0, FIRST);

    _afterClearAttachmentCommand.init(FIRST);
    _afterClearAttachmentCommand.func = [this] {
        RenderTarget::switchTo(_savedTarget);
        // The function being run belongs to a command inside this object. An immediate release
        // could destroy both in the middle of the call, so the release is put off.
        autorelease();
    };
    renderer->addCommand(&_afterClearAttachmentCommand);
}

// Drawing into the texture

void RenderTexture::fitProjection() {
    // Setting the current projection again gives a fresh matrix to scale, rather than one that
    // already carries a fit.
    _director->setProjection(_director->getProjection());
    const Size window = _director->getWinSizeInPixels();
    const Size& texture = _texture2D->getContentSizeInPixels();
    Mat4 fit;
    // Keeps content at its pixel size. With a window 960 pixels wide and a texture of 480 the
    // factor is 2, so what fills half the window's width fills the whole texture.
    Mat4::createScale(window.width / texture.width, window.height / texture.height, 1, &fit);
    _director->multiplyMatrix(PROJECTION_STACK, fit);
}

void RenderTexture::begin() {
    _director->pushMatrix(PROJECTION_STACK);
    // Both matrices are copied now, since the stacks will hold something else by the time
    // onBegin() runs and loads them.
    _projectionMatrix = _director->getMatrix(PROJECTION_STACK);
    _director->pushMatrix(MODELVIEW_STACK);
    _transformMatrix = _director->getMatrix(MODELVIEW_STACK);
    fitProjection();

    Renderer* renderer = _director->getRenderer();
    // _queuedGroupCommands counts the groups still waiting to run. Two begin() and end() pairs
    // before the renderer runs take groups 0 and 1, and each onEnd() lowers the count until 0 can
    // be used again. The renderer is given the group's address, so _groupCommands must not move
    // its elements when it grows.
    if (_queuedGroupCommands == _groupCommands.size())
        _groupCommands.emplace_back();
    GroupCommand& group = _groupCommands[_queuedGroupCommands++];
    // The group carries the node's global order, which places the whole drawing among the other
    // commands, while FIRST and LAST count only inside the group.
    group.init(_globalZOrder);
    renderer->addCommand(&group);
    renderer->pushGroup(group.getRenderQueueID());

    retain(); // until the commands have run
    _beginCommand.init(FIRST);
    _beginCommand.func = [this] { onBegin(); };
    renderer->addCommand(&_beginCommand);
}

void RenderTexture::end() {
    Renderer* renderer = _director->getRenderer();
    _endCommand.init(LAST);
    _endCommand.func = [this] { onEnd(); };
    // Must be added before popGroup(), or it would land in the surrounding queue and not after the
    // drawing of this group.
    renderer->addCommand(&_endCommand);
    renderer->popGroup();

    _director->popMatrix(PROJECTION_STACK);
    _director->popMatrix(MODELVIEW_STACK);
}

void RenderTexture::onBegin() {
    // Keeps what is current at run time for onEnd() and puts the matrices from begin() in its
    // place.
    _savedProjectionMatrix = _director->getMatrix(PROJECTION_STACK);
    _director->loadMatrix(PROJECTION_STACK, _projectionMatrix);
    _savedTransformMatrix = _director->getMatrix(MODELVIEW_STACK);
    _director->loadMatrix(MODELVIEW_STACK, _transformMatrix);
    fitProjection();

    Renderer* renderer = _director->getRenderer();
    _savedViewport = renderer->getViewport();
    const Size& viewport = _fullViewport.size;
    // The viewport covers the full area and is shifted so that the wanted part falls on the
    // texture. With an area of 800 points on 1600 pixels and a texture starting at x = 200, the
    // shift is -200 points, or -400 pixels. Without a virtual viewport it is 0.
    const Vec2 shift = _fullRect.origin - _textureRect.origin;
    renderer->setViewPort(static_cast<int>(shift.x * viewport.width / _fullRect.size.width),
                          static_cast<int>(shift.y * viewport.height / _fullRect.size.height),
                          static_cast<unsigned int>(viewport.width),
                          static_cast<unsigned int>(viewport.height));

    _savedTarget = RenderTarget::current();
    RenderTarget::switchTo({_renderTargetFlags, _texture2D, _depthStencilTexture, _depthStencilTexture});
}

void RenderTexture::onEnd() {
    _director->loadMatrix(PROJECTION_STACK, _savedProjectionMatrix);
    _director->loadMatrix(MODELVIEW_STACK, _savedTransformMatrix);
    _director->getRenderer()->setViewPort(_savedViewport.x, _savedViewport.y, _savedViewport.width,
                                          _savedViewport.height);
    RenderTarget::switchTo(_savedTarget);
    // The group has done its work, so a later begin() can use its slot.
    --_queuedGroupCommands;
    autorelease();
}

void RenderTexture::beginWithClear(float r, float g, float b, float a) {
    beginWithClear(r, g, b, a, 0, 0, attachment::COLOR);
}

void RenderTexture::beginWithClear(float r, float g, float b, float a, float depthValue) {
    beginWithClear(r, g, b, a, depthValue, 0, attachment::COLOR | attachment::DEPTH);
}

void RenderTexture::beginWithClear(float r, float g, float b, float a, float depthValue, int stencilValue) {
    beginWithClear(r, g, b, a, depthValue, stencilValue, attachment::ALL);
}

void RenderTexture::beginWithClear(float r, float g, float b, float a, float depthValue, int stencilValue,
                                   ClearFlag flags) {
    setClearColor(Color4F(r, g, b, a));
    setClearDepth(depthValue);
    setClearStencil(stencilValue);
    setClearFlags(flags);
    begin();
    // Follows begin() so that it enters the new group behind _beginCommand and clears the texture,
    // not the target used before. It takes _clearFlags and not the argument, because
    // setClearFlags() may have narrowed them.
    _director->getRenderer()->clear(_clearFlags, _clearColor, _clearDepth, _clearStencil, FIRST);
}

void RenderTexture::clear(float r, float g, float b, float a) {
    // An empty pair of begin() and end() is enough, as the clear is a queued command itself.
    beginWithClear(r, g, b, a);
    end();
}

void RenderTexture::setClearFlags(ClearFlag clearFlags) {
    // Without a depth and stencil texture there is only colour to clear: ALL becomes COLOR, while
    // NONE stays NONE.
    const bool onlyColor = clearFlags != attachment::NONE && !_depthStencilTexture;
    _clearFlags = onlyColor ? attachment::COLOR : clearFlags;
}

// Reading and saving

void RenderTexture::newImage(const std::function<void(Image*)>& callback, bool flip) {
    // The callback is not called in this case, whereas a failed read calls it with null.
    if (!_texture2D)
        return;
    const Size& size = _texture2D->getContentSizeInPixels();
    // Ownership passes to the callback, which has to release the image. If reading fails, the
    // image is deleted here instead.
    auto* image = new Image;
    _texture2D->getBackendTexture()->getBytes(
        0, 0, static_cast<int>(size.width), static_cast<int>(size.height), flip,
        [image, callback](const unsigned char* pixels, int width, int height) {
            // Four bytes per pixel. The product starts from a 64-bit 4, so 30000 by 30000 pixels
            // give 3600000000, which would not fit into an int.
            if (pixels &&
                image->initWithRawData(pixels, std::int64_t{4} * width * height, width, height, 8, false)) {
                callback(image);
            } else {
                delete image;
                callback(nullptr);
            }
        });
}

bool RenderTexture::saveToFile(const std::string& fileName, bool isRGBA, const SaveCallback& callback) {
    // The lower-case copy serves only to find the extension; the file keeps the name it was given.
    // The unsigned char matters because tolower() is undefined for negative values.
    std::string lowerCase = fileName;
    std::transform(lowerCase.begin(), lowerCase.end(), lowerCase.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    if (lowerCase.find(".png") != std::string::npos)
        return saveToFile(fileName, Image::Format::PNG, isRGBA, callback);
    // An unknown extension is logged, and the image is still saved as JPG under the given name.
    if (lowerCase.find(".jpg") == std::string::npos)
        log("Only PNG and JPG format are supported now!");
    else if (isRGBA)
        log("RGBA is not supported for JPG format.");
    return saveToFile(fileName, Image::Format::JPG, false, callback);
}

bool RenderTexture::saveToFile(const std::string& fileName, Image::Format format, bool isRGBA,
                               const SaveCallback& callback) {
    ENGINE_ASSERT(format == Image::Format::JPG || format == Image::Format::PNG,
                  "the image can only be saved as JPG or PNG format");
    if (isRGBA && format == Image::Format::JPG)
        log("RGBA is not supported for JPG format");

    retain(); // until the callback has run
    const std::string path = FileUtils::getInstance()->getWritablePath() + fileName;
    // Each save gets a command of its own, so several can wait at once. The renderer is given its
    // address, so the container must not move its elements when another is added.
    CallbackCommand& command = _saveToFileCommands.emplace_back();
    command.init(_globalZOrder);
    command.func = [=, this] { onSaveToFile(path, isRGBA, callback); };
    _director->getRenderer()->addCommand(&command);
    // True means that the save is queued, not that the file has been written.
    return true;
}

void RenderTexture::onSaveToFile(const std::string& filename, bool isRGBA, const SaveCallback& callback) {
    Scheduler* scheduler = _scheduler; // this node holds it, even when the program ends meanwhile
    const auto save = [=, this](Image* image) {
        if (image) {
            image->saveToFile(filename, !isRGBA);
            image->release();
        }
        // Done here and not in the command's own function, which would otherwise destroy itself
        // while running.
        _saveToFileCommands.pop_front();
        // Called even when no image could be read and no file was written.
        if (callback)
            callback(this, filename);
        // Has to be the last step, since it may destroy this object, which the callback still
        // receives. The running function is held by the scheduler, so an immediate release does
        // not pull it away.
        release();
    };
    // Moves the rest to the main thread, wherever the pixels arrive, so that the command list and
    // the caller's callback are used only there.
    newImage([=](Image* image) { scheduler->performFunctionInMainThread([=] { save(image); }); }, true);
}

} // namespace engine
