/*
 * Makes colour tables of a requested size by linear interpolation between a few stops. Each theme
 * is just a list of stops passed to blend(), and forSpectrum and forWaterfall pick a theme from
 * the user's setting, with grey for a type that has no case. lightenForText works on single
 * colours and uses no table.
 */
#include "analyser/state/ColorMap.h"

#include <algorithm>
#include <cmath>

namespace {

using Stops = std::vector<engine::Color3B>;

// Needs at least two stops, since stops.size() - 2 would wrap around with fewer. A count of 0
// gives an empty map.
ColorMap blend(unsigned count, const Stops& stops) {
    ColorMap map(count);
    unsigned char* component = map.getColors();
    for (unsigned i = 0; i < count; ++i) {
        // The first and last entries hit the end stops exactly. With six stops and 256 entries,
        // entry 51 gets 51 * 5 / 255 = 1, the pure second stop. A single entry takes the first
        // stop instead of dividing by zero.
        const float place = count > 1 ? float(i) * float(stops.size() - 1) / float(count - 1) : 0.0f;
        // The last entry's place is the last stop, which has no successor; capped to the last
        // pair, it is reached with weight 1.
        const std::size_t stop = std::min(static_cast<std::size_t>(place), stops.size() - 2);
        for (const auto channel : {&engine::Color3B::r, &engine::Color3B::g, &engine::Color3B::b}) {
            const float value =
                std::lerp(stops[stop].*channel, stops[stop + 1].*channel, place - float(stop));
            *component++ = static_cast<unsigned char>(std::lround(value));
        }
    }
    return map;
}

} // namespace

// None begins with black: the weakest colour must be seen on the black background.

ColorMap ColorMap::rainbow(unsigned count) {
    return blend(count, {{160, 0, 255}, {0, 0, 255}, {0, 255, 255}, {0, 255, 0}, {255, 255, 0}, {255, 0, 0}});
}

ColorMap ColorMap::shortRainbow(unsigned count) {
    return blend(count, {{0, 0, 255}, {0, 255, 255}, {0, 255, 0}, {255, 255, 0}, {255, 0, 0}});
}

ColorMap ColorMap::fire(unsigned count) {
    return blend(count, {{96, 0, 0}, {255, 0, 0}, {255, 160, 0}, {255, 255, 0}, {255, 255, 255}});
}

ColorMap ColorMap::xray(unsigned count) {
    return blend(count, {{24, 48, 80}, {96, 144, 192}, {255, 255, 255}});
}

ColorMap ColorMap::green(unsigned count) {
    return blend(count, {{0, 64, 0}, {0, 255, 0}, {200, 255, 200}});
}

ColorMap ColorMap::grayScale(unsigned count) {
    return blend(count, {{48, 48, 48}, {255, 255, 255}});
}

ColorMap ColorMap::forSpectrum(SpectrumSettings::ColorMapType type, unsigned count) {
    switch (type) {
    case SpectrumSettings::COLOR_RAINBOW:
        return rainbow(count);
    case SpectrumSettings::COLOR_FIRE:
        return fire(count);
    case SpectrumSettings::COLOR_XRAY:
        return xray(count);
    case SpectrumSettings::COLOR_GREEN:
        return green(count);
    }
    return grayScale(count);
}

ColorMap ColorMap::forWaterfall(SpectrumSettings::ColorMapType type, unsigned count) {
    return type == SpectrumSettings::COLOR_RAINBOW ? shortRainbow(count) : forSpectrum(type, count);
}

engine::Color3B lightenForText(const engine::Color3B& color) {
    constexpr float LEAST_BRIGHTNESS = 165;
    // The weights add up to 1, so white has brightness 255.
    const float brightness = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
    if (brightness >= LEAST_BRIGHTNESS)
        return color;
    // Mixing in white raises the brightness linearly, so this share ends at 165 before rounding.
    // Pure blue has 29.07, which gives a share of about 0.6 and the colour 153, 153, 255.
    const float white = (LEAST_BRIGHTNESS - brightness) / (255 - brightness);
    const auto lighten = [white](float value) {
        return static_cast<std::uint8_t>(std::lround(std::lerp(value, 255.0f, white)));
    };
    return {lighten(color.r), lighten(color.g), lighten(color.b)};
}
