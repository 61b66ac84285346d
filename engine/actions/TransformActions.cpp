/*
 * Moves a node's rotation, scale, skew or content size from where it stands towards a goal.
 * Starting an action reads the node's state into _start and derives _delta; update then sets
 * _start + _delta * t, so steps don't build on one another and may be uneven. The derived classes
 * let their base start first and then replace _delta, sharing its update. An action therefore has
 * to be started before update means anything.
 */
#include "engine/actions/TransformActions.h"

#include "engine/scene/Node.h"

#include <cmath>

namespace engine {

namespace {

/// Never a turn too much, as long as both angles are within one turn.
float shorterWay(float from, float to) {
    // One correction by a turn brings a difference of up to 540 degrees to within 180. From 350 to
    // 10 the way is -340 and becomes 20; exactly 180 stays as it is.
    float way = to - from;
    if (way > 180)
        way -= 360;
    if (way < -180)
        way += 360;
    return way;
}

} // namespace

bool RotateBy::initWithDuration(float duration, float angleX, float angleY) {
    _given = {angleX, angleY, 0};
    return ActionInterval::initWithDuration(duration);
}

bool RotateBy::initWithDuration(float duration, const Vec3& angle) {
    _is3D = true;
    _given = angle;
    return ActionInterval::initWithDuration(duration);
}

void RotateBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start =
        _is3D ? target->getRotation3D() : Vec3(target->getRotationSkewX(), target->getRotationSkewY(), 0);
    _delta = _given;
}

void RotateBy::update(float t) {
    if (!_target)
        return;
    const Vec3 angle = _start + _delta * t;
    if (_is3D) {
        _target->setRotation3D(angle);
    } else if (_start.x == _start.y && _delta.x == _delta.y) {
        // Axes that are equal at the start and change equally stay equal for each t, so one angle
        // does for both.
        _target->setRotation(angle.x);
    } else {
        _target->setRotationSkewX(angle.x);
        _target->setRotationSkewY(angle.y);
    }
}

void RotateTo::startWithTarget(Node* target) {
    RotateBy::startWithTarget(target);
    for (float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        // fmod keeps the sign: 730 becomes 10, -730 becomes -10. With 350 as the goal, 730 then
        // runs -20 instead of -380.
        _start.*axis = std::fmod(_start.*axis, 360.0f);
        _delta.*axis = shorterWay(_start.*axis, _given.*axis);
    }
}

bool ScaleTo::initWithDuration(float duration, float scaleX, float scaleY, float scaleZ) {
    _given = {scaleX, scaleY, scaleZ};
    return ActionInterval::initWithDuration(duration);
}

void ScaleTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = {target->getScaleX(), target->getScaleY(), target->getScaleZ()};
    _delta = _given - _start;
}

void ScaleTo::update(float t) {
    if (!_target)
        return;
    const Vec3 scale = _start + _delta * t;
    _target->setScaleX(scale.x);
    _target->setScaleY(scale.y);
    _target->setScaleZ(scale.z);
}

void ScaleBy::startWithTarget(Node* target) {
    ScaleTo::startWithTarget(target);
    // Replaces the distance to a fixed scale: from 2 with a factor of 3 the change is 6 - 2 = 4.
    _delta = Vec3(_start.x * _given.x, _start.y * _given.y, _start.z * _given.z) - _start;
}

bool SkewTo::initWithDuration(float duration, float skewX, float skewY) {
    _given = {skewX, skewY};
    return ActionInterval::initWithDuration(duration);
}

void SkewTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = {std::fmod(target->getSkewX(), 180.0f), std::fmod(target->getSkewY(), 360.0f)};
    _delta = {shorterWay(_start.x, _given.x), shorterWay(_start.y, _given.y)};
}

void SkewTo::update(float t) {
    if (!_target)
        return;
    const Vec2 skew = _start + _delta * t;
    _target->setSkewX(skew.x);
    _target->setSkewY(skew.y);
}

void SkewBy::startWithTarget(Node* target) {
    SkewTo::startWithTarget(target);
    // The given change runs in full, with no shorter way, but from the start that SkewTo has
    // reduced.
    _delta = _given;
}

bool ResizeBy::initWithDuration(float duration, const Size& size) {
    _given = size;
    return ActionInterval::initWithDuration(duration);
}

void ResizeBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _start = target->getContentSize();
    _delta = _given;
}

void ResizeBy::update(float t) {
    if (_target)
        _target->setContentSize(_start + _delta * t);
}

void ResizeTo::startWithTarget(Node* target) {
    ResizeBy::startWithTarget(target);
    // The base has put the whole size here; a width going from 100 to 40 needs -60.
    _delta = _given - _start;
}

} // namespace engine
