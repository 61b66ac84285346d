/*
 * Drives widgets with simulated touches and keys, then compares what their callbacks report, how
 * they look and where they lie. The fixture puts one probe inside another in a running scene and
 * listens to the inner one. Callbacks add words to a record that heard() returns and empties, so a
 * check covers only what came since the last one. Enclosing widgets learn of a touch through
 * interceptTouchEvent(). Further cases cover sizes and positions in percent, cloning, and the
 * focus, which is kept for the Widget class as a whole.
 */
#include "engine/ui/Widget.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListenerFocus.h"
#include "engine/scene/Camera.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/layout/RelativeLayoutParameter.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using TouchType = Widget::TouchEventType;

/// Shows what a subclass is told.
class Probe : public Widget {
public:
    static Probe* create() {
        auto* probe = new Probe;
        return finishCreate(probe, probe->init());
    }
    // The size a probe has while it ignores its custom size.
    Size getVirtualRendererSize() const override { return {30, 10}; }
    void interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) override {
        // The hook runs before the base class handles the event, so a test can note it, or take
        // the widget out of the scene, ahead of that.
        if (intercept)
            intercept(event);
        Widget::interceptTouchEvent(event, sender, touch);
    }

    std::function<void(TouchType)> intercept;
    // The last look the widget was told to take, empty before the first.
    std::string look;

private:
    void onPressStateChangedToNormal() override { look = "normal"; }
    void onPressStateChangedToPressed() override { look = "pressed"; }
    void onPressStateChangedToDisabled() override { look = "disabled"; }
};

class WidgetTest : public StageTest {
protected:
    WidgetTest() { listenTo(widget); }

    const Vec2 inside{150, 150};
    const Vec2 outside{250, 150};
    // Must be declared before widget, which is placed into it during initialization. The widget
    // covers 50 + 50 = 100 to 200 of the scene in both directions, so outside misses it but is
    // still over the parent.
    Probe* parent = place(Probe::create(), {50, 50, 400, 200}, scene);
    Probe* widget = place(Probe::create(), {50, 50, 100, 100}, parent);
};

TEST_F(WidgetTest, ATapIsOfferedToTheEnclosingWidgetsFirstAndEndsInAClick) {
    parent->intercept = [this](TouchType type) { note("parent-" + nameOf(type)); };
    touches::press(inside);
    EXPECT_EQ(widget->look, "pressed");
    // Still over the widget but at another point, with no move before it, so the end position must
    // come from the release itself.
    touches::release({160, 170});
    EXPECT_EQ(heard(), "parent-began began parent-ended ended click");
    EXPECT_EQ(widget->look, "normal");
    EXPECT_LT(widget->getTouchEndPosition().distance({160, 170}), 0.01f);
    EXPECT_EQ(Widget::getCurrentFocusedWidget(), widget);

    widget->setPropagateTouchEvents(false);
    touches::click(inside);
    EXPECT_EQ(heard(), "began ended click");
}

TEST_F(WidgetTest, ClicksOnlyWhenReleasedOverIt) {
    // The touch ends at x = 250, beyond the edge at 200, and so is cancelled without a click.
    touches::drag(inside, outside, 1);
    EXPECT_EQ(heard(), "began moved cancelled");

    touches::press(inside);
    // Leaving takes back only the pressed look. The touch stays with the widget, and the place of
    // its release decides about the click.
    touches::move(outside);
    EXPECT_EQ(widget->look, "normal");
    touches::move(inside);
    EXPECT_EQ(widget->look, "pressed");
    touches::release(inside);
    EXPECT_EQ(heard(), "began moved moved ended click");

    touches::press(inside);
    touches::cancel(inside);
    EXPECT_EQ(heard(), "began cancelled");
    EXPECT_EQ(widget->look, "normal");
}

