/*
 * Checks the page view: which page it rests on after swipes, drags and jumps, and how it copes
 * with pages and owners that change meanwhile. The fixture starts with three empty pages in the
 * 200 wide view and notes the page index at each turn, so page n is at rest when the inner
 * container is at -200 * n. A last test draws the view into a window and finds the indicator's
 * dots by their colour.
 */
#include "engine/ui/scrolling/PageView.h"

#include "engine/ui/layout/LayoutComponent.h"
#include "tests/engine/ui/scrolling/ScrollStage.h"
#include "tests/support/PlotWindow.h"

using namespace engine;
using namespace engine::ui;

namespace {

void addPages(PageView* view, int count) {
    for (int page = 0; page < count; ++page)
        view->addPage(Layout::create());
}

class PageViewTest : public ScrollStageTest {
protected:
    PageViewTest() {
        addPages(view, 3);
        view->addEventListener([this](Ref* sender, PageView::EventType) {
            // The sender is asked and not the fixture's view, because a clone calls the same
            // listener with itself as the sender.
            note("turned to " + std::to_string(static_cast<PageView*>(sender)->getCurrentPageIndex()));
        });
        director.frame();
    }

    PageView* view = place(PageView::create(), VIEW, scene);
};

TEST_F(PageViewTest, ASwipeTurnsOnePageAndASlowDragEndsOnTheNearest) {
    EXPECT_EQ(view->getCurrentPageIndex(), 0);
    const struct {
        float speed;
        int page;
        const char* event;
    } swipes[] = {{2000, 0, ""},  {-450, 0, ""},          {-2000, 1, "turned to 1"}, {-550, 2, "turned to 2"},
                  {-2000, 2, ""}, {600, 1, "turned to 1"}};
    for (const auto& swipe : swipes) {
        SCOPED_TRACE(&swipe - swipes);
        // From page 0 a speed of 450 is too slow to turn the page, while 550 from page 1 is
        // enough. Swipes beyond the first or last page leave the container in place and note
        // nothing.
        fling({swipe.speed, 0});
        pass(1);
        EXPECT_NEAR(view->getInnerContainerPosition().x, -200.0 * swipe.page, NEAR);
        EXPECT_EQ(heard(), swipe.event);
    }

    // Past the middle the next page is the current one, and a swipe towards it goes no further.
    view->setDirection(ScrollView::Direction::VERTICAL);
    view->forceDoLayout();
    touches::press({200, 110});
    clock.advance(std::chrono::milliseconds(100));
    // Moving 180 of the page's 300 within a tenth of a second passes the middle at a speed of
    // 1800. It must still end on page 1 and not on page 2.
    touches::move({200, 290});
    touches::release({200, 290});
    pass(1);
    EXPECT_EQ(view->getCurrentPageIndex(), 1);
    fling({0, 600});
    pass(1);
    EXPECT_EQ(view->getCurrentPageIndex(), 2);
}

TEST_F(PageViewTest, GoesToAPageThatWasAddedInTheSameFrame) {
    addPages(view, 1);
    // No frame has placed the new page yet, so the scroll has to bring the layout up to date
    // itself.
    view->scrollToPage(3, 0.5f);
    pass(0.5f);
    EXPECT_EQ(heard(), "turned to 3");
    view->removePageAtIndex(0);
    view->setCurrentPageIndex(1);
    EXPECT_EQ(view->getCurrentPageIndex(), 1);
    EXPECT_EQ(view->getInnerContainerPosition().x, -200);

    view->removeAllPages();
    // With no pages left a swipe has nothing to turn, and the index is -1.
    fling({-2000, 0});
    EXPECT_EQ(view->getCurrentPageIndex(), -1);
}

TEST_F(PageViewTest, ACloneTurnsItsOwnPagesAfterTheModelHasGone) {
    scene->addChild(view->clone());
    // The model leaves before the swipe, so the note can come from the clone alone.
    view->removeFromParent();
    director.frame();
    fling({-2000, 0});
    pass(1);
    EXPECT_EQ(heard(), "turned to 1");
}

TEST_F(PageViewTest, MayBeRemovedWhileItSizesANewPage) {
    director.frame(); // the scene is its only owner now
    auto* page = ScrollView::create();
    page->setInnerContainerSize({200, 600});
    // Sizing the page makes it report an event while addPage is still running, and the listener
    // then takes the view out of its scene.
    page->addEventListener([this](Ref*, ScrollView::EventType) { view->removeFromParent(); });
    view->addPage(page);
    // The scene is asked, as the view may no longer exist here.
    EXPECT_EQ(scene->getChildrenCount(), 1);
}

TEST_F(PageViewTest, ItsPercentLayoutReachesWhatThePagesHold) {
    Node* half = Node::create();
    view->getItem(2)->addChild(half);
    LayoutComponent::bindLayoutComponent(half)->setPercentWidthEnabled(true);
    LayoutComponent::bindLayoutComponent(half)->setPercentWidth(0.5f);

    LayoutComponent* component = LayoutComponent::bindLayoutComponent(view);
    component->setPercentWidth(0.5f);
    component->setPercentWidthEnabled(true);
    // One refresh has to go down through the pages: the view becomes half the window's width, its
    // pages follow, and the node takes half of that, a quarter.
    component->refreshLayout();
    EXPECT_EQ(half->getContentSize().width, HeadlessDirector::WIDTH / 4);
}

TEST(PageViewIndicatorTest, ShowsADotForEachPageAndHighlightsTheCurrentOne) {
    PlotWindow window(300, 200);
    const Rect all(0, 0, 300, 200);
    const auto highlight = [&] {
        window.frame();
        // The highlighted dot is found by its colour, and the middle of its box is its position.
        const Rect disc = window.find(all, Color3B(100, 100, 255));
        return Vec2(disc.getMidX(), disc.getMidY());
    };
    auto* view = window.add<PageView>(all);
    addPages(view, 3);
    view->setCurrentPageIndex(2);
    view->setIndicatorEnabled(true);
    // The dots are 32 wide and 55 apart about the middle, at x 95, 150 and 205, so the third is
    // highlighted. The drawn box runs from 95 - 16 = 79 to 205 + 16 = 221, which is 142 wide.
    EXPECT_EQ(highlight(), Vec2(205, 36));
    EXPECT_TRUE(window.findDrawn(all).equals({79, 20, 142, 32}));
    EXPECT_EQ(window.pixel(95, 36), Color3B(76, 76, 76));

    view->setIndicatorSpaceBetweenIndexNodes(8);
    // A gap of 8 makes the step 32 + 8 = 40, so the last dot moves to 150 + 40 = 190.
    EXPECT_EQ(highlight(), Vec2(190, 36));
    view->removePageAtIndex(0);
    view->setDirection(ScrollView::Direction::VERTICAL);
    // Two dots now stand one above the other, 40 apart about y 100, and the upper one at 120 is
    // highlighted.
    EXPECT_EQ(highlight(), Vec2(46, 120));
    view->removeAllPages();
    window.frame();
    EXPECT_TRUE(window.isBlack(all));
}

} // namespace
