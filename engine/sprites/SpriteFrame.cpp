/*
 * Describes one picture inside a texture by its rectangle, rotation, offset and untrimmed size.
 * Rectangle, offset and size are kept both in points and in pixels, converted with the director's
 * content scale factor when they are set, so a later change of the factor doesn't reach stored
 * values. The short init methods take points and pass pixels on to the long ones. A frame either
 * holds its texture or knows a file name, through which the texture cache is asked on demand.
 */
#include "engine/sprites/SpriteFrame.h"

#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"

#include <cmath>

namespace engine {

namespace {

float scaleFactor() {
    return Director::getInstance()->getContentScaleFactor();
}

} // namespace

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect) {
    auto* frame = new SpriteFrame;
    return finishCreate(frame, frame->initWithTexture(texture, rect));
}

SpriteFrame* SpriteFrame::createWithTexture(Texture2D* texture, const Rect& rect, bool rotated,
                                            const Vec2& offset, const Size& originalSize) {
    auto* frame = new SpriteFrame;
    return finishCreate(frame, frame->initWithTexture(texture, rect, rotated, offset, originalSize));
}

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rect) {
    auto* frame = new SpriteFrame;
    frame->initWithTextureFilename(filename, rect);
    return finishCreate(frame, true);
}

SpriteFrame* SpriteFrame::create(const std::string& filename, const Rect& rect, bool rotated,
                                 const Vec2& offset, const Size& originalSize) {
    auto* frame = new SpriteFrame;
    return finishCreate(frame, frame->initWithTextureFilename(filename, rect, rotated, offset, originalSize));
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rect) {
    // With a scale factor of 2, a width of 30 points becomes 60 pixels here, and setGeometry
    // derives the 30 points again. The picture counts as neither rotated nor trimmed.
    const Rect rectInPixels = rect * scaleFactor();
    return initWithTexture(texture, rectInPixels, false, Vec2::ZERO, rectInPixels.size);
}

bool SpriteFrame::initWithTexture(Texture2D* texture, const Rect& rect, bool rotated, const Vec2& offset,
                                  const Size& originalSize) {
    setTexture(texture);
    setGeometry(rect, rotated, offset, originalSize);
    return true;
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& rect) {
    const Rect rectInPixels = rect * scaleFactor();
    return initWithTextureFilename(filename, rectInPixels, false, Vec2::ZERO, rectInPixels.size);
}

bool SpriteFrame::initWithTextureFilename(const std::string& filename, const Rect& rect, bool rotated,
                                          const Vec2& offset, const Size& originalSize) {
    // Only the existence of the file is checked, and a missing one leaves the frame unchanged.
    // Loading waits until getTexture is called.
    if (!FileUtils::getInstance()->isFileExist(filename))
        return false;
    _textureFilename = filename;
    setGeometry(rect, rotated, offset, originalSize);
    return true;
}

// Expects pixels throughout; the values in points are derived from them.
void SpriteFrame::setGeometry(const Rect& rect, bool rotated, const Vec2& offset, const Size& originalSize) {
    setRectInPixels(rect);
    setOffsetInPixels(offset);
    _originalSizeInPixels = originalSize;
    _originalSize = originalSize / scaleFactor();
    _rotated = rotated;
}

SpriteFrame::~SpriteFrame() {
    setTexture(nullptr);
}

SpriteFrame* SpriteFrame::clone() const {
    // Passes the pixel values, as the long form expects, and the texture member itself, so that
    // cloning loads nothing. The copied file name lets the clone fetch its texture later.
    SpriteFrame* copy =
        createWithTexture(_texture, _rectInPixels, _rotated, _offsetInPixels, _originalSizeInPixels);
    copy->_textureFilename = _textureFilename;
    copy->setPolygonInfo(_polygonInfo);
    return copy;
}

// A texture found through the file name isn't stored in the frame, so the cache is asked at each
// call. The result is null when there is neither texture nor name.
Texture2D* SpriteFrame::getTexture() const {
    if (_texture || _textureFilename.empty())
        return _texture;
    return Director::getInstance()->getTextureCache()->addImage(_textureFilename);
}

void SpriteFrame::setTexture(Texture2D* texture) {
    if (_texture == texture)
        return;
    if (_texture) // a later frame could have the same address
        _texture->removeSpriteFrameCapInset(this);
    // This comes last because it may drop the final reference to the old texture, which is still
    // needed above.
    replaceHeld(_texture, texture);
}

// Both forms are written together here and in the setters below, so that they can't drift apart.
void SpriteFrame::setRect(const Rect& rect) {
    _rect = rect;
    _rectInPixels = rect * scaleFactor();
}

void SpriteFrame::setRectInPixels(const Rect& rect) {
    _rectInPixels = rect;
    _rect = rect / scaleFactor();
}

void SpriteFrame::setOffset(const Vec2& offset) {
    _offset = offset;
    _offsetInPixels = offset * scaleFactor();
}

void SpriteFrame::setOffsetInPixels(const Vec2& offset) {
    _offsetInPixels = offset;
    _offset = offset / scaleFactor();
}

void SpriteFrame::setCenterRectInPixels(const Rect& centerRect) {
    _centerRect = centerRect / scaleFactor();
}

bool SpriteFrame::hasCenterRect() const {
    // A NaN marks a rectangle that was never set, so one that starts at 0 still counts as set. NaN
    // is unequal even to itself, which is why isnan is needed.
    return !std::isnan(_centerRect.origin.x);
}

bool SpriteFrame::hasAnchorPoint() const {
    return !std::isnan(_anchorPoint.x);
}

} // namespace engine
