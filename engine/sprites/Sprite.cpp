/*
 * Creates sprites from files, textures, frames and polygon meshes, and keeps texture, program,
 * blending and vertex colours in step. The initialisers come down to initWithTexture with a
 * rectangle, which resets the sprite to a plain one; a frame or a mesh is applied on top of that.
 * setTexture puts a shared white texture in place of a missing one, so the code after it can use
 * _texture without a check. For drawing, the sprite hands the renderer a command of its own that
 * refers to its triangles, while a batched sprite also writes its quad to the atlas.
 */
#include "engine/sprites/Sprite.h"

#include "engine/actions/Animation.h"
#include "engine/actions/AnimationCache.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureAtlas.h"
#include "engine/renderer/TextureCache.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteFrameCache.h"

#include <algorithm>

namespace engine {

namespace {

/// Shared by all sprites without a picture.
Texture2D* whiteTexture() {
    const std::string key = "/engine_2x2_white_image";
    TextureCache* cache = Director::getInstance()->getTextureCache();
    if (Texture2D* texture = cache->getTextureForKey(key))
        return texture;

    constexpr int side = 2;
    unsigned char pixels[side * side * 4];
    // All channels at 255 make opaque white, which leaves a colour that is multiplied with it
    // unchanged.
    std::fill(std::begin(pixels), std::end(pixels), 255);
    Image image;
    Texture2D* texture =
        image.initWithRawData(pixels, sizeof pixels, side, side, 8) ? cache->addImage(&image, key) : nullptr;
    ENGINE_ASSERT(texture != nullptr, "The 2x2 empty texture was created unsuccessfully.");
    return texture;
}

} // namespace

Sprite* Sprite::create() {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->init());
}

Sprite* Sprite::create(const std::string& filename) {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithFile(filename));
}

Sprite* Sprite::create(const std::string& filename, const Rect& rect) {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithFile(filename, rect));
}

Sprite* Sprite::create(const PolygonInfo& info) {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithPolygon(info));
}

Sprite* Sprite::createWithTexture(Texture2D* texture) {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithTexture(texture));
}

Sprite* Sprite::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithTexture(texture, rect, rotated));
}

Sprite* Sprite::createWithSpriteFrame(SpriteFrame* spriteFrame) {
    // No frame means no sprite, which also covers a name that createWithSpriteFrameName did not
    // find, should its assertion not stop the program.
    if (!spriteFrame)
        return nullptr;
    auto* sprite = new Sprite;
    return finishCreate(sprite, sprite->initWithSpriteFrame(spriteFrame));
}

Sprite* Sprite::createWithSpriteFrameName(const std::string& spriteFrameName) {
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(spriteFrameName);
    ENGINE_ASSERT(frame != nullptr, ("Invalid spriteFrameName: " + spriteFrameName).c_str());
    return createWithSpriteFrame(frame);
}

bool Sprite::init() {
    // The null texture is allowed here, unlike in the overload without a rectangle, because
    // setTexture replaces it by the white one.
    return initWithTexture(nullptr, Rect::ZERO);
}

bool Sprite::initWithFile(const std::string& filename) {
    if (filename.empty()) {
        log("Call Sprite::initWithFile with blank resource filename.");
        return false;
    }
    _resourceName = filename;
    Texture2D* texture = _director->getTextureCache()->addImage(filename);
    // The texture is tested first because the overload called here asserts that there is one and
    // reads its size.
    return texture && initWithTexture(texture);
}

bool Sprite::initWithFile(const std::string& filename, const Rect& rect) {
    ENGINE_ASSERT(!filename.empty(), "Invalid filename");
    _resourceName = filename;
    Texture2D* texture = _director->getTextureCache()->addImage(filename);
    return texture && initWithTexture(texture, rect);
}

bool Sprite::initWithPolygon(const PolygonInfo& info) {
    Texture2D* texture = _director->getTextureCache()->addImage(info.getFilename());
    if (!texture || !initWithTexture(texture))
        return false;
    // The rectangle of the mesh is in pixels and the content size in points: 100 by 60 pixels at a
    // scale of 2 make 50 by 30. Size and mesh are set last, as initWithTexture has just set the
    // sprite up for the whole texture.
    Node::setContentSize(info.getRect().size / _director->getContentScaleFactor());
    setPolygonInfo(info);
    return true;
}

bool Sprite::initWithSpriteFrameName(const std::string& spriteFrameName) {
    ENGINE_ASSERT(!spriteFrameName.empty(), "Invalid spriteFrameName");
    _resourceName = spriteFrameName;
    _resourceType = 1;
    return initWithSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName(spriteFrameName));
}

bool Sprite::initWithSpriteFrame(SpriteFrame* spriteFrame) {
    ENGINE_ASSERT(spriteFrame != nullptr, "spriteFrame can't be nullptr!");
    spriteFrame->retain(); // the sprite could be the only one that holds it
    const bool initialised =
        initWithTexture(spriteFrame->getTexture(), spriteFrame->getRect(), spriteFrame->isRotated());
    // initWithTexture forgets any frame and its offset, so the frame is set after it. By the time
    // of the release below, the sprite holds a reference of its own.
    if (initialised)
        setSpriteFrame(spriteFrame);
    spriteFrame->release();
    return initialised;
}

