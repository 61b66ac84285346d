#pragma once

#include "analyser/state/Settings.h"
#include "engine/math/Color.h"

#include <vector>

/// Colours from the weakest level to the strongest.
class ColorMap {
public:
    explicit ColorMap(unsigned count) : _colors(std::size_t{3} * count) {}

    static ColorMap rainbow(unsigned count);
    static ColorMap shortRainbow(unsigned count);
    static ColorMap fire(unsigned count);
    static ColorMap xray(unsigned count);
    static ColorMap green(unsigned count);
    static ColorMap grayScale(unsigned count);
    /// The user's themes. They differ in their rainbows.
    static ColorMap forSpectrum(SpectrumSettings::ColorMapType type, unsigned count);
    static ColorMap forWaterfall(SpectrumSettings::ColorMapType type, unsigned count);

    engine::Color3B getColor(std::size_t index) const {
        return {_colors[3 * index], _colors[3 * index + 1], _colors[3 * index + 2]};
    }

    /// Triplets of red, green and blue.
    unsigned char* getColors() { return _colors.data(); }
    unsigned getColorComponentsCount() const { return 3; }
    unsigned getColorsCount() const { return static_cast<unsigned>(_colors.size() / 3); }

private:
    std::vector<unsigned char> _colors;
};

/// The colour of a text about a line of that colour: lightened until it can be read on black, and on the band
/// of a picker.
engine::Color3B lightenForText(const engine::Color3B& color);
