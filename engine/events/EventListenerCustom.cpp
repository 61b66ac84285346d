/*
 * Ties a callback to a custom event name by using that name as the listener ID, so that the
 * dispatcher's lookup by ID finds it.
 */
#include "engine/events/EventListenerCustom.h"

#include "engine/events/EventCustom.h"

namespace engine {

EventListenerCustom* EventListenerCustom::create(const std::string& eventName,
                                                 const std::function<void(EventCustom*)>& callback) {
    auto* listener = new EventListenerCustom;
    return finishCreate(listener, listener->init(eventName, callback));
}

bool EventListenerCustom::init(const ListenerID& listenerId,
                               const std::function<void(EventCustom*)>& callback) {
    _onCustomEvent = callback;
    // Calls without testing for an empty callback, which std::function answers with an exception;
    // checkAvailable returns false for such a listener.
    return EventListener::init(listenerId,
                               [this](Event* event) { _onCustomEvent(static_cast<EventCustom*>(event)); });
}

bool EventListenerCustom::checkAvailable() {
    return _onCustomEvent != nullptr;
}

EventListenerCustom* EventListenerCustom::clone() {
    // The ID is the event name, so it can be passed back to create.
    return create(getListenerID(), _onCustomEvent);
}

} // namespace engine
