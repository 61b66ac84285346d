#include "engine/events/EventListenerMouse.h"

#include "engine/events/EventMouse.h"

namespace engine {

EventListenerMouse* EventListenerMouse::create() {
    auto* listener = new EventListenerMouse;
    return finishCreate(listener, listener->init());
}

bool EventListenerMouse::init() {
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        auto* mouseEvent = static_cast<EventMouse*>(event);
        const auto call = [mouseEvent](const std::function<void(EventMouse*)>& callback) {
            if (callback)
                callback(mouseEvent);
        };
        switch (mouseEvent->getMouseEventType()) {
        case EventMouse::MouseEventType::NONE:
            break;
        case EventMouse::MouseEventType::DOWN:
            return call(onMouseDown);
        case EventMouse::MouseEventType::UP:
            return call(onMouseUp);
        case EventMouse::MouseEventType::MOVE:
            return call(onMouseMove);
        case EventMouse::MouseEventType::SCROLL:
            return call(onMouseScroll);
        }
    });
}

EventListenerMouse* EventListenerMouse::clone() {
    auto* copy = create();
    copy->onMouseDown = onMouseDown;
    copy->onMouseUp = onMouseUp;
    copy->onMouseMove = onMouseMove;
    copy->onMouseScroll = onMouseScroll;
    return copy;
}

} // namespace engine
