#pragma once

#include "analyser/views/plot/LevelAxis.h"
#include "analyser/views/waterfall/WaterfallPalette.h"
#include "engine/math/Rect.h"
#include "engine/scene/Node.h"

#include <array>
#include <optional>

namespace engine {
class DrawNode;
class Label;
class Sprite;
} // namespace engine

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
    /// Returns the box.
    engine::Rect _drawLineAndBox(Threshold threshold, float y, const engine::Color4F& color);
    void _drawColorBar(const ColorMap& colors, float lowY, float highY, float alpha);

    engine::DrawNode* _drawNode = nullptr;
    std::array<engine::Label*, 2> _labels{};
    std::array<engine::Sprite*, 2> _handles{};
    engine::Size _boxSize;
};
