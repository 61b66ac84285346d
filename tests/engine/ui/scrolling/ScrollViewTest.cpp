/*
 * Drags, flings, jumps and resizes are played on a vertical scroll view, and its offset and the
 * numbers of its events are compared with what is expected. The fixture puts a view of 300 points
 * onto content of 3300, which leaves 3000 to scroll, so one percent is 30. Touches come from the
 * shared stage, whose manual clock sets the speed of a swipe, while frames drive what moves after
 * the release. Reading the heard events also clears them, so many tests do it just to drop earlier
 * ones.
 */
#include "engine/ui/scrolling/ScrollView.h"

#include "engine/window/Device.h"
#include "tests/engine/ui/scrolling/ScrollStage.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace engine::ui;
using namespace std::chrono_literals;
using testing::EndsWith;

namespace {

class ScrollViewTest : public ScrollStageTest {
protected:
    ScrollViewTest() { setUpView(); }

    // Also called in the middle of a test, to replace a view that its listener has removed.
    void setUpView() {
        view = place(ScrollView::create(), VIEW, scene);
        view->setInnerContainerSize({200, 3300});
        listenToScrolling(view);
        director.frame();
    }

    /// How far the content has gone up from its top.
    float scrolled() const {
        // Zero at the top, negative when the content is pulled down past it. With the container at
        // -3000 its top is at 300, and 300 - 300 = 0.
        return view->getInnerContainer()->getTopBoundary() - view->getContentSize().height;
    }

