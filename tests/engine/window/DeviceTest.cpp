/*
 * Asks for device facts and draws text into memory, with no window open. The drawing test varies
 * the alignment in a fixed box and compares the rows where ink first appears.
 */
#include "engine/window/Device.h"

#include "engine/base/Data.h"
#include "engine/window/FontDefinition.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Device, tellsFactsWithoutAWindow) {
    EXPECT_GT(Device::getDPI(), 30);
    EXPECT_FALSE(Device::getModelName().empty());
}

TEST(Device, drawsTextIntoABoxOfItsDefinition) {
    FontDefinition definition;
    definition._name = "Helvetica";
    definition._size = 20;
    definition._dimensions = {200, 100};
    definition._fillColor = Color3B(0, 255, 0);

    const auto firstInkedRow = [&definition](Device::TextAlign align) {
        int width = 0;
        int height = 0;
        bool premultiplied = false;
        const Data data =
            Device::getTextureDataForText("Peak", definition, align, width, height, premultiplied);
        EXPECT_EQ(width, 200);
        EXPECT_EQ(height, 100);
        EXPECT_TRUE(premultiplied);
        EXPECT_EQ(data.getSize(), 4 * 200 * 100);
        // The text is pure green, so the second of a pixel's four bytes tells whether it has ink.
        // Rows hold 200 pixels: pixel 450 lies in row 2. Without ink the result is -1.
        for (int i = 0; i < data.getSize() / 4; ++i)
            if (data.getBytes()[4 * i + 1])
                return i / 200;
        return -1;
    };
    const int top = firstInkedRow(Device::TextAlign::TOP_LEFT);
    const int middle = firstInkedRow(Device::TextAlign::LEFT);
    const int bottom = firstInkedRow(Device::TextAlign::BOTTOM_RIGHT);
    EXPECT_GE(top, 0);
    // LEFT names no vertical side and must land between the two others, as it centres the text
    // vertically.
    EXPECT_LT(top, middle);
    EXPECT_LT(middle, bottom);

    int width = 0;
    int height = 0;
    bool premultiplied = false;
    EXPECT_TRUE(
        Device::getTextureDataForText("", definition, Device::TextAlign::CENTER, width, height, premultiplied)
            .isNull());
}
