/*
 * Builds the layered views of the plots for the present mode and band, and keeps their grids in
 * line with the level and time ranges. build() throws away the former views, records the settings
 * in _builtFor and hands the area to the builder of the mode, which puts the layers together
 * through add(). The helpers read the band and the access point switch from _builtFor, so it has
 * to be set before any view is added. updateGrids() then works on the grids collected on the way.
 */
#include "analyser/scene/PlotStack.h"

#include "analyser/scene/ChannelGuideLayer.h"
#include "analyser/state/AppState.h"
#include "analyser/views/accesspoints/SSIDLayer.h"
#include "analyser/views/accesspoints/SpectrumMeasureLayer.h"
#include "analyser/views/plot/CursorsLayer.h"
#include "analyser/views/plot/GridLayer.h"
#include "analyser/views/plot/LevelAxis.h"
#include "analyser/views/plot/OverlayLayer.h"
#include "analyser/views/plot/TimeDivisions.h"
#include "analyser/views/power/PowerLayer.h"
#include "analyser/views/power/PowerUIAndTouchLayer.h"
#include "analyser/views/spectrum/RssiLayer.h"
#include "analyser/views/waterfall/WaterfallLayer.h"
#include "analyser/views/waterfall/WaterfallThresholdAndTouchLayer.h"

#include <algorithm>
#include <cmath>
#include <type_traits>

using engine::Rect;

namespace {

/// What lies within the frame of a plot.
Rect inside(const Rect& frame) {
    // Leaves one point free on each side: a frame of 200 by 100 at (10, 20) gives 198 by 98 at
    // (11, 21). A frame narrower than 2 points gives a width of 0 and not a negative one.
    return {frame.origin.x + 1, frame.origin.y + 1, std::max(frame.size.width - 2, 0.0f),
            std::max(frame.size.height - 2, 0.0f)};
}

// The groups are shared with other threads, so marking them needs the lock.
void markSpectraChanged() {
    AppState::DataLock lock({AppState::SPECTRUM_DATA});
    AppState::sharedInstance()->forEachSpectrumGroup([](auto& group) { group.markChanged(); });
}

} // namespace

// These are the settings that decide which views exist and how they are set up. Another setting
// that is to influence the build belongs here too, in the order of the fields of Settings.
PlotStack::Settings PlotStack::getSettings() {
    const AppState& state = *AppState::sharedInstance();
    const SpectrumSettings& spectrum = state.spectrumSettings;
    return {state.commonSettings.spectrumMode, spectrum.displayMode, spectrum.frequencyBand,
            spectrum.sub1GHzBand, spectrum.enableSSID};
}

template <class View, class SetUp>
void PlotStack::add(const Rect& rect, SetUp setUp) {
    // A view that cannot be created is left out, and the others are still built.
    View* view = View::create();
    if (!view)
        return;
    view->setPosition(rect.origin);
    view->setContentSize(rect.size);
    // Decided at compile time, so views that do not derive from BandSelection need no selectBand.
    if constexpr (std::is_base_of_v<BandSelection, View>)
        view->selectBand(_builtFor->band);
    // Runs before the view joins the scene, so the view enters it fully set up, and after
    // selectBand, so that it can override what that has set.
    setUp(*view);
    _scene.addChild(view);
    _views.push_back(view);
}

template <class View>
void PlotStack::add(const Rect& rect) {
    add<View>(rect, [](View&) {});
}

void PlotStack::build(const Rect& area) {
    // _views and _grids hold plain pointers to nodes of the scene. Both lists are emptied together
    // with the removal, or updateGrids would reach into views that are gone.
    for (engine::Node* view : _views)
        view->removeFromParent();
    _views.clear();
    _grids.clear();
    _builtFor = getSettings();
    markSpectraChanged(); // new views have no pictures yet, and while paused no sweep would make any

    if (!_builtFor->spectrumMode)
        return buildPower(area);
    switch (_builtFor->displayMode) {
    case SpectrumSettings::MODE_SPECTRUM:
        return buildSpectrum(area);
    case SpectrumSettings::MODE_WATERFALL:
        return buildWaterfall(area);
    case SpectrumSettings::MODE_BOTH:
        return buildBoth(area);
    }
}

// The views share one z order, so the order of the calls stacks them: the grid lies at the bottom,
// the legends and channel guide on top. The other builders follow the same rule.
void PlotStack::buildSpectrum(const Rect& area) {
    addGrid(area, Plot::SPECTRUM);
    addTraces(area);
    addCursors(area, Plot::SPECTRUM);
    addMeasuredAccessPoint(area);
    addLegends(area, Plot::SPECTRUM);
    add<ChannelGuideLayer>(inside(area));
}

void PlotStack::buildWaterfall(const Rect& area) {
    addGrid(area, Plot::WATERFALL);
    add<WaterfallLayer>(inside(area));
    addCursors(area, Plot::WATERFALL);
    add<WaterfallThresholdAndTouchLayer>(inside(area));
    addLegends(area, Plot::WATERFALL);
    add<ChannelGuideLayer>(inside(area));
}

