/*
 * Searches widget trees, cuts UTF-8 text by characters and converts between design space and the
 * window. The three searches differ only in the test they hand to one recursive template. The
 * functions keep no state of their own.
 */
#include "engine/ui/Helper.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/ui/Widget.h"
#include "engine/window/Device.h"
#include "engine/window/GLView.h"

namespace engine::ui {

namespace {

template <class Predicate>
Widget* seek(Widget* root, const Predicate& matches) {
    // A null root comes back as it is, which also ends the way down at a child that the cast found
    // to be no widget.
    if (!root || matches(*root))
        return root;
    for (Node* child : root->getChildren())
        if (Widget* found = seek(dynamic_cast<Widget*>(child), matches))
            return found;
    return nullptr;
}

void restrictInset(float& start, float& length, float textureLength) {
    if (length <= textureLength)
        return;
    // A length of 50 on a texture of 40 becomes start 20 and length 1. Each axis is treated by
    // itself.
    start = textureLength / 2;
    length = textureLength > 0 ? 1 : 0;
}

} // namespace

Widget* Helper::seekWidgetByTag(Widget* root, int tag) {
    return seek(root, [tag](const Widget& widget) { return widget.getTag() == tag; });
}

Widget* Helper::seekWidgetByName(Widget* root, const std::string& name) {
    return seek(root, [&name](const Widget& widget) { return widget.getName() == name; });
}

Widget* Helper::seekActionWidgetByActionTag(Widget* root, int tag) {
    return seek(root, [tag](const Widget& widget) { return widget.getActionTag() == tag; });
}

std::string Helper::getSubStringOfUTF8String(const std::string& str, std::size_t start, std::size_t length) {
    std::u32string characters;
    std::string part;
    // substr throws when the start is beyond the end, so the range is tested first. A start equal
    // to the size passes and gives an empty text.
    if (!StringUtils::UTF8ToUTF32(str, characters))
        log("Can't convert string to UTF-32: %s", str.c_str());
    else if (start > characters.size())
        log("'start' is out of range: %ld, %s", static_cast<long>(start), str.c_str());
    else if (!StringUtils::UTF32ToUTF8(characters.substr(start, length), part))
        log("Can't convert internal UTF-32 string to UTF-8: %s", str.c_str());
    return part;
}

Rect Helper::restrictCapInsetRect(const Rect& capInsets, const Size& textureSize) {
    Rect restricted = capInsets;
    restrictInset(restricted.origin.x, restricted.size.width, textureSize.width);
    restrictInset(restricted.origin.y, restricted.size.height, textureSize.height);
    return restricted;
}

Rect Helper::convertBoundingBoxToScreen(Node* node) {
    Director* director = Director::getInstance();
    const GLView* view = director->getOpenGLView();
    const Size frame = view->getFrameSize();
    const Size design = director->getWinSize();
    const Vec2 bottomLeft = node->convertToWorldSpace(Vec2::ZERO);
    const Vec2 topRight = node->convertToWorldSpace(node->getContentSize());
    // The window counts y downwards, so the top edge is converted. With a frame 800 wide, a design
    // 400 wide and a scale of 2, a left edge at 100 lands at 400 + (100 - 200) * 2 = 200.
    return {frame.width / 2 + (bottomLeft.x - design.width / 2) * view->getScaleX(),
            frame.height / 2 - (topRight.y - design.height / 2) * view->getScaleY(),
            (topRight.x - bottomLeft.x) * view->getScaleX(), (topRight.y - bottomLeft.y) * view->getScaleY()};
}

bool Helper::isDrag(const Vec2& travel) {
    constexpr float THRESHOLD_INCHES = 7.0f / 160;
    const GLView* view = Director::getInstance()->getOpenGLView();
    // At 160 dots per inch, the scaled distance must exceed 7.
    return Vec2(travel.x * view->getScaleX(), travel.y * view->getScaleY()).length() >
           THRESHOLD_INCHES * static_cast<float>(Device::getDPI());
}

} // namespace engine::ui
