#pragma once

#include "analyser/views/plot/BandSelection.h"
#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/plot/PeakMarkers.h"
#include "analyser/views/waterfall/CursorPeaks.h"
#include "analyser/views/waterfall/WaterfallRows.h"

/// The waterfall of a band: frequency runs across, time down from the newest complete row, and a cell has the
/// colour of the strongest level in it. It also marks the strongest levels along the cursors.
class WaterfallLayer : public ClippedLayer, public BandSelection {
public:
    static WaterfallLayer* create();
    bool init() override;

    /// From the height of the plot and the display's time range.
    void recalulateTimeIntervalPerRow();
    /// Folds the new sweeps into the rows when the band asks for a redraw. Caller holds SPECTRUM_DATA.
    void processDataFromHistory();

    void update(float dt) override;
    using Node::visit;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform,
               std::uint32_t parentFlags) override;

private:
    WaterfallLayer() : BandSelection(true) {}

    /// On the rows of the last redraw.
    WaterfallWindow getPresentWindow() const;
    /// Has the rows forgotten when they no longer fit, or when other sweeps are on show.
    void moveWindow(bool isOther);
    void paint(AccessoryInfo::BandIndex band);

    // The cursors' peaks; caller holds SPECTRUM_DATA
    void findCursorPeaks(AccessoryInfo::BandIndex band);
    template <std::size_t N>
    PeakList markRow(const SpectrumGroup<N>& group, std::size_t cursor);
    template <std::size_t N>
    PeakList markBin(const SpectrumGroup<N>& group, std::size_t cursor, std::size_t usableBins);

    std::int64_t _timeIntervalPerRow = WaterfallWindow::SHORTEST_INTERVAL; // ms
    std::int64_t _timeRange = 0;                                           // ms that the height stands for
    int _maxTextureSize = 0;
    std::optional<AccessoryInfo::BandIndex> _foldedBand; // whose sweeps the rows hold
    WaterfallWindow _window;
    WaterfallRows _rows;
    std::size_t _binCount = 0; // 0 without sweeps
    bool _needsPainting = false;
    CellSprite* _sprite = nullptr;

    std::array<BinPeaks, 2> _binPeaks;
    std::vector<PeakMarkers::Marker> _markers;
    PeakMarkers* _peakMarkers = nullptr;
};
