#pragma once

namespace engine {

class Sprite;

namespace utils {

/// Sprites of pictures that are built into the program as base64 text. The cached form shares one texture per
/// key; the other makes a texture of its own, without smoothing.
Sprite* createSpriteFromBase64Cached(const char* base64String, const char* key);
Sprite* createSpriteFromBase64(const char* base64String);

} // namespace utils
} // namespace engine
