/*
 * Drawn pixels are used to check where a scroll view's bar lies, how long it is and how it fades.
 * A window of 300 by 300 points is filled by one view. Each test sets direction and content,
 * advances frames by chosen times, and then looks for the drawn area or reads the brightness of
 * one pixel on the bar.
 */
#include "engine/ui/scrolling/ScrollView.h"
#include "tests/support/PlotWindow.h"
#include "tests/support/Touches.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace engine::ui;

namespace {

class ScrollViewBarTest : public testing::Test {
protected:
    void show(ScrollView::Direction direction, const Size& content) {
        view->setDirection(direction);
        view->setScrollBarColor(Color3B::WHITE);
        view->setInnerContainerSize(content);
        window.frame(0);
    }

    /// With its caps of 6 points.
    void expectBar(const Rect& expected) {
        // A frame of no length draws the current state without letting the bar fade.
        window.frame(0);
        const Rect bar = window.findDrawn({0, 0, 300, 300});
        EXPECT_TRUE(bar.origin.fuzzyEquals(expected.origin, 1) &&
                    Vec2(bar.size).fuzzyEquals(expected.size, 1))
            << bar.origin.x << " " << bar.origin.y << " " << bar.size.width << " " << bar.size.height;
    }

    int brightnessAfter(float seconds) {
        window.frame(seconds);
        return window.pixel(280, 240).r;
    }

    PlotWindow window{300, 300};
    // Is built from the window, which must therefore stay declared above it.
    ScrollView* view = window.add<ScrollView>({0, 0, 300, 300});
};

TEST_F(ScrollViewBarTest, ShowsWhichShareOfTheContentIsInView) {
    show(ScrollView::Direction::VERTICAL, {300, 900});
    // The track is 300 less 20 at both ends. A third of those 260 is 86.7, and at the top the bar
    // ends at 280.
    expectBar({274, 193.3f - 6, 12, 86.7f + 12});
    view->jumpToBottom();
    expectBar({274, 20 - 6, 12, 86.7f + 12});
    view->jumpToPercentVertical(-10.0f / 6); // 10 points past the top
    // The bar shrinks past the edge, but its end stays at 280: 209.1 + 70.9.
    expectBar({274, 209.1f - 6, 12, 70.9f + 12});

    show(ScrollView::Direction::HORIZONTAL, {600, 300});
    view->setScrollBarWidth(4);
    view->setScrollBarPositionFromCorner({10, 30});
    view->jumpToRight();
    expectBar({150 - 2, 28, 140 + 4, 4});

    view->setScrollBarEnabled(false);
    expectBar(Rect::ZERO);
}

TEST_F(ScrollViewBarTest, FadesOnceTheViewIsLetGo) {
    show(ScrollView::Direction::VERTICAL, {300, 900});
    EXPECT_EQ(brightnessAfter(0), 102);
    EXPECT_NEAR(brightnessAfter(0.1f), 51, 1);
    touches::press({100, 100});
    EXPECT_NEAR(brightnessAfter(0.15f), 51, 1);
    touches::release({100, 100});
    // Letting go starts the fade anew from 102: after 0.15 of 0.2 seconds a quarter is left.
    EXPECT_NEAR(brightnessAfter(0.15f), 25, 1);
    EXPECT_EQ(brightnessAfter(0.1f), 0);
}

TEST_F(ScrollViewBarTest, StaysWhenHidingIsTurnedOffDuringAFade) {
    show(ScrollView::Direction::VERTICAL, {300, 900});
    window.frame(0.1f);
    view->setScrollBarAutoHideEnabled(false);
    EXPECT_EQ(brightnessAfter(0.15f), 102);
}

} // namespace
