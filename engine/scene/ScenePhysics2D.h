#pragma once

namespace engine {

/// What a scene needs of its PhysicsWorld, so that a program without physics is linked without it.
class ScenePhysics2D {
public:
    virtual ~ScenePhysics2D() = default;

    virtual bool isAutoStep() const = 0;
    virtual void update(float delta, bool userCall = false) = 0;
};

} // namespace engine
