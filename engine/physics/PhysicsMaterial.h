#pragma once

#include <limits>

namespace engine {

/// Stands for an infinite mass, moment or density, and for a speed without limit.
inline constexpr float PHYSICS_INFINITY = std::numeric_limits<float>::max();

/// What a shape is made of.
struct PhysicsMaterial {
    constexpr PhysicsMaterial() = default;
    constexpr PhysicsMaterial(float density, float restitution, float friction)
        : density(density), restitution(restitution), friction(friction) {}

    float density = 0;
    float restitution = 0;
    float friction = 0;
};

inline constexpr PhysicsMaterial PHYSICSSHAPE_MATERIAL_DEFAULT;
inline constexpr PhysicsMaterial PHYSICSBODY_MATERIAL_DEFAULT(0.1f, 0.5f, 0.5f);

} // namespace engine
