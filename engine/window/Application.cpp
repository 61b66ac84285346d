/*
 * Runs the program from launch to exit through one shared Application, which the constructor
 * registers and the destructor clears. After the launch, run alternates the director's main loop
 * with the window's events until the window closes, a quit signal arrives or the director is to be
 * purged, and then shuts down in order. The remaining methods mostly pass requests on to the
 * platform.
 */
#include "engine/window/Application.h"

#include "engine/base/Assert.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/base/Language.h"
#include "engine/director/Director.h"
#include "engine/window/GLView.h"
#include "platform/appkit/Workspace.h"
#include "platform/foundation/Language.h"
#include "platform/foundation/QuitSignals.h"

#include <thread>

namespace engine {

Application* Application::sm_pSharedApplication = nullptr;

Application* Application::getInstance() {
    ENGINE_ASSERT(sm_pSharedApplication, "sm_pSharedApplication not set");
    return sm_pSharedApplication;
}

Application::Application() {
    ENGINE_ASSERT(!sm_pSharedApplication, "sm_pSharedApplication already exist");
    sm_pSharedApplication = this;
}

Application::~Application() {
    // The pool goes while the shared pointer is still set, so that objects released with it can
    // still call getInstance.
    PoolManager::destroyInstance();
    sm_pSharedApplication = nullptr;
}

int Application::run() {
    const platform::QuitSignals quitSignals;
    initGLContextAttrs();
    if (!applicationDidFinishLaunching())
        return 1;

    Director* director = Director::getInstance();
    GLView* view = director->getOpenGLView();
    ENGINE_ASSERT(view, "the application must give the director a view");
    // The director lets go of the view before this loop does.
    view->retain();
    while (!view->windowShouldClose() && !quitSignals.hasArrived() && !director->isPurgePending()) {
        const auto frameBegan = std::chrono::steady_clock::now();
        director->mainLoop();
        view->pollEvents();
        // Counted from the start of the frame: at 16 ms, 5 ms of work leave 11 to sleep, and a
        // frame that overruns is followed at once by the next.
        std::this_thread::sleep_until(frameBegan + _animationInterval);
    }

    applicationWillTerminate();
    // The loop is over, so the turn of mainLoop that follows end has to be made here.
    if (view->isOpenGLReady()) {
        director->end();
        director->mainLoop();
    }
    view->release();
    return 0;
}

void Application::setAnimationInterval(float interval) {
    // Cut to whole milliseconds: a sixtieth of a second becomes 16.
    _animationInterval = std::chrono::milliseconds(static_cast<std::int64_t>(interval * 1000));
}

LanguageType Application::getCurrentLanguage() const {
    return utils::getLanguageTypeByISO2(platform::preferredLanguage());
}

std::string Application::getVersion() const {
    return PROGRAM_VERSION;
}

bool Application::openURL(const std::string& url) {
    return platform::openURL(url);
}

bool Application::sendEmail(const std::string&, const std::string&, const std::string&, const unsigned char*,
                            unsigned int, const std::string&, const std::string&) {
    return false;
}

} // namespace engine
