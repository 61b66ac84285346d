#pragma once

#include "engine/director/Director.h"

namespace engine {

/// The director's projection as it is when this is made.
class SavedProjection {
public:
    void restore() const {
        _director->setProjection(_kind);
        // A camera or a render texture loads another matrix than that of the kind.
        _director->loadMatrix(PROJECTION_STACK, _matrix);
    }

private:
    Director* _director = Director::getInstance();
    Director::Projection _kind = _director->getProjection();
    Mat4 _matrix = _director->getMatrix(PROJECTION_STACK);
};

} // namespace engine
