#pragma once

#include "analyser/state/ColorMap.h"
#include "analyser/state/Settings.h"
#include "engine/math/Color.h"

#include <span>

/// The colours that the levels have in a waterfall.
struct WaterfallPalette {
    static constexpr unsigned COLORS = 256;

    static WaterfallPalette of(const SpectrumSettings& settings) {
        return {settings.waterfallColorMap, settings.waterfallThresholdLow, settings.waterfallThresholdHigh};
    }
    bool operator==(const WaterfallPalette&) const = default;

    const ColorMap& getColorMap() const;
    /// The place of a level in the colour map: 0 up to the low threshold and for NaN, the last from the high
    /// threshold on.
    unsigned getStep(float level) const;
    /// Step 0 is transparent; every other has the colour before its own.
    void paintCells(std::span<const float> levels, std::span<engine::Color4B> cells) const;
    engine::Color3B getMarkerColor(float level) const { return getColorMap().getColor(getStep(level)); }

    SpectrumSettings::ColorMapType theme = SpectrumSettings::COLOR_RAINBOW;
    float low = 0; // dBm without the attenuation
    float high = 0;
};
