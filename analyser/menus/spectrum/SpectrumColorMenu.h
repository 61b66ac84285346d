#pragma once

#include "analyser/menus/rows/RowMenu.h"

/// Chooses the colours of the heat map and the waterfall.
class SpectrumColorMenu : public RowMenu {
public:
    static SpectrumColorMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    static SpectrumSettings::ColorMapType getTheme() { return state().spectrumSettings.waterfallColorMap; }
    static void setTheme(SpectrumSettings::ColorMapType theme);
    /// Has the heat maps and the waterfalls of all bands coloured anew.
    static void updateWaterfallAndHeatwave();

private:
    SpectrumColorMenu() = default;
};