bool Sprite::initWithTexture(Texture2D* texture) {
    ENGINE_ASSERT(texture != nullptr, "Invalid texture for sprite");
    return initWithTexture(texture, Rect(Vec2::ZERO, texture->getContentSize()));
}

bool Sprite::initWithTexture(Texture2D* texture, const Rect& rect, bool rotated) {
    if (!Node::init())
        return false;
    // Leaving the batch comes first, since setTexture would otherwise insist on the texture of the
    // batch node.
    setBatchNode(nullptr);
    forgetSpriteFrame();
    _flippedX = _flippedY = false;
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    setTexture(texture);
    // setTexture does this only when the texture changes. A sprite that is initialised again with
    // the same one would keep its old blending without this call.
    updateBlendFunc();
    setTextureRect(rect, rotated, rect.size);
    // Called outright, because setOpacityModifyRGB skips the colours when its value stays the
    // same.
    updateColor();
    setDirtyRecursively(true);
    return true;
}

Sprite::~Sprite() {
    replaceHeld<Texture2D>(_texture, nullptr);
    forgetSpriteFrame();
}

std::string Sprite::getDescription() const {
    const Texture2D* texture = drawnTexture();
    const void* id = texture ? texture->getBackendTexture() : nullptr;
    return StringUtils::format("<Sprite | Tag = %d, TextureID = %p>", _tag, id);
}

// Texture and program

const Texture2D* Sprite::drawnTexture() const {
    // A batched sprite is drawn with the texture of its atlas, whatever it holds itself.
    return _renderMode == RenderMode::QUAD_BATCHNODE ? _textureAtlas->getTexture() : _texture;
}

void Sprite::setTexture(const std::string& filename) {
    Texture2D* texture = _director->getTextureCache()->addImage(filename);
    // If the file cannot be loaded, an unbatched sprite gets the white texture and an empty
    // rectangle. The frame is dropped because it describes a part of the former texture.
    setTexture(texture);
    forgetSpriteFrame();
    setTextureRect(texture ? Rect(Vec2::ZERO, texture->getContentSize()) : Rect::ZERO);
}

void Sprite::setTexture(Texture2D* texture) {
    const bool separateAlpha = texture && texture->getAlphaTextureName();
    // This installs a new program state on every call, even for the same texture, so a custom one
    // has to be set after the texture. A texture with a separate alpha texture needs the shader
    // that reads both.
    updateShaders(positionTextureColor_vert, separateAlpha ? etc1_frag : positionTextureColor_frag);
    ENGINE_ASSERT(_renderMode != RenderMode::QUAD_BATCHNODE || (texture && texture == drawnTexture()),
                  "Sprite: Batched sprites should use the same texture as the batchnode");

    if (!texture)
        texture = whiteTexture();
    if (_texture != texture) {
        replaceHeld(_texture, texture);
        // Replaces a blend function that was set by hand, but only when the texture really
        // changes.
        updateBlendFunc();
    }
    // updateShaders has bound the texture held until then, so the current one is bound again.
    _uniforms.setTexture(*_programState, _texture);
}

void Sprite::updateShaders(const char* vertexSource, const char* fragmentSource) {
    auto* programState = new backend::ProgramState(vertexSource, fragmentSource);
    setProgramState(programState);
    // Gives up the reference from new; the node keeps the state alive from here on.
    programState->release();
}

void Sprite::setProgramState(backend::ProgramState* programState) {
    ENGINE_ASSERT(programState != nullptr, "argument should not be nullptr");
    Node::setProgramState(programState);
    PipelineDescriptor& pipeline = _trianglesCommand.getPipelineDescriptor();
    pipeline.programState = programState;
    pipeline.setSpriteVertexLayout();
    // The places of the uniforms belong to one program, so they are looked up again before the
    // texture is bound through them.
    _uniforms.locate(*programState);
    _uniforms.setTexture(*programState, _texture);
}

void Sprite::updateBlendFunc() {
    const bool premultiplied = _texture->hasPremultipliedAlpha();
    // Both settings depend on the same fact and change together: in a premultiplied texture the
    // colours already contain the alpha, so the vertex colours must be multiplied by the opacity
    // too, or a faded sprite would look too bright.
    _blendFunc = BlendFunc::forAlpha(premultiplied);
    setOpacityModifyRGB(premultiplied);
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    if (!_texture || !_texture->getBackendTexture() ||
        !_visibility.check(*renderer, transform, getContentSize(), flags))
        return;
    _uniforms.setProjection(*_programState);
    // The command is a member and takes pointers to the vertices, not a mesh of its own, so sprite
    // and vertices have to last until the renderer is done with it. PolygonInfo sees to this when
    // its own mesh is replaced.
    _trianglesCommand.init(_globalZOrder, _texture, _blendFunc, _polygonInfo.getTriangles(), transform,
                           flags);
    renderer->addCommand(&_trianglesCommand);
}

