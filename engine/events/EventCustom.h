#pragma once

#include "engine/events/Event.h"

#include <string>

namespace engine {

/// A notification that listeners know by its name.
class EventCustom : public Event {
public:
    explicit EventCustom(const std::string& eventName) : Event(Type::CUSTOM), _eventName(eventName) {}

    const std::string& getEventName() const { return _eventName; }
    void* getUserData() const { return _userData; }
    void setUserData(void* userData) { _userData = userData; }

private:
    void* _userData = nullptr;
    std::string _eventName;
};

} // namespace engine
