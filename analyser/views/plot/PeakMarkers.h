#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <vector>

namespace engine {
class Sprite;
}

/// The markers that point at the strongest levels of a plot. Its children are a pool of sprites.
class PeakMarkers : public engine::Node {
public:
    struct Marker {
        engine::Vec2 tip;
        engine::Color3B color;
    };

    static PeakMarkers* create();

    /// In place of those shown so far. A marker that would reach the ceiling hangs from it.
    void show(const std::vector<Marker>& markers, float ceiling = INFINITY);

private:
    std::vector<engine::Sprite*> _sprites;
    bool _isImageMissing = false;
};
