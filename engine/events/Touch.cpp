#include "engine/events/Touch.h"

namespace engine {

void Touch::setTouchInfo(int id, float x, float y, float force, float maxForce) {
    _id = id;
    _currentForce = force;
    _maxForce = maxForce;
    if (!hasStarted())
        moveTo({x, y}); // so that a new touch has not moved
    moveTo({x, y});
}

} // namespace engine
