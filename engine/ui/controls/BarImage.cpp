/*
 * Draws the picture of a bar, whole or cut to its first part, either sliced or scaled. Loading
 * records the size and rectangle of the whole picture; showPart narrows what the renderer shows,
 * and showWhole restores it from that record. createRenderer has to come first, because loading,
 * slicing and showing go straight to the renderer.
 */
#include "engine/ui/controls/BarImage.h"

#include "engine/sprites/SpriteFrameCache.h"
#include "engine/ui/Helper.h"
#include "engine/ui/ImageLoading.h"
#include "engine/ui/Scale9Sprite.h"

namespace engine::ui {

void BarImage::createRenderer(Widget& control, int localZOrder) {
    _renderer = Scale9Sprite::create();
    _renderer->setScale9Enabled(false);
    control.addProtectedChild(_renderer, localZOrder);
}

void BarImage::load(const std::string& name, Widget::TextureResType type) {
    // Recorded even for an empty name, so the source then says empty while the old picture stays.
    _source = makeResourceData(name, type);
    if (name.empty())
        return;
    if (type == Widget::TextureResType::SPRITE_FRAME) {
        load(SpriteFrameCache::getInstance()->getSpriteFrameByName(name));
    } else if (type == Widget::TextureResType::IMAGE_FILE) {
        _renderer->setTexture(name);
        finishLoad();
    }
}

void BarImage::load(SpriteFrame* spriteFrame) {
    if (!spriteFrame)
        return;
    _renderer->setSpriteFrame(spriteFrame);
    finishLoad();
}

void BarImage::finishLoad() {
    // Measured right after loading, before showPart can narrow the renderer's size and rectangle.
    _textureSize = _renderer->getContentSize();
    _textureRect = _renderer->getTextureRect();
    _renderer->setCapInsets(_capInsets);
}

void BarImage::copyPicture(const BarImage& model) {
    model._renderer->copyTo(_renderer);
    _textureSize = model._textureSize;
    _textureRect = model._textureRect;
    _capInsets = model._capInsets;
    // The model may have been cut off when it was copied, so the whole is restored from the fields
    // just taken over.
    showWhole();
}

void BarImage::setSliced(bool sliced) {
    // The order matters: the whole picture comes back before the mode changes, and the insets go
    // last because they reach the renderer only while it is sliced.
    showWhole();
    _renderer->setScale9Enabled(sliced);
    setCapInsets(_capInsets);
}

void BarImage::setCapInsets(const Rect& capInsets) {
    _capInsets = Helper::restrictCapInsetRect(capInsets, _textureSize);
    if (_renderer->isScale9Enabled())
        _renderer->setCapInsets(_capInsets);
}

void BarImage::stretchTo(const Size& size) {
    if (_renderer->isScale9Enabled()) {
        _renderer->setPreferredSize(size);
        _renderer->setScale(1);
    } else if (_textureSize.width > 0 && _textureSize.height > 0) {
        _renderer->setScale(size.width / _textureSize.width, size.height / _textureSize.height);
    } else {
        _renderer->setScale(1);
    }
}

// With a fraction of 0.25 and a whole of 300x20, a sliced bar becomes 75x20. An unsliced 200 wide
// texture is cut to 50, which the scale of 1.5 set by stretchTo shows as 75.
void BarImage::showPart(float fraction, const Size& wholeSize) {
    if (_renderer->isScale9Enabled())
        return _renderer->setPreferredSize({wholeSize.width * fraction, wholeSize.height});
    Rect part = _textureRect;
    part.size.width = _textureSize.width * fraction;
    _renderer->setTextureRect(part, _renderer->isTextureRectRotated(), part.size);
}

void BarImage::showWhole() {
    _renderer->setTextureRect(_textureRect, _renderer->isTextureRectRotated(), _textureSize);
}

} // namespace engine::ui
