/*
 * Checks the list view: how it places its items, finds and jumps to them, comes to rest on them
 * and keeps track of the selected one. Items are added to the list but stand in its inner
 * container, which is moved for scrolling; the view is 200 x 300 with y growing upwards, so the
 * first item is at the top. Adding or changing items makes a layout due, which happens with the
 * next frame or when the list is told to do it. Events are written down as notes and compared as
 * text.
 */
#include "engine/ui/scrolling/ListView.h"

#include "tests/engine/ui/scrolling/ScrollStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Magnet = ListView::MagneticType;

class ListViewTest : public ScrollStageTest {
protected:
    static Widget* makeItem(const Size& size) {
        Widget* item = Widget::create();
        item->setContentSize(size);
        // An item has to accept touches itself to be selected by one.
        item->setTouchEnabled(true);
        return item;
    }

    void fill(int count, const Size& size) {
        list->removeAllItems();
        // The model has to be set before the loop, since the default items are made from it.
        list->setItemModel(makeItem(size));
        for (int i = 0; i < count; ++i)
            list->pushBackDefaultItem();
        director.frame();
    }

    /// An item's box in the view.
    Rect boxOf(std::int64_t index) const {
        // An item's box is relative to the inner container, so the container's position is added
        // to see where it stands in the view.
        const Rect box = list->getItem(index)->getBoundingBox();
        return {box.origin + list->getInnerContainerPosition(), box.size};
    }

    ListView* list = place(ListView::create(), VIEW, scene);
};

TEST_F(ListViewTest, LinesItsItemsUpWithGapsPaddingAndGravity) {
    list->setItemsMargin(10);
    list->setPadding(3, 5, 9, 7);
    for (float length : {40, 60, 200})
        list->pushBackCustomItem(makeItem({length, length}));
    list->insertCustomItem(makeItem({50, 50}), 1);
    list->setGravity(ListView::Gravity::CENTER_HORIZONTAL);
    director.frame();
    // The length is 40 + 50 + 60 + 200 = 350 for the items, 30 for three gaps and 5 + 7 for the
    // padding, in all 392.
    EXPECT_EQ(Vec2(list->getInnerContainerSize()), Vec2(200, 392));
    // Centring uses the full width and then adds the left padding: (200 - 40) / 2 + 3 = 83. The
    // top padding gives 300 - 5 - 40 = 255, and the next item is at 255 - 10 - 50 = 195.
    EXPECT_EQ(boxOf(0).origin, Vec2(83, 255));
    EXPECT_EQ(boxOf(1).origin, Vec2(78, 195));
    EXPECT_EQ(list->getItem(3)->getBottomBoundary(), 7);

    list->setDirection(ScrollView::Direction::HORIZONTAL);
    list->setGravity(ListView::Gravity::TOP);
    list->jumpToRight();
    EXPECT_EQ(Vec2(list->getInnerContainerSize()), Vec2(392, 300));
    EXPECT_EQ(list->getItem(0)->getBoundingBox().origin, Vec2(3, 255));
    // The last item ends at the right padding: 200 - 9 = 191.
    EXPECT_EQ(boxOf(3).getMaxX(), 191);
    EXPECT_EQ(list->getRightmostItemInCurrentView(), list->getItem(3));
    EXPECT_EQ(list->getTopmostItemInCurrentView(), nullptr);
}

TEST_F(ListViewTest, PlacesManyNewItemsInOnePass) {
    listenToScrolling(list); // every pass that lengthens the container moves it
    fill(300, {200, 20});
    // A second frame shows that no pass is left over, which would add another note.
    director.frame();
    EXPECT_EQ(heard(), "9");
    EXPECT_EQ(list->getInnerContainerSize().height, 6000);
}

