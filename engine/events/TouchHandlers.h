#pragma once

#include "engine/base/Held.h"
#include "engine/events/EventListenerTouchOneByOne.h"

namespace engine {

/// A swallowing listener that calls the four touch handlers of an object. The object is held during each
/// call, for a callback on the way may remove it.
template <class T>
EventListenerTouchOneByOne* createTouchListenerFor(T* object) {
    const auto whileHeld = [object](auto handler) {
        return [object, handler](Touch* touch, Event* event) {
            const Held<T> held(object);
            return (object->*handler)(touch, event);
        };
    };
    auto* listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = whileHeld(&T::onTouchBegan);
    listener->onTouchMoved = whileHeld(&T::onTouchMoved);
    listener->onTouchEnded = whileHeld(&T::onTouchEnded);
    listener->onTouchCancelled = whileHeld(&T::onTouchCancelled);
    return listener;
}

} // namespace engine
