#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Renderer;

/// What a scene needs of its Physics3DWorld, so that a program without physics is linked without it.
class ScenePhysics3D : public Ref {
public:
    virtual void stepSimulate(float dt) = 0;
    virtual bool isDebugDrawEnabled() const = 0;
    virtual void debugDraw(Renderer* renderer) = 0;
};

} // namespace engine
