/*
 * Turns a keyboard event into a call of the pressed or the released callback, with the key code
 * and the event.
 */
#include "engine/events/EventListenerKeyboard.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"

namespace engine {

EventListenerKeyboard* EventListenerKeyboard::create() {
    auto* listener = new EventListenerKeyboard;
    return finishCreate(listener, listener->init());
}

bool EventListenerKeyboard::init() {
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        const auto* keyboardEvent = static_cast<EventKeyboard*>(event);
        callIfSet(keyboardEvent->isPressed() ? onKeyPressed : onKeyReleased, keyboardEvent->getKeyCode(),
                  event);
    });
}

bool EventListenerKeyboard::checkAvailable() {
    // One of the two callbacks is enough. A listener with neither is reported by the assertion,
    // not by the result, which is never false.
    ENGINE_ASSERT(onKeyPressed || onKeyReleased, "Invalid EventListenerKeyboard!");
    return true;
}

EventListenerKeyboard* EventListenerKeyboard::clone() {
    auto* copy = create();
    copy->onKeyPressed = onKeyPressed;
    copy->onKeyReleased = onKeyReleased;
    return copy;
}

} // namespace engine
