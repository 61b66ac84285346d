/*
 * Stores a listener's ID and its general callback, which may be empty.
 */
#include "engine/events/EventListener.h"

namespace engine {

bool EventListener::init(const ListenerID& listenerID, const std::function<void(Event*)>& callback) {
    _onEvent = callback;
    _listenerId = listenerID;
    return true;
}

} // namespace engine
