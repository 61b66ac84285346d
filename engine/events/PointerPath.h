#pragma once

#include "engine/math/Vec2.h"

namespace engine {

/// Where a finger or the mouse is, was before, and began. The forms "InView" give the points as the window
/// stored them, the others take them to the scene.
class PointerPath {
public:
    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;
    Vec2 getLocationInView() const { return _point; }
    Vec2 getPreviousLocationInView() const { return _prevPoint; }
    Vec2 getStartLocationInView() const { return _startPoint; }

protected:
    bool hasStarted() const { return _startCaptured; }
    void moveTo(const Vec2& point);

private:
    bool _startCaptured = false;
    Vec2 _startPoint;
    Vec2 _point;
    Vec2 _prevPoint;
};

} // namespace engine
