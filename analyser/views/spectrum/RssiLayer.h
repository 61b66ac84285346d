#pragma once

#include "analyser/views/plot/BandSelection.h"
#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/plot/LevelAxis.h"
#include "analyser/views/spectrum/SpectrumTraces.h"

namespace engine {
class DrawNode;
}
class HeatMap;
class PeakMarkers;

/// The spectrum plot of a band: derives the traces from the sweeps, draws them with their peak markers over
/// the heat map, and reads the levels under the vertical cursors. The traces live in the state and outlast
/// it.
class RssiLayer : public ClippedLayer, public BandSelection {
public:
    static RssiLayer* create();
    bool init() override;

    void update(float dt) override;
    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

private:
    /// The traces are drawn again when any of this changes.
    struct Look {
        std::array<SpectrumSettings::DisplayWaveType, 3> waveTypes{};
        bool showDots = false;
        float width = 0;
        LevelAxis axis;

        bool operator==(const Look&) const = default;
        bool shows(SpectrumSettings::DisplayWaveType type) const;
    };

    RssiLayer() : BandSelection(true) {}

    void processDataFromHistory(AccessoryInfo::BandIndex band);
    void processForDisplay(AccessoryInfo::BandIndex band);

    Look getLook() const;
    /// Copies what has changed; true when the traces have.
    bool takeData(AccessoryInfo::BandIndex band);
    void showHeatMap(AccessoryInfo::BandIndex band);
    bool canDrawTraces() const;
    void renderTraces();
    void renderPeaks();
    void readCursors() const;
    engine::Vec2 getPoint(std::size_t bin, float level) const;

    HeatMap* _heatMap = nullptr;
    engine::DrawNode* _drawNode = nullptr;
    PeakMarkers* _peakMarkers = nullptr;
    SpectrumTraces _traces;
    Look _look;
    bool _hasTraces = false;
};
