/*
 * Checks that the embedded picture of characters decodes, has the expected size, and shows
 * something in the cell of each character that the statistics use.
 */
#include "engine/director/StatisticsDigits.h"

#include "engine/images/Image.h"

#include <gtest/gtest.h>

#include <string_view>

TEST(StatisticsDigits, showEveryCharacterOfTheStatistics) {
    ASSERT_EQ(engine::engine_fps_images_len(), 28127);
    auto* image = new engine::Image;
    ASSERT_TRUE(image->initWithImageData(engine::engine_fps_images_png, engine::engine_fps_images_len()));
    ASSERT_EQ(image->getWidth(), 999);
    ASSERT_EQ(image->getHeight(), 54);

    const auto isVisible = [image](int left, int top, int width, int height) {
        for (int y = top; y < top + height; ++y) {
            for (int x = left; x < left + width; ++x) {
                // Pixels have four bytes, and the last one is alpha.
                if (image->getData()[(y * image->getWidth() + x) * 4 + 3] != 0)
                    return true;
            }
        }
        return false;
    };
    // Cells are 12 pixels wide and start with the full stop, so '0', two characters later, begins
    // at x = 24.
    for (const char character : std::string_view("0123456789./:GLcallsverts"))
        EXPECT_TRUE(isVisible((character - '.') * 12, 0, 12, 32)) << character;
    EXPECT_FALSE(isVisible(0, 32, image->getWidth(), image->getHeight() - 32))
        << "blanks are taken from there";
    image->release();
}
