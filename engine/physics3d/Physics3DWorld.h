#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Renderer;

/// The 3D physics of one scene, which steps it once a frame.
class Physics3DWorld : public Ref {
public:
    virtual void stepSimulate(float dt) = 0;
    virtual bool isDebugDrawEnabled() const = 0;
    virtual void debugDraw(Renderer* renderer) = 0;
};

} // namespace engine
