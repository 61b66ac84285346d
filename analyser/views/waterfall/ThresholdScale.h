#pragma once

#include "analyser/views/plot/LevelAxis.h"
#include "analyser/views/waterfall/WaterfallPalette.h"
#include "engine/scene/Node.h"

#include <array>
#include <optional>

namespace engine {
class DrawNode;
}
class LevelHandle;

/// Shows the two thresholds of a waterfall on a level axis: a handle for each at the right edge and, as
/// details, a line with its value and the colours between them.
class ThresholdScale : public engine::Node {
public:
    enum Threshold { LOW, HIGH };

    static ThresholdScale* create();
    bool init() override;

    /// The axis spans the height of the node. The details have an opacity from 0 to 1.
    void show(const WaterfallPalette& palette, const LevelAxis& axis, float detailAlpha);
    /// The high one where they overlap. The point is in the node's coordinates.
    std::optional<Threshold> findHandle(const engine::Vec2& point) const;

private:
    void drawColorBar(const ColorMap& colors, float lowY, float highY, float alpha);

    // Children
    engine::DrawNode* _colorBar = nullptr;
    std::array<LevelHandle*, 2> _handles{};
};
