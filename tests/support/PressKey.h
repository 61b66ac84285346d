/*
 * Dispatches one key press, with no release after it; the event lives only during the call.
 */
#pragma once

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventKeyboard.h"

inline void pressKey(engine::EventKeyboard::KeyCode key) {
    engine::EventKeyboard event(key, true);
    engine::Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}