    ScrollView* view = nullptr;
};

TEST_F(ScrollViewTest, FollowsADragAndStopsAtTheEdge) {
    touches::click(MIDDLE);
    EXPECT_EQ(heard(), "");

    dragBy({30, 50});
    EXPECT_EQ(heard(), "9 10 4 9 4 11");
    pass(1);
    EXPECT_NEAR(scrolled(), 50, NEAR);
    EXPECT_EQ(view->getInnerContainerPosition().x, 0);

    // The drag comes in two moves of 70.15. The first already takes the content from 50 to the
    // edge, so the second reports nothing, and without bounce the offset is exactly 0.
    dragBy({0, -140.3f});
    EXPECT_EQ(heard(), "9 10 4 0 11");
    EXPECT_EQ(scrolled(), 0);
}

TEST_F(ScrollViewTest, TellsEachEdgeThatADragReaches) {
    view->setDirection(ScrollView::Direction::BOTH);
    view->setInnerContainerSize({220, 320});
    heard();
    // There are 20 points to spare each way and the first move covers 30, so both edges are met at
    // once and the second move adds no event.
    dragBy({-60, 60});
    EXPECT_EQ(heard(), "9 10 4 1 3 11");
    dragBy({60, -60});
    EXPECT_EQ(heard(), "9 10 4 0 2 11");
}

TEST_F(ScrollViewTest, FreezesWhileTheTouchIsOutside) {
    touches::press(MIDDLE);
    // The view ends at x = 300, so the second point is outside. The first move counts 10, the
    // return at 310 only sets a new starting point, and the last counts 5, which makes 15.
    for (const Vec2& point : {Vec2(200, 260), Vec2(400, 300), Vec2(200, 310), Vec2(200, 315)})
        touches::move(point);
    EXPECT_NEAR(scrolled(), 15, NEAR);
    touches::cancel({200, 315});
    EXPECT_THAT(heard(), EndsWith("4 11"));
}

TEST_F(ScrollViewTest, GivesWayAtHalfSpeedPastTheEdgeAndSpringsBack) {
    view->setBounceEnabled(true);
    dragBy({0, -80});
    EXPECT_EQ(heard(), "5 9 10 4 0 5 9 4 0 11");
    // Two moves of 40: the first starts at the edge and counts in full, the second starts beyond
    // it and counts half, so 40 + 20.
    EXPECT_NEAR(scrolled(), -60, NEAR);
    pass(0.5f);
    // The way back takes a second and slows with the fifth power: at half time (1 - 0.5)^5 = 1/32
    // of it is left.
    EXPECT_NEAR(scrolled(), -60.0 / 32, NEAR);
    pass(0.5f);
    EXPECT_EQ(scrolled(), 0);
    EXPECT_THAT(heard(), testing::HasSubstr("12"));
}

// Near 50000 a float moves in steps of about 0.004, so the container cannot be placed exactly at
// 300.3 - 50000. The spring must end all the same instead of starting over and sending events for
// ever.
TEST_F(ScrollViewTest, ComesToRestThoughALongContainerCannotMeetTheEdgeExactly) {
    view->setContentSize({200, 300.3f});
    view->setInnerContainerSize({200, 50000});
    view->setBounceEnabled(true);
    dragBy({0, -80});
    pass(1.1f);
    heard();
    pass(2);
    EXPECT_EQ(heard(), "");
}

TEST_F(ScrollViewTest, AFlingGoesOnAndSlowsDown) {
    fling({0, 2000});
    pass(1);
    // The swipe itself moves 80 points and the slide adds 1400 over 4.472 seconds, slowing with
    // the fifth power. After one second about 1005 of them are done, so the offset is near 1085.
    EXPECT_NEAR(scrolled(), 80 + 1400 * (1 - std::pow(1 - 1 / 4.472, 5)), 0.5);
    pass(3.5f);
    EXPECT_NEAR(scrolled(), 80 + 1400, 0.5);
    EXPECT_THAT(heard(), testing::HasSubstr("12"));

    // A press stops it, and says nothing.
    fling({0, 2000});
    heard();
    touches::click(MIDDLE);
    pass(1);
    EXPECT_EQ(heard(), "");
}

TEST_F(ScrollViewTest, OnlyTheLastMovesOfATouchMakeAFling) {
    const struct {
        int quickMoves;
        std::chrono::milliseconds pauseAtEnd;
        bool inertia, flings;
    } cases[] = {
        {4, 0ms, true, true}, {3, 0ms, true, false}, {4, 460ms, true, false}, {4, 0ms, false, false}};
    for (const auto& c : cases) {
        view->jumpToTop();
        view->setInertiaScrollEnabled(c.inertia);
        Vec2 point = MIDDLE;
        touches::press(point);
        for (int move = 0; move <= c.quickMoves; ++move) {
            // The first move is slow. After four quick ones it no longer counts towards the speed;
            // after three it still does, and 40 points in 1.03 seconds are too slow for a fling.
            clock.advance(move == 0 ? 1s : 10ms);
            touches::move(point += {0, 10});
        }
        clock.advance(c.pauseAtEnd);
        touches::release(point);
        pass(0.5f);
        // The drag alone gives at most five moves of 10, so more than 60 means that the content
        // went on by itself.
        EXPECT_EQ(scrolled() > 60, c.flings) << &c - cases;
    }
}

TEST_F(ScrollViewTest, AFlingStopsAtTheEdgeOrIsBrakedBehindIt) {
    for (bool bounce : {false, true}) {
        view->setBounceEnabled(bounce);
        view->jumpToPercentVertical(10);
        fling({0, -2000});
        float farthest = 0;
        for (int frame = 0; frame < 200; ++frame) {
            director.frame(0.01f);
            farthest = std::min(farthest, scrolled());
        }
        // The fling starts at 300, is dragged to 220 and has 1400 to go, so 1180 are left at the
        // edge. With bounce a twentieth of that, 59, is still travelled, plus at most 14 for the
        // coarseness of the frames.
        EXPECT_NEAR(farthest, bounce ? -1180 / 20 - 7 : 0, bounce ? 7 : 0);
        EXPECT_EQ(scrolled(), 0);
    }
}

TEST_F(ScrollViewTest, AScrollThatStaysOutOfBoundsIsBrakedWhereItIs) {
    view->setBounceEnabled(true);
    // This is 40 points past the top, since -3040 + 3300 - 300 = -40. The scroll aims at -60.
    view->setInnerContainerPosition({0, -3040});
    view->scrollToPercentVertical(-2, 1, false); // 20 further out
    director.frame(0.025f);
    // The first frame moves at the full rate, 20 * 0.025 = 0.5. Were the scroll to run its whole
    // second, the spring back could not be finished after the 1.1 seconds below.
    EXPECT_NEAR(scrolled(), -40.5, NEAR);
    pass(1.1f);
    EXPECT_EQ(scrolled(), 0);
}

TEST_F(ScrollViewTest, SpringsBackByWhatIsLeftAfterAResize) {
    view->setBounceEnabled(true);
    view->setInnerContainerSize({200, 400});
    touches::press(MIDDLE);
    touches::move(MIDDLE + Vec2(0, -50));
    // The container's lower edge stays at 300 - 400 - 50 = -150, so a height of 450 puts the top
    // at 300. A spring that still used the old distance of 50 would overshoot.
    view->setInnerContainerSize({200, 450}); // its top meets the view's without a move
    touches::release(MIDDLE + Vec2(0, -50));
    pass(0.5f);
    EXPECT_NEAR(scrolled(), 0, NEAR);
}

TEST_F(ScrollViewTest, TakesATouchFromAChildOnceItIsADragAlongItsAxis) {
    // The child covers the top 300 points of the content, which is just what the view shows before
    // it scrolls.
    Widget* child = place(Widget::create(), {0, 3000, 200, 300}, view);
    listenTo(child);
    view->addEventListener(nullptr);
    // The distance is 7/160 of an inch, turned into points by the screen's density.
    const float threshold = 7.0f / 160 * static_cast<float>(Device::getDPI());

    // The 80 points sideways do not count, because the view scrolls vertically only.
    dragBy({80, threshold - 0.5f});
    EXPECT_EQ(heard(), "began moved moved ended click");
    EXPECT_EQ(scrolled(), 0);

    dragBy({0, threshold + 0.5f});
    EXPECT_EQ(heard(), "began moved moved cancelled");
    // The first half of the drag is below the threshold and stays with the child. Only the second
    // move, which passes it, shifts the content.
    EXPECT_NEAR(scrolled(), (threshold + 0.5f) / 2, NEAR);

    // A touch that reaches both the child and the view moves the content once.
    view->jumpToTop();
    child->setSwallowTouches(false);
    dragBy({0, 100});
    EXPECT_NEAR(scrolled(), 100, NEAR);

    heard();
    // The content is up by 100, so the child reaches from 200 to 500, while the view ends at 400.
    touches::click({200, 450}); // on the child, above the view
    EXPECT_EQ(heard(), "");
}

TEST_F(ScrollViewTest, KeepsADragThatComesBackToTheChildItBeganOn) {
    Widget* child = place(Widget::create(), {0, 3000, 200, 300}, view);
    listenTo(child);
    view->addEventListener(nullptr);
    touches::press(MIDDLE);
    touches::move(MIDDLE + Vec2(0, 50));
    // Back within the threshold of the starting point, the touch still belongs to the view, so the
    // child gets no click and the content follows to 1.
    touches::move(MIDDLE + Vec2(0, 1));
    touches::release(MIDDLE + Vec2(0, 1));
    EXPECT_EQ(heard(), "began moved moved cancelled");
    EXPECT_NEAR(scrolled(), 1, NEAR);

    view->jumpToTop();
    touches::click(MIDDLE);
    EXPECT_EQ(heard(), "began ended click");
}

TEST_F(ScrollViewTest, GoesOnAfterAChildHasLostItsTouch) {
    const struct {
        const char* how;
        std::function<void(Widget*)> lose;
        // Whether the content is back at the edge 1.1 seconds after the release. With the paused
        // child it is not, and only the clean-up and the next drag show that the view works again.
        bool atOnce;
    } cases[] = {
        {"removed", [](Widget* child) { child->removeFromParent(); }, true},
        {"touch disabled", [](Widget* child) { child->setTouchEnabled(false); }, true},
        {"paused", [](Widget* child) { child->pause(); }, false},
    };
    view->setBounceEnabled(true);
    for (const auto& [how, lose, atOnce] : cases) {
        SCOPED_TRACE(how);
        Widget* child = place(Widget::create(), {0, 3000, 200, 300}, view);
        child->setTouchEnabled(true);
        touches::press(MIDDLE);
        touches::move(MIDDLE + Vec2(0, -50));
        lose(child);
        touches::release(MIDDLE);
        pass(1.1f);
        EXPECT_EQ(scrolled() == 0, atOnce);

        view->removeAllChildren();
        view->jumpToTop();
        dragBy({0, 50});
        EXPECT_NEAR(scrolled(), 50, NEAR);
        view->jumpToTop();
    }
}

TEST_F(ScrollViewTest, JumpsAndScrollsToEdgesCornersAndPercents) {
    const struct {
        void (ScrollView::*jump)();
        void (ScrollView::*scroll)(float, bool);
        Vec2 percent;
    } cases[] = {
        {&ScrollView::jumpToTop, &ScrollView::scrollToTop, {25, 0}},
        {&ScrollView::jumpToBottom, &ScrollView::scrollToBottom, {25, 100}},
        {&ScrollView::jumpToLeft, &ScrollView::scrollToLeft, {0, 75}},
        {&ScrollView::jumpToRight, &ScrollView::scrollToRight, {100, 75}},
        {&ScrollView::jumpToTopLeft, &ScrollView::scrollToTopLeft, {0, 0}},
        {&ScrollView::jumpToTopRight, &ScrollView::scrollToTopRight, {100, 0}},
        {&ScrollView::jumpToBottomLeft, &ScrollView::scrollToBottomLeft, {0, 100}},
        {&ScrollView::jumpToBottomRight, &ScrollView::scrollToBottomRight, {100, 100}},
    };
    // The direction is still vertical, so neither jump may move the content sideways, and the jump
    // to both percents must undo nothing but the way down.
    view->jumpToBottomRight();
    view->jumpToPercentBothDirection({50, 50});
    EXPECT_EQ(view->getScrolledPercentBothDirection(), Vec2::ZERO);

    view->setDirection(ScrollView::Direction::BOTH);
    view->setInnerContainerSize({600, 700});
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        view->jumpToPercentBothDirection({25, 75});
        // Each axis has 400 points to scroll. Percents count from the left and from the top, so 25
        // gives x = -100 and 75 gives y = -400 * (1 - 0.75) = -100.
        EXPECT_EQ(view->getInnerContainerPosition(), Vec2(-100, -100));
        (view->*c.jump)();
        EXPECT_EQ(view->getScrolledPercentBothDirection(), c.percent);

        view->jumpToPercentBothDirection({25, 75});
        (view->*c.scroll)(0.25f, false);
        // Half of the time without slowing down is half of the way, hence the midpoint.
        director.frame(0.125f);
        EXPECT_EQ(view->getScrolledPercentBothDirection(), c.percent.getMidpoint({25, 75}));
    }

