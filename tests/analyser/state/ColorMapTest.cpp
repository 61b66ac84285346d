/*
 * Checks the colour tables, which are blended between fixed stops, and the lightening of dark
 * colours for text.
 */
#include "analyser/state/ColorMap.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

// Taking the map by value keeps its colours alive while they are copied.
std::vector<int> colors(ColorMap map) {
    return {map.getColors(), map.getColors() + map.getColorsCount() * map.getColorComponentsCount()};
}

TEST(ColorMap, BlendsFromStopToStop) {
    using testing::ElementsAre;
    // The middle is (48 + 255) / 2 = 151.5, rounded to 152. A single colour is the first stop.
    EXPECT_THAT(colors(ColorMap::grayScale(3)), ElementsAre(48, 48, 48, 152, 152, 152, 255, 255, 255));
    EXPECT_THAT(colors(ColorMap::green(2)), ElementsAre(0, 64, 0, 200, 255, 200));
    EXPECT_THAT(colors(ColorMap::rainbow(1)), ElementsAre(160, 0, 255));
    EXPECT_TRUE(colors(ColorMap::fire(0)).empty());

    const std::vector<int> many = colors(ColorMap::shortRainbow(256));
    EXPECT_THAT(std::vector<int>(many.end() - 3, many.end()), ElementsAre(255, 0, 0));
}

TEST(ColorMap, OnlyDarkColoursAreLightenedForATextAndKeepTheirHue) {
    using engine::Color3B;
    for (const Color3B& bright : {Color3B::WHITE, Color3B(0, 255, 255)})
        EXPECT_EQ(lightenForText(bright), bright);
    const Color3B blue = lightenForText({63, 63, 213});
    EXPECT_GT(blue.r, 150);
    // Equal red and green keep the hue blue.
    EXPECT_EQ(blue.r, blue.g);
    EXPECT_GT(blue.b, blue.r + 50);
}

} // namespace
