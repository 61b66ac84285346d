/*
 * Keeps a listener's record of the touches it has claimed, next to its setup and copying.
 */
#include "engine/events/EventListenerTouchOneByOne.h"

#include "engine/base/Assert.h"
#include "engine/events/Touch.h"

namespace engine {

EventListenerTouchOneByOne* EventListenerTouchOneByOne::create() {
    auto* listener = new EventListenerTouchOneByOne;
    return finishCreate(listener, listener->init());
}

bool EventListenerTouchOneByOne::init() {
    return EventListener::init(LISTENER_ID, nullptr);
}

bool EventListenerTouchOneByOne::checkAvailable() {
    // Only onTouchBegan is required, since its answer decides whether a touch is claimed at all.
    ENGINE_ASSERT(onTouchBegan, "Invalid EventListenerTouchOneByOne!");
    return true;
}

EventListenerTouchOneByOne* EventListenerTouchOneByOne::clone() {
    auto* copy = create();
    copy->onTouchBegan = onTouchBegan;
    copy->onTouchMoved = onTouchMoved;
    copy->onTouchEnded = onTouchEnded;
    copy->onTouchCancelled = onTouchCancelled;
    // The copy starts with the same claims, but the two records change separately from then on.
    copy->_claimedTouches = _claimedTouches;
    copy->_swallowTouches = _swallowTouches;
    return copy;
}

void EventListenerTouchOneByOne::claim(const Touch* touch) {
    _claimedTouches[touch->getID()] = touch->getObjectId();
}

void EventListenerTouchOneByOne::unclaim(const Touch* touch) {
    _claimedTouches.erase(touch->getID());
}

bool EventListenerTouchOneByOne::hasClaimed(const Touch* touch) const {
    const auto claimed = _claimedTouches.find(touch->getID());
    // The object id tells apart touches that reuse an id. If id 0 was claimed for object 41 and
    // its end was missed, a new touch with id 0 and object 57 isn't taken as claimed.
    return claimed != _claimedTouches.end() && claimed->second == touch->getObjectId();
}

} // namespace engine