// Sprite frames

void Sprite::setSpriteFrame(const std::string& spriteFrameName) {
    ENGINE_ASSERT(!spriteFrameName.empty(), "spriteFrameName must not be empty");
    SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(spriteFrameName);
    ENGINE_ASSERT(frame != nullptr, ("Invalid spriteFrameName :" + spriteFrameName).c_str());
    setSpriteFrame(frame);
}

void Sprite::forgetSpriteFrame() {
    replaceHeld<SpriteFrame>(_spriteFrame, nullptr);
    _unflippedOffset = Vec2::ZERO;
}

void Sprite::setSpriteFrame(SpriteFrame* spriteFrame) {
    replaceHeld(_spriteFrame, spriteFrame);
    _unflippedOffset = spriteFrame->getOffset();
    Texture2D* texture = spriteFrame->getTexture();
    // Frames that share a texture skip setTexture, so a custom program state and blend function
    // survive the change from one to the next.
    if (_texture != texture)
        setTexture(texture);

    if (_renderMode == RenderMode::POLYGON) // the mesh belongs to the frame before
        _renderMode = ownMode();
    setTextureRect(spriteFrame->getRect(), spriteFrame->isRotated(), spriteFrame->getOriginalSize());
    if (spriteFrame->hasPolygonInfo())
        showFramePolygon(spriteFrame->getPolygonInfo());
    // A frame without an anchor point or a centre rectangle leaves the present one as it is, even
    // if it came from the frame before.
    if (spriteFrame->hasAnchorPoint())
        setAnchorPoint(spriteFrame->getAnchorPoint());
    if (spriteFrame->hasCenterRect())
        setCenterRect(spriteFrame->getCenterRect());
}

void Sprite::setDisplayFrameWithAnimationName(const std::string& animationName, unsigned int frameIndex) {
    ENGINE_ASSERT(!animationName.empty(),
                  "Sprite#setDisplayFrameWithAnimationName. animationName must not be nullptr");
    Animation* animation = AnimationCache::getInstance()->getAnimation(animationName);
    ENGINE_ASSERT(animation != nullptr, "Sprite#setDisplayFrameWithAnimationName: Frame not found");
    SpriteFrame* frame = animation->getFrames().at(frameIndex)->getSpriteFrame();
    ENGINE_ASSERT(frame != nullptr, "Sprite#setDisplayFrame. Invalid frame");
    setSpriteFrame(frame);
}

bool Sprite::isFrameDisplayed(const SpriteFrame* spriteFrame) const {
    // Compares what is shown and not the pointers, so another frame object with the same
    // rectangle, texture and offset counts as displayed.
    return spriteFrame->getRect().equals(_rect) && spriteFrame->getTexture() == _texture &&
           spriteFrame->getOffset().equals(_unflippedOffset);
}

SpriteFrame* Sprite::getSpriteFrame() const {
    if (_spriteFrame)
        return _spriteFrame;
    // A sprite without a frame describes its present state in a new one, which it does not keep.
    // The sizes go from points to pixels: a width of 50 at a scale of 2 is passed as 100.
    const float scale = _director->getContentScaleFactor();
    return SpriteFrame::createWithTexture(_texture, _rect * scale, _rectRotated, _unflippedOffset * scale,
                                          _originalContentSize * scale);
}

// Colour

void Sprite::setOpacityModifyRGB(bool modify) {
    if (_opacityModifyRGB == modify)
        return;
    _opacityModifyRGB = modify;
    updateColor();
}

void Sprite::colorQuad(std::uint8_t opacity) {
    // With an opacity of 128, a red of 200 becomes 200 * 128 / 255 = 100 after the fraction is cut
    // off. Without the multiplication it stays 200; the alpha is 128 either way.
    const float scale = _opacityModifyRGB ? opacity / 255.0f : 1;
    const auto part = [scale](std::uint8_t value) { return static_cast<std::uint8_t>(value * scale); };
    const Color4B color(part(_displayedColor.r), part(_displayedColor.g), part(_displayedColor.b), opacity);
    for (V3F_C4B_T2F* corner : {&_quad.topLeft, &_quad.bottomLeft, &_quad.topRight, &_quad.bottomRight})
        corner->color = color;
}

void Sprite::updateColor() {
    colorQuad(_displayedOpacity);
    // The mesh can have other vertices than the quad, as with a polygon, so they are coloured as
    // well. The four corners are alike, and one of them can stand for all.
    const TrianglesCommand::Triangles& mesh = _polygonInfo.getTriangles();
    for (unsigned int i = 0; i < mesh.vertCount; ++i)
        mesh.verts[i].color = _quad.topLeft.color;

    if (_renderMode != RenderMode::QUAD_BATCHNODE)
        return;
    // A batched sprite is drawn from the atlas, so the new colour has to get there. Without an
    // index it has no place in the atlas yet, and the dirty mark puts the update off.
    if (_atlasIndex == NO_ATLAS_INDEX)
        setDirty(true);
    else
        _textureAtlas->updateQuad(&_quad, _atlasIndex);
}

} // namespace engine
