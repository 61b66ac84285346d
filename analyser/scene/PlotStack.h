#pragma once

#include "analyser/state/Settings.h"
#include "engine/math/Rect.h"

#include <optional>
#include <vector>

namespace engine {
class Node;
}

class AppState;
class GridLayer;

/// The measurement views of one application, display mode and band. They are children of the scene, drawn in
/// the order in which they were added.
class PlotStack {
public:
    explicit PlotStack(engine::Node& scene) : _scene(scene) {}

    /// Replaces the views by those of the present settings.
    void build(const engine::Rect& area);
    /// Whether the settings have changed since, or the window has.
    bool isOutdated() const { return _builtFor != getSettings(); }
    void markOutdated() { _builtFor.reset(); }

    /// Brings the graticules in step with the settings, the level range and the time range.
    void updateGrids(AppState& state) const;

private:
    struct Settings {
        bool operator==(const Settings&) const = default;

        bool spectrumMode;
        SpectrumSettings::DisplayMode displayMode;
        SpectrumSettings::DisplayFrequencyBand band;
        SpectrumSettings::DisplaySub1GHzBand region;
        bool accessPoints;
    };
    enum class Plot { SPECTRUM, WATERFALL, POWER };

    static Settings getSettings();

    void buildSpectrum(const engine::Rect& area);
    void buildWaterfall(const engine::Rect& area);
    void buildBoth(const engine::Rect& area);
    void buildPower(const engine::Rect& area);

    void addGrid(const engine::Rect& frame, Plot plot);
    void addTraces(const engine::Rect& frame);
    void addCursors(const engine::Rect& frame, Plot plot);
    void addMeasuredAccessPoint(const engine::Rect& frame);
    void addLegends(const engine::Rect& frame, Plot plot, bool withFrequencies = true);
    template <class View, class SetUp>
    void add(const engine::Rect& rect, SetUp setUp);
    template <class View>
    void add(const engine::Rect& rect);

    engine::Node& _scene;
    std::optional<Settings> _builtFor;
    std::vector<engine::Node*> _views;
    struct Grid {
        GridLayer* layer;
        Plot plot;
    };
    std::vector<Grid> _grids;
};
