/*
 * Sets up, checks and copies a listener whose callbacks take a whole list of touches.
 */
#include "engine/events/EventListenerTouchAllAtOnce.h"

#include "engine/base/Assert.h"

namespace engine {

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::create() {
    auto* listener = new EventListenerTouchAllAtOnce;
    return finishCreate(listener, listener->init());
}

bool EventListenerTouchAllAtOnce::init() {
    // The general callback stays empty because it could pass on only an event, not the list of
    // touches. Touches must therefore be handed to the four callbacks directly.
    return EventListener::init(LISTENER_ID, nullptr);
}

bool EventListenerTouchAllAtOnce::checkAvailable() {
    ENGINE_ASSERT(onTouchesBegan || onTouchesMoved || onTouchesEnded || onTouchesCancelled,
                  "Invalid EventListenerTouchAllAtOnce!");
    return true;
}

EventListenerTouchAllAtOnce* EventListenerTouchAllAtOnce::clone() {
    auto* copy = create();
    copy->onTouchesBegan = onTouchesBegan;
    copy->onTouchesMoved = onTouchesMoved;
    copy->onTouchesEnded = onTouchesEnded;
    copy->onTouchesCancelled = onTouchesCancelled;
    return copy;
}

} // namespace engine