TEST_F(WidgetTest, TakesNoTouchUnlessItAndItsAncestorsAllow) {
    // Each condition is turned off alone and then on again, so the second click shows that it was
    // the only obstacle.
    const std::pair<const char*, std::function<void(bool)>> switches[] = {
        {"visible", [&](bool on) { widget->setVisible(on); }},
        {"enabled", [&](bool on) { widget->setEnabled(on); }},
        {"touch enabled", [&](bool on) { widget->setTouchEnabled(on); }},
        {"has a width",
         [&](bool on) {
             widget->setContentSize({on ? 100.0f : 0, 100});
         }},
        {"parent enabled", [&](bool on) { parent->setEnabled(on); }},
        {"scene visible", [&](bool on) { scene->setVisible(on); }},
    };
    for (const auto& [name, turn] : switches) {
        turn(false);
        touches::click(inside);
        EXPECT_EQ(heard(), "") << name;
        turn(true);
        touches::click(inside);
        EXPECT_EQ(heard(), "began ended click") << name;
    }
}

TEST_F(WidgetTest, OneThatIsNotBrightStillTakesTouchesButKeepsItsLook) {
    widget->setBright(false);
    touches::press(inside);
    EXPECT_EQ(widget->look, "disabled");
    // The touch is still held, yet the widget returns to its normal look and not to the pressed
    // one.
    widget->setBright(true);
    EXPECT_EQ(widget->look, "normal");
    touches::release(inside);
    EXPECT_EQ(heard(), "began ended click");
}

TEST_F(WidgetTest, KeepsATouchFromThoseBehindItUnlessToldOtherwise) {
    // The parent lies behind its child at the same point, so it is clicked only if the child lets
    // the touch through.
    parent->setTouchEnabled(true);
    parent->addClickEventListener([this](Ref*) { note("parent"); });
    touches::click(inside);
    EXPECT_EQ(heard(), "began ended click");
    widget->setSwallowTouches(false);
    touches::click(inside);
    EXPECT_EQ(heard(), "began ended click parent");
}

TEST_F(WidgetTest, WhatIsClippedAwayCannotBeTouched) {
    Layout* outer = place(Layout::create(), {500, 0, 100, 300}, scene);
    // A plain node between the layouts, so the outer clipping must be found past a parent that is
    // not a widget.
    Node* between = Node::create();
    outer->addChild(between);
    Layout* inner = place(Layout::create(), {0, 0, 300, 100}, between);
    outer->setClippingEnabled(true);
    inner->setClippingEnabled(true);
    listenTo(place(Widget::create(), {0, 0, 300, 300}, inner));

    // Over the inner layout, which reaches x = 800, but to the right of the outer one, which ends
    // at 600.
    touches::click({650, 50});
    // Within the outer layout, but above the inner one, which ends at y = 100.
    touches::click({550, 150});
    EXPECT_EQ(heard(), "");
    touches::click({550, 50});
    EXPECT_EQ(heard(), "began ended click");
}

TEST_F(WidgetTest, MayBeRemovedAtAnyPointOfATouch) {
    for (const TouchType when : {TouchType::BEGAN, TouchType::MOVED, TouchType::ENDED}) {
        for (const bool byItsParent : {false, true}) {
            Probe* box = place(Probe::create(), {500, 300, 100, 100}, scene);
            Widget* doomed = place(Widget::create(), {0, 0, 100, 100}, box);
            doomed->setTouchEnabled(true);
            const auto remove = [box, when](TouchType type) {
                if (type == when)
                    box->removeFromParent();
            };
            if (byItsParent)
                box->intercept = remove;
            else
                doomed->addTouchEventListener([remove](Ref*, TouchType type) { remove(type); });
            // Without this frame the removal would not give up the last hold, and a touch that
            // fails to keep its widget alive would go unnoticed.
            director.frame(); // only the scene holds them now

            const std::int64_t before = scene->getChildrenCount();
            touches::drag({550, 350}, {560, 350});
            EXPECT_EQ(scene->getChildrenCount(), before - 1);
            director.frame(); // it ends with the frame
            // A tap gives a widget the focus, and the pointer to it must not outlast the widget.
            EXPECT_EQ(Widget::getCurrentFocusedWidget(), nullptr);
        }
    }
}

