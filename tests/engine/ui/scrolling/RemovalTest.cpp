/*
 * Nested lists are changed at random from within their own callbacks, between frames and under a
 * moving finger, and must still be consistent and scrollable at the end. For each seed a stage
 * takes lists made here. In each of 200 frames it may get a new list and a change, then a touch,
 * and after the frame the lists' items are compared with their children. Item and list callbacks
 * can start further changes as long as one shared flag is set. When the frames are done the flag
 * is cleared, the touch is cancelled, and the lists still on the stage are refilled and dragged.
 */
#include "engine/scene/Snapshot.h"
#include "engine/ui/scrolling/PageView.h"
#include "tests/engine/ui/scrolling/ScrollStage.h"

#include <random>

using namespace engine;
using namespace engine::ui;

namespace {

/// Lists lie in lists, a hand drags what it meets, and at any event anything may be changed or removed.
class RemovalTest : public ScrollStageTest {
protected:
    // Can be called repeatedly on one fixture, because it takes its stage away and leaves no touch
    // down at the end.
    void run(unsigned int seed) {
        _random.seed(seed);
        scene->addChild(_stage = Node::create());
        _changing = true;
        for (int frame = 0; frame < 200; ++frame) {
            if (_stage->getChildrenCount() < 3)
                _stage->addChild(makeList());
            if (pick(4) == 0)
                changeSomething();
            touchSomething();
            pass(0.025f);
            checkItems(_stage);
        }
        // Must come before the cancel, which can raise events, and before the final drags, whose
        // callbacks would otherwise rebuild the lists being measured.
        _changing = false;
        touches::cancel(MIDDLE);
        _touching = false;
        checkScrolling();
        _stage->removeFromParent();
    }

private:
    // Gives 0 to choices - 1. The argument must be above zero, so callers check for children first
    // or add one.
    int pick(std::int64_t choices) { return static_cast<int>(_random() % choices); }

    static Widget* makeRow() {
        Widget* row = Widget::create();
        row->setContentSize({200, 60});
        return row;
    }

    // One item in eight is a list of its own. A list gets 5.5 items on average, so about 0.7
    // nested lists, and the recursion dies out.
    Widget* makeItem() {
        if (pick(8) == 0)
            return makeList();
        Widget* item = makeRow();
        item->setTouchEnabled(true);
        item->setSwallowTouches(pick(4) > 0);
        item->addTouchEventListener([this](Ref*, Widget::TouchEventType) { onEvent(); });
        item->setOnEnterCallback([this] { onEvent(); });
        item->setOnExitCallback([this] { onEvent(); });
        return item;
    }

    ListView* makeList() {
        ListView* list = pick(3) == 0 ? PageView::create() : ListView::create();
        list->setContentSize(VIEW.size);
        list->setPosition(VIEW.origin);
        list->setBounceEnabled(pick(2));
        // The qualified name reaches the scroll events of the base class; the next line registers
        // for the list's own events. Either kind can start a change.
        list->ScrollView::addEventListener([this](Ref*, ScrollView::EventType) { onEvent(); });
        list->addEventListener([this](Ref*, ListView::EventType) { onEvent(); });
        for (int items = pick(12); items > 0; --items)
            list->pushBackCustomItem(makeItem());
        return list;
    }

    void onEvent() {
        if (_changing && pick(8) == 0)
            changeSomething();
    }

    // Walks down from the stage to a random node. The first step is certain, each further one has
    // a chance of two in three, and the last list passed is remembered. Called from callbacks, it
    // may run inside another change.
    void changeSomething() {
        Node* node = _stage;
        ListView* list = nullptr; // that holds the node, or is it
        while (node->getChildrenCount() > 0 && (node == _stage || pick(3) > 0)) {
            node = node->getChildren().at(pick(node->getChildrenCount()));
            if (auto* inner = dynamic_cast<ListView*>(node))
                list = inner;
        }
        // Holds only for an empty stage, since its direct children are lists. Past this point the
        // node is a widget below the stage, which the cast in the last change relies on.
        if (!list)
            return;
        const std::function<void()> changes[] = {
            [&] { node->removeFromParent(); },
            [&] { node->removeAllChildren(); },
            [&] { list->removeItem(pick(12)); },
            [&] { list->getInnerContainer()->removeAllChildren(); },
            [&] { list->insertCustomItem(makeItem(), pick(list->getItems().size() + 1)); },
            [&] { list->pushBackCustomItem(makeItem()); },
            [&] { list->setContentSize(Size(100.0f + pick(200), 100.0f + pick(200))); },
            [&] { list->setDirection(static_cast<ScrollView::Direction>(1 + pick(2))); },
            [&] { list->setMagneticType(static_cast<ListView::MagneticType>(pick(7))); },
            [&] { list->jumpToItem(pick(12), Vec2::ANCHOR_MIDDLE, Vec2::ANCHOR_MIDDLE); },
            [&] { list->scrollToBottom(0.2f, true); },
            [&] { static_cast<Widget*>(node)->setTouchEnabled(pick(2)); },
        };
        changes[pick(std::size(changes))]();
    }

    void touchSomething() {
        const Vec2 point = VIEW.origin + Vec2(pick(200), pick(300));
        // The exchange yields the old state and marks the finger as down, so a press comes only
        // when none was. After that, three times in four it moves, otherwise it lifts.
        if (!std::exchange(_touching, true))
            touches::press(point);
        else if (_touching = pick(4) > 0; _touching)
            touches::move(point);
        else
            touches::release(point);
    }

    static void checkItems(Node* node) {
        auto* list = dynamic_cast<ListView*>(node);
        EXPECT_TRUE(!list || list->getItems().size() == list->getChildrenCount());
        for (Node* child : node->getChildren())
            checkItems(child);
    }

    /// Whatever a list has been through, it follows a drag.
    void checkScrolling() {
        int front = 0;
        for (Node* node : Snapshot<Node>(_stage->getChildren())) {
            auto* list = static_cast<ListView*>(node);
            list->removeAllItems();
            for (int rows = 0; rows < 20; ++rows)
                list->pushBackCustomItem(makeRow());
            list->setContentSize(VIEW.size);
            list->setDirection(ScrollView::Direction::VERTICAL);
            list->setMagneticType(ListView::MagneticType::NONE);
            list->setTouchEnabled(true);
            list->setBounceEnabled(false);
            list->jumpToTop();
            // The lists on the stage share one position, so each must be raised above those before
            // it to receive the drag.
            list->setLocalZOrder(++front);
            director.frame();

            const float top = list->getInnerContainerPosition().y;
            dragBy({0, 60});
            EXPECT_NEAR(list->getInnerContainerPosition().y, top + 60, NEAR);
        }
    }

    std::mt19937 _random;
    Node* _stage = nullptr;
    bool _changing = false;
    bool _touching = false;
};

TEST_F(RemovalTest, ListsKeepStepWithWhatTheyHold) {
    for (unsigned int seed = 0; seed < 20; ++seed) {
        SCOPED_TRACE(seed);
        run(seed);
    }
}

} // namespace
