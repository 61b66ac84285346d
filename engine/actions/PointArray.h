#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec2.h"

#include <cstdint>
#include <vector>

namespace engine {

/// The points that a spline runs through.
class PointArray : public Ref, public Clonable {
public:
    static PointArray* create(std::int64_t capacity);
    bool initWithCapacity(std::int64_t capacity);
    PointArray* clone() const override;

    const std::vector<Vec2>& getControlPoints() const { return _controlPoints; }
    void setControlPoints(std::vector<Vec2> controlPoints) { _controlPoints = std::move(controlPoints); }
    std::int64_t count() const { return static_cast<std::int64_t>(_controlPoints.size()); }

    void addControlPoint(const Vec2& controlPoint) { _controlPoints.push_back(controlPoint); }
    void insertControlPoint(const Vec2& controlPoint, std::int64_t index);
    void replaceControlPoint(const Vec2& controlPoint, std::int64_t index);
    void removeControlPointAtIndex(std::int64_t index);
    /// Before the first point comes the first, after the last the last.
    const Vec2& getControlPointAtIndex(std::int64_t index) const;

    PointArray* reverse() const;
    void reverseInline();

private:
    std::vector<Vec2> _controlPoints;
};

/// The point of the curve from p1 to p2 at t, from 0 to 1. A tension of 1 makes it a straight line.
Vec2 cardinalSplineAt(const Vec2& p0, const Vec2& p1, const Vec2& p2, const Vec2& p3, float tension, float t);

} // namespace engine
