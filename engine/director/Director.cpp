/*
 * Drives the frames and the change of scenes. The caller's loop runs mainLoop, which ends,
 * restarts or draws; drawScene then takes the time step, polls input, updates the scheduler,
 * switches scenes if asked, and visits and renders. Requests such as pushScene or popScene go
 * through changeStack, which edits the stack and notes the next scene, while the switch itself
 * waits for setNextScene inside a frame. Ending and restarting likewise wait as flags until
 * mainLoop reads them, so none of this pulls a scene away in the middle of its own update.
 */
#include "engine/director/Director.h"

#include "engine/actions/ActionManager.h"
#include "engine/base/Assert.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/base/Value.h"
#include "engine/console/Console.h"
#include "engine/director/Configuration.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/images/Image.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/Scene.h"
#include "engine/window/Application.h"
#include "engine/window/GLView.h"

#include <map>
#include <string>
#include <thread>
#include <utility>

namespace engine {

namespace {

// In seconds. A longer step, as after a stall, counts as USUAL_FRAME in calculateDeltaTime, so
// that timers and motion do not leap.
constexpr float LONGEST_FRAME = 0.2f;
constexpr float USUAL_FRAME = 1.0f / 60;
constexpr float PAUSED_INTERVAL = 0.25f;
// Before everything that a scene draws.
constexpr float CLEAR_ORDER = -10000;

} // namespace

std::atomic<Director*> Director::s_SharedDirector = nullptr;

// While a director exists, any thread gets it straight from the atomic pointer. The thread id is
// settled once, by the first call that finds no director, and outlives the director: after an end
// the main thread makes a new one here.
Director* Director::getInstance() {
    if (Director* director = s_SharedDirector)
        return director;
    static const std::thread::id mainThread = std::this_thread::get_id();
    if (std::this_thread::get_id() != mainThread)
        return nullptr;

    auto* director = new Director;
    s_SharedDirector = director; // before init, whose objects ask for the director
    director->init();
    return director;
}

Director::Director() = default;

// The order counts: the scheduler and the action manager must both exist before scheduleActions
// ties them together.
void Director::init() {
    setDefaultValues();
    _lastUpdate = std::chrono::steady_clock::now();

    _scheduler = new Scheduler;
    _actionManager = new ActionManager;
    scheduleActions();
    _eventDispatcher = new EventDispatcher;
    for (EventCustom* event :
         {&_eventBeforeSetNextScene, &_eventAfterSetNextScene, &_eventAfterDraw, &_eventBeforeDraw,
          &_eventAfterVisit, &_eventBeforeUpdate, &_eventAfterUpdate, &_eventProjectionChanged})
        event->setUserData(this);

    initTextureCache();
    initMatrixStack();
    _renderer = std::make_unique<Renderer>();
    _console = std::make_unique<Console>();
    // The listener captures this and reaches into _console, so the destructor removes it before
    // the console goes.
    setLogListener([this](const char* line) { _console->log(line); });
}

void Director::setDefaultValues() {
    const Configuration* configuration = Configuration::getInstance();

    // getValue may return a reference to the fallback given here. That temporary lives until the
    // statement ends, long enough for the conversion. At 60 frames a second the interval becomes 1
    // / 60, about 0.0167 seconds.
    const double framesPerSecond = configuration->getValue("engine.fps", Value(60)).asDouble();
    _animationInterval = _intervalBeforePause = static_cast<float>(1 / framesPerSecond);
    _displayStats = configuration->getValue("engine.display_fps", Value(false)).asBool();

    const std::map<std::string, Projection> projections = {
        {"3d", Projection::PERSPECTIVE_3D}, {"2d", Projection::ORTHO_2D}, {"custom", Projection::CUSTOM}};
    const auto projection =
        projections.find(configuration->getValue("engine.gl.projection", Value("3d")).asString());
    ENGINE_ASSERT(projection != projections.end(), "Invalid projection value");
    _projection = projection->second;

    const std::map<std::string, backend::PixelFormat> pixelFormats = {
        {"rgba8888", backend::PixelFormat::RGBA8888},
        {"rgba4444", backend::PixelFormat::RGBA4444},
        {"rgba5551", backend::PixelFormat::RGB5A1}};
    const auto pixelFormat = pixelFormats.find(
        configuration->getValue("engine.texture.pixel_format_for_png", Value("rgba8888")).asString());
    // Unlike the projection, an unknown name is let pass here, and the texture class keeps the
    // default it already has.
    if (pixelFormat != pixelFormats.end())
        Texture2D::setDefaultAlphaPixelFormat(pixelFormat->second);

    Image::setPVRImagesHavePremultipliedAlpha(
        configuration->getValue("engine.texture.pvrv2_has_alpha_premultiplied", Value(false)).asBool());
}

void Director::setScheduler(Scheduler* scheduler) {
    replaceHeld(_scheduler, scheduler);
}

void Director::setActionManager(ActionManager* actionManager) {
    replaceHeld(_actionManager, actionManager);
}

void Director::setEventDispatcher(EventDispatcher* dispatcher) {
    replaceHeld(_eventDispatcher, dispatcher);
}

void Director::mainLoop() {
    // purgeDirector ends by releasing this object, which may delete it, so the flag is cleared
    // first and no member is touched afterwards.
    if (_purgePending) {
        _purgePending = false;
        return purgeDirector();
    }
    // After that test, so that the caller's loop gets to see an end that the console asks for.
    _console->update();
    // A restart takes the place of this frame's drawing. It is served even when the animation is
    // stopped, as are the purge and the console above.
    if (_restartPending) {
        _restartPending = false;
        restartDirector();
    } else if (!_animationStopped) {
        PoolManager::getInstance()->beginFrame();
        drawScene();
        PoolManager::getInstance()->endFrame();
    }
}

// The value also stays in force for later calls without an argument. calculateDeltaTime still
// bounds it: 0.5 becomes 1 / 60, and -1 becomes 0.
void Director::mainLoop(float dt) {
    _givenDeltaTime = dt;
    mainLoop();
}

void Director::drawScene() {
    _renderer->beginFrame();
    calculateDeltaTime();
    if (_openGLView)
        _openGLView->pollEvents();
    // A paused frame still polls events and draws; it leaves out the scheduler, and with it the
    // action manager's update, and the two events around them.
    if (!_paused) {
        _eventDispatcher->dispatchEvent(&_eventBeforeUpdate);
        _scheduler->update(_deltaTime);
        _eventDispatcher->dispatchEvent(&_eventAfterUpdate);
    }

    _renderer->clear(attachment::ALL, _clearColor, 1, 0, CLEAR_ORDER);
    _eventDispatcher->dispatchEvent(&_eventBeforeDraw);
    // After the update, so that a scene requested by a timer is entered and drawn in this same
    // frame, and before the visit, so that the scene does not change half drawn.
    if (_nextScene)
        setNextScene();

    // Paired with the popMatrix below, so that changes to the top matrix while drawing do not
    // carry over into the next frame.
    pushMatrix(MODELVIEW_STACK);
    if (Scene* scene = _runningScene) {
        scene->stepPhysicsAndNavigation(_deltaTime);
        _renderer->clearDrawStats();
        if (_openGLView)
            _openGLView->renderScene(scene, _renderer.get());
        _eventDispatcher->dispatchEvent(&_eventAfterVisit);
    }
    if (_notificationNode)
        _notificationNode->visit(_renderer.get(), Mat4::IDENTITY, 0);
    if (_displayStats)
        showStats();
    // Comes after the scene, the notification node and the statistics have handed in their
    // drawing, and before the buffers are swapped.
    _renderer->render();
    _eventDispatcher->dispatchEvent(&_eventAfterDraw);
    popMatrix(MODELVIEW_STACK);

    if (_openGLView)
        _openGLView->swapBuffers();
    _renderer->endFrame();
    if (_displayStats)
        calculateMPF();
}

void Director::calculateDeltaTime() {
    // Good for one frame only. The clock is restarted as well, or the time skipped here would turn
    // up in the following frame.
    if (_nextDeltaTimeZero) {
        _nextDeltaTimeZero = false;
        _deltaTime = 0;
        _lastUpdate = std::chrono::steady_clock::now();
        return;
    }
    if (_givenDeltaTime) {
        _deltaTime = *_givenDeltaTime;
    } else {
        const auto now = std::chrono::steady_clock::now();
        const auto passed = std::chrono::duration_cast<std::chrono::microseconds>(now - _lastUpdate);
        _deltaTime = static_cast<float>(passed.count()) / 1000000;
        _lastUpdate = now;
    }
    if (_deltaTime < 0)
        _deltaTime = 0;
    // Exactly 0.2 seconds still passes; a stall of 3 seconds counts as 1 / 60.
    if (_deltaTime > LONGEST_FRAME)
        _deltaTime = USUAL_FRAME;
}

void Director::startAnimation(SetIntervalReason /*reason*/) {
    _lastUpdate = std::chrono::steady_clock::now();
    _animationStopped = false;
    Application::getInstance()->setAnimationInterval(_animationInterval);
    // The time spent stopped must not reach the scheduler as one large step.
    setNextDeltaTimeZero(true);
}

// While the animation is stopped the value is just stored, and startAnimation hands it to the
// application later. Otherwise the restart makes it take effect at once, at the price of one frame
// with a delta time of zero.
void Director::setAnimationInterval(float seconds, SetIntervalReason reason) {
    _animationInterval = seconds;
    if (!_animationStopped) {
        stopAnimation();
        startAnimation(reason);
    }
}

void Director::pause() {
    // A second call would save the slow paused interval as the one to return to.
    if (_paused)
        return;
    // Must come before the next line, which overwrites _animationInterval.
    _intervalBeforePause = _animationInterval;
    setAnimationInterval(PAUSED_INTERVAL, SetIntervalReason::PAUSING);
    _paused = true;
}

void Director::resume() {
    if (!_paused)
        return;
    setAnimationInterval(_intervalBeforePause, SetIntervalReason::STARTING);
    _paused = false;
    _deltaTime = 0;
    // startAnimation has asked for this already, but setAnimationInterval does not call it while
    // the animation is stopped.
    setNextDeltaTimeZero(true);
}

void Director::runWithScene(Scene* scene) {
    ENGINE_ASSERT(scene,
                  "This command can only be used to start the Director. There is already a scene present.");
    ENGINE_ASSERT(!_runningScene, "_runningScene should be null");
    pushScene(scene);
    startAnimation();
}

void Director::pushScene(Scene* scene) {
    ENGINE_ASSERT(scene, "the scene should not null");
    // Nothing is dropped, so the running scene stays on the stack below the new one and gets no
    // cleanup when it leaves.
    changeStack(0, scene);
}

void Director::replaceScene(Scene* scene) {
    ENGINE_ASSERT(scene, "the scene should not be null");
    if (!_runningScene)
        return runWithScene(scene);
    // Asking again for the scene that is already due changes nothing; a second pass would drop it
    // from the stack and put it back.
    if (scene != _nextScene)
        changeStack(1, scene);
}

void Director::popScene() {
    ENGINE_ASSERT(_runningScene, "running scene should not null");
    changeStack(1);
}

void Director::popToSceneStackLevel(int level) {
    ENGINE_ASSERT(_runningScene, "A running Scene is needed");
    if (level == 0)
        return end();
    // With four scenes, level 1 drops three and leaves the root. A level at or above the current
    // size, or a negative one, does nothing.
    if (level > 0 && level < _sceneStack.size())
        changeStack(_sceneStack.size() - level);
}

bool Director::isOnSceneStack(Scene* scene) const {
    return _sceneStack.contains(scene);
}

/// Takes so many scenes off the stack and puts the given one on it.
void Director::changeStack(std::int64_t drops, Scene* scene) {
    // Holds the scenes that are taken off, so that they outlive popBack until the loop at the end
    // has dealt with them.
    Vector<Scene*> dropped;
    for (; drops > 0 && !_sceneStack.empty(); --drops) {
        dropped.pushBack(_sceneStack.back());
        _sceneStack.popBack();
    }
    // A scene that stays on the stack keeps its timers and actions for its return.
    _sendCleanupToScene = _runningScene && !_sceneStack.contains(_runningScene);
    // The running scene starts anew when it is given, and goes on when it only comes to the top again.
    if (scene)
        _sceneStack.pushBack(scene);
    else if (_sceneStack.empty())
        end();
    else if (_sceneStack.back() != _runningScene)
        scene = _sceneStack.back();
    // Push B over a running A and pop it before the next frame: A is on top again and already
    // runs, so this becomes null and no switch takes place. B never ran, so the loop below cleans
    // it up.
    _nextScene = scene;

    // A scene that runs is left when the next one takes over, by the director or by the transition that shows
    // it. The others may change the stack themselves, so they are told last.
    for (Scene* leaving : dropped) {
        // The last test spares a scene that was on the stack twice, or was dropped and given
        // again.
        if (leaving == _runningScene || leaving->isRunning() || _sceneStack.contains(leaving))
            continue;
        leaving->stayForFrame();
        leaving->cleanup();
    }
}

void Director::setNextScene() {
    _eventDispatcher->dispatchEvent(&_eventBeforeSetNextScene);

    Scene* previous = _runningScene;
    // Callbacks below may change the stack, which is what keeps the next scene alive, so a
    // reference of its own is held here.
    const Held<Scene> expected(_nextScene);
    // A scene that takes over from the previous one, as a transition does, sees to its exit
    // itself. Otherwise the exit happens here, before the new scene enters.
    if (previous && !(_nextScene && _nextScene->takesOverFrom(previous))) {
        previous->onExitTransitionDidStart();
        previous->onExit();
        if (_sendCleanupToScene)
            previous->cleanup();
        // A transition has entered the scene that it leads to, and then a callback has sent that away.
        if (expected && expected != _nextScene && expected->isRunning()) {
            expected->onExitTransitionDidStart();
            expected->onExit();
            if (!_sceneStack.contains(expected))
                expected->cleanup();
        }
    }

    // A callback may have taken the next scene back.
    Scene* scene = _nextScene ? std::exchange(_nextScene, nullptr) : previous;
    // Retained before the release below, because both may be the same scene: one that replaces
    // itself, or one that goes on because a callback withdrew its successor. Having been exited
    // above, it is then entered again.
    scene->retain();
    _runningScene = scene;
    if (previous)
        previous->release();

    // A transition has entered the scene that it leads to.
    if (!scene->isRunning()) {
        scene->onEnter();
        scene->onEnterTransitionDidFinish();
    }
    _eventDispatcher->dispatchEvent(&_eventAfterSetNextScene);
}

void Director::setNotificationNode(Node* node) {
    // Retained before the old node is released, so that setting the same node again does not
    // destroy it.
    if (node)
        node->retain();
    const auto leave = [](Node* leaving) {
        leaving->onExitTransitionDidStart();
        leaving->onExit();
        leaving->cleanup();
    };
    // The member changes before any callback runs, so a nested call from one of them sees the new
    // node as the current one.
    if (Node* previous = std::exchange(_notificationNode, node)) {
        if (previous->isRunning()) // otherwise it is just entering, and leaves when it has
            leave(previous);
        previous->stayForFrame(); // it may be what is being drawn
        previous->release();
    }
    if (!node)
        return;
    // onEnter may itself set another node. This one is then no longer current and has to leave
    // again, which the nested call left undone because the node was not yet running.
    node->onEnter();
    if (_notificationNode == node)
        node->onEnterTransitionDidFinish();
    else
        leave(node);
}

} // namespace engine
