#pragma once

namespace engine {

/// The 2D physics of one scene, which owns it and steps it once a frame.
class PhysicsWorld {
public:
    virtual ~PhysicsWorld() = default;

    virtual bool isAutoStep() const = 0;
    virtual void update(float delta, bool userCall = false) = 0;
};

} // namespace engine
