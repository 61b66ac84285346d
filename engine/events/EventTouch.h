#pragma once

#include "engine/events/Event.h"

#include <vector>

namespace engine {

class Touch;

/// The touches that changed together, which the view holds until the event has been delivered.
class EventTouch : public Event {
public:
    enum class EventCode { BEGAN, MOVED, ENDED, CANCELLED };

    EventTouch() : Event(Type::TOUCH) {}
    EventTouch(EventCode eventCode, std::vector<Touch*> touches)
        : Event(Type::TOUCH), _eventCode(eventCode), _touches(std::move(touches)) {}

    EventCode getEventCode() const { return _eventCode; }
    const std::vector<Touch*>& getTouches() const { return _touches; }

private:
    EventCode _eventCode = EventCode::BEGAN;
    std::vector<Touch*> _touches;
};

} // namespace engine
