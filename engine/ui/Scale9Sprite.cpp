/*
 * Loads pictures through Sprite and slices them into a stretching middle and fixed borders. The
 * initialisers defined here end in finishInit, which sets up the insets only after a successful
 * load. The four border widths are what is stored, measured on the untrimmed picture; setCapInsets
 * writes them and, while slicing is on, derives the centre rectangle of the trimmed picture. A
 * picture must therefore be in place before its insets are set.
 */
#include "engine/ui/Scale9Sprite.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/backend/BuiltInShaders.h"
#include "engine/sprites/SpriteFrame.h"
#include "engine/sprites/SpriteFrameCache.h"

#include <algorithm>

namespace engine::ui {

namespace {

/// A nine-patch image has its marks in a frame of one pixel. The picture begins a little further in, so that
/// smoothing does not bring them into sight.
constexpr Vec2 NINE_PATCH_START(1.3f, 1.3f);
constexpr Size NINE_PATCH_FRAME(2, 2);

// The three measures are scaled together so that they stay in one unit: at a content scale factor
// of 2, a part 10 wide becomes 20.
SpriteFrame* frameFromPoints(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                             const Size& originalSize) {
    const float scale = Director::getInstance()->getContentScaleFactor();
    return SpriteFrame::createWithTexture(texture, rect * scale, rotated, offset * scale,
                                          originalSize * scale);
}

Rect fitInsets(const Rect& insets, const Size& picture) {
    // On a picture of 90 x 60, a zero rectangle gives origin (30, 20) and size 30 x 20.
    if (insets.equals(Rect::ZERO))
        return {picture / 3, picture / 3};
    // Each value is tested by itself: on a picture 30 wide, an x of 40 becomes 0 and a width of 50
    // becomes 1.
    return {insets.origin.x > picture.width ? 0 : insets.origin.x,
            insets.origin.y > picture.height ? 0 : insets.origin.y,
            insets.size.width > picture.width ? 1 : insets.size.width,
            insets.size.height > picture.height ? 1 : insets.size.height};
}

/// The same part, as far as it is left after the picture was trimmed, from the corner of what is left.
Rect inTrimmedPicture(const Rect& part, const Size& original, const Size& trimmed, const Vec2& offset) {
    // The offset runs from centre to centre. With 100 points trimmed to 60 and an offset of 5, 20
    // + 5 = 25 points are gone on the left. The y offset points upwards while insets count
    // downwards, hence the other sign.
    const float x = part.origin.x - ((original.width - trimmed.width) / 2 + offset.x);
    const float y = part.origin.y - ((original.height - trimmed.height) / 2 - offset.y);
    const float left = std::max(x, 0.0f);
    const float top = std::max(y, 0.0f);
    // The far edge is taken from the unclamped x. In the example above, a part at 20 that is 20
    // wide has x = -5, so left is 0 and the width 15.
    return {left, top, std::min(x + part.size.width, trimmed.width) - left,
            std::min(y + part.size.height, trimmed.height) - top};
}

bool hasFrame(const std::string& name) {
    return SpriteFrameCache::getInstance()->getSpriteFrameByName(name) != nullptr;
}

} // namespace

Scale9Sprite* Scale9Sprite::create() {
    auto* sprite = new Scale9Sprite;
    return finishCreate(sprite, sprite->init());
}

Scale9Sprite* Scale9Sprite::create(const std::string& file) {
    return create(Rect::ZERO, file);
}

Scale9Sprite* Scale9Sprite::create(const Rect& capInsets, const std::string& file) {
    auto* sprite = new Scale9Sprite;
    return finishCreate(sprite, sprite->initWithFile(capInsets, file));
}

Scale9Sprite* Scale9Sprite::create(const std::string& file, const Rect& rect, const Rect& capInsets) {
    auto* sprite = new Scale9Sprite;
    return finishCreate(sprite, sprite->initWithFile(file, rect, capInsets));
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets) {
    auto* sprite = new Scale9Sprite;
    return finishCreate(sprite, sprite->initWithSpriteFrame(spriteFrame, capInsets));
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name) {
    Scale9Sprite* sprite = createWithSpriteFrameName(name, Rect::ZERO);
    if (!sprite)
        log("Could not allocate Scale9Sprite()");
    return sprite;
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name, const Rect& capInsets) {
    auto* sprite = new Scale9Sprite;
    return finishCreate(sprite, sprite->initWithSpriteFrameName(name, capInsets));
}

Scale9Sprite* Scale9Sprite::resizableSpriteWithCapInsets(const Rect& capInsets) const {
    auto* sprite = new Scale9Sprite;
    // The new sprite gets the part shown and its untrimmed size, but neither the state nor the
    // rendering type of this one.
    return finishCreate(sprite,
                        sprite->init(this, _rect, _rectRotated, Vec2::ZERO, _originalContentSize, capInsets));
}

// Loading

bool Scale9Sprite::init() {
    return finishInit(Sprite::init(), Rect::ZERO);
}

bool Scale9Sprite::initWithFile(const std::string& file, const Rect& rect, const Rect& capInsets) {
    return finishInit(rect.equals(Rect::ZERO) ? Sprite::initWithFile(file) : Sprite::initWithFile(file, rect),
                      capInsets);
}

bool Scale9Sprite::initWithFile(const Rect& capInsets, const std::string& file) {
    return finishInit(Sprite::initWithFile(file), capInsets);
}

bool Scale9Sprite::initWithFile(const std::string& file) {
    return initWithFile(getCapInsets(), file);
}

bool Scale9Sprite::initWithFile(const std::string& file, const Rect& rect) {
    // Read before the load, because getCapInsets computes with the size of the current picture and
    // the evaluation order of arguments is unspecified. Borders of 10 on a width of 30 mean a
    // middle of 10; read after loading a width of 50, it would be 30.
    const Rect capInsets = getCapInsets();
    return finishInit(Sprite::initWithFile(file, rect), capInsets);
}

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets) {
    // A null frame counts as a failed load.
    return finishInit(spriteFrame && Sprite::initWithSpriteFrame(spriteFrame), capInsets);
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name, const Rect& capInsets) {
    return finishInit(hasFrame(name) && Sprite::initWithSpriteFrameName(name), capInsets);
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name) {
    return initWithSpriteFrameName(name, getCapInsets());
}

