#pragma once

#include "engine/events/EventListenerTouchOneByOne.h"

#include <functional>

namespace engine {
class Node;
}

/// Gives the node a listener that keeps the touches it claims from everything behind the node. The caller may
/// go on to set the listener's other callbacks.
engine::EventListenerTouchOneByOne*
swallowTouches(engine::Node* node, std::function<bool(engine::Touch*, engine::Event*)> claims);

/// Keeps the keys that are pressed from everything behind the node.
void swallowKeys(engine::Node* node);

bool isTouchInside(const engine::Node* node, const engine::Touch* touch);
