/*
 * Routes each mouse event to the callback for its type. The callbacks receive the EventMouse
 * itself, from which they read position, button and scroll.
 */
#include "engine/events/EventListenerMouse.h"

#include "engine/base/CallIfSet.h"
#include "engine/events/EventMouse.h"

namespace engine {

EventListenerMouse* EventListenerMouse::create() {
    auto* listener = new EventListenerMouse;
    return finishCreate(listener, listener->init());
}

bool EventListenerMouse::init() {
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        auto* mouseEvent = static_cast<EventMouse*>(event);
        // There is no default, so compilers can warn when a new event type isn't handled here. An
        // event of type NONE reaches no callback.
        switch (mouseEvent->getMouseEventType()) {
        case EventMouse::MouseEventType::NONE:
            break;
        case EventMouse::MouseEventType::DOWN:
            return callIfSet(onMouseDown, mouseEvent);
        case EventMouse::MouseEventType::UP:
            return callIfSet(onMouseUp, mouseEvent);
        case EventMouse::MouseEventType::MOVE:
            return callIfSet(onMouseMove, mouseEvent);
        case EventMouse::MouseEventType::SCROLL:
            return callIfSet(onMouseScroll, mouseEvent);
        }
    });
}

EventListenerMouse* EventListenerMouse::clone() {
    // The callbacks are copied one by one: a new one has to be added here, or clones will lack it.
    auto* copy = create();
    copy->onMouseDown = onMouseDown;
    copy->onMouseUp = onMouseUp;
    copy->onMouseMove = onMouseMove;
    copy->onMouseScroll = onMouseScroll;
    return copy;
}

} // namespace engine
