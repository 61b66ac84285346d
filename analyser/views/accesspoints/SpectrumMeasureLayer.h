#pragma once

#include "engine/scene/Layer.h"

#include <array>

namespace engine {
class Label;
class LayerColor;
} // namespace engine

/// A box at the upper right of the spectrum plot, below the channel guide, with the name, grade, level and
/// signal-to-noise ratios of the access point under measurement.
class SpectrumMeasureLayer : public engine::Layer {
public:
    static SpectrumMeasureLayer* create();
    bool init() override;

    using Layer::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

    /// Takes ACCESS_POINT_DATA itself.
    void loadMeasureToLabels();

protected:
    SpectrumMeasureLayer() = default;

private:
    enum Part { NAME, GRADE_TITLE, GRADE, RSSI, RATIOS, PART_COUNT };

    void setShown(bool shown);
    void layOut();

    // Children
    std::array<engine::Label*, PART_COUNT> _labels{};
    engine::LayerColor* _background = nullptr; // null while the readout is hidden
};