TEST_F(WidgetTest, ItsTouchGoesOnWithoutTheCameraThatItCameThrough) {
    Camera* camera = Camera::create();
    camera->setDepth(1); // the topmost
    scene->addChild(camera);
    director.frame();
    touches::press(inside);
    // The touch began through this camera. The next frame ends it, so later events must not depend
    // on it.
    camera->removeFromParent();
    director.frame();
    touches::move({160, 170});
    touches::release({160, 170});
    EXPECT_EQ(heard(), "began moved ended click");
}

TEST_F(WidgetTest, ACallbackKeepsItsStateUntilItReplacesItself) {
    // The second click replaces this callback while it runs, and word and clicks are still read
    // afterwards. Forty characters are more than strings commonly store in place, so word has
    // memory of its own that must live until the call returns. The third click finds no callback
    // and adds no x.
    widget->addClickEventListener([this, word = std::string(40, 'x'), clicks = 0](Ref*) mutable {
        if (++clicks == 2)
            widget->addClickEventListener(nullptr);
        note(word.substr(0, clicks));
    });
    for (int i = 0; i < 3; ++i)
        touches::click(inside);
    EXPECT_EQ(heard(), "began ended x began ended xx began ended");
}

TEST_F(WidgetTest, IsAsLargeAsItsRendererWhileItIgnoresItsCustomSize) {
    Probe* probe = Probe::create();
    // Only remembered for now, since a new widget starts out with the size of its renderer.
    probe->setContentSize({200, 50});
    EXPECT_EQ(Vec2(probe->getContentSize()), Vec2(30, 10));
    probe->setContentSize({30, 10}); // changes nothing, not even the custom size
    probe->ignoreContentAdaptWithSize(false);
    EXPECT_EQ(Vec2(probe->getContentSize()), Vec2(200, 50));
}

TEST_F(WidgetTest, PercentsFollowTheParent) {
    // Derived from the absolute size: 100 / 400 = 0.25 and 100 / 200 = 0.5.
    EXPECT_EQ(widget->getSizePercent(), Vec2(0.25f, 0.5f));
    widget->setPositionX(200);
    EXPECT_EQ(widget->getPositionPercent(), Vec2(0.5f, 0.25f));

    widget->setSizeType(Widget::SizeType::PERCENT);
    widget->setPositionType(Widget::PositionType::PERCENT);
    // Now the percents rule: the size becomes 0.25 * 800 = 200 by 0.5 * 100 = 50, the position 0.5
    // * 800 = 400 and 0.25 * 100 = 25.
    parent->setContentSize({800, 100});
    EXPECT_EQ(Vec2(widget->getContentSize()), Vec2(200, 50));
    EXPECT_EQ(widget->getPosition(), Vec2(400, 25));

    widget->setSizePercent({0.5f, 1});
    widget->setPositionPercent({0.125f, 0});
    EXPECT_EQ(widget->getLeftBoundary(), 100);
    EXPECT_EQ(widget->getRightBoundary(), 500);
    EXPECT_EQ(widget->getTopBoundary(), 100);
}

TEST_F(WidgetTest, LeavesPercentsToItsLayoutComponentWhenAsked) {
    widget->setLayoutComponentEnabled(true);
    // Takes effect without a call to setSizeType(): 0.5 * 400 = 200 and 0.25 * 200 = 50.
    widget->setSizePercent({0.5f, 0.25f});
    widget->setPositionType(Widget::PositionType::PERCENT);
    widget->setPositionPercent({0.25f, 0.5f});
    EXPECT_EQ(Vec2(widget->getContentSize()), Vec2(200, 50));
    EXPECT_EQ(widget->getPosition(), Vec2(100, 100));
    EXPECT_EQ(widget->getSizePercent(), Vec2(0.5f, 0.25f));
}

