/*
 * Maps levels to steps between two thresholds and the steps to colours, with one colour map built
 * for each theme on first use.
 */
#include "analyser/views/waterfall/WaterfallPalette.h"

#include <algorithm>
#include <map>

using engine::Color4B;

const ColorMap& WaterfallPalette::getColorMap() const {
    static std::map<SpectrumSettings::ColorMapType, ColorMap> maps; // main thread only
    if (!maps.contains(theme))
        maps.emplace(theme, ColorMap::forWaterfall(theme, COLORS));
    return maps.at(theme);
}

unsigned WaterfallPalette::getStep(float level) const {
    constexpr float LAST = COLORS - 1;
    if (!(level >= low))
        return 0;
    // With thresholds of -100 and -49 a level of -90 is step 50. If they are equal or reversed, no
    // level gets past both tests below, and the last step is taken instead of converting an
    // infinite or NaN quotient.
    const float step = LAST / (high - low) * (level - low);
    return static_cast<unsigned>(level < high && step < LAST ? step : LAST);
}

void WaterfallPalette::paintCells(std::span<const float> levels, std::span<Color4B> cells) const {
    const ColorMap& colors = getColorMap();
    std::transform(levels.begin(), levels.end(), cells.begin(), [&](float level) {
        const unsigned step = getStep(level);
        return step > 0 ? Color4B(colors.getColor(step - 1)) : Color4B();
    });
}
