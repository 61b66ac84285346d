/*
 * Feeds the sprite frame cache with property lists and checks the frames that come of them, mostly
 * by painting a sprite made from a frame's name. The helpers text() and frame() write keys with
 * their values, format() writes the metadata, and list() puts both into a complete document. Lists
 * reach the cache as a string with a texture or as files in a temporary folder, which the fixture
 * makes the search path. Cache, search paths and pool are shared by the whole process, so the
 * destructor clears them for the next test.
 */
#include "engine/sprites/SpriteFrameCache.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/director/Configuration.h"
#include "engine/files/FileUtils.h"
#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteFrame.h"
#include "tests/support/PixelArt.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Both arguments go in unchanged, so they must already be pairs of keys and values in XML.
std::string list(const std::string& frames, const std::string& metadata) {
    return "<plist version=\"1.0\"><dict><key>frames</key><dict>" + frames +
           "</dict><key>metadata</key><dict>" + metadata + "</dict></dict></plist>";
}

std::string text(const std::string& key, const std::string& value) {
    return "<key>" + key + "</key><string>" + value + "</string>";
}

std::string frame(const std::string& name, const std::string& values) {
    return "<key>" + name + "</key><dict>" + values + "</dict>";
}

// The size is that of the fixture's picture, 6 by 3 pixels.
std::string format(int number) {
    return "<key>format</key><integer>" + std::to_string(number) + "</integer>" + text("size", "{6,3}");
}

// Frames of format 3 carry this key even when they have no other names.
const std::string NO_ALIASES = "<key>aliases</key><array/>";

class SpriteFrameCacheTest : public testing::Test {
protected:
    SpriteFrameCacheTest() {
        Configuration::getInstance()->gatherGPUInfo();
        FileUtils::getInstance()->setSearchPaths({folder.path()});
    }
    ~SpriteFrameCacheTest() override {
        SpriteFrameCache::destroyInstance();
        PoolManager::getInstance()->getCurrentPool()->clear();
        FileUtils::getInstance()->setSearchPaths({});
    }

    static PixelArt show(const std::string& name) {
        Sprite* sprite = Sprite::createWithSpriteFrameName(name);
        sprite->setAnchorPoint(Vec2::ZERO);
        // The canvas is as large as the untrimmed size of most frames here, so an offset shows as
        // empty rows and columns.
        return paint(*sprite, 5, 3);
    }

    const TemporaryFolder folder;
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    // The same picture upright and turned clockwise.
    const PixelArt art{"RGB.YR", "YWC.WG", "....CB"};
    Texture2D* texture = textureFrom(art);
};

TEST_F(SpriteFrameCacheTest, ReadsSheetsOfEveryFormat) {
    const std::string newFormat = text("spriteSize", "{3,2}") + text("spriteOffset", "{1,0.5}") +
                                  text("spriteSourceSize", "{5,3}") + text("textureRect", "{{4,0},{9,9}}") +
                                  "<key>textureRotated</key><true/>";
    // The index is the format. Some values must have no effect: the minus sign of originalWidth in
    // format 0, the rotated key in format 1, and in format 3 the 9 by 9 size of textureRect, where
    // spriteSize counts.
    const std::string frames[] = {
        text("x", "0") + text("y", "0") + text("width", "3") + text("height", "2") + text("offsetX", "1") +
            text("offsetY", "0.5") + text("originalWidth", "-5") + text("originalHeight", "3"),
        text("frame", "{{0,0},{3,2}}") + text("offset", "{1,0.5}") + text("sourceSize", "{5,3}") +
            "<key>rotated</key><true/>",
        text("frame", "{{4,0},{3,2}}") + text("offset", "{1,0.5}") + text("sourceSize", "{5,3}") +
            "<key>rotated</key><true/>",
        newFormat + "<key>aliases</key><array><string>same</string></array>",
    };
    for (int i = 0; i < 4; ++i) {
        const std::string name = "format " + std::to_string(i);
        cache->addSpriteFramesWithFileContent(list(frame(name, frames[i]), format(i)), texture);
        // The centre of 5 by 3 is (2.5, 1.5), and the offset moves the frame's centre to (3.5, 2).
        // Its 3 by 2 pixels then span columns 2 to 4 and the upper two rows.
        EXPECT_EQ(show(name), (PixelArt{"..RGB", "..YWC", "....."})) << name;
    }
    // An alias leads to the same frame object, not to a copy.
    EXPECT_EQ(cache->getSpriteFrameByName("same"), cache->getSpriteFrameByName("format 3"));
    // Removing a frame by its alias also removes it under its real name.
    cache->removeSpriteFrameByName("same");
    EXPECT_FALSE(cache->getSpriteFrameByName("same"));
    EXPECT_FALSE(cache->getSpriteFrameByName("format 3"));
}

