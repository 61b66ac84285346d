/*
 * Turns a band's sweep history into a picture that is stretched over the plot, and puts markers on
 * the peaks along two pairs of cursors. Each update folds new sweeps into rows and looks for peaks
 * under the data lock, then paints and shows the markers after releasing it. The window ties both
 * halves together: it says which time belongs to which row, so it is moved before each fold, and
 * rows that no longer fit it are cleared and folded again from the history.
 */
#include "analyser/views/waterfall/WaterfallLayer.h"

#include "analyser/views/plot/LevelAxis.h"
#include "engine/director/Configuration.h"
#include "engine/director/Director.h"
#include "engine/window/GLView.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

WaterfallLayer* WaterfallLayer::create() {
    auto* layer = new WaterfallLayer;
    return finishCreate(layer, layer->init());
}

bool WaterfallLayer::init() {
    constexpr int USUAL_TEXTURE_SIZE = 2048;
    const int maxTextureSize =
        Configuration::getInstance()->getValue("max_texture_size", Value::Null).asInt();
    // Without a positive answer from the configuration the usual size serves as the limit, since
    // paint would otherwise ask for an image without rows.
    _maxTextureSize = maxTextureSize > 0 ? maxTextureSize : USUAL_TEXTURE_SIZE;
    _sprite = CellSprite::create(CellSprite::Filter::LINEAR);
    _peakMarkers = PeakMarkers::create();
    if (!Layer::init() || !_sprite || !_peakMarkers)
        return false;
    addChild(_sprite);
    addChild(_peakMarkers);
    scheduleUpdate();
    return true;
}

void WaterfallLayer::update(float dt) {
    Layer::update(dt);
    const auto band = getSelectedBand();
    if (!band || !isUsableSize(getContentSize()))
        return;
    _markers.clear();
    {
        const AppState::DataLock lock({AppState::SPECTRUM_DATA});
        processDataFromHistory();
        if (AppState::sharedInstance()->cursorsDisplay.cursorsActive)
            findCursorPeaks(*band);
    }
    // Painting reads the layer's own rows and not the history, so it can do without the lock. The
    // flag outlives an update that returned early, and the picture is then made by the next one
    // that gets here.
    if (std::exchange(_needsPainting, false))
        paint(*band);
    _peakMarkers->show(_markers);
}

void WaterfallLayer::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // A layer that came too late for this frame's updates would leave the plot empty for a frame.
    if (!_foldedBand)
        update(0);
    ClippedLayer::visit(renderer, parentTransform, parentFlags);
}

// Rows

void WaterfallLayer::recalulateTimeIntervalPerRow() {
    // The height in pixels of the frame, not in points: a plot 300 high in a visible height of 600
    // has 600 pixels in a frame of 1200.
    const float pixelsHigh = std::ceil(getContentSize().height / _director->getVisibleSize().height *
                                       _director->getOpenGLView()->getFrameSize().height);
    const std::int64_t range = AppState::sharedInstance()->misc.displayTimeRange;
    if (isUsableLength(pixelsHigh))
        _timeIntervalPerRow = WaterfallWindow::getInterval(range, pixelsHigh);
    // The limits of the scale are in seconds, the range in milliseconds.
    _timeRange = std::clamp<std::int64_t>(range, AppState::getDisplayTimeScaleSmallest() * 1000,
                                          AppState::getDisplayTimeScaleLargest() * 1000);
}

void WaterfallLayer::processDataFromHistory() {
    const auto band = getSelectedBand();
    if (!band)
        return;
    AppState::sharedInstance()->withSpectrumGroup(*band, [&](auto& group) {
        const auto& history = group.history;
        // The exchange comes first so that the band is noted in any case. Rows of another band, or
        // rows with a gap in their sweeps, cannot be continued.
        const bool isOther = std::exchange(_foldedBand, band) != band || _rows.hasMissed(history);
        // The request is taken back even when the band has changed, as one fold answers both.
        if (!std::exchange(group.waterfall.needsRedraw, false) && !isOther)
            return;
        // This has to come before the fold, which sorts sweeps into rows by the window and, after
        // a clear, starts again from the oldest sweep.
        moveWindow(isOther);
        _rows.fold(history, _window);
        _binCount =
            history.entries.empty() ? 0 : std::min(history.getBinCount(), history.entries[0].values.size());
        _needsPainting = true;
    });
}

WaterfallWindow WaterfallLayer::getPresentWindow() const {
    const MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    const std::int64_t end = misc.displayEndTime;
    // Keeping the origin leaves the boundaries of the rows where they are while the window slides.
    // The start does not go back beyond the first data: with an end of 100000, a range of 60000
    // and data from 70000 on, it is 70000.
    return {_window.origin, _timeIntervalPerRow,
            std::max(end - misc.displayTimeRange, misc.dataStartTime.get()), end};
}

void WaterfallLayer::moveWindow(bool isOther) {
    recalulateTimeIntervalPerRow();
    const WaterfallWindow old = std::exchange(_window, getPresentWindow());
    // An earlier start needs a new fold too, because rows before the old start have been dropped.
    if (!isOther && _window.interval == old.interval && _window.start >= old.start)
        return; // it only slides
    _window.origin = AppState::sharedInstance()->misc.dataStartTime;
    _rows.clear();
}