    heard();
    view->scrollToPercentHorizontal(10, 0, true);
    director.frame(0);
    EXPECT_EQ(heard(), "12 9");
    EXPECT_NEAR(view->getInnerContainerPosition().x, -40, NEAR);
}

TEST_F(ScrollViewTest, ItsContainerIsNeverSmallerAndShowsItsTopAfterAResize) {
    view->jumpToBottom();
    view->setContentSize({250, 100});
    // The top stays in view: 100 - 3300 = -3200. The width grows with the view, to 250.
    EXPECT_TRUE(view->getInnerContainer()->getBoundingBox().equals({0, -3200, 250, 3300}));
    view->setInnerContainerSize({100, 50});
    EXPECT_TRUE(view->getInnerContainer()->getBoundingBox().equals({0, 0, 250, 100}));
}

TEST_F(ScrollViewTest, EndsItsDragWhenItLeavesTheScene) {
    view->setBounceEnabled(true);
    touches::press(MIDDLE);
    touches::move(MIDDLE + Vec2(0, -50));
    heard();
    view->removeFromParent();
    EXPECT_EQ(heard(), "11 12");
    touches::release(MIDDLE);
}

TEST_F(ScrollViewTest, MayBeRemovedByItsListener) {
    using enum ScrollView::EventType;
    for (bool onChild : {false, true})
        for (auto fatal : {BOUNCING_AT_TOP, SCROLLING_BEGAN, SCROLLING_ENDED, AUTO_SCROLL_ENDED}) {
            if (onChild)
                place(Widget::create(), {0, 3000, 200, 300}, view)->setTouchEnabled(true);
            view->setBounceEnabled(true);
            view->addEventListener([&](Ref*, ScrollView::EventType event) {
                // The pointer is cleared before the removal, because leaving the scene during a
                // drag raises events that enter this listener again. The null check then stops a
                // second removal.
                if (event == fatal && view)
                    std::exchange(view, nullptr)->removeFromParent();
            });
            director.frame();
            dragBy({0, -80});
            pass(1.1f);
            // Must end the test on failure: the listener refers to variables of this loop, and the
            // set-up below would leave the old view in the scene.
            ASSERT_EQ(view, nullptr);
            setUpView();
        }
}

TEST_F(ScrollViewTest, ACloneScrollsLikeItsModel) {
    view->setBounceEnabled(true);
    view->setScrollBarWidth(6);
    view->addChild(Widget::create());
    // The clone is made before the pointer is replaced, so the model is the old view and the
    // helpers now work on the clone.
    ScrollView* model = std::exchange(view, static_cast<ScrollView*>(view->clone()));
    model->removeFromParent();
    scene->addChild(view);
    heard();
    dragBy({0, -80});
    EXPECT_NEAR(scrolled(), -60, NEAR);
    EXPECT_THAT(heard(), EndsWith("11"));
    EXPECT_EQ(view->getChildrenCount(), 1);
    EXPECT_FLOAT_EQ(view->getScrollBarWidth(), 6);
}

TEST_F(ScrollViewTest, KeepsTheFocusThatAClickGaveIt) {
    touches::click(MIDDLE);
    EXPECT_EQ(view->findNextFocusedWidget(Widget::FocusDirection::DOWN, view), view);
}

} // namespace