bool Scale9Sprite::init(const Sprite* sprite, const Rect& rect, const Rect& capInsets) {
    return init(sprite, rect, false, capInsets);
}

bool Scale9Sprite::init(const Sprite* sprite, const Rect& rect, bool rotated, const Rect& capInsets) {
    // Treats the part as untrimmed. A zero rect passes on a zero size, which the next overload
    // replaces by the size of the whole texture.
    return init(sprite, rect, rotated, Vec2::ZERO, rect.size, capInsets);
}

bool Scale9Sprite::init(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                        const Size& originalSize, const Rect& capInsets) {
    if (!sprite)
        return finishInit(initWithTexture(nullptr, rect, rotated), capInsets);
    Texture2D* texture = sprite->getTexture();
    const Rect part = rect.equals(Rect::ZERO) ? Rect(Vec2::ZERO, texture->getContentSize()) : rect;
    const Size untrimmed = originalSize.equals(Size::ZERO) ? part.size : originalSize;
    return initWithSpriteFrame(frameFromPoints(texture, part, rotated, offset, untrimmed), capInsets);
}

bool Scale9Sprite::finishInit(bool loaded, const Rect& capInsets) {
    if (loaded)
        setupSlice9(_texture, capInsets);
    return loaded;
}

void Scale9Sprite::setupSlice9(Texture2D* texture, const Rect& capInsets) {
    const Rect marked = texture && texture->isContain9PatchInfo()
                            ? texture->getSpriteFrameCapInset(_spriteFrame)
                            : Rect::ZERO;
    // Insets marked in the texture win over those of the caller.
    if (!marked.equals(Rect::ZERO)) {
        // The marks are cut off before the insets are set, since setCapInsets measures against the
        // new size: a rect 34 wide becomes 32.
        const Size size = _rect.size - NINE_PATCH_FRAME;
        setTextureRect({_rect.origin + NINE_PATCH_START, size}, _rectRotated, size);
        _isNinePatch = true;
        setCapInsets(marked);
    }
    if (!_isNinePatch)
        setCapInsets(capInsets);
}

bool Scale9Sprite::updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated,
                                    const Rect& capInsets) {
    return updateWithSprite(sprite, rect, rotated, Vec2::ZERO, rect.size, capInsets);
}

bool Scale9Sprite::updateWithSprite(const Sprite* sprite, const Rect& rect, bool rotated, const Vec2& offset,
                                    const Size& originalSize, const Rect& capInsets) {
    // Unlike init, this needs a sprite, and it applies the given insets without looking for marks
    // in the texture.
    setSpriteFrame(frameFromPoints(sprite->getTexture(), rect, rotated, offset, originalSize), capInsets);
    return true;
}

void Scale9Sprite::setSpriteFrame(SpriteFrame* spriteFrame, const Rect& capInsets) {
    // The frame goes first, so that the insets are fitted to the new picture.
    Sprite::setSpriteFrame(spriteFrame);
    setCapInsets(capInsets);
}

// Insets

