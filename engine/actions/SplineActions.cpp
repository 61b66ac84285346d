#include "engine/actions/SplineActions.h"

#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

namespace engine {

bool CardinalSplineTo::initWithDuration(float duration, PointArray* points, float tension) {
    ENGINE_ASSERT(points != nullptr && points->count() > 0,
                  "Invalid configuration. It must at least have one control point");
    _points = points;
    _tension = tension;
    return ActionInterval::initWithDuration(duration);
}

void CardinalSplineTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _previousPosition = target->getPosition();
    _accumulatedDiff = {};
}

void CardinalSplineTo::update(float t) {
    if (!_target)
        return;
    // The last point, which can be the only one, ends the spline; each other begins a segment.
    const std::int64_t last = _points->count() - 1;
    std::int64_t index = last;
    float inSegment = 1;
    if (t != 1 && last > 0) {
        const float segment = 1 / static_cast<float>(last);
        index = static_cast<std::int64_t>(t / segment);
        inSegment = (t - segment * static_cast<float>(index)) / segment;
    }
    const auto point = [&](int offset) { return _points->getControlPointAtIndex(index + offset); };
    Vec2 position = cardinalSplineAt(point(-1), point(0), point(1), point(2), _tension, inSegment);

    // A move by others shows in the update after it.
    const Vec2 diff = _target->getPosition() - _previousPosition;
    if (!diff.isZero()) {
        _accumulatedDiff += diff;
        position += _accumulatedDiff;
    }
    updatePosition(position);
}

void CardinalSplineTo::updatePosition(const Vec2& position) {
    _target->setPosition(position);
    _previousPosition = position;
}

void CardinalSplineBy::startWithTarget(Node* target) {
    CardinalSplineTo::startWithTarget(target);
    _startPosition = target->getPosition();
}

void CardinalSplineBy::updatePosition(const Vec2& position) {
    CardinalSplineTo::updatePosition(position + _startPosition);
}

PointArray* CardinalSplineBy::reversedPoints() const {
    const std::vector<Vec2>& points = _points->getControlPoints();
    const Vec2 end = points.back() + points.front();
    std::vector<Vec2> reversed;
    for (auto point = points.rbegin(); point != points.rend(); ++point)
        reversed.push_back(*point - end);
    PointArray* result = PointArray::create(0);
    result->setControlPoints(std::move(reversed));
    return result;
}

} // namespace engine
