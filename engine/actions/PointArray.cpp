#include "engine/actions/PointArray.h"

#include "engine/base/Assert.h"

#include <algorithm>

namespace engine {

PointArray* PointArray::create(std::int64_t capacity) {
    auto* points = new PointArray;
    return finishCreate(points, points->initWithCapacity(capacity));
}

bool PointArray::initWithCapacity(std::int64_t capacity) {
    _controlPoints.reserve(static_cast<std::size_t>(capacity));
    return true;
}

PointArray* PointArray::clone() const {
    PointArray* copy = create(count());
    copy->setControlPoints(_controlPoints);
    return copy;
}

void PointArray::insertControlPoint(const Vec2& controlPoint, std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index <= count(), "Invalid index");
    _controlPoints.insert(_controlPoints.begin() + index, controlPoint);
}

void PointArray::replaceControlPoint(const Vec2& controlPoint, std::int64_t index) {
    _controlPoints.at(static_cast<std::size_t>(index)) = controlPoint;
}

void PointArray::removeControlPointAtIndex(std::int64_t index) {
    ENGINE_ASSERT(index >= 0 && index < count(), "Invalid index");
    _controlPoints.erase(_controlPoints.begin() + index);
}

const Vec2& PointArray::getControlPointAtIndex(std::int64_t index) const {
    return _controlPoints.at(
        static_cast<std::size_t>(std::min(count() - 1, std::max<std::int64_t>(index, 0))));
}

PointArray* PointArray::reverse() const {
    PointArray* reversed = clone();
    reversed->reverseInline();
    return reversed;
}

void PointArray::reverseInline() {
    std::reverse(_controlPoints.begin(), _controlPoints.end());
}

Vec2 cardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension,
                      float t) {
    const float t2 = t * t;
    const float t3 = t2 * t;
    const float s = (1 - tension) / 2;
    const float b1 = s * (2 * t2 - t3 - t);
    const float b2 = s * (t2 - t3) + (2 * t3 - 3 * t2 + 1);
    const float b3 = s * (t3 - 2 * t2 + t) + (3 * t2 - 2 * t3);
    const float b4 = s * (t3 - t2);
    return p0 * b1 + p1 * b2 + p2 * b3 + p3 * b4;
}

} // namespace engine
