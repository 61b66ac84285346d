/*
 * Builds up and takes down what the director owns. reset is the shared core: it ends the scenes,
 * empties the scheduler and the dispatcher, and destroys the caches. restartDirector follows it by
 * rebuilding the texture cache and starting again with the same scheduler, dispatcher and
 * renderer, whereas purgeDirector goes on to close the view and release the director, whose
 * destructor frees the rest.
 */
#include "engine/director/Director.h"

#include "engine/actions/ActionManager.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/base/Log.h"
#include "engine/base/ObjectFactory.h"
#include "engine/console/Console.h"
#include "engine/director/Configuration.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/Capture.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptEngineManager.h"
#include "engine/window/GLView.h"

#include <utility>

namespace engine {

void Director::initTextureCache() {
    _textureCache = new TextureCache;
}

void Director::destroyTextureCache() {
    if (!_textureCache)
        return;
    _textureCache->waitForQuit();
    // The member is cleared along with the release, so a second call stops at the test above.
    std::exchange(_textureCache, nullptr)->release();
}

void Director::scheduleActions() {
    // reset removes this entry through unscheduleAll, so a restart has to make it again.
    _scheduler->scheduleUpdate(_actionManager, Scheduler::PRIORITY_SYSTEM, false);
}

void Director::reset() {
    const auto leave = [](Node* node) {
        if (!node)
            return;
        node->onExit();
        node->cleanup();
        node->release();
    };

    _nextScene = nullptr; // a running transition has nothing to hand over to
    leave(_runningScene);
    _runningScene = nullptr;
    // Callbacks of the leaving scene may have asked for another one, and the pointer would dangle
    // once the stack is cleared.
    _nextScene = nullptr;
    // Sent while the listeners are still registered; two lines later they are gone.
    _eventDispatcher->dispatchEvent(&_eventReset);
    _scheduler->unscheduleAll();
    _eventDispatcher->removeAllEventListeners();
    utils::cancelCaptures();
    leave(std::exchange(_notificationNode, nullptr));
    _sceneStack.clear();
    stopAnimation();
    releaseStatsLabels();
    PoolManager::getInstance()->getCurrentPool()->drain(); // nodes need the director until they end
    destroySharedCaches();
    resetMatrixStack();
    // Goes after the scenes, labels and caches, which may hold textures.
    destroyTextureCache();
}

void Director::restartDirector() {
    reset();
    initTextureCache();
    scheduleActions();
    startAnimation();
    if (ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine()) {
        ScriptEvent event{ScriptEventType::RESTART, nullptr};
        script->dispatchScriptEvent(&event);
    }
}

void Director::purgeDirector() {
    _console->stop();
    reset();
    // The view releases itself, which gives back the director's reference.
    if (GLView* view = std::exchange(_openGLView, nullptr))
        view->end();
    // Gives up the reference that came with new in getInstance. If it was the last, the destructor
    // runs now.
    release();
}

Director::~Director() {
    _renderer.reset(); // waits for the frames under way, whose captures hand their pixels to the scheduler
    _scheduler->release();
    _actionManager->release();
    // The listener writes to the console, so it must go first.
    setLogListener(nullptr);
    _console.reset();
    _eventDispatcher->release();
    Configuration::destroyInstance();
    ObjectFactory::destroyInstance();
    s_SharedDirector = nullptr;
    ScriptEngineManager::destroyInstance();
}

} // namespace engine
