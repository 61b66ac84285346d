/*
 * Builds the images, buttons, turning wheels and scroll views that panels are put together from,
 * and changes their state later on. Being shown is a matter of opacity: setShown writes 0 or 255,
 * a wheel leaves out its drawing at 0, and images, buttons and scroll views cascade their opacity
 * so that a fade reaches their children. A scroll view needs its own size before
 * setScrolledContentSize is called, because that compares the content with the view and passes the
 * outcome to setScrollingEnabled.
 */
#include "analyser/popovers/PanelWidgets.h"

#include "engine/actions/Repeat.h"
#include "engine/actions/TransformActions.h"
#include "engine/sprites/Sprite.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ImageView.h"
#include "engine/ui/scrolling/ScrollView.h"

#include <algorithm>

using namespace engine;

namespace {

/// Turns all the time, which costs a new picture in every frame only while it can be seen.
struct Wheel : Sprite {
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override {
        if (_displayedOpacity > 0)
            Sprite::visit(renderer, parentTransform, parentFlags);
    }
};

Sprite* createWheel(const char* file, float secondsPerTurn, float degrees) {
    auto* sprite = new Wheel;
    Sprite* wheel = finishCreate(sprite, sprite->initWithFile(file));
    if (wheel)
        wheel->runAction(RepeatForever::create(RotateBy::create(secondsPerTurn, degrees)));
    return wheel;
}

} // namespace

void setShown(Node* node, bool shown) {
    const std::uint8_t opacity = shown ? 255 : 0;
    // A node in the middle of a fade, say at 120, differs from both 0 and 255 and is set at once;
    // one already at its target is left alone.
    if (node->getOpacity() != opacity)
        node->setOpacity(opacity);
}

ui::ImageView* createNineSliceImage(const std::string& file) {
    auto* image = ui::ImageView::create(file);
    image->setScale9Enabled(true);
    image->setCascadeOpacityEnabled(true);
    return image;
}

ui::Button* createNineSliceButton(const std::string& imageStem, const std::string& title,
                                  const std::string& fontFile, float fontSize) {
    auto* button = ui::Button::create(imageStem + "Unselected.png", imageStem + "Selected.png");
    button->setScale9Enabled(true);
    button->setCascadeOpacityEnabled(true);
    button->setTitleFontName(fontFile);
    button->setTitleFontSize(fontSize);
    button->setTitleText(title);
    return button;
}

Sprite* createOuterWheel() {
    return createWheel("OuterWheel.png", 1.5f, 360);
}

Sprite* createInnerWheel() {
    // The minus sign reverses the turn. Started together, both rings are back at their first angle
    // after 6 seconds: four turns of the outer one, three of this.
    return createWheel("InnerWheel.png", 2, -360);
}

void onRelease(ui::Widget* widget, std::function<void()> action) {
    widget->addTouchEventListener([action = std::move(action)](Ref*, ui::Widget::TouchEventType event) {
        if (event == ui::Widget::TouchEventType::ENDED)
            action();
    });
}

ui::ScrollView* createVerticalScrollView() {
    auto* view = ui::ScrollView::create();
    view->setDirection(ui::ScrollView::Direction::VERTICAL);
    view->setBounceEnabled(true);
    view->setCascadeOpacityEnabled(true);
    view->setClippingType(ui::Layout::ClippingType::SCISSOR);
    return view;
}

void setScrolledContentSize(ui::ScrollView* view, const Size& contentSize) {
    // The view would raise a smaller size itself, but with a line in the log.
    const Size viewSize = view->getContentSize();
    // A view of 300 x 200 with content of 280 x 500 gets an inner size of 300 x 500 and scrolls;
    // with content of 280 x 150 it gets 300 x 200 and stays still.
    const Size innerSize(std::max(contentSize.width, viewSize.width),
                         std::max(contentSize.height, viewSize.height));
    if (!innerSize.equals(view->getInnerContainerSize())) // any size scrolls the view back to its top
        view->setInnerContainerSize(innerSize);
    setScrollingEnabled(view, viewSize.height < contentSize.height);
}

void setScrollingEnabled(ui::ScrollView* view, bool enabled) {
    constexpr float BAR_WIDTH = 2;
    const Vec2 BAR_FROM_CORNER(2, 8);
    const Color3B BAR_COLOR(192, 192, 192);

    view->setBounceEnabled(enabled);
    view->setScrollBarEnabled(enabled);
    if (enabled) {
        // The look is set after the bar is switched on, and again at each such call, so it does
        // not depend on an earlier bar.
        view->setScrollBarWidth(BAR_WIDTH);
        view->setScrollBarPositionFromCornerForVertical(BAR_FROM_CORNER);
        view->setScrollBarColor(BAR_COLOR);
    }
}
