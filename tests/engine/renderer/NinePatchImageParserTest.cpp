/*
 * Draws black marks on white sheets and checks the cap insets that the parser reads from them. A
 * mark in the top row gives the horizontal stretch and one in the left column the vertical, both
 * measured without the border of one pixel.
 */
#include "engine/renderer/NinePatchImageParser.h"

#include "engine/director/Director.h"
#include "engine/images/Image.h"

#include <vector>

#include <gtest/gtest.h>

using namespace engine;

namespace {

/// A white sheet with black marks at the given points.
void fill(Image& image, int width, int height, const std::vector<std::pair<int, int>>& marks) {
    std::vector<unsigned char> pixels(4 * width * height, 255);
    // Blackens three of the four bytes, so the alpha stays at 255.
    for (const auto& [x, y] : marks)
        std::fill_n(&pixels[4 * (y * width + x)], 3, 0);
    ASSERT_TRUE(image.initWithRawData(pixels.data(), pixels.size(), width, height, 8));
}

} // namespace

TEST(NinePatchImageParser, knowsItsFilesByName) {
    EXPECT_TRUE(NinePatchImageParser::isNinePatchImage("a.9.png"));
    EXPECT_FALSE(NinePatchImageParser::isNinePatchImage(".9.png"));
    EXPECT_FALSE(NinePatchImageParser::isNinePatchImage("button.png"));
}

TEST(NinePatchImageParser, readsTheMarksInTheBorder) {
    Image image;
    // Columns 3 to 5 and rows 2 to 3 are marked. Less the border, the inset starts at (2, 1) and
    // is 3 by 2.
    fill(image, 10, 8, {{3, 0}, {4, 0}, {5, 0}, {0, 2}, {0, 3}});
    const NinePatchImageParser parser(&image, {0, 0, 10, 8}, false);
    EXPECT_TRUE(parser.parseCapInset().equals({2, 1, 3, 2}));

    Director::getInstance()->setContentScaleFactor(2);
    EXPECT_TRUE(parser.parseCapInset().equals({1, 0.5f, 1.5f, 1})) << "in points";
    // The director is shared, so the factor must be put back for later tests.
    Director::getInstance()->setContentScaleFactor(1);

    fill(image, 10, 8, {});
    EXPECT_TRUE(NinePatchImageParser(&image, {0, 0, 10, 8}, false).parseCapInset().equals(Rect::ZERO));
}

TEST(NinePatchImageParser, readsAFrameTurnedInItsSheet) {
    // A frame 10 wide and 8 high at (5, 6), turned clockwise: its top lies on the right.
    Image image;
    // In the sheet the frame covers x from 5 to 12 and y from 6 to 15. Its top row is column 12,
    // so marks 3 to 5 lie at y = 9 to 11; its left column is row 6, so marks 2 and 3 lie at x = 12
    // - 2 and 12 - 3.
    fill(image, 20, 20, {{12, 9}, {12, 10}, {12, 11}, {10, 6}, {9, 6}});
    NinePatchImageParser parser;
    parser.setSpriteFrameInfo(&image, {5, 6, 10, 8}, true);
    EXPECT_TRUE(parser.parseCapInset().equals({2, 1, 3, 2}));

    parser.setSpriteFrameInfo(&image, {15, 15, 1000, 1000}, false);
    EXPECT_TRUE(parser.parseCapInset().equals(Rect::ZERO)) << "frames may claim more than the sheet holds";
}
