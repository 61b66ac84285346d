#pragma once

#include "engine/menus/MenuItemLabel.h"

namespace engine {

/// An item that shows a text in a font of the system.
class MenuItemFont : public MenuItemLabel {
public:
    /// The text must not be empty.
    static MenuItemFont* create(const std::string& text, const MenuCallback& callback = nullptr);
    bool initWithString(const std::string& text, const MenuCallback& callback);

    /// The font of the items that are made from now on.
    static void setFontSize(int size) { _globalFontSize = size; }
    static int getFontSize() { return _globalFontSize; }
    static void setFontName(const std::string& name) { _globalFontName = name; }
    static const std::string& getFontName() { return _globalFontName; }

    /// The font of this item.
    void setFontSizeObj(int size);
    int getFontSizeObj() const { return _fontSize; }
    void setFontNameObj(const std::string& name);
    const std::string& getFontNameObj() const { return _fontName; }

protected:
    MenuItemFont() = default;

    int _fontSize = 0;
    std::string _fontName;

private:
    static inline int _globalFontSize = 32;
    static inline std::string _globalFontName = "Marker Felt";
};

} // namespace engine
