/*
 * Runs the spectrum plot in two stages. update derives the traces from the sweep history within
 * the shared state; visit then copies what is new into this layer, prepares the heat map, lines
 * and peak markers, and draws them. Both stages hold the SPECTRUM_DATA lock only while they touch
 * the shared record, and all drawing and cursor reading works on the layer's own copy. hasNewData
 * in the record carries the news from the first stage to the second.
 */
#include "analyser/views/spectrum/RssiLayer.h"

#include "analyser/views/plot/PeakMarkers.h"
#include "analyser/views/spectrum/HeatMap.h"
#include "engine/scene/DrawNode.h"

#include <algorithm>
#include <utility>

using namespace engine;
using Settings = SpectrumSettings;

namespace {

// Later traces are drawn over earlier ones. The heat map is not among them, as it has a node of
// its own.
constexpr Settings::DisplayWaveType DRAWING_ORDER[] = {Settings::WAVE_RAW, Settings::WAVE_DECAY,
                                                       Settings::WAVE_MAX_HOLD, Settings::WAVE_MIN_HOLD,
                                                       Settings::WAVE_AVERAGE};
constexpr float DOT_SIZE = 2;

} // namespace

bool RssiLayer::Look::shows(Settings::DisplayWaveType type) const {
    return std::find(waveTypes.begin(), waveTypes.end(), type) != waveTypes.end();
}

RssiLayer* RssiLayer::create() {
    auto* layer = new RssiLayer;
    return finishCreate(layer, layer->init());
}

bool RssiLayer::init() {
    _heatMap = HeatMap::create();
    _drawNode = DrawNode::create(2);
    _peakMarkers = PeakMarkers::create();
    if (!Layer::init() || !_heatMap || !_drawNode || !_peakMarkers)
        return false;
    // The order of the children is the order of drawing: heat map, traces, peak markers.
    addChild(_heatMap);
    addChild(_drawNode);
    addChild(_peakMarkers);
    scheduleUpdate();
    return true;
}

void RssiLayer::update(float dt) {
    Layer::update(dt);
    if (const auto band = getSelectedBand())
        processDataFromHistory(*band);
}

void RssiLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Without a selected band nothing is drawn, not even what was prepared for an earlier one.
    if (const auto band = getSelectedBand()) {
        // This comes before the drawing, so that the frame shows the data and settings just taken.
        processForDisplay(*band);
        ClippedLayer::visit(renderer, parentTransform, parentFlags);
    }
}

void RssiLayer::processDataFromHistory(AccessoryInfo::BandIndex band) {
    AppState& state = *AppState::sharedInstance();
    const Settings& settings = state.spectrumSettings;
    const TraceTiming timing{state.getAccessoryInfo().sweepPeriod[band], settings.decayHold,
                             settings.decayRate, settings.averageTimePeriod};
    // Deriving changes both the history's flag and the traces, so the lock covers the whole call.
    // The timing is put together before it.
    const AppState::DataLock lock({AppState::SPECTRUM_DATA});
    state.withSpectrumGroup(band, [&](auto& group) { deriveTraces(group.history, timing, group.data); });
}

void RssiLayer::processForDisplay(AccessoryInfo::BandIndex band) {
    // The new look has to be in place first, since the steps below read wave types, width and axis
    // from it. The old one is kept to tell whether anything changed.
    const Look oldLook = std::exchange(_look, getLook());
    const bool hasNewTraces = takeData(band);
    // This follows takeData, which hands the heat map its counts, and runs in each pass because
    // the placing depends on the current axis. Traces and peaks, in contrast, keep their last
    // drawing until data or look changes.
    showHeatMap(band);
    if (hasNewTraces || _look != oldLook) {
        renderTraces();
        renderPeaks();
    }
    // Cursors can move while the traces stand still, so they are read in each pass.
    readCursors();
}

RssiLayer::Look RssiLayer::getLook() const {
    const AppState& state = *AppState::sharedInstance();
    const auto& types = state.spectrumSettings.displayWaveTypes;
    return {{types[0], types[1], types[2]},
            state.commonSettings.showDots,
            getContentSize().width,
            {state.misc.rssiLimitLow, state.misc.rssiLimitHigh, getContentSize().height}};
}

bool RssiLayer::takeData(AccessoryInfo::BandIndex band) {
    const AppState::DataLock lock({AppState::SPECTRUM_DATA});
    return AppState::sharedInstance()->withSpectrumGroup(band, [this](auto& group) {
        // The counts are taken before the early return below, as the grid has its own flag and may
        // change without the traces. While the heat map is not selected, its grid is left alone.
        if (_look.shows(Settings::WAVE_HEAT_MAP))
            _heatMap->takeCounts(group.heatMap);
        // A new layer goes on with what the one before it left.
        if (!group.data.hasNewData && _hasTraces)
            return false;
        _traces.copyFrom(group.data);
        // Clearing the flag under the same lock as the copy means that no update can slip in
        // between and be lost.
        group.data.hasNewData = false;
        _hasTraces = true;
        return true;
    });
}

