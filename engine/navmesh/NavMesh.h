#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Renderer;

/// The walkable ground of one scene with the agents on it, which the scene updates once a frame.
class NavMesh : public Ref {
public:
    virtual void update(float dt) = 0;
    virtual void debugDraw(Renderer* renderer) = 0;
};

} // namespace engine