void WaterfallLayer::paint(AccessoryInfo::BandIndex band) {
    AppState& state = *AppState::sharedInstance();
    const AccessoryInfo info = state.getAccessoryInfo();
    // A gap between rows is bridged up to two sweep periods: a period of 0.1 s gives 200 ms.
    const WaterfallRows::Look look{WaterfallPalette::of(state.spectrumSettings), _binCount,
                                   std::size_t{info.usableBinCount[band]} + 1,
                                   2 * 1000 * info.sweepPeriod[band]};
    const double rowsOnPlot = static_cast<double>(_timeRange) / static_cast<double>(_window.interval);
    // Part of a row still needs a whole one in the image. A range of 10000 ms at 300 ms a row
    // makes 33.3 rows, so 34 are painted, and on a plot 100 high the sprite is 102 high and hangs
    // 2 below the bottom edge. If the texture limit cuts the rows, the sprite covers only the
    // upper part.
    const double rows = std::min(std::ceil(rowsOnPlot), static_cast<double>(_maxTextureSize));
    _sprite->show(_rows.paint(_window, look, static_cast<std::size_t>(rows)));

    const Size& size = getContentSize();
    const auto height = static_cast<float>(size.height * rows / rowsOnPlot);
    _sprite->stretchOver({0, size.height - height, size.width, height});
}

// The cursors' peaks

void WaterfallLayer::findCursorPeaks(AccessoryInfo::BandIndex band) {
    AppState& state = *AppState::sharedInstance();
    const std::size_t usableBins = state.getAccessoryInfo().usableBinCount[band];
    auto& table = state.cursorMeasuredValues.waterfallPeaks;
    state.withSpectrumGroup(band, [&](const auto& group) {
        for (const std::size_t cursor : {0, 1}) {
            // The table alternates between the kinds: 0 and 2 are the rows of the two cursors, 1
            // and 3 their bins.
            table[2 * cursor] = markRow(group, cursor);
            table[2 * cursor + 1] = markBin(group, cursor, usableBins);
        }
    });
}

template <std::size_t N>
PeakList WaterfallLayer::markRow(const SpectrumGroup<N>& group, std::size_t cursor) {
    const AppState& state = *AppState::sharedInstance();
    const float fraction = state.cursorsDisplay.waterfallCursorPositions[cursor];
    // Written as a negation so that NaN is turned away as well.
    if (!(fraction >= 0 && fraction <= 1))
        return {};
    const WaterfallWindow window = getPresentWindow();
    // A fraction of 1 is the top and the newest time. With a range of 60000 ms, 0.75 is an age of
    // 15000 ms, and the search covers the whole row which that time falls in.
    const auto age = static_cast<std::int64_t>(std::ceil((1.0 - fraction) * static_cast<double>(_timeRange)));
    const std::int64_t rowStart = window.getRowStart(window.getRowAt(window.end - age));
    const WaterfallPalette palette = WaterfallPalette::of(state.spectrumSettings);
    const PeakList peaks = findPeaksInRow(group.history, rowStart, rowStart + window.interval, palette.low);

    const Size& size = getContentSize();
    const float binWidth = size.width / static_cast<float>(std::min(group.history.getBinCount(), N));
    // The setting limits only the markers; the table gets the full list. The half puts a marker in
    // the middle of its bin: at 5 points a bin, bin 10 is marked at 52.5.
    for (const PeakData& peak : getStrongest(peaks, state.spectrumSettings.horizontalCursorPeakCount))
        _markers.push_back({{(static_cast<float>(peak.index) + 0.5f) * binWidth, fraction * size.height},
                            palette.getMarkerColor(peak.value)});
    return peaks;
}

template <std::size_t N>
PeakList WaterfallLayer::markBin(const SpectrumGroup<N>& group, std::size_t cursor, std::size_t usableBins) {
    const AppState& state = *AppState::sharedInstance();
    const float fraction = state.cursorsDisplay.cursorPositions[cursor];
    const std::size_t bins = std::min(group.history.getBinCount(), N);
    const float bin = fraction * static_cast<float>(bins);
    // Bins beyond the usable ones give no peaks: 0.5 of 400 bins is bin 200, which is turned away
    // if only 150 are usable. NaN fails the test too.
    if (!(bin >= 0 && bin < static_cast<float>(std::min(bins, usableBins))))
        return {};
    const WaterfallPalette palette = WaterfallPalette::of(state.spectrumSettings);
    // Each cursor has its own memory, because BinPeaks remembers one bin and threshold and would
    // search the whole history again whenever they alternate.
    const PeakList& peaks = _binPeaks[cursor].find(group.history, static_cast<std::size_t>(bin), palette.low);

    const Size& size = getContentSize();
    for (const PeakData& peak : getStrongest(peaks, state.spectrumSettings.verticalCursorPeakCount)) {
        // The index counts back from the newest sweep, and holds only for the history as it was
        // searched, so this must stay under the same lock as the search.
        const auto time = static_cast<std::int64_t>(group.history.entries.rbegin()[peak.index].timestamp);
        // With the rows, not between them: the picture would be another one in every frame.
        const float age = static_cast<float>(_window.end - time) / static_cast<float>(_timeRange);
        _markers.push_back(
            {{fraction * size.width, (1 - age) * size.height}, palette.getMarkerColor(peak.value)});
    }
    return peaks;
}