TEST_F(SpriteFrameCacheTest, ReadsMeshesThatFitTogether) {
    const std::string square = "0 0 2 0 2 2 0 2";
    const struct {
        const char* name;
        // Corners are pairs of x and y in pixels, and triangles lists their indices in threes.
        // Four corners allow the indices 0 to 3. The texture's size is needed to relate texture
        // coordinates in pixels to the whole.
        std::string vertices, textureCoords, triangles, size;
        // A mesh that does not fit is dropped, but the frame stays and is drawn as a plain
        // rectangle.
        bool accepted;
    } cases[] = {
        {"good", square, square, "0 1 2 0 2 3", "{6,3}", true},
        {"without texture size", square, square, "0 1 2", "", false},
        {"too few texture coordinates", square, "0 0 2 0 2", "0 1 2", "{6,3}", false},
        {"a corner too many", square, square, "0 1 4", "{6,3}", false},
        {"a corner below zero", square, square, "0 1 -1", "{6,3}", false},
        {"half a triangle", square, square, "0 1 2 0", "{6,3}", false},
    };
    for (const auto& [name, vertices, textureCoords, triangles, size, accepted] : cases) {
        // There is no textureRect, and the frame then starts at the texture's upper left corner.
        const std::string values = text("spriteSize", "{3,2}") + text("spriteSourceSize", "{3,2}") +
                                   text("vertices", vertices) + text("verticesUV", textureCoords) +
                                   text("triangles", triangles) + text("anchor", "{0,1}") + NO_ALIASES;
        cache->addSpriteFramesWithFileContent(
            list(frame(name, values), "<key>format</key><integer>3</integer>" + text("size", size)), texture);
        EXPECT_EQ(cache->getSpriteFrameByName(name)->hasPolygonInfo(), accepted) << name;
        EXPECT_EQ(cache->getSpriteFrameByName(name)->getAnchorPoint(), Vec2(0, 1)) << name;
        // The mesh covers 2 of the 3 columns, so the third one tells whether it was used.
        EXPECT_EQ(show(name),
                  (accepted ? PixelArt{".....", "RG...", "YW..."} : PixelArt{".....", "RGB..", "YWC.."}))
            << name;
    }
}

TEST_F(SpriteFrameCacheTest, StopsAtDamage) {
    // The member called frame hides the helper of that name only inside the struct; the rows below
    // call the helper. Its dictionaries also serve as values where a number belongs.
    const struct {
        const char* name;
        std::string frame;
        std::string metadata;
    } cases[] = {
        {"a future format", frame("frame", ""), format(4)},
        {"a text as frame", text("frame", "no dictionary"), format(0)},
        {"a dictionary as number", frame("frame", frame("x", "")), format(0)},
        {"no aliases", frame("frame", text("spriteSize", "{3,2}")), format(3)},
        {"a dictionary as format", frame("frame", ""), frame("format", "")},
    };
    for (const auto& [name, values, metadata] : cases) {
        cache->addSpriteFramesWithFileContent(list(values, metadata), texture);
        EXPECT_FALSE(cache->getSpriteFrameByName("frame")) << name;
    }
    // There is no frame to look for here; the call just has to return.
    cache->addSpriteFramesWithFileContent("no property list", texture);
}

