/*
 * Decodes base64 text into a picture and makes a sprite of it, either through the texture cache or
 * with a texture that is not entered there.
 */
#include "engine/sprites/EmbeddedSprite.h"

#include "engine/base/Assert.h"
#include "engine/base/Base64.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/sprites/Sprite.h"

#include <cstdlib>
#include <cstring>

namespace engine::utils {

namespace {

void decodeImage(const char* base64String, Image& image) {
    unsigned char* bytes = nullptr;
    const int length = base64Decode(reinterpret_cast<const unsigned char*>(base64String),
                                    static_cast<std::uint32_t>(std::strlen(base64String)), &bytes);
    const bool decoded = image.initWithImageData(bytes, length);
    // The decoder allocates the bytes and leaves them to the caller, and they are needed only
    // until the image is initialised.
    std::free(bytes);
    ENGINE_ASSERT(decoded, "Failed to create image from base64!");
}

} // namespace

Sprite* createSpriteFromBase64Cached(const char* base64String, const char* key) {
    TextureCache* cache = Director::getInstance()->getTextureCache();
    Texture2D* texture = cache->getTextureForKey(key);
    // The text is decoded only if the key is unknown; a different text under a known key still
    // shows the first picture.
    if (!texture) {
        Image image;
        decodeImage(base64String, image);
        texture = cache->addImage(&image, key);
    }
    return Sprite::createWithTexture(texture);
}

Sprite* createSpriteFromBase64(const char* base64String) {
    Image image;
    decodeImage(base64String, image);
    auto* texture = new Texture2D;
    texture->initWithImage(&image);
    texture->setAliasTexParameters();
    Sprite* sprite = Sprite::createWithTexture(texture);
    // Drops the reference that came with new, which leaves the texture to the sprite.
    texture->release();
    return sprite;
}

} // namespace engine::utils
