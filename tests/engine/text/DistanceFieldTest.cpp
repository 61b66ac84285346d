/*
 * Checks distance maps made from coverage: three pixels are added on each side, and values rise by
 * 16 per pixel from outside to inside, with the edge at 128.
 */
#include "engine/text/DistanceField.h"

#include <gtest/gtest.h>

using engine::makeDistanceMap;

TEST(DistanceFieldTest, MeasuresFromTheEdgeInBothDirections) {
    const std::vector<unsigned char> square(16, 255);
    const std::vector<unsigned char> map = makeDistanceMap(square.data(), 4, 4);
    ASSERT_EQ(map.size(), 100u);
    // Row 4 of a map 10 wide. The edge lies between two pixel centres, hence 128 - 8 = 120 and 128
    // + 8 = 136. A corner is 2.5 pixels away both ways: 128 - 16 * 3.54 gives 71.
    EXPECT_EQ(std::vector(map.begin() + 40, map.begin() + 50),
              (std::vector<unsigned char>{88, 104, 120, 136, 152, 152, 136, 120, 104, 88}));
    for (const int corner : {0, 9, 90, 99})
        EXPECT_EQ(map[corner], 71);
}

TEST(DistanceFieldTest, FindsTheEdgeWithinAPixel) {
    // The right half of a straight stroke.
    const unsigned char stroke[] = {255, 255, 128, 0, 255, 255, 128, 0, 255, 255, 128, 0};
    const std::vector<unsigned char> map = makeDistanceMap(stroke, 4, 3);
    // Column 5 is source column 2, whose half coverage puts the edge at its centre.
    EXPECT_NEAR(map[4 * 10 + 5], 128, 1);
    EXPECT_NEAR(map[4 * 10 + 6], 112, 1);

    const unsigned char nothing[4] = {};
    EXPECT_EQ(makeDistanceMap(nothing, 2, 2), std::vector<unsigned char>(64, 0));
}
