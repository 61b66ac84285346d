/*
 * Fits a typed acceleration callback to the general one that EventListener stores: init keeps the
 * typed one in a member, and a lambda unpacks the event for it.
 */
#include "engine/events/EventListenerAcceleration.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"
#include "engine/events/EventAcceleration.h"

namespace engine {

EventListenerAcceleration*
EventListenerAcceleration::create(const std::function<void(Acceleration*, Event*)>& callback) {
    auto* listener = new EventListenerAcceleration;
    return finishCreate(listener, listener->init(callback));
}

bool EventListenerAcceleration::init(const std::function<void(Acceleration*, Event*)>& callback) {
    onAccelerationEvent = callback;
    // The cast is unchecked, so only acceleration events may be delivered under LISTENER_ID.
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        callIfSet(onAccelerationEvent, &static_cast<EventAcceleration*>(event)->getAcceleration(), event);
    });
}

bool EventListenerAcceleration::checkAvailable() {
    ENGINE_ASSERT(onAccelerationEvent, "onAccelerationEvent can't be nullptr!");
    return true;
}

EventListenerAcceleration* EventListenerAcceleration::clone() {
    // Going through create gives the copy a lambda that captures the copy, not this listener.
    return create(onAccelerationEvent);
}

} // namespace engine
