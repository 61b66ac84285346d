/*
 * Moves its target against the followed node, so that this node stays at a hold position on the
 * screen. Initialisation works out that position and, if a rectangle is given, the range the
 * target may take; step() then only subtracts and clamps. Both depend on the window size read at
 * initialisation, so a later change of size is not noticed until a clone is made.
 */
#include "engine/actions/Follow.h"

#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

/// The positions along one axis at which the world fills the screen; one only when it is too small for that.
void limit(float origin, float length, float screen, float& min, float& max) {
    // A world from 0 to 1000 on a screen of 400 may stand from -600 to 0. One of only 300 gives
    // 100 and 0, which cross, so both become 50 and the world sits in the middle.
    min = screen - (origin + length);
    max = -origin;
    if (min > max)
        min = max = (min + max) / 2;
}

} // namespace

Follow* Follow::create(Node* followedNode, const Rect& rect) {
    return createWithOffset(followedNode, 0, 0, rect);
}

Follow* Follow::createWithOffset(Node* followedNode, float xOffset, float yOffset, const Rect& rect) {
    auto* follow = new Follow;
    return finishCreate(follow, follow->initWithTargetAndOffset(followedNode, xOffset, yOffset, rect));
}

bool Follow::initWithTarget(Node* followedNode, const Rect& rect) {
    return initWithTargetAndOffset(followedNode, 0, 0, rect);
}

bool Follow::initWithTargetAndOffset(Node* followedNode, float xOffset, float yOffset, const Rect& rect) {
    ENGINE_ASSERT(followedNode != nullptr, "FollowedNode can't be NULL");
    _followedNode = followedNode;
    _worldRect = rect;
    _hasBoundary = !rect.equals(Rect::ZERO);

    const Size screen = Director::getInstance()->getWinSize();
    _offset = {xOffset, yOffset};
    _holdPosition = screen * 0.5f + _offset;
    if (_hasBoundary) {
        limit(rect.origin.x, rect.size.width, screen.width, _min.x, _max.x);
        limit(rect.origin.y, rect.size.height, screen.height, _min.y, _max.y);
        // True only if both axes have a single position; step() then leaves the target where it
        // is.
        _worldFitsScreen = _min == _max;
    }
    return true;
}

Follow::~Follow() = default;

Follow* Follow::clone() const {
    return createWithOffset(_followedNode, _offset.x, _offset.y, _worldRect);
}

bool Follow::isDone() const {
    return !_followedNode->isRunning();
}

void Follow::step(float) {
    const Vec2 position = _holdPosition - _followedNode->getPosition();
    if (!_hasBoundary)
        _target->setPosition(position);
    else if (!_worldFitsScreen)
        _target->setPosition(clampf(position.x, _min.x, _max.x), clampf(position.y, _min.y, _max.y));
}

} // namespace engine