TEST_F(ListViewTest, FindsTheNearestOfUnequalItems) {
    EXPECT_EQ(list->getCenterItemInCurrentView(), nullptr);
    list->setDirection(ScrollView::Direction::HORIZONTAL);
    list->setGravity(ListView::Gravity::BOTTOM);
    for (const Size& size :
         {Size(10, 10), Size(10, 10), Size(10, 10), Size(970, 10), Size(10, 200), Size(9, 10)})
        list->pushBackCustomItem(makeItem(size));
    list->doLayout();
    const std::pair<float, int> cases[] = {{-5, 0}, {15, 1}, {16, 2}, {40, 3}, {1000, 5}, {5000, 5}};
    // The left edges are at 0, 10, 20, 30, 1000 and 1010. From 15 the items at 10 and 20 are
    // equally far and the earlier one wins. At 1000 item 4 has the right edge but its top is at
    // 200, 190 away from y 10, so item 5 at a distance of 10 is the closest.
    for (const auto& [x, index] : cases)
        EXPECT_EQ(list->getIndex(list->getClosestItemToPosition({x, 10}, Vec2::ANCHOR_TOP_LEFT)), index) << x;
}

TEST_F(ListViewTest, JumpsToAnItemAsFarAsItsBoundsAllow) {
    fill(20, {200, 40});
    list->jumpToItem(10, Vec2::ANCHOR_MIDDLE_TOP, Vec2::ANCHOR_MIDDLE);
    EXPECT_EQ(boxOf(10).getMidY(), 300);
    // The last index is 19, so this jump must change nothing.
    list->jumpToItem(20, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
    EXPECT_EQ(list->getTopmostItemInCurrentView(), list->getItem(10));

    list->jumpToItem(0, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
    // Without a magnet the jump stops where the content ends, so the first item stays at the top.
    // The magnet lets it go beyond, to the middle at 150, until that is forbidden below.
    EXPECT_EQ(boxOf(0).getMaxY(), 300);
    list->setMagneticType(Magnet::CENTER);
    list->jumpToItem(0, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
    EXPECT_EQ(boxOf(0).getMidY(), 150);
    list->setMagneticAllowedOutOfBoundary(false);
    list->jumpToItem(19, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
    EXPECT_EQ(boxOf(19).getMinY(), 0);
}

TEST_F(ListViewTest, ComesToRestOnAnItem) {
    const struct {
        Magnet magnet;
        float itemWidth;
        float drag, flingSpeed; // from item 10 in the middle
        int item;
        float itemBottom;
    } cases[] = {
        {Magnet::CENTER, 200, 50, 0, 11, 130},     {Magnet::CENTER, 200, 0, 500, 19, 130},
        {Magnet::CENTER, 200, 0, -3000, 0, 130},   {Magnet::CENTER, 200, 0, 3000, 29, 130},
        {Magnet::CENTER, 260, 0, 500, 19, 130},    {Magnet::TOP, 200, 0, 3000, 29, 260},
        {Magnet::BOTTOM, 200, 0, -3000, 0, 0},     {Magnet::BOTH_ENDS, 200, 0, 450, 22, 0},
        {Magnet::BOTH_ENDS, 200, 0, -300, 1, 260},
    };
    list->setBounceEnabled(true);
    for (const auto& c : cases) {
        // The list is built anew for each case, so a case does not inherit the scroll position of
        // the one before.
        fill(30, {c.itemWidth, 40});
        list->setMagneticType(c.magnet);
        list->jumpToItem(10, Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE);
        // Item 10 starts with its middle at 150. A drag of 50 takes it to 200 and item 11 from 110
        // to 160, so item 11 is nearer and settles with its bottom at 130. The strong flings run
        // to the first or last item, and an item wider than the view is still centred along the
        // list alone.
        if (c.drag != 0)
            dragBy({0, c.drag});
        else
            fling({0, c.flingSpeed});
        // Time enough for the fling to run out and the magnet to pull the item into place.
        pass(4);
        EXPECT_NEAR(boxOf(c.item).getMinY(), c.itemBottom, NEAR) << &c - cases;
    }
}

TEST_F(ListViewTest, SelectsTheItemOfATouch) {
    fill(10, {200, 100});
    // A child covers the item, so the touch lands on the child and has to be traced up to the item
    // that holds it.
    place(makeItem({}), {0, 0, 200, 100}, list->getItem(1));
    list->addEventListener([this](Ref*, ListView::EventType event) {
        note((event == ListView::EventType::SELECTION_STARTED ? "start" : "end") +
             std::to_string(list->getCurSelectedIndex()));
    });
    touches::click(MIDDLE);
    EXPECT_EQ(heard(), "start1 end1");
    // A drag begins a selection but does not end one, since it has become scrolling.
    dragBy({0, 40});
    EXPECT_EQ(heard(), "start1");
    // An index past the last item is ignored without an event, while a valid one reports its end
    // at once.
    list->setCurSelectedIndex(10);
    list->setCurSelectedIndex(2);
    EXPECT_EQ(heard(), "end2");

    // The selection follows its item: inserting before it makes 2 into 3, and removing the first
    // makes it 2 again. Removing the last item or a widget that is not in the list leaves it
    // alone.
    list->insertDefaultItem(2);
    EXPECT_EQ(list->getCurSelectedIndex(), 3);
    list->removeItem(0);
    list->removeLastItem();
    list->removeChild(Widget::create());
    EXPECT_EQ(list->getCurSelectedIndex(), 2);
    list->removeItem(2);
    EXPECT_EQ(list->getCurSelectedIndex(), -1);
    EXPECT_EQ(list->getChildrenCount(), 8);
}

TEST_F(ListViewTest, ItsListenerMayRemoveTheItemOrTheList) {
    fill(10, {200, 100});
    list->addEventListener(
        [this](Ref*, ListView::EventType) { list->removeItem(list->getCurSelectedIndex()); });
    touches::click(MIDDLE);
    director.frame();
    // One item has gone and not two, though the click could report both a start and an end.
    EXPECT_EQ(list->getItems().size(), 9);

    list->addEventListener([this](Ref*, ListView::EventType) { list->removeFromParent(); });
    list->addGenericEventListener([this](Ref*, int event) { note(std::to_string(event)); });
    touches::click(MIDDLE);
    // The list leaves the scene at the first event, so the end of the click brings no second one.
    EXPECT_EQ(heard(), "0");
}

TEST_F(ListViewTest, ClosesTheGapOfAnItemThatRemovesItself) {
    fill(10, {200, 100});
    list->setCurSelectedIndex(3);
    const Widget* next = list->getItem(2);
    // The item goes without a call to the list, which still has to update its items, its selection
    // and its length.
    list->getItem(1)->removeFromParent();
    director.frame();
    EXPECT_EQ(list->getItems().size(), 9);
    EXPECT_EQ(list->getItem(1), next);
    EXPECT_EQ(boxOf(1).getMaxY(), 200);
    EXPECT_EQ(list->getInnerContainerSize().height, 900);
    EXPECT_EQ(list->getCurSelectedIndex(), 2);
    list->getInnerContainer()->removeAllChildren();
    EXPECT_TRUE(list->getItems().empty());
}

TEST_F(ListViewTest, TheFocusWalksDownTheItemsAndStaysAtTheTop) {
    fill(3, {200, 100});
    Widget* first = list->getItem(0);
    first->requestFocus();
    EXPECT_EQ(first->findNextFocusedWidget(Widget::FocusDirection::UP, first), first);
    EXPECT_EQ(first->findNextFocusedWidget(Widget::FocusDirection::DOWN, first), list->getItem(1));
}

TEST_F(ListViewTest, ACloneHasEachItemOnceAndTheModel) {
    fill(4, {200, 100});
    list->setItemsMargin(10);
    auto* clone = static_cast<ListView*>(list->clone());
    clone->pushBackDefaultItem();
    // Five items of 100 and four gaps of 10 make 540. Items copied both as children and as items
    // would be counted twice.
    clone->doLayout();
    EXPECT_EQ(clone->getChildrenCount(), 5);
    EXPECT_EQ(clone->getInnerContainerSize().height, 540);
}

} // namespace
