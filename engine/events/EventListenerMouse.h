/*
 * Declares the mouse listener. None of its callbacks is required, so checkAvailable accepts it
 * even when all are empty.
 */
#pragma once

#include "engine/events/EventListener.h"

namespace engine {

class EventMouse;

class EventListenerMouse : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_mouse";

    static EventListenerMouse* create();
    bool init();

    bool checkAvailable() override { return true; }
    EventListenerMouse* clone() override;

    std::function<void(EventMouse*)> onMouseDown;
    std::function<void(EventMouse*)> onMouseUp;
    std::function<void(EventMouse*)> onMouseMove;
    std::function<void(EventMouse*)> onMouseScroll;
};

} // namespace engine