TEST_F(WidgetTest, AFlipMirrorsItWithoutShowingInItsScale) {
    widget->setScale(2);
    widget->setFlippedX(true);
    EXPECT_EQ(widget->getScale(), 2);
    // The widget's origin is at (100, 100) in the scene. Scaling makes 20 of 10, and the flip
    // turns it to the left: 100 - 20 = 80, but 100 + 20 = 120 upwards.
    EXPECT_EQ(widget->convertToWorldSpace({10, 10}), Vec2(80, 120));
}

TEST_F(WidgetTest, ACloneHasItsPropertiesCallbacksAndWidgetChildren) {
    widget->setName("model");
    widget->setFlippedY(true);
    widget->setRotationSkewX(10);
    // Not a widget, so the clone leaves it out and ends up with one child.
    widget->addChild(Node::create());
    place(Widget::create(), {1, 2, 3, 4}, widget)->setActionTag(7);
    // The parameter set last counts. Both orders are tried, because a clone that settled on a
    // fixed type would pass one of them.
    for (const bool linearLast : {false, true}) {
        widget->setLayoutParameter(RelativeLayoutParameter::create());
        widget->setLayoutParameter(LinearLayoutParameter::create());
        if (!linearLast)
            widget->setLayoutParameter(RelativeLayoutParameter::create());
        const LayoutParameter* parameter = widget->clone()->getLayoutParameter();
        EXPECT_NE(parameter, widget->getLayoutParameter());
        EXPECT_EQ(parameter->getLayoutType(), widget->getLayoutParameter()->getLayoutType());
    }

    Widget* clone = widget->clone();
    EXPECT_EQ(clone->getName(), "model");
    EXPECT_TRUE(clone->getBoundingBox().equals(widget->getBoundingBox()));
    ASSERT_EQ(clone->getChildrenCount(), 1);
    EXPECT_EQ(static_cast<Widget*>(clone->getChildren().at(0))->getActionTag(), 7);

    // With the original gone, the touch can only reach the clone, which reports through the
    // callbacks it took over.
    widget->removeFromParent();
    parent->addChild(clone);
    touches::click(clone);
    EXPECT_EQ(heard(), "began ended click");
}

TEST_F(WidgetTest, AChangeOfFocusIsAnnouncedOnce) {
    auto* listener = EventListenerFocus::create();
    listener->onFocusChanged = [this](Widget* losing, Widget* gaining) {
        note((losing ? losing->getName() : "none") + ">" + gaining->getName());
    };
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    parent->setName("a");
    widget->setName("b");

    parent->requestFocus();
    widget->requestFocus();
    widget->requestFocus();
    EXPECT_EQ(heard(), "none>a a>b");
    EXPECT_FALSE(parent->isFocused());
    EXPECT_TRUE(widget->isFocused());
}

TEST_F(WidgetTest, TheDirectionalPadMovesTheFocus) {
    const auto press = [this](EventKeyboard::KeyCode key) {
        EventKeyboard event(key, true);
        director->getEventDispatcher()->dispatchEvent(&event);
    };
    widget->nextFocusedWidgetCallback = [this](Widget::FocusDirection direction) {
        note("asked");
        // Null leaves the focus where it is.
        return direction == Widget::FocusDirection::UP ? parent : nullptr;
    };
    widget->requestFocus();
    Widget::enableDpadNavigation(true);
    press(EventKeyboard::KeyCode::DPAD_LEFT);
    EXPECT_TRUE(widget->isFocused());

    // Runs when the parent gains the focus, while the key is still being handled. The switch is
    // static, so turning it off also keeps it from staying on for later tests.
    parent->focusChangedCallback = [](Widget*, Widget*) { Widget::enableDpadNavigation(false); };
    press(EventKeyboard::KeyCode::DPAD_UP);
    EXPECT_TRUE(parent->isFocused());
    EXPECT_EQ(heard(), "asked asked") << "once for each key";

    widget->requestFocus();
    press(EventKeyboard::KeyCode::DPAD_UP);
    EXPECT_TRUE(widget->isFocused());
}

} // namespace
