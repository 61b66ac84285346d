/*
 * Declares the listener for acceleration events. Its callback is private, so it is given to create
 * or init and not assigned afterwards as with the keyboard listener.
 */
#pragma once

#include "engine/events/EventListener.h"

namespace engine {

struct Acceleration;

class EventListenerAcceleration : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_acceleration";

    static EventListenerAcceleration* create(const std::function<void(Acceleration*, Event*)>& callback);
    bool init(const std::function<void(Acceleration*, Event*)>& callback);

    bool checkAvailable() override;
    EventListenerAcceleration* clone() override;

private:
    std::function<void(Acceleration*, Event*)> onAccelerationEvent;
};

} // namespace engine
