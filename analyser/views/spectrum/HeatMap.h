#pragma once

#include "analyser/state/Histories.h"
#include "analyser/state/Settings.h"
#include "analyser/views/plot/CellSprite.h"
#include "analyser/views/plot/LevelAxis.h"
#include "engine/scene/Node.h"

/// Makes the two images of a heat map from a grid of running sums. In both, a cell's colour tells how many
/// sweeps reached its level; in the density image its opacity tells how many had just that level.
void paintHeatMap(const SpectrumHeatMapData& sums, SpectrumSettings::ColorMapType theme, CellImage& fill,
                  CellImage& density);

/// The heat map under the traces of a spectrum plot.
class HeatMap : public engine::Node {
public:
    static HeatMap* create();
    bool init() override;

    /// Copies the grid if it has changed, and leaves it summed up. Caller holds SPECTRUM_DATA.
    void takeCounts(SpectrumHeatMapData& grid);
    /// Draws what was taken.
    void paint(SpectrumSettings::ColorMapType theme);
    /// The middles of the outermost cells lie on the plot's sides and on the band's two extreme levels. False
    /// when there is nothing that could be placed.
    bool place(float width, const LevelAxis& axis, float lowestLevel, float highestLevel);
    void setDensityShown(bool shown) { _densitySprite->setVisible(shown && _fillSprite->isVisible()); }

private:
    SpectrumHeatMapData _sums;
    bool _hasCounts = false;
    bool _needsPainting = false;
    CellImage _fill;
    CellImage _density;
    CellSprite* _fillSprite = nullptr;
    CellSprite* _densitySprite = nullptr;
};
