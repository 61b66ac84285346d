#pragma once

#include "engine/menus/MenuItemLabel.h"

namespace engine {

/// An item that shows a text made of the tiles of a picture, as LabelAtlas does.
class MenuItemAtlasFont : public MenuItemLabel {
public:
    /// The text must not be empty.
    static MenuItemAtlasFont* create(const std::string& text, const std::string& charMapFile, int itemWidth,
                                     int itemHeight, char startCharMap,
                                     const MenuCallback& callback = nullptr);
    bool initWithString(const std::string& text, const std::string& charMapFile, int itemWidth,
                        int itemHeight, char startCharMap, const MenuCallback& callback);

protected:
    MenuItemAtlasFont() = default;
};

} // namespace engine
