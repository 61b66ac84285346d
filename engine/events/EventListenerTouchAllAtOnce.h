#pragma once

#include "engine/events/EventListener.h"

#include <vector>

namespace engine {

class Touch;

/// Is given all touches of an event together, except those that a one-by-one listener swallowed.
class EventListenerTouchAllAtOnce : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_touch_all_at_once";

    static EventListenerTouchAllAtOnce* create();
    bool init();

    bool checkAvailable() override;
    EventListenerTouchAllAtOnce* clone() override;

    using TouchesCallback = std::function<void(const std::vector<Touch*>&, Event*)>;
    TouchesCallback onTouchesBegan;
    TouchesCallback onTouchesMoved;
    TouchesCallback onTouchesEnded;
    TouchesCallback onTouchesCancelled;
};

} // namespace engine
