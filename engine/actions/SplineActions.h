#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/actions/PointArray.h"
#include "engine/base/Held.h"

namespace engine {

/// Moves the node along a cardinal spline through points, of which there is at least one.
class CardinalSplineTo : public ActionInterval {
public:
    static CardinalSplineTo* create(float duration, PointArray* points, float tension) {
        return createWithDuration<CardinalSplineTo>(duration, points, tension);
    }
    bool initWithDuration(float duration, PointArray* points, float tension);
    CardinalSplineTo* clone() const override { return create(_duration, _points->clone(), _tension); }
    CardinalSplineTo* reverse() const override { return create(_duration, reversedPoints(), _tension); }

    PointArray* getPoints() const { return _points; }
    void setPoints(PointArray* points) { _points = points; }

    void startWithTarget(Node* target) override;
    void update(float t) override;
    virtual void updatePosition(const Vec2& position);

protected:
    PointArray* reversedPoints() const { return _points->reverse(); }

    Held<PointArray> _points;
    float _tension = 0;

private:
    Vec2 _previousPosition;
    Vec2 _accumulatedDiff; // of what others did to the position
};

/// The points are relative to where the node starts.
class CardinalSplineBy : public CardinalSplineTo {
public:
    static CardinalSplineBy* create(float duration, PointArray* points, float tension) {
        return createWithDuration<CardinalSplineBy>(duration, points, tension);
    }
    CardinalSplineBy* clone() const override { return create(_duration, _points->clone(), _tension); }
    CardinalSplineBy* reverse() const override { return create(_duration, reversedPoints(), _tension); }

    void startWithTarget(Node* target) override;
    void updatePosition(const Vec2& position) override;

protected:
    /// The way back, for a path that begins at (0, 0).
    PointArray* reversedPoints() const;

private:
    Vec2 _startPosition;
};

/// A cardinal spline of medium tension.
template <class CardinalSpline>
class CatmullRom : public CardinalSpline {
public:
    static CatmullRom* create(float duration, PointArray* points) {
        return CardinalSpline::template createWithDuration<CatmullRom>(duration, points);
    }
    bool initWithDuration(float duration, PointArray* points) {
        return CardinalSpline::initWithDuration(duration, points, 0.5f);
    }
    CatmullRom* clone() const override { return create(this->_duration, this->_points->clone()); }
    CatmullRom* reverse() const override { return create(this->_duration, this->reversedPoints()); }
};

using CatmullRomTo = CatmullRom<CardinalSplineTo>;
using CatmullRomBy = CatmullRom<CardinalSplineBy>;

} // namespace engine
