/*
 * Takes the program from launch to its end. Launch claims the recording, restores the settings,
 * opens the window and shows the main scene, then starts the accessory link and a thread that
 * keeps the display up to date. That thread uses the scene, the screen log and the recording
 * keeper, so these exist before it starts, and shut-down joins it before it lets go of the scene
 * and the log. What the thread wants from the menu bar goes through the scheduler to the main
 * thread.
 */
#include "analyser/AppDelegate.h"

#include "analyser/Program.h"
#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/acquisition/DataLogger.h"
#include "analyser/analytics/Analytics.h"
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/recording/RecordingKeeper.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "analyser/state/LanguageManager.h"
#include "analyser/state/ScreenLog.h"
#include "analyser/state/UserFiles.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/files/FileUtils.h"
#include "engine/files/UserDefault.h"
#include "engine/window/GLViewImpl.h"
#include "platform/foundation/FreeMemory.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <utility>

using engine::Director;
using engine::FileUtils;
using engine::UserDefault;

namespace {

const engine::Size WINDOW_SIZE(960, 640);
/// Room for the whole bar, for menus that need no scrolling and for names in the tables.
const engine::Size SMALLEST_WINDOW(880, 590);

/// An empty settings file of older versions would be complained about at every look-up.
void removeEmptyLegacySettings() {
    FileUtils* files = FileUtils::getInstance();
    if (UserDefault::isXMLFileExist() && files->getFileSize(UserDefault::getXMLFilePath()) == 0)
        files->removeFile(UserDefault::getXMLFilePath());
}

// Outdated settings are overwritten in every slot before slot 0 is loaded, so the load reads the
// reset state and not the old one.
void restoreSettings(AppState& state) {
    if (AppState::isOutdated()) {
        state.reset();
        for (int slot = 0; slot < AppState::SLOT_COUNT; ++slot)
            state.saveConfig(slot);
    }
    state.analyticsState = {};
    state.loadConfig(0);
    state.getInstallationUUID();
    state.recordFirstDemoRun();
}

/// Without a display there is no orderly end. The recording is sound as of its last commit.
void saveAfterLossOfDisplay() {
    // Runs only on std::quick_exit, which skips the destructors of static objects; an ordinary
    // exit doesn't come here. Logging stops before the settings are written.
    DataLogger::sharedInstance()->stopDataLogging();
    program::saveSettings();
}

/// One point is one pixel. Only where a window manager makes the window smaller than it wants to be does
/// everything shrink.
void fitToWindow(engine::GLView& view) {
    const engine::Size& window = view.getFrameSize();
    // The scale is at most 1. A window of 440 by 590 gives min(1, 0.5, 1) = 0.5, so the design
    // size becomes 880 by 1180 and the smallest layout still fits in the width.
    const float scale =
        std::min({1.0f, window.width / SMALLEST_WINDOW.width, window.height / SMALLEST_WINDOW.height});
    view.setDesignResolutionSize(window.width / scale, window.height / scale,
                                 engine::ResolutionPolicy::SHOW_ALL);
}

bool openWindow(Director& director) {
    auto* view = engine::GLViewImpl::createWithRect("Skarvo", {engine::Vec2::ZERO, WINDOW_SIZE}, true);
    if (!view)
        return false;
    director.setOpenGLView(view);
    director.setAnimationInterval(1.0f / 60.0f);
    view->setSmallestSize(SMALLEST_WINDOW);
    fitToWindow(*view);
    // The view is asked for at each resize and not captured, so the listener keeps no pointer of
    // its own to it.
    director.getEventDispatcher()->addCustomEventListener("glview_window_resized", [](engine::EventCustom*) {
        fitToWindow(*Director::getInstance()->getOpenGLView());
    });
    return true;
}

/// From any thread.
void tellMenuBar(void (MenuBar::*request)()) {
    // The menu bar is looked up when the function runs on the main thread, not when the request is
    // made. If there is no bar by then, the request is dropped.
    Director::getInstance()->getScheduler()->performFunctionInMainThread([request] {
        if (MenuBar* bar = MenuController::getInstance()->getMenuBar())
            (bar->*request)();
    });
}

} // namespace

AppDelegate* AppDelegate::s_instance = nullptr;

AppDelegate::AppDelegate() {
    platform::keepFreeMemory();
    s_instance = this;
}

AppDelegate::~AppDelegate() {
    s_instance = nullptr;
}

void AppDelegate::initGLContextAttrs() {
    engine::GLView::setGLContextAttrs({.redBits = 8,
                                       .greenBits = 8,
                                       .blueBits = 8,
                                       .alphaBits = 8,
                                       .depthBits = 24,
                                       .stencilBits = 8,
                                       .multisamplingCount = 0});
}

