#include "engine/ui/editing/EditBox.h"
#include "engine/ui/editing/EditBoxImpl.h"

namespace engine::ui {

// The text

void EditBox::setText(const char* text) {
    if (_editBoxImpl && text)
        _editBoxImpl->setText(text);
}

const char* EditBox::getText() const {
    const char* text = _editBoxImpl ? _editBoxImpl->getText() : nullptr;
    return text ? text : "";
}

void EditBox::setFont(const char* name, int size) {
    ENGINE_ASSERT(name != nullptr, "fontName can't be nullptr");
    if (_editBoxImpl)
        _editBoxImpl->setFont(name, size);
}

void EditBox::setFontName(const char* name) {
    setFont(name, getFontSize());
}

void EditBox::setFontSize(int size) {
    setFont(getFontName(), size);
}

const char* EditBox::getFontName() const {
    return _editBoxImpl ? _editBoxImpl->getFontName() : "";
}

int EditBox::getFontSize() const {
    return _editBoxImpl ? _editBoxImpl->getFontSize() : -1;
}

void EditBox::setFontColor(const Color4B& color) {
    if (_editBoxImpl)
        _editBoxImpl->setFontColor(color);
}

const Color4B& EditBox::getFontColor() const {
    return _editBoxImpl ? _editBoxImpl->getFontColor() : Color4B::WHITE;
}

void EditBox::setTextHorizontalAlignment(TextHAlignment alignment) {
    if (_editBoxImpl)
        _editBoxImpl->setTextHorizontalAlignment(alignment);
}

TextHAlignment EditBox::getTextHorizontalAlignment() const {
    return _editBoxImpl ? _editBoxImpl->getTextHorizontalAlignment() : TextHAlignment::LEFT;
}

// The placeholder

void EditBox::setPlaceHolder(const char* text) {
    if (_editBoxImpl && text)
        _editBoxImpl->setPlaceHolder(text);
}

const char* EditBox::getPlaceHolder() const {
    return _editBoxImpl ? _editBoxImpl->getPlaceHolder() : "";
}

void EditBox::setPlaceholderFont(const char* name, int size) {
    ENGINE_ASSERT(name != nullptr, "fontName can't be nullptr");
    if (_editBoxImpl)
        _editBoxImpl->setPlaceholderFont(name, size);
}

void EditBox::setPlaceholderFontName(const char* name) {
    setPlaceholderFont(name, getPlaceholderFontSize());
}

void EditBox::setPlaceholderFontSize(int size) {
    setPlaceholderFont(getPlaceholderFontName(), size);
}

const char* EditBox::getPlaceholderFontName() const {
    return _editBoxImpl ? _editBoxImpl->getPlaceholderFontName() : "";
}

int EditBox::getPlaceholderFontSize() const {
    return _editBoxImpl ? _editBoxImpl->getPlaceholderFontSize() : -1;
}

void EditBox::setPlaceholderFontColor(const Color4B& color) {
    if (_editBoxImpl)
        _editBoxImpl->setPlaceholderFontColor(color);
}

const Color4B& EditBox::getPlaceholderFontColor() const {
    return _editBoxImpl ? _editBoxImpl->getPlaceholderFontColor() : Color4B::GRAY;
}

// Input

void EditBox::setInputMode(InputMode mode) {
    if (_editBoxImpl)
        _editBoxImpl->setInputMode(mode);
}

EditBox::InputMode EditBox::getInputMode() const {
    return _editBoxImpl ? _editBoxImpl->getInputMode() : InputMode::SINGLE_LINE;
}

void EditBox::setMaxLength(int maxLength) {
    if (_editBoxImpl)
        _editBoxImpl->setMaxLength(maxLength);
}

int EditBox::getMaxLength() const {
    return _editBoxImpl ? _editBoxImpl->getMaxLength() : -1;
}

void EditBox::setInputFlag(InputFlag flag) {
    if (_editBoxImpl)
        _editBoxImpl->setInputFlag(flag);
}

EditBox::InputFlag EditBox::getInputFlag() const {
    return _editBoxImpl ? _editBoxImpl->getInputFlag() : InputFlag::LOWERCASE_ALL_CHARACTERS;
}

void EditBox::setReturnType(KeyboardReturnType type) {
    if (_editBoxImpl)
        _editBoxImpl->setReturnType(type);
}

EditBox::KeyboardReturnType EditBox::getReturnType() const {
    return _editBoxImpl ? _editBoxImpl->getReturnType() : KeyboardReturnType::DEFAULT;
}

} // namespace engine::ui