void RssiLayer::showHeatMap(AccessoryInfo::BandIndex band) {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    // Painting comes before placing, which needs the size of the painted images. The heat map is
    // placed only if it is selected, and hidden if it cannot be placed.
    _heatMap->paint(state.spectrumSettings.spectrumColorMap);
    _heatMap->setDensityShown(info.productId != AccessoryInfo::FIRST_GENERATION);
    _heatMap->setVisible(
        _look.shows(Settings::WAVE_HEAT_MAP) &&
        _heatMap->place(_look.width, _look.axis, info.bandMinLevel[band], info.bandMaxLevel[band]));
}

bool RssiLayer::canDrawTraces() const {
    // At least two bins are needed, because getPoint divides by the number of bins less one.
    return _traces.getBinCount() > 1 && _look.axis.isUsable() && isUsableLength(_look.width);
}

Vec2 RssiLayer::getPoint(std::size_t bin, float level) const {
    // The first bin lies on the left edge and the last on the right: 101 bins over a width of 500
    // are 5 apart, so bin 20 is at 100.
    const float step = _look.width / static_cast<float>(_traces.getBinCount() - 1);
    return {static_cast<float>(bin) * step, _look.axis.getY(level)};
}

void RssiLayer::renderTraces() {
    // The old lines go first, so a plot that can no longer be drawn ends up empty.
    _drawNode->clear();
    if (!canDrawTraces())
        return;
    std::vector<Vec2> points;
    points.reserve(_traces.getBinCount());
    for (const Settings::DisplayWaveType type : DRAWING_ORDER) {
        if (!_look.shows(type))
            continue;
        const std::size_t kind = Settings::getKind(type);
        points.clear();
        for (std::size_t bin = 0; bin < _traces.getBinCount(); ++bin) {
            // Levels that are infinite or not a number are left out, and a line then joins the
            // points on either side of the gap.
            if (const float level = _traces.levels[kind][bin]; std::isfinite(level))
                points.push_back(getPoint(bin, level));
        }
        const Color4F color(AppState::sharedInstance()->spectrumSettings.waveColors[kind]);
        const auto count = static_cast<unsigned>(points.size());
        if (_look.showDots)
            _drawNode->drawPoints(points.data(), count, DOT_SIZE, color);
        else
            _drawNode->drawPoly(points.data(), count, false, color);
    }
}

void RssiLayer::renderPeaks() {
    const Settings& settings = AppState::sharedInstance()->spectrumSettings;
    const float top = _look.axis.height;
    std::vector<PeakMarkers::Marker> markers;
    for (const Settings::DisplayWaveType type : DRAWING_ORDER) {
        // When the traces cannot be drawn the list stays empty but is still shown, which replaces
        // the markers of the last pass.
        if (!canDrawTraces() || !_look.shows(type))
            continue;
        const std::size_t kind = Settings::getKind(type);
        for (const PeakData& peak : getStrongest(_traces.peaks[kind], settings.peakCounts[kind])) {
            // A peak's index is its bin, so the marker gets the same x as the trace's point there.
            // For the wave type chosen to have its peaks on top, only the height changes, to the
            // plot's upper edge.
            const Vec2 point = getPoint(static_cast<std::size_t>(peak.index), peak.value);
            markers.push_back(
                {{point.x, settings.peakOnTopWaveType == type ? top : point.y}, settings.waveColors[kind]});
        }
    }
    _peakMarkers->show(markers, top);
}

void RssiLayer::readCursors() const {
    AppState& state = *AppState::sharedInstance();
    const CursorsDisplay& cursors = state.cursorsDisplay;
    // The measured values keep their last state while no vertical cursor is in use.
    if (!cursors.cursorsActive || !cursors.verticalCursors)
        return;
    CursorMeasuredValues& values = state.cursorMeasuredValues;
    values.cursorSampleCount = static_cast<std::int32_t>(_traces.getBinCount());
    for (std::size_t cursor = 0; cursor < cursors.cursorPositions.size(); ++cursor) {
        // The position is a fraction of the plot's width. The reading gives one bin for the cursor
        // and a level for each kind of trace, hidden ones included.
        const SpectrumTraces::Reading reading = _traces.read(cursors.cursorPositions[cursor]);
        values.cursorSampleIndex[cursor] = static_cast<std::int32_t>(reading.bin);
        for (std::size_t kind = 0; kind < Settings::KINDS; ++kind) {
            values.cursorValue[kind][cursor] = reading.levels[kind];
            values.cursorScreenY[kind][cursor] = _look.axis.getY(reading.levels[kind]);
        }
    }
}
