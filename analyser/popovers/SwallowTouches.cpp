/*
 * Attaches listeners to a node that stop touches and key presses from going further, and tests
 * whether a touch lies on a node.
 */
#include "analyser/popovers/SwallowTouches.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/Touch.h"
#include "engine/scene/Node.h"

using namespace engine;

EventListenerTouchOneByOne* swallowTouches(Node* node, std::function<bool(Touch*, Event*)> claims) {
    auto* listener = EventListenerTouchOneByOne::create();
    listener->setSwallowTouches(true);
    // The answer of claims decides: true takes the touch and swallows it, false lets it go on to
    // the nodes behind.
    listener->onTouchBegan = std::move(claims);
    node->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
    return listener;
}

void swallowKeys(Node* node) {
    auto* listener = EventListenerKeyboard::create();
    listener->onKeyPressed = [](EventKeyboard::KeyCode, Event* event) { event->stopPropagation(); };
    node->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, node);
}

bool isTouchInside(const Node* node, const Touch* touch) {
    // Compared in the node's own space, so its position, scale and rotation are allowed for.
    return Rect(Vec2::ZERO, node->getContentSize())
        .containsPoint(node->convertToNodeSpace(touch->getLocation()));
}
