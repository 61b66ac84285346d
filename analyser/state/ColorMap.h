#pragma once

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

    /// Triplets of red, green and blue.
    unsigned char* getColors() { return _colors.data(); }
    unsigned getColorComponentsCount() const { return 3; }
    unsigned getColorsCount() const { return static_cast<unsigned>(_colors.size() / 3); }

private:
    std::vector<unsigned char> _colors;
};
