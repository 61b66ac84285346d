#pragma once

#include "engine/events/Touch.h"

#include <cmath>

/// The latest move of two fingers that step the scales of a plot.
struct Pinch {
    static constexpr float STEP = 100; // points that the fingers travel for one step of a scale

    Pinch(const engine::Touch& a, const engine::Touch& b)
        : travel(std::abs(a.getDelta().x) + std::abs(b.getDelta().x),
                 std::abs(a.getDelta().y) + std::abs(b.getDelta().y)),
          spreads((a.getLocation() - b.getLocation()).lengthSquared() >
                  (a.getPreviousLocation() - b.getPreviousLocation()).lengthSquared()) {}

    engine::Vec2 travel; // of both together, in whichever direction
    bool spreads;
};
