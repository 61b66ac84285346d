#include "engine/ui/controls/LoadingBar.h"

#include "engine/base/ObjectFactory.h"
#include "engine/ui/Scale9Sprite.h"

namespace engine::ui {

namespace {

constexpr int BAR_Z_ORDER = -1;

const ObjectFactory::TInfo registration("LoadingBar", &LoadingBar::createInstance);

} // namespace

LoadingBar* LoadingBar::create() {
    auto* bar = new LoadingBar;
    return finishCreate(bar, bar->init());
}

LoadingBar* LoadingBar::create(const std::string& textureName, float percentage) {
    return create(textureName, TextureResType::IMAGE_FILE, percentage);
}

LoadingBar* LoadingBar::create(const std::string& textureName, TextureResType texType, float percentage) {
    LoadingBar* bar = create();
    if (bar) {
        bar->loadTexture(textureName, texType);
        bar->setPercent(percentage);
    }
    return bar;
}

void LoadingBar::initRenderer() {
    _bar.createRenderer(*this, BAR_Z_ORDER);
    placeRenderer();
}

Node* LoadingBar::getVirtualRenderer() {
    return _bar.getRenderer();
}

// Image

void LoadingBar::loadTexture(const std::string& texture, TextureResType texType) {
    if (texture.empty())
        return;
    _bar.load(texture, texType);
    adoptAsCustomSize(_bar.getTextureSize());
    setupTexture();
}

void LoadingBar::loadTexture(SpriteFrame* spriteFrame) {
    _bar.load(spriteFrame);
    setupTexture();
}

void LoadingBar::setupTexture() {
    handleSpriteFlipX();
    updateChildrenDisplayedRGBA();
    updateContentSizeWithTextureSize(_bar.getTextureSize());
    barRendererScaleChangedWithSize();
    _fitDirty = true;
}

void LoadingBar::onScale9Changed() {
    _bar.setSliced(isScale9Enabled());
    updateProgressBar();
    _fitDirty = true;
}

// Progress

void LoadingBar::setPercent(float percent) {
    percent = std::clamp(percent, 0.0f, FULL);
    if (_percent == percent)
        return;
    _percent = percent;
    if (_totalLength > 0)
        updateProgressBar();
}

void LoadingBar::updateProgressBar() {
    _bar.showPart(_percent / FULL, {_totalLength, _contentSize.height});
}

void LoadingBar::setDirection(Direction direction) {
    if (_direction == direction)
        return;
    _direction = direction;
    placeRenderer();
    handleSpriteFlipX();
}

void LoadingBar::handleSpriteFlipX() {
    if (!isScale9Enabled())
        _bar.getRenderer()->setFlippedX(_direction != Direction::LEFT);
}

// Size

void LoadingBar::onSizeChanged() {
    Widget::onSizeChanged();
    _fitDirty = true;
}

void LoadingBar::adaptRenderers() {
    if (std::exchange(_fitDirty, false))
        barRendererScaleChangedWithSize();
}

void LoadingBar::barRendererScaleChangedWithSize() {
    const Size whole = _ignoreSize && !_unifySize ? _bar.getTextureSize() : _contentSize;
    _totalLength = whole.width;
    if (!_unifySize)
        _bar.stretchTo(whole);
    placeRenderer();
    updateProgressBar();
}

void LoadingBar::placeRenderer() {
    const float edge = _direction == Direction::LEFT ? 0 : 1;
    _bar.getRenderer()->setAnchorPoint({edge, 0.5f});
    _bar.getRenderer()->setPosition(edge * _totalLength, _contentSize.height / 2);
}

// Cloning

void LoadingBar::copySpecialProperties(Widget* model) {
    const auto* bar = dynamic_cast<LoadingBar*>(model);
    if (!bar)
        return;
    copySlicing(*bar);
    _bar.copyPicture(bar->_bar);
    _bar.setSource(bar->_bar.getSource());
    _percent = bar->_percent;
    _direction = bar->_direction;
    setupTexture();
}

} // namespace engine::ui