void Scale9Sprite::setCapInsets(const Rect& capInsets) {
    const Rect insets = fitInsets(capInsets, _originalContentSize);
    // The borders are stored in every mode; only the centre rectangle depends on slicing. On a
    // width of 100, insets with x 30 and width 40 give a right border of 100 - 70 = 30.
    _insetLeft = insets.getMinX();
    _insetTop = insets.getMinY();
    _insetRight = _originalContentSize.width - insets.getMaxX();
    _insetBottom = _originalContentSize.height - insets.getMaxY();
    if (isScale9Enabled() && _renderMode != RenderMode::POLYGON)
        setCenterRect(inTrimmedPicture(insets, _originalContentSize, _rect.size, _unflippedOffset));
}

Rect Scale9Sprite::getCapInsets() const {
    return {_insetLeft, _insetTop, _originalContentSize.width - _insetLeft - _insetRight,
            _originalContentSize.height - _insetTop - _insetBottom};
}

void Scale9Sprite::updateCapInset() {
    if (isScale9Enabled())
        setCapInsets(getCapInsets());
}

void Scale9Sprite::setInsetLeft(float inset) {
    // The middle takes up the difference: on a width of 100 with borders of 30, a left border of
    // 20 gives a middle of 50. Without slicing, the value is merely stored.
    _insetLeft = inset;
    updateCapInset();
}

void Scale9Sprite::setInsetTop(float inset) {
    _insetTop = inset;
    updateCapInset();
}

void Scale9Sprite::setInsetRight(float inset) {
    _insetRight = inset;
    updateCapInset();
}

void Scale9Sprite::setInsetBottom(float inset) {
    _insetBottom = inset;
    updateCapInset();
}

// Rendering

bool Scale9Sprite::canChangeRendering(const char* operation) const {
    if (_renderMode == RenderMode::POLYGON)
        log("%s : Scale9Sprite::%s() can't be called when using POLYGON render modes", operation, operation);
    return _renderMode != RenderMode::POLYGON;
}

void Scale9Sprite::setRenderingType(RenderingType type) {
    if (!canChangeRendering("setRenderingType") || _renderingType == type)
        return;
    // Stored first, because updateCapInset does nothing unless the type is SLICE already. For
    // SIMPLE, a centre that covers the whole picture leaves no borders.
    _renderingType = type;
    if (type == RenderingType::SLICE)
        updateCapInset();
    else
        setCenterRectNormalized({0, 0, 1, 1});
}

void Scale9Sprite::setScale9Enabled(bool enabled) {
    // Needed besides the test in setRenderingType, whose early return would not keep
    // setStretchEnabled from running.
    if (!canChangeRendering("setScale9Enabled"))
        return;
    setRenderingType(enabled ? RenderingType::SLICE : RenderingType::SIMPLE);
    setStretchEnabled(enabled);
}

void Scale9Sprite::setState(State state) {
    if (_state == state)
        return;
    _state = state;
    applyState();
}

void Scale9Sprite::setTexture(Texture2D* texture) {
    Sprite::setTexture(texture); // with the normal program
    // The normal state needs nothing more, but gray has to be put back.
    if (_state == State::GRAY)
        applyState();
}

void Scale9Sprite::applyState() {
    // A picture whose alpha lies in a second texture needs a program that reads both.
    const bool separateAlpha = _texture && _texture->getAlphaTextureName();
    if (_state == State::NORMAL)
        updateShaders(positionTextureColor_vert, separateAlpha ? etc1_frag : positionTextureColor_frag);
    else if (_state == State::GRAY)
        updateShaders(positionTextureColor_vert, separateAlpha ? etc1Gray_frag : grayScale_frag);
}

void Scale9Sprite::copyTo(Scale9Sprite* copy) const {
    // This overload is Sprite's own and skips finishInit, so the nine-patch flag is copied by hand
    // further down.
    copy->initWithSpriteFrame(getSpriteFrame());
    if (_renderMode != RenderMode::POLYGON) {
        copy->setTextureRect(_rect, _rectRotated, _originalContentSize); // may be less than the frame
        copy->setRenderingType(_renderingType);
        copy->setStretchEnabled(isStretchEnabled());
    }
    copy->setContentSize(getContentSize());
    // Fitted to the copy's own picture, so the texture rect and the rendering type have to be in
    // place by now.
    copy->setCapInsets(getCapInsets());
    copy->_isNinePatch = _isNinePatch;
    copy->setState(_state);

    copy->setPosition(getPosition());
    copy->setScale(getScaleX(), getScaleY());
    copy->setRotationSkewX(getRotationSkewX());
    copy->setRotationSkewY(getRotationSkewY());
    copy->setColor(getColor());
    copy->setOpacity(getOpacity());
}

} // namespace engine::ui
