/*
 * Declares the controller listener, whose callbacks are looked up when an event arrives and so can
 * be assigned after create.
 */
#pragma once

#include "engine/events/EventListener.h"

namespace engine {

struct Controller;

class EventListenerController : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_controller";

    static EventListenerController* create();
    bool init();

    // No callback is required, so a listener without any passes.
    bool checkAvailable() override { return true; }
    // This kind can't be cloned; callers have to handle the null.
    EventListenerController* clone() override { return nullptr; }

    std::function<void(Controller*, Event*)> onConnected;
    std::function<void(Controller*, Event*)> onDisconnected;
    std::function<void(Controller*, int keyCode, Event*)> onKeyDown;
    std::function<void(Controller*, int keyCode, Event*)> onKeyUp;
    std::function<void(Controller*, int keyCode, Event*)> onKeyRepeat;
    std::function<void(Controller*, int keyCode, Event*)> onAxisEvent;
};

} // namespace engine
