// Takes the place of DirectorCaches.cpp and DirectorStatistics.cpp while there are no sprites and no text.

#include "engine/director/Director.h"

#include "engine/base/AsyncTaskPool.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/UserDefault.h"
#include "engine/renderer/TextureCache.h"
#include "engine/renderer/backend/ProgramCache.h"

namespace engine {

void Director::purgeCachedData() {
    if (_openGLView) {
        _textureCache->removeUnusedTextures();
        log("%s\n", _textureCache->getCachedTextureInfo().c_str());
    }
    FileUtils::getInstance()->purgeCachedEntries();
}

void Director::destroySharedCaches() {
    AsyncTaskPool::destroyInstance(); // before the files that its tasks use
    FileUtils::destroyInstance();
    backend::ProgramCache::destroyInstance();
    UserDefault::destroyInstance();
}

void Director::showStats() {}
void Director::calculateMPF() {}
void Director::releaseStatsLabels() {}

} // namespace engine
