/*
 * Makes text items from a system font, starting from shared defaults and allowing changes for each
 * item later.
 */
#include "engine/menus/MenuItemFont.h"

#include "engine/text/Label.h"

namespace engine {

namespace {

// Needed because setLabel() accepts other nodes, which may have no system font to change.
Label& asLabel(Node* node) {
    auto* label = dynamic_cast<Label*>(node);
    ENGINE_ASSERT(label, "the label of the item has no font");
    return *label;
}

} // namespace

MenuItemFont* MenuItemFont::create(const std::string& text, const MenuCallback& callback) {
    auto* item = new MenuItemFont;
    return finishCreate(item, item->initWithString(text, callback));
}

bool MenuItemFont::initWithString(const std::string& text, const MenuCallback& callback) {
    ENGINE_ASSERT(!text.empty(), "Value length must be greater than 0");
    // Copies the shared defaults, so changing them later leaves this item alone.
    _fontName = _globalFontName;
    _fontSize = _globalFontSize;
    return initWithLabel(Label::createWithSystemFont(text, _fontName, static_cast<float>(_fontSize)),
                         callback);
}

void MenuItemFont::setFontSizeObj(int size) {
    _fontSize = size;
    asLabel(_label).setSystemFontSize(static_cast<float>(size));
    // The new font changes the size of the text, and the menu tests touches against the item's
    // content size.
    setContentSize(_label->getContentSize());
}

void MenuItemFont::setFontNameObj(const std::string& name) {
    _fontName = name;
    asLabel(_label).setSystemFontName(name);
    setContentSize(_label->getContentSize());
}

} // namespace engine
