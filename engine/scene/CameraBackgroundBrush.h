#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Camera;

/// Fills what a camera sees before the scene is drawn over it.
class CameraBackgroundBrush : public Ref {
public:
    virtual void drawBackground(Camera* camera) = 0;
    virtual bool isValid() const = 0;
};

} // namespace engine