// The claim comes first: a second running program returns here before it removes drafts or touches
// the settings. Each return of false comes before the link and the processing thread are started.
bool AppDelegate::applicationDidFinishLaunching() {
    AppState* state = AppState::sharedInstance();
    _recordingKeeper = std::make_unique<RecordingKeeper>(*state->liveDatabase,
                                                         AppState::getWritableTempPath() + "history.db");
    if (!_recordingKeeper->claim()) {
        engine::log("Skarvo is already running.");
        return false;
    }

    removeDrafts();
    Director* director = Director::getInstance();
    removeEmptyLegacySettings();
    restoreSettings(*state);
    // Registered after the settings are restored, so that an early quick exit can't write a state
    // that was not loaded yet over slot 0.
    std::at_quick_exit(saveAfterLossOfDisplay);
    _recordingKeeper->create();
    if (!openWindow(*director))
        return false;

    FileUtils::getInstance()->setSearchPaths({"res/desktop/sd", "res", ""});
    LanguageManager::getInstance()->load();

    _scene = MainScene::create();
    if (!_scene)
        return false;
    // This reference is the delegate's own, beside that of the director, because the processing
    // thread uses the scene through a plain pointer. applicationWillTerminate gives it back.
    _scene->retain();
    _screenLog = std::make_unique<ScreenLog>();
    state->misc.dataStartTime = AppState::getTimestamp();
    state->beginLiveDisplay();
    director->runWithScene(_scene);

    startAcquisition();
    startDataProcessing();
    return true;
}

std::unique_ptr<AccessoryCommunication> AppDelegate::createLink() {
    return std::make_unique<AccessoryCommunication>();
}

// Needs _scene, which the callback copies as a pointer. The delegate is given the link before the
// search is scheduled, so the link's thread doesn't exist yet at that point.
void AppDelegate::startAcquisition() {
    _communication = createLink();
    _acquisition =
        std::make_unique<AccessoryCommunicationDelegate>([scene = _scene] { scene->reloadDataProcessing(); });
    _acquisition->serve(*_communication);
    constexpr float DELAY = 1.0f;
    // With 0 repeats this runs once, about a second after start-up.
    Director::getInstance()->getScheduler()->schedule([this](float) { _communication->startDeviceSearch(); },
                                                      this, 0.0f, 0, DELAY, false, "device search");
}

// Disabling the link also makes it drop an accessory that it holds, not just refuse new ones.
void AppDelegate::applicationDidEnterBackground() {
    AppState* state = AppState::sharedInstance();
    Director::getInstance()->stopAnimation();
    program::saveSettings();
    state->misc.inBackground = true;
    _communication->setDisableDeviceConnect(true); // one may be connecting just now
}

void AppDelegate::applicationWillEnterForeground() {
    AppState* state = AppState::sharedInstance();
    Director::getInstance()->startAnimation();
    // An accessory would connect into the replay.
    if (!state->misc.isPlaybackMode)
        _communication->setDisableDeviceConnect(false);
    state->misc.inBackground = false;
}

// The order matters. The processing thread is joined first, as it uses the scene and the screen
// log. _acquisition stays alive while the link is destroyed, because the link's thread can still
// make callbacks until it has been joined. The analytics thread ends after that, so it can still
// take what those callbacks bring.
void AppDelegate::applicationWillTerminate() {
    stopDataProcessing();
    _acquisition->stopThread();
    // The link reports a connected accessory as gone, and with that the analytics store what is left.
    _communication.reset();
    Analytics::getInstance()->endThread();
    _screenLog.reset();
    _scene->release();
    _scene = nullptr;
}

// Data processing

void AppDelegate::startDataProcessing() {
    // Cleared before the thread exists; a flag left set would end the new loop at once.
    _stopDataProcessing = false;
    _dataProcessing = std::thread(&AppDelegate::processData, this);
}

void AppDelegate::stopDataProcessing() {
    // The flag is set before the scene is told to stop, so the loop can't begin another pass once
    // the current one returns. The join may also wait for the sleep at the end of a pass.
    _stopDataProcessing = true;
    _scene->stopDataProcessing();
    _dataProcessing.join();
}

void AppDelegate::processData() {
    AppState* state = AppState::sharedInstance();
    // Remembers the pass before, so that memory is returned once after a run of reloads: with
    // passes of true, true, false, false it happens in the third only.
    bool wasReloading = false;
    while (!_stopDataProcessing) {
        // Read once for each pass, so that showing and hiding the animation stay paired even if a
        // reload is requested in between.
        const bool reloading = _scene->getReloadDataProcessing();
        if (reloading)
            tellMenuBar(&MenuBar::showLoadingAnimation);
        _scene->processData();
        if (reloading)
            tellMenuBar(&MenuBar::hideLoadingAnimation);
        // A reload leaves the memory of the old display behind, which only a next reload has a use for.
        if (std::exchange(wasReloading, reloading) && !reloading)
            platform::returnFreeMemory();
        // The block keeps the lock just for the redraw request; it is free again before the keeper
        // runs and the thread sleeps.
        if (state->commonSettings.spectrumMode && state->misc.isAccessoryConnected) {
            AppState::DataLock lock({AppState::SPECTRUM_DATA});
            state->requestWaterfallRedraw();
        }
        _recordingKeeper->watch(*_screenLog, std::chrono::steady_clock::now());
        // The pause comes on top of the work, so there are at most about ten passes a second.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}
