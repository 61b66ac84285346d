/*
 * Empties the caches that the engine's parts share, in two strengths. purgeCachedData drops what
 * is unused and lets the program go on, while destroySharedCaches, called from reset, takes the
 * shared objects down altogether. In both, the order follows who uses whom, with users going
 * before what they use.
 */
#include "engine/director/Director.h"

#include "engine/actions/AnimationCache.h"
#include "engine/base/Log.h"
#include "engine/director/AsyncTaskPool.h"
#include "engine/files/FileUtils.h"
#include "engine/files/UserDefault.h"
#include "engine/renderer/TextureCache.h"
#include "engine/renderer/backend/ProgramCache.h"
#include "engine/sprites/SpriteFrameCache.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/FontFNT.h"
#include "engine/text/FontFreeType.h"

namespace engine {

void Director::purgeCachedData() {
    FontFNT::purgeCachedData();
    FontAtlasCache::purgeCachedData();
    // Frames go before textures, since a frame that is removed can leave its texture without a
    // holder. The log line comes last and so shows what remains.
    if (_openGLView) {
        SpriteFrameCache::getInstance()->removeUnusedSpriteFrames();
        _textureCache->removeUnusedTextures();
        log("%s\n", _textureCache->getCachedTextureInfo().c_str());
    }
    FileUtils::getInstance()->purgeCachedEntries();
}

void Director::destroySharedCaches() {
    FontFNT::purgeCachedData();
    FontAtlasCache::purgeCachedData();
    // The font atlases are purged before the library that their fonts rely on is shut down.
    FontFreeType::shutdownFreeType();
    AnimationCache::destroyInstance();
    SpriteFrameCache::destroyInstance();
    AsyncTaskPool::destroyInstance(); // before the files that its tasks use
    FileUtils::destroyInstance();
    backend::ProgramCache::destroyInstance();
    UserDefault::destroyInstance();
}

} // namespace engine
