#pragma once

#include "analyser/views/plot/ClippedLayer.h"
#include "analyser/views/plot/Graticule.h"

namespace engine {
class DrawNode;
}

/// Frame, grid lines and tics of a plot. The plot's other layers lie one point inside its rectangle. A setter
/// redraws when it changes something; after a change of size the owner calls renderGrid.
class GridLayer : public ClippedLayer {
public:
    static GridLayer* create();
    bool init() override;

    void renderGrid();

    /// Static: the height is divided evenly, whatever start and spacing say.
    void setStaticMode(bool on) { change(_graticule.staticMode, on); }
    bool isStaticModeEnabled() const { return _graticule.staticMode; }
    void setCrossHairs(bool on) { change(_graticule.crossHairs, on); }
    bool isCrossHairsEnabled() const { return _graticule.crossHairs; }
    void setMajorTics(bool on) { change(_graticule.majorTics, on); }
    bool isMajorTicsEnabled() const { return _graticule.majorTics; }
    void setMinorTics(bool on) { change(_graticule.minorTics, on); }
    bool isMinorTicsEnabled() const { return _graticule.minorTics; }
    void setMajorGrid(bool on) { change(_graticule.majorGrid, on); }
    bool isMajorGridEnabled() const { return _graticule.majorGrid; }
    void setMinorGrid(bool on) { change(_graticule.minorGrid, on); }
    bool isMinorGridEnabled() const { return _graticule.minorGrid; }
    void setGridHorizontal(bool on) { change(_graticule.horizontalLines, on); }
    bool isGridHorizontalEnabled() const { return _graticule.horizontalLines; }
    void setGridVertical(bool on) { change(_graticule.verticalLines, on); }
    bool isGridVerticalEnabled() const { return _graticule.verticalLines; }
    /// The tics of the left edge follow the alternate start and spacing.
    void setAltYAxis(bool on) { change(_graticule.hasAltYAxis, on); }
    bool isAltYAxisEnabled() const { return _graticule.hasAltYAxis; }

    /// In points; the spacing is that of the major lines.
    void setYGridStartAndSpacing(float start, float spacing) { change(_graticule.y, {start, spacing}); }
    void setAltYGridStartAndSpacing(float start, float spacing) { change(_graticule.altY, {start, spacing}); }

private:
    template <class T>
    void change(T& setting, const T& value) {
        if (setting == value)
            return;
        setting = value;
        renderGrid();
    }

    Graticule _graticule;
    engine::DrawNode* _drawNode = nullptr;
};
