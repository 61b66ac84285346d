/*
 * Offers four colour themes, one choice row each, and applies a pick at once. A pick runs through
 * setTheme, which writes it to the shared settings, and then updateWaterfallAndHeatwave, which
 * asks for the redraws. The new map is stored first so that the redraw can use it.
 */
#include "analyser/menus/spectrum/SpectrumColorMenu.h"

#include "analyser/popovers/ScreenMetrics.h"

#include <utility>

using Settings = SpectrumSettings;

SpectrumColorMenu* SpectrumColorMenu::create() {
    auto* menu = new SpectrumColorMenu;
    return engine::finishCreate(menu, menu->init());
}

bool SpectrumColorMenu::init() {
    if (!MenuLayer::init())
        return false;
    constexpr std::pair<const char*, Settings::ColorMapType> THEMES[] = {{"RAINBOW", Settings::COLOR_RAINBOW},
                                                                         {"FIRE", Settings::COLOR_FIRE},
                                                                         {"X-RAY", Settings::COLOR_XRAY},
                                                                         {"GREEN", Settings::COLOR_GREEN}};
    const auto choose = [](Settings::ColorMapType theme) {
        setTheme(theme);
        updateWaterfallAndHeatwave();
    };
    for (const auto& [name, theme] : THEMES)
        addRow().choice(getTheme, choose, {{Caption::literal(name), theme}});
    return true;
}

float SpectrumColorMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.5f, 0.3f, 0.3f, 288);
}

// Both maps have to change together, because getTheme reads the waterfall's alone to tell which
// row is selected.
void SpectrumColorMenu::setTheme(Settings::ColorMapType theme) {
    state().spectrumSettings.spectrumColorMap = theme;
    state().spectrumSettings.waterfallColorMap = theme;
}

void SpectrumColorMenu::updateWaterfallAndHeatwave() {
    // The lock lasts to the end of the function, so it covers the walk over the groups and the
    // waterfall request.
    AppState::DataLock lock({AppState::SPECTRUM_DATA});
    state().forEachSpectrumGroup([](auto& group) { group.heatMap.requestRedraw(); });
    state().requestWaterfallRedraw();
}
