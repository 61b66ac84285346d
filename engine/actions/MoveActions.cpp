/*
 * Moves a node along a line, in hops or along a curve. At the start _path notes where the node is;
 * each update() works out an offset from there for t, and _path adds whatever others moved the
 * node since the last update. If a move has set 20 and something else makes it 25, the next offset
 * of 30 leads to 35. The "To" classes only turn their fixed end into an offset when they start, so
 * _given stays intact for clone().
 */
#include "engine/actions/MoveActions.h"

#include "engine/actions/TweenFunctions.h"
#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

#include <cmath>

namespace engine {

bool MoveBy::initWithDuration(float duration, const Vec3& delta) {
    _given = delta;
    return ActionInterval::initWithDuration(duration);
}

void MoveBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _path.begin(target->getPosition3D());
    _delta = _given;
}

void MoveBy::update(float t) {
    if (_target)
        _target->setPosition3D(_path.moveTo(_delta * t, _target->getPosition3D()));
}

void MoveTo::startWithTarget(Node* target) {
    MoveBy::startWithTarget(target);
    // Needs the base call first, which sets the start and overwrites _delta. From 30 to a given
    // 100 the way is 70.
    _delta = _given - _path.start;
}

bool JumpBy::initWithDuration(float duration, const Vec2& delta, float height, int jumps) {
    ENGINE_ASSERT(jumps >= 0, "Number of jumps must be >= 0");
    _given = delta;
    _height = height;
    _jumps = jumps;
    return ActionInterval::initWithDuration(duration);
}

void JumpBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _path.begin(target->getPosition());
    _delta = _given;
}

void JumpBy::update(float t) {
    if (!_target)
        return;
    // The share of the current hop that is done. The arc 4 * hop * (1 - hop) is 0 at both ends and
    // 1 in the middle: with 2 jumps, t = 0.25 gives hop 0.5 and the full height. At t = 1 hop is
    // 0, so the node lands exactly at the end; with 0 jumps it goes straight.
    const float hop = std::fmod(t * static_cast<float>(_jumps), 1.0f);
    const Vec2 offset(_delta.x * t, _height * 4 * hop * (1 - hop) + _delta.y * t);
    _target->setPosition(_path.moveTo(offset, _target->getPosition()));
}

void JumpTo::startWithTarget(Node* target) {
    JumpBy::startWithTarget(target);
    _delta = _given - _path.start;
}

float bezierat(float a, float b, float c, float d, float t) {
    return tweenfunc::bezieratFunction(a, b, c, d, t);
}

bool BezierBy::initWithDuration(float duration, const BezierConfig& config) {
    _given = config;
    return ActionInterval::initWithDuration(duration);
}

BezierBy* BezierBy::reverse() const {
    const auto& [end, control1, control2] = _given;
    // The way back starts at the old end, so all points are measured from there and the control
    // points swap. End 10 with controls 2 and 7 becomes -10 with -3 and -8.
    return create(_duration, {-end, control2 - end, control1 - end});
}

void BezierBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _path.begin(target->getPosition());
    _relative = _given;
}

void BezierBy::update(float t) {
    if (!_target)
        return;
    // The names bind by position, so they rely on the order of the members in BezierConfig.
    const auto& [end, control1, control2] = _relative;
    const Vec2 offset(bezierat(0, control1.x, control2.x, end.x, t),
                      bezierat(0, control1.y, control2.y, end.y, t));
    _target->setPosition(_path.moveTo(offset, _target->getPosition()));
}

void BezierTo::startWithTarget(Node* target) {
    BezierBy::startWithTarget(target);
    const auto& [end, control1, control2] = _given;
    // The control points are given as fixed positions too, so all three are made relative to the
    // start.
    _relative = {end - _path.start, control1 - _path.start, control2 - _path.start};
}

} // namespace engine