TEST_F(SpriteFrameCacheTest, KnowsWhichSheetsAreLoaded) {
    const std::string part = text("frame", "{{0,0},{3,2}}") + text("sourceSize", "{3,2}");
    folder.write("ui/named.plist",
                 list(frame("first", part) + frame("second", part),
                      format(1) + text("textureFileName", "sheet.png") + text("pixelFormat", "RGBA8888")));
    // The list names sheet.png without a folder, and it is found beside the list.
    savePicture(art, folder.path("ui/sheet.png"));

    // A list that does not exist is passed over and must not disturb the next one.
    cache->addSpriteFramesWithFile("ui/missing.plist");
    cache->addSpriteFramesWithFile("ui/named.plist");
    EXPECT_TRUE(cache->isSpriteFramesWithFileLoaded("ui/named.plist"));
    EXPECT_EQ(show("first"), (PixelArt{".....", "RGB..", "YWC.."}));

    // The two rows have changed places, so frames that still showed the old texture would be
    // noticed.
    savePicture({"YWC...", "RGB...", "......"}, folder.path("ui/sheet.png"));
    EXPECT_TRUE(cache->reloadTexture("ui/named.plist"));
    EXPECT_EQ(show("first"), (PixelArt{".....", "YWC..", "RGB.."}));
    EXPECT_FALSE(cache->reloadTexture("ui/missing.plist"));
    folder.write("ui/sheet.png", "no picture");
    // The new picture cannot be read, so the reload fails and the sheet still counts as loaded.
    EXPECT_FALSE(cache->reloadTexture("ui/named.plist"));
    EXPECT_TRUE(cache->isSpriteFramesWithFileLoaded("ui/named.plist")) << "it is as it was";

    cache->removeSpriteFrameByName("first");
    // A sheet counts as loaded only while it is complete, so that adding it again brings back the
    // missing frame.
    EXPECT_FALSE(cache->isSpriteFramesWithFileLoaded("ui/named.plist"));
    // The file with the picture is spoiled by now, so the texture is passed in.
    cache->addSpriteFramesWithFile("ui/named.plist", texture);
    EXPECT_TRUE(cache->isSpriteFramesWithFileLoaded("ui/named.plist"));
    cache->removeSpriteFramesFromFile("ui/named.plist");
    EXPECT_FALSE(cache->getSpriteFrameByName("first"));
    EXPECT_FALSE(cache->getSpriteFrameByName("second"));
}

TEST_F(SpriteFrameCacheTest, DropsFramesThatNobodyUses) {
    const auto add = [this](const char* name) {
        cache->addSpriteFrame(SpriteFrame::createWithTexture(texture, {0, 0, 1, 1}), name);
    };
    add("used");
    add("unused");
    Sprite* sprite = Sprite::createWithSpriteFrameName("used");
    sprite->retain();
    // References waiting in the pool would make both frames look used. After this, "unused" is
    // held by the cache alone.
    PoolManager::getInstance()->getCurrentPool()->clear();
    cache->removeUnusedSpriteFrames();
    EXPECT_EQ(cache->getSpriteFrameByName("used"), sprite->getSpriteFrame());
    EXPECT_FALSE(cache->getSpriteFrameByName("unused"));
    // Unlike the call above, this drops a frame although a sprite still shows it.
    cache->removeSpriteFramesFromTexture(sprite->getTexture());
    EXPECT_FALSE(cache->getSpriteFrameByName("used"));
    sprite->release();
}

TEST_F(SpriteFrameCacheTest, KeepsTheInsetsOfNinePatchesAsLongAsTheirFrames) {
    savePicture({"..K...", "KRGB..", ".YWC..", "......"}, folder.path("sheet.png"));
    folder.write("sheet.plist", list(frame("box.9.png", text("frame", "{{0,0},{5,4}}")), format(1)));
    cache->addSpriteFramesWithFile("sheet.plist");
    SpriteFrame* box = cache->getSpriteFrameByName("box.9.png");
    Texture2D* sheet = box->getTexture();
    // The outer pixels are markers and do not count. The marks in column 2 and row 1 become 1 and
    // 0 once the border of 1 is taken off, and each is 1 pixel long.
    EXPECT_TRUE(sheet->getSpriteFrameCapInset(box).equals({1, 0, 1, 1}));

    cache->removeSpriteFrames();
    PoolManager::getInstance()->getCurrentPool()->clear();
    // The frame is gone, so box must not be followed any more; it serves only as a key.
    EXPECT_TRUE(sheet->getSpriteFrameCapInset(box).equals(Rect::ZERO)) << "for a new frame at that address";
}

} // namespace
