/*
 * Passes the two widgets of a focus change to one callback, without the event itself.
 */
#include "engine/events/EventListenerFocus.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"
#include "engine/events/EventFocus.h"

namespace engine {

EventListenerFocus* EventListenerFocus::create() {
    auto* listener = new EventListenerFocus;
    return finishCreate(listener, listener->init());
}

bool EventListenerFocus::init() {
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        const auto* focusEvent = static_cast<EventFocus*>(event);
        // The loser comes first, then the winner, and either can be null, so the callback has to
        // test both.
        callIfSet(onFocusChanged, focusEvent->getWidgetLosingFocus(), focusEvent->getWidgetGettingFocus());
    });
}

bool EventListenerFocus::checkAvailable() {
    ENGINE_ASSERT(onFocusChanged, "Invalid EventListenerFocus!");
    return true;
}

EventListenerFocus* EventListenerFocus::clone() {
    auto* copy = create();
    // Assigning after create is enough, since the copy's lambda reads the member at delivery.
    copy->onFocusChanged = onFocusChanged;
    return copy;
}

} // namespace engine
