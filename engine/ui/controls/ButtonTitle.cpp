#include "engine/files/FileUtils.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"

#include <boost/algorithm/string/predicate.hpp>

namespace engine::ui {

namespace {

constexpr int TITLE_Z_ORDER = -1;
constexpr float DEFAULT_FONT_SIZE = 12;

} // namespace

void Button::createTitleRenderer() {
    _title = Label::create();
    _title->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    addProtectedChild(_title, TITLE_Z_ORDER);
}

void Button::createTitleRendererIfNull() {
    if (!_title)
        createTitleRenderer();
}

void Button::updateTitleLocation() {
    _title->setPosition(_contentSize * 0.5f);
}

void Button::setTitleLabel(Label* label) {
    if (_title == label)
        return;
    addProtectedChild(label, TITLE_Z_ORDER, INVALID_TAG);
    if (Label* before = std::exchange(_title, label))
        removeProtectedChild(before);
    updateTitleLocation();
}

void Button::setTitleText(const std::string& text) {
    if (text == getTitleText())
        return;
    createTitleRendererIfNull();
    if (getTitleFontSize() <= 0)
        setTitleFontSize(DEFAULT_FONT_SIZE);
    _title->setString(text);
    updateContentSize();
    updateTitleLocation();
}

std::string Button::getTitleText() const {
    return _title ? _title->getString() : "";
}

void Button::setTitleColor(const Color3B& color) {
    createTitleRendererIfNull();
    _title->setTextColor(Color4B(color));
}

Color3B Button::getTitleColor() const {
    return _title ? Color3B(_title->getTextColor()) : Color3B::WHITE;
}

void Button::setTitleFontSize(float size) {
    createTitleRendererIfNull();
    const Label::LabelType type = _title->getLabelType();
    if (type == Label::LabelType::TTF) {
        _ttfConfig config = _title->getTTFConfig();
        config.fontSize = size;
        _title->setTTFConfig(config);
    } else if (type == Label::LabelType::STRING_TEXTURE) {
        _title->setSystemFontSize(size);
    }
    if (type != Label::LabelType::BMFONT)
        updateContentSize();
}

float Button::getTitleFontSize() const {
    return _title ? _title->getRenderingFontSize() : -1;
}

void Button::setTitleFontName(const std::string& name) {
    createTitleRendererIfNull();
    if (!FileUtils::getInstance()->isFileExist(name)) {
        _title->setSystemFontName(name);
    } else if (boost::icontains(name, ".fnt")) {
        _title->setBMFontFilePath(name);
    } else {
        _ttfConfig config = _title->getTTFConfig();
        config.fontFilePath = name;
        _title->setTTFConfig(config);
    }
    updateContentSize();
}

std::string Button::getTitleFontName() const {
    if (!_title)
        return "";
    switch (_title->getLabelType()) {
    case Label::LabelType::STRING_TEXTURE:
        return _title->getSystemFontName();
    case Label::LabelType::TTF:
        return _title->getTTFConfig().fontFilePath;
    case Label::LabelType::BMFONT:
        return _title->getBMFontFilePath();
    case Label::LabelType::CHARMAP:
        break;
    }
    return "";
}

void Button::setTitleAlignment(TextHAlignment hAlignment) {
    createTitleRendererIfNull();
    _title->setAlignment(hAlignment);
}

void Button::setTitleAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment) {
    createTitleRendererIfNull();
    _title->setAlignment(hAlignment, vAlignment);
}

} // namespace engine::ui
