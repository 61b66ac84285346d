#pragma once

#include "engine/events/Event.h"

namespace engine {

/// One sample of the device's acceleration along its axes.
struct Acceleration {
    double x = 0;
    double y = 0;
    double z = 0;
    double timestamp = 0;
};

class EventAcceleration : public Event {
public:
    explicit EventAcceleration(const Acceleration& acceleration)
        : Event(Type::ACCELERATION), _acceleration(acceleration) {}

    Acceleration& getAcceleration() { return _acceleration; }

private:
    Acceleration _acceleration;
};

} // namespace engine
