#pragma once

#include "engine/math/Rect.h"

#include <string>

namespace engine {
class Node;
}

namespace engine::ui {

class Widget;

/// Functions that the widgets share.
class Helper {
public:
    Helper() = delete;

    /// The first match, depth first and beginning with the root. Nodes that are no widgets end the way down.
    static Widget* seekWidgetByTag(Widget* root, int tag);
    static Widget* seekWidgetByName(Widget* root, const std::string& name);
    static Widget* seekActionWidgetByActionTag(Widget* root, int tag);

    /// Counts characters. Ill-formed text and a start beyond the end are logged and give an empty text.
    static std::string getSubStringOfUTF8String(const std::string& str, std::size_t start,
                                                std::size_t length);

    /// Insets that are wider or higher than the texture become one point in its middle.
    static Rect restrictCapInsetRect(const Rect& capInsets, const Size& textureSize);

    /// In the window's own points, from its upper left corner.
    static Rect convertBoundingBoxToScreen(Node* node);

    /// Whether a touch that has gone so far, in points, scrolls and no longer belongs to what it began on.
    static bool isDrag(const Vec2& travel);

    /// Refreshes the layout components of the root's children, while the layout system is active. Both are
    /// defined beside LayoutComponent.
    static void doLayout(Node* root);
    static void changeLayoutSystemActiveState(bool active);
};

} // namespace engine::ui
