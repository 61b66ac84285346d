/*
 * Checks how each kind of listener turns an event into a call of the right callback with the right
 * arguments. Every test registers its listener at a fixed priority, so no scene is needed, and
 * sends events made on the spot. The callbacks write words to a list that sending returns and
 * empties. The last test covers listeners without callbacks, which are refused either by ending
 * the process or quietly.
 */
#include "engine/events/EventAcceleration.h"
#include "engine/events/EventController.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventFocus.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerController.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerFocus.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventMouse.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

#include <string>
#include <utility>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The director comes first because the dispatcher is taken from it.
class EventListenerTest : public testing::Test {
protected:
    /// A callback of any kind that writes a word down.
    auto say(const std::string& word) {
        // The generic parameter pack accepts the arguments of any callback and ignores them, so
        // the same helper serves keys, mouse buttons and controllers. The word is copied and may
        // outlive the argument.
        return [this, word](auto&&...) { words.push_back(word); };
    }
    void listen(EventListener* listener) { dispatcher->addEventListenerWithFixedPriority(listener, 1); }
    std::vector<std::string> send(Event&& event) {
        dispatcher->dispatchEvent(&event);
        return std::exchange(words, {});
    }

    HeadlessDirector director;
    EventDispatcher* dispatcher = director->getEventDispatcher();
    std::vector<std::string> words;
};

// An event without a matching callback is passed over, as the release shows. The clone brings the
// pressed callback along, so a press is then written twice. The released callback is set on the
// clone alone, so a release is written once.
TEST_F(EventListenerTest, KeyboardTellsPressFromRelease) {
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = say("pressed");
    listen(listener);
    EXPECT_THAT(send(EventKeyboard(EventKeyboard::KeyCode::A, true)), ElementsAre("pressed"));
    EXPECT_THAT(send(EventKeyboard(EventKeyboard::KeyCode::A, false)), IsEmpty());

    auto* copy = listener->clone();
    copy->onKeyReleased = say("released");
    listen(copy);
    EXPECT_THAT(send(EventKeyboard(EventKeyboard::KeyCode::A, true)), ElementsAre("pressed", "pressed"));
    EXPECT_THAT(send(EventKeyboard(EventKeyboard::KeyCode::A, false)), ElementsAre("released"));
}

TEST_F(EventListenerTest, MouseHasACallbackForEachKindOfEvent) {
    using Type = EventMouse::MouseEventType;
    auto* listener = EventListenerMouse::create();
    listener->onMouseDown = say("down");
    listener->onMouseUp = say("up");
    listener->onMouseMove = say("move");
    listener->onMouseScroll = say("scroll");
    listen(listener);
    // Spelling out the first pair gives the list its element type, to which the braced ones are
    // converted.
    for (const auto& [type, word] :
         {std::pair{Type::DOWN, "down"}, {Type::UP, "up"}, {Type::MOVE, "move"}, {Type::SCROLL, "scroll"}})
        EXPECT_THAT(send(EventMouse(type)), ElementsAre(word));
    // An event of no kind matches none of the four callbacks.
    EXPECT_THAT(send(EventMouse(Type::NONE)), IsEmpty());
}

TEST_F(EventListenerTest, FocusComesWithBothWidgets) {
    auto* losing = reinterpret_cast<ui::Widget*>(&words);
    auto* getting = reinterpret_cast<ui::Widget*>(&director);
    auto* listener = EventListenerFocus::create();
    // The widget that loses the focus comes first, the one that gets it second.
    listener->onFocusChanged = [&](ui::Widget* lost, ui::Widget* got) {
        EXPECT_EQ(lost, losing);
        EXPECT_EQ(got, getting);
        words.push_back("changed");
    };
    listen(listener);
    EXPECT_THAT(send(EventFocus(losing, getting)), ElementsAre("changed"));
}

TEST_F(EventListenerTest, AccelerationComesWithItsSample) {
    // This callback is passed on creation and not set afterwards. The cast to int makes the y
    // value of 2 print as "2", without decimals.
    listen(EventListenerAcceleration::create([this](Acceleration* sample, Event*) {
        words.push_back(std::to_string(static_cast<int>(sample->y)));
    }));
    EXPECT_THAT(send(EventAcceleration({1, 2, 3, 4})), ElementsAre("2"));
}

// A button event carries only an index; the listener reads the state from the controller. The
// first flag of a key is its state now and the second the one before: true after false is a press,
// true twice a repeat, and false after true a release.
TEST_F(EventListenerTest, ControllerComparesItsKeysWithBefore) {
    using Type = EventController::ControllerEventType;
    auto* listener = EventListenerController::create();
    listener->onConnected = say("connected");
    listener->onDisconnected = say("disconnected");
    listener->onKeyDown = say("down");
    listener->onKeyUp = say("up");
    listener->onKeyRepeat = say("repeat");
    listener->onAxisEvent = say("axis");
    listen(listener);

    Controller controller;
    EXPECT_THAT(send(EventController(&controller, true)), ElementsAre("connected"));
    for (const auto& [key, word] : {std::pair{Controller::Key{true, false}, "down"},
                                    {Controller::Key{true, true}, "repeat"},
                                    {Controller::Key{false, true}, "up"}}) {
        // The slot written has to be the index that the event names, here 5.
        controller.keys[5] = key;
        EXPECT_THAT(send(EventController(Type::BUTTON_STATUS_CHANGED, &controller, 5)), ElementsAre(word));
    }
    // An axis event goes to its own callback, although key 5 still holds the state of a release.
    EXPECT_THAT(send(EventController(Type::AXIS_STATUS_CHANGED, &controller, 5)), ElementsAre("axis"));
    EXPECT_THAT(send(EventController(&controller, false)), ElementsAre("disconnected"));
}

// Registering a listener that has no callback ends the process for these kinds. The death tests do
// so in a child process, so nothing remains registered here.
TEST_F(EventListenerTest, NeedsItsCallbacksToBeRegistered) {
    EXPECT_DEATH(listen(EventListenerTouchOneByOne::create()), "");
    EXPECT_DEATH(listen(EventListenerTouchAllAtOnce::create()), "");
    EXPECT_DEATH(listen(EventListenerKeyboard::create()), "");
    EXPECT_DEATH(listen(EventListenerFocus::create()), "");
    EXPECT_DEATH(listen(EventListenerAcceleration::create(nullptr)), "");
    // A custom listener without a callback doesn't end the process; it is just not added.
    listen(EventListenerCustom::create("name", nullptr));
    EXPECT_FALSE(dispatcher->hasEventListener("name"));
}

} // namespace
