#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vec2.h"

namespace engine {

/// One finger, or the left mouse button, from the moment it comes down until it is lifted. The forms "InView"
/// count from the top left of the view, the others from the bottom left of the scene.
class Touch : public Ref {
public:
    void setTouchInfo(int id, float x, float y, float force = 0, float maxForce = 0);

    int getID() const { return _id; }
    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;
    Vec2 getLocationInView() const { return _point; }
    Vec2 getPreviousLocationInView() const { return _prevPoint; }
    Vec2 getStartLocationInView() const { return _startPoint; }
    float getCurrentForce() const { return _currentForce; }
    float getMaxForce() const { return _maxForce; }

private:
    int _id = 0;
    bool _startCaptured = false;
    Vec2 _startPoint;
    Vec2 _point;
    Vec2 _prevPoint;
    float _currentForce = 0;
    float _maxForce = 0;
};

} // namespace engine
