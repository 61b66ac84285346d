#pragma once

#include "engine/base/Ref.h"
#include "engine/events/PointerPath.h"

namespace engine {

/// One finger, or the left mouse button, from the moment it comes down until it is lifted. The forms "InView"
/// count from the top left of the view, the others from the bottom left of the scene.
class Touch : public Ref, public PointerPath {
public:
    void setTouchInfo(int id, float x, float y, float force = 0, float maxForce = 0);

    int getID() const { return _id; }
    float getCurrentForce() const { return _currentForce; }
    float getMaxForce() const { return _maxForce; }

private:
    int _id = 0;
    float _currentForce = 0;
    float _maxForce = 0;
};

} // namespace engine
