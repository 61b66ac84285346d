/*
 * Paints labels whose characters are tiles cut from one picture and compares the result pixel by
 * pixel. A character's tile is its distance from the first character, counted along the rows of
 * the picture. Labels are made from a texture, a picture file or a property list, and their text
 * is changed afterwards to check that quads and colours keep up.
 */
#include "engine/text/LabelAtlas.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/TextureAtlas.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class LabelAtlasTest : public testing::Test {
protected:
    LabelAtlasTest() {
        Configuration::getInstance()->gatherGPUInfo();
        // Both members exist before this body runs, so the picture can be written here for the
        // tests that load it by name.
        savePicture(tiles, folder.path("tiles.png"));
    }
    ~LabelAtlasTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    const TemporaryFolder folder;
    // Eight tiles of 1 x 2 pixels, in two rows.
    const PixelArt tiles{"RGBC", "WWWW", "MYWK", "KKKK"};
};

TEST_F(LabelAtlasTest, ShowsATileForEachCharacter) {
    LabelAtlas* label = LabelAtlas::create();
    // With '0' as the first character, '1' is the second tile, G over W, and '5' the second one of
    // the lower row, Y over K.
    ASSERT_TRUE(label->initWithString("15", textureFrom(tiles), 1, 2, '0'));
    EXPECT_EQ(paint(*label, 5, 2), (PixelArt{"GY...", "WK..."}));
    label->setString("0347");
    EXPECT_EQ(paint(*label, 5, 2), (PixelArt{"RCMK.", "WWKK."}));
    EXPECT_EQ(label->getContentSize().width, 4);
    label->setString("2");
    EXPECT_EQ(paint(*label, 5, 2), (PixelArt{"B....", "W...."}));
    // The atlas keeps room for the four letters shown before; the quads left over must not be
    // painted.
    EXPECT_EQ(label->getTextureAtlas()->getCapacity(), 4);
    label->setString("");
    EXPECT_EQ(paint(*label, 5, 2), (PixelArt{".....", "....."}));
}

TEST_F(LabelAtlasTest, HasTheSameColourHoweverItCameAbout) {
    LabelAtlas* label = LabelAtlas::create("6", folder.path("tiles.png"), 1, 2, '0');
    ASSERT_TRUE(label);
    label->setOpacity(128);
    // The opacity is multiplied into the colour too, so white at 128 gives 128 in all four parts.
    EXPECT_EQ(label->getTextureAtlas()->getQuads()->topLeft.color, Color4B(128, 128, 128, 128));
    // The new text needs new quads, which have to take over the opacity set earlier.
    label->setString("66");
    EXPECT_EQ(label->getTextureAtlas()->getQuads()->topLeft.color, Color4B(128, 128, 128, 128));
}

TEST_F(LabelAtlasTest, ReadsPropertyLists) {
    // Only the version and the tile width vary. The first character is 65, or 'A', so "BAD" shows
    // tiles 1, 0 and 3.
    const auto list = [&](const std::string& version, const std::string& width) {
        return folder.write("font.plist", "<plist version=\"1.0\"><dict><key>version</key><integer>" +
                                              version +
                                              "</integer><key>textureFilename</key><string>tiles.png</string>"
                                              "<key>itemWidth</key><integer>" +
                                              width +
                                              "</integer><key>itemHeight</key><integer>2</integer>"
                                              "<key>firstChar</key><integer>65</integer></dict></plist>");
    };
    LabelAtlas* label = LabelAtlas::create("BAD", list("1", "1"));
    ASSERT_TRUE(label);
    EXPECT_EQ(paint(*label, 3, 2), (PixelArt{"GRC", "WWW"}));
    // Capturing has to start before the call whose message is compared.
    testing::internal::CaptureStdout();
    EXPECT_FALSE(LabelAtlas::create("BAD", list("2", "1")));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Unsupported version. Upgrade engine version\n");
    // A width of 0 can't divide the picture into tiles, so there is no label.
    EXPECT_FALSE(LabelAtlas::create("BAD", list("1", "0")));
    EXPECT_FALSE(LabelAtlas::create("BAD", folder.path("missing.plist")));
}

} // namespace
