/*
 * Declares the keyboard listener; its public callbacks are read at delivery, so they can be set or
 * replaced after create.
 */
#pragma once

#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListener.h"

namespace engine {

class EventListenerKeyboard : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_keyboard";

    static EventListenerKeyboard* create();
    bool init();

    bool checkAvailable() override;
    EventListenerKeyboard* clone() override;

    std::function<void(EventKeyboard::KeyCode, Event*)> onKeyPressed;
    std::function<void(EventKeyboard::KeyCode, Event*)> onKeyReleased;
};

} // namespace engine
