#include "engine/ui/controls/StateImages.h"

#include "engine/ui/Helper.h"
#include "engine/ui/ImageLoading.h"

namespace engine::ui {

namespace {

constexpr int Z_ORDER = -2;

} // namespace

void StateImages::createRenderers(Widget& control, Scale9Sprite::RenderingType type) {
    for (Image& image : _images) {
        image.renderer = Scale9Sprite::create();
        control.addProtectedChild(image.renderer, Z_ORDER);
    }
    setRenderingType(type);
}

void StateImages::createRenderersIn(Node& parent) {
    for (Image& image : _images) {
        image.renderer = Scale9Sprite::create();
        parent.addChild(image.renderer);
    }
    setRenderingType(Scale9Sprite::RenderingType::SIMPLE);
}

// Images

void StateImages::load(State state, const std::string& name, Widget::TextureResType type) {
    _images[state].source = makeResourceData(name, type);
    finishLoad(state, loadImage(*getRenderer(state), name, type));
}

void StateImages::load(State state, SpriteFrame* spriteFrame) {
    finishLoad(state, spriteFrame && getRenderer(state)->initWithSpriteFrame(spriteFrame));
}

void StateImages::finishLoad(State state, bool loaded) {
    Image& image = _images[state];
    image.textureSize = image.renderer->getOriginalSize();
    image.loaded = loaded;
    _fitDirty = true;
}

void StateImages::reset(State state) {
    Image& image = _images[state];
    image.source = {};
    image.textureSize = Size::ZERO;
    image.loaded = false;
}

void StateImages::copyPictures(const StateImages& model) {
    for (State state : STATES) {
        model.getRenderer(state)->copyTo(getRenderer(state));
        finishLoad(state, model.isLoaded(state));
    }
}

void StateImages::copySources(const StateImages& model) {
    for (State state : STATES)
        _images[state].source = model.getSource(state);
}

// Stretching

void StateImages::setRenderingType(Scale9Sprite::RenderingType type) {
    for (Image& image : _images)
        image.renderer->setRenderingType(type);
    _fitDirty = true;
}

void StateImages::setCapInsets(State state, const Rect& capInsets) {
    Image& image = _images[state];
    image.capInsets = Helper::restrictCapInsetRect(capInsets, image.textureSize);
    if (image.renderer->isScale9Enabled())
        image.renderer->setCapInsets(image.capInsets);
}

void StateImages::fit(const Size& size) {
    if (!_fitDirty && _fittedSize.equals(size))
        return;
    for (Image& image : _images) {
        image.renderer->setPreferredSize(size);
        image.renderer->setPosition(size * 0.5f);
    }
    _fittedSize = size;
    _fitDirty = false;
}

// Looks

void StateImages::showNormal() {
    getRenderer(NORMAL)->setState(Scale9Sprite::State::NORMAL);
    setVisible(true, false, false);
}

void StateImages::showPressed() {
    getRenderer(NORMAL)->setState(Scale9Sprite::State::NORMAL);
    setVisible(!isLoaded(PRESSED), true, false);
}

void StateImages::showDisabled() {
    if (!isLoaded(DISABLED))
        getRenderer(NORMAL)->setState(Scale9Sprite::State::GRAY);
    setVisible(!isLoaded(DISABLED), false, isLoaded(DISABLED));
}

void StateImages::setVisible(bool normal, bool pressed, bool disabled) {
    getRenderer(NORMAL)->setVisible(normal);
    getRenderer(PRESSED)->setVisible(pressed);
    getRenderer(DISABLED)->setVisible(disabled);
}

} // namespace engine::ui
