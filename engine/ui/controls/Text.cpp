#include "engine/ui/controls/Text.h"

#include "engine/base/ObjectFactory.h"
#include "engine/files/FileUtils.h"

namespace engine::ui {

namespace {

constexpr int LABEL_Z_ORDER = -1;
constexpr float PRESSED_SCALE_OFFSET = 0.5f;

const ObjectFactory::TInfo registration("Text", &Text::createInstance);

} // namespace

Text* Text::create() {
    auto* widget = new Text;
    return finishCreate(widget, widget->init());
}

Text* Text::create(const std::string& text, const std::string& fontName, float fontSize) {
    auto* widget = new Text;
    return finishCreate(widget, widget->init(text, fontName, fontSize));
}

bool Text::init(const std::string& text, const std::string& fontName, float fontSize) {
    if (!Widget::init())
        return false;
    setFontSize(fontSize); // first, or the font would be opened in a size that nobody wants
    setFontName(fontName);
    setString(text);
    return true;
}

void Text::initRenderer() {
    _label = Label::create();
    addProtectedChild(_label, LABEL_Z_ORDER);
}

// Text and font

void Text::setString(const std::string& text) {
    if (text == _label->getString())
        return;
    _label->setString(text);
    refit();
}

void Text::setFontName(const std::string& name) {
    if (FileUtils::getInstance()->isFileExist(name)) {
        _ttfConfig config = _label->getTTFConfig();
        config.fontFilePath = name;
        config.fontSize = _fontSize;
        _label->setTTFConfig(config);
        _type = Type::TTF;
    } else {
        _label->setSystemFontName(name);
        if (_type == Type::TTF) {
            _label->setSystemFontSize(_fontSize);
            _label->requestSystemFontRefresh();
        }
        _type = Type::SYSTEM;
    }
    _fontName = name;
    refit();
}

void Text::setFontSize(float size) {
    if (_type == Type::SYSTEM) {
        _label->setSystemFontSize(size);
    } else {
        _ttfConfig config = _label->getTTFConfig();
        config.fontSize = size;
        _label->setTTFConfig(config);
    }
    _fontSize = size;
    refit();
}

// Effects

void Text::enableShadow(const Color4B& color, const Size& offset, int blurRadius) {
    _label->enableShadow(color, offset, blurRadius);
}

void Text::enableOutline(const Color4B& color, int outlineSize) {
    _label->enableOutline(color, outlineSize);
    refit();
}

void Text::enableGlow(const Color4B& color) {
    if (_type == Type::TTF)
        _label->enableGlow(color);
}

void Text::disableEffect() {
    _label->disableEffect();
    refit();
}

void Text::disableEffect(LabelEffect effect) {
    _label->disableEffect(effect);
    if (effect == LabelEffect::OUTLINE)
        refit();
}

// Size

void Text::setTextAreaSize(const Size& size) {
    _label->setDimensions(size.width, size.height);
    if (!_ignoreSize)
        _customSize = size;
    refit();
}

Size Text::getAutoRenderSize() {
    if (_ignoreSize)
        return _label->getContentSize();
    _label->setDimensions(0, 0);
    const Size size = _label->getContentSize();
    _label->setDimensions(_contentSize.width, _contentSize.height);
    return size;
}

void Text::refit() {
    updateContentSizeWithTextureSize(getVirtualRendererSize());
    _fitDirty = true;
}

void Text::onSizeChanged() {
    Widget::onSizeChanged();
    _fitDirty = true;
}

void Text::adaptRenderers() {
    if (std::exchange(_fitDirty, false))
        fitLabel();
}

void Text::fitLabel() {
    if (_ignoreSize) {
        _normalScale = {1, 1};
    } else {
        _label->setDimensions(_contentSize.width, _contentSize.height);
        const Size size = _label->getContentSize();
        if (size.width <= 0 || size.height <= 0)
            return _label->setScale(1);
        _normalScale = {_contentSize.width / size.width, _contentSize.height / size.height};
    }
    _label->setScale(_normalScale.x, _normalScale.y);
    _label->setPosition(_contentSize * 0.5f);
}

// Looks

void Text::onPressStateChangedToNormal() {
    if (_touchScaleChangeEnabled)
        _label->setScale(_normalScale.x, _normalScale.y);
}

void Text::onPressStateChangedToPressed() {
    if (_touchScaleChangeEnabled)
        _label->setScale(_normalScale.x + PRESSED_SCALE_OFFSET, _normalScale.y + PRESSED_SCALE_OFFSET);
}

// Cloning

void Text::copySpecialProperties(Widget* model) {
    const auto* text = dynamic_cast<Text*>(model);
    if (!text)
        return;
    setFontSize(text->_fontSize);
    setFontName(text->_fontName);
    setTextColor(text->getTextColor());
    setString(text->getString());
    setTouchScaleChangeEnabled(text->_touchScaleChangeEnabled);
    setTextHorizontalAlignment(text->getTextHorizontalAlignment());
    setTextVerticalAlignment(text->getTextVerticalAlignment());
    setTextAreaSize(text->getTextAreaSize());
    setContentSize(text->getContentSize());
    copyEffects(*text);
}

void Text::copyEffects(const Text& model) {
    if (model.getLabelEffectType() == LabelEffect::GLOW)
        enableGlow(model.getEffectColor());
    else if (model.getLabelEffectType() == LabelEffect::OUTLINE)
        enableOutline(model.getEffectColor(), model.getOutlineSize());
    if (model.isShadowEnabled())
        enableShadow(model.getShadowColor(), model.getShadowOffset(),
                     static_cast<int>(model.getShadowBlurRadius()));
}

} // namespace engine::ui