void PlotStack::buildBoth(const Rect& area) {
    // An area 400 high at y = 0 is split into a waterfall from 0 to 200 and a spectrum from 200 to
    // 400.
    const Rect lower(area.origin, {area.size.width, area.size.height / 2});
    const Rect upper({area.origin.x, lower.getMaxY()}, lower.size);
    addGrid(upper, Plot::SPECTRUM);
    addGrid(lower, Plot::WATERFALL);
    add<WaterfallLayer>(inside(lower));
    addTraces(upper);
    addCursors(upper, Plot::SPECTRUM);
    addCursors(lower, Plot::WATERFALL);
    addMeasuredAccessPoint(upper);
    // The view covers both halves, but its visible rectangle is limited to the waterfall. In an
    // area of 300 by 400 the view is 298 by 398 and the rectangle 298 by 198; a zero origin fits
    // because both start at the same corner.
    add<WaterfallThresholdAndTouchLayer>(inside(area), [&](auto& view) {
        view.setVisibleRect({engine::Vec2::ZERO, inside(lower).size});
    });
    addLegends(upper, Plot::SPECTRUM);
    // The lower legend goes without frequency labels, as the two plots share one frequency axis.
    addLegends(lower, Plot::WATERFALL, false);
    add<ChannelGuideLayer>(inside(area));
}

void PlotStack::buildPower(const Rect& area) {
    addGrid(area, Plot::POWER);
    add<PowerLayer>(inside(area));
    addCursors(area, Plot::POWER);
    add<PowerUIAndTouchLayer>(inside(area));
    addLegends(area, Plot::POWER);
}

void PlotStack::addGrid(const Rect& frame, Plot plot) {
    add<GridLayer>(frame, [&](GridLayer& grid) {
        // The power plot keeps the grid's own defaults; updateGrids leaves its spacing alone as
        // well.
        if (plot != Plot::POWER) {
            constexpr float FIRST_SPACING = 50; // until the level range is known
            grid.setStaticMode(false);
            grid.setGridHorizontal(plot == Plot::SPECTRUM);
            grid.setGridVertical(true);
            grid.setAltYAxis(plot == Plot::WATERFALL);
            grid.setYGridStartAndSpacing(0, FIRST_SPACING);
            grid.setAltYGridStartAndSpacing(0, FIRST_SPACING);
        }
        grid.renderGrid();
        // Remembered with its plot, because updateGrids treats the three kinds differently.
        _grids.push_back({&grid, plot});
    });
}

void PlotStack::addTraces(const Rect& frame) {
    add<RssiLayer>(inside(frame));
    const bool is2p4GHz = _builtFor->band == SpectrumSettings::BAND_2P4GHZ;
    const bool is5GHz = _builtFor->band == SpectrumSettings::BAND_5GHZ;
    // On the other bands the access point layer is not created at all, even with access points
    // switched on.
    if (_builtFor->accessPoints && (is2p4GHz || is5GHz))
        add<SSIDLayer>(inside(frame), [&](SSIDLayer& view) {
            view.setShouldRender2_4GHz(is2p4GHz);
            view.setShouldRender5GHz(is5GHz);
        });
}

void PlotStack::addCursors(const Rect& frame, Plot plot) {
    add<CursorsLayer>(inside(frame), [&](CursorsLayer& view) {
        view.setSpectrumMode(plot != Plot::POWER);
        view.setWaterfallMode(plot == Plot::WATERFALL);
    });
}

void PlotStack::addMeasuredAccessPoint(const Rect& frame) {
    if (_builtFor->accessPoints)
        add<SpectrumMeasureLayer>(inside(frame));
}

void PlotStack::addLegends(const Rect& frame, Plot plot, bool withFrequencies) {
    add<OverlayLayer>(inside(frame), [&](OverlayLayer& view) {
        view.setIsSpectrumMode(plot != Plot::POWER);
        // The settings below concern bands and frequencies, which the power plot does not have.
        if (plot == Plot::POWER)
            return;
        view.setIs2_4GHz(_builtFor->band == SpectrumSettings::BAND_2P4GHZ);
        view.setIs5GHz(_builtFor->band == SpectrumSettings::BAND_5GHZ);
        view.setIs6E(_builtFor->band == SpectrumSettings::BAND_6GHZ);
        view.setIsSub1GHz(_builtFor->band == SpectrumSettings::BAND_SUB1GHZ);
        view.setWaterfallMode(plot == Plot::WATERFALL);
        view.setShowFreqLabel(withFrequencies);
    });
}

void PlotStack::updateGrids(AppState& state) const {
    constexpr float MARGIN = 2;      // points, at the top and at the bottom
    constexpr float LEVEL_STEP = 10; // dB
    const float attenuation = state.getAttenuation();
    for (const auto& [grid, plot] : _grids) {
        grid->setCrossHairs(false);
        grid->setMajorTics(state.graticule & StoredState::GRATICULE_MAJOR_TICS);
        grid->setMinorTics(state.graticule & StoredState::GRATICULE_MINOR_TICS);
        grid->setMajorGrid(state.graticule & StoredState::GRATICULE_MAJOR_GRID);
        grid->setMinorGrid(state.graticule & StoredState::GRATICULE_MINOR_GRID);

        // The attenuation is added to both limits, so it shifts the levels without changing their
        // range. The margins take 4 points off the height: 204 leaves 200.
        const LevelAxis axis{state.misc.rssiLimitLow + attenuation, state.misc.rssiLimitHigh + attenuation,
                             grid->getContentSize().height - 2 * MARGIN};
        // Without a usable axis the grid keeps its previous spacing, at first the 50 set by
        // addGrid.
        if (plot != Plot::POWER && axis.isUsable())
            grid->setYGridStartAndSpacing(MARGIN +
                                              axis.getY(std::floor(axis.bottom / LEVEL_STEP) * LEVEL_STEP),
                                          axis.getPointsPerDb() * LEVEL_STEP);
        // The waterfall's second axis is time. With 200 points of height and, for example, 5
        // divisions the lines lie 40 points apart.
        if (plot == Plot::WATERFALL && isUsableLength(axis.height))
            grid->setAltYGridStartAndSpacing(
                MARGIN, axis.height / static_cast<float>(getTimeDivisions(state.misc.displayTimeRange)));
    }
}
