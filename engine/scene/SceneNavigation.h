#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Renderer;

/// What a scene needs of its NavMesh, so that a program without navigation is linked without it.
class SceneNavigation : public Ref {
public:
    virtual void update(float dt) = 0;
    virtual void debugDraw(Renderer* renderer) = 0;
};

} // namespace engine
