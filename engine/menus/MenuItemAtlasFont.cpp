/*
 * Builds a menu item around a LabelAtlas and leaves pressing, colours and later text changes to
 * MenuItemLabel.
 */
#include "engine/menus/MenuItemAtlasFont.h"

#include "engine/text/Label.h"
#include "engine/text/LabelAtlas.h"

namespace engine {

MenuItemAtlasFont* MenuItemAtlasFont::create(const std::string& text, const std::string& charMapFile,
                                             int itemWidth, int itemHeight, char startCharMap,
                                             const MenuCallback& callback) {
    auto* item = new MenuItemAtlasFont;
    return finishCreate(
        item, item->initWithString(text, charMapFile, itemWidth, itemHeight, startCharMap, callback));
}

bool MenuItemAtlasFont::initWithString(const std::string& text, const std::string& charMapFile, int itemWidth,
                                       int itemHeight, char startCharMap, const MenuCallback& callback) {
    ENGINE_ASSERT(!text.empty(), "value length must be greater than 0");
    // Held as a Node* so that both kinds of label fit the conditional below. When creation yields
    // null, an empty Label takes its place and the text is not carried over, but initialization
    // still succeeds.
    Node* label = LabelAtlas::create(text, charMapFile, itemWidth, itemHeight, startCharMap);
    // An atlas label without its picture can neither be drawn nor take a text.
    return initWithLabel(label ? label : Label::create(), callback);
}

} // namespace engine
