/*
 * Makes sprites from a picture in base64 and checks that the cached way returns one texture for
 * the same key, while the other way makes a texture of its own.
 */
#include "engine/sprites/EmbeddedSprite.h"

#include "engine/renderer/Texture2D.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(EmbeddedSpriteTest, SharesItsTextureWhenCached) {
    // Two pixels side by side, as a PNG.
    const char* picture = "iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAYAAAD0In+KAAAADklEQVR42mP4"
                          "z8DwH4QBEfcD/f6tu5kAAAAASUVORK5CYII=";
    const HeadlessDirector director;
    Sprite* cached = utils::createSpriteFromBase64Cached(picture, "picture");
    EXPECT_EQ(cached->getTexture()->getPixelsWide(), 2);
    EXPECT_EQ(utils::createSpriteFromBase64Cached(picture, "picture")->getTexture(), cached->getTexture());
    Sprite* own = utils::createSpriteFromBase64(picture);
    EXPECT_EQ(own->getTexture()->getPixelsWide(), 2);
    EXPECT_NE(own->getTexture(), cached->getTexture());
    // Text that holds no picture ends the process instead of giving null, which takes a death test
    // to see.
    EXPECT_DEATH(utils::createSpriteFromBase64("AAAA"), "");
}
