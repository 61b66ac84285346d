/*
 * Runs an application from launch to end in a real window and checks the result of its loop and
 * the order of its lifecycle hooks. TestApplication builds the view and scene at launch, counts
 * frames in a scheduled callback and performs the given action at the third. Its hooks write words
 * into story, which the tests compare as one string once run has returned.
 */
#include "engine/window/Application.h"

#include "engine/base/Language.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/scene/Scene.h"
#include "engine/window/GLViewImpl.h"

#include <csignal>
#include <cstdlib>
#include <functional>

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

/// Shows an empty scene and does something at its third frame.
class TestApplication : public Application {
public:
    explicit TestApplication(std::function<void(GLFWwindow*)> action) : _action(std::move(action)) {}

    bool applicationDidFinishLaunching() override {
        GLViewImpl* view = GLViewImpl::createWithRect("Test", {0, 0, 200, 100}, true);
        if (!view)
            return false;
        Director* director = Director::getInstance();
        director->setOpenGLView(view);
        director->runWithScene(Scene::create());
        // The key "frames" and the target this identify the callback to the scheduler. The lambda
        // keeps a plain pointer to the view, so it relies on the view living as long as the loop.
        director->getScheduler()->schedule(
            [this, view](float) {
                if (++_frames == 3)
                    _action(view->getWindow());
                // Stops a run whose action had no effect, which would otherwise hang the test. The
                // extra words in story then make the comparison with the expected string fail.
                if (_frames == MOST_FRAMES) {
                    story += "went on ";
                    glfwSetWindowShouldClose(view->getWindow(), 1);
                }
            },
            this, 0, false, "frames");
        return true;
    }

    void applicationDidEnterBackground() override {
        story += "background ";
        Director::getInstance()->stopAnimation();
        // Undoes the minimising from within the hook, so that the foreground hook can follow
        // without a user.
        glfwRestoreWindow(static_cast<GLViewImpl*>(Director::getInstance()->getOpenGLView())->getWindow());
    }

    void applicationWillEnterForeground() override {
        story += "foreground ";
        Director::getInstance()->startAnimation();
        Director::getInstance()->end();
    }

    void applicationWillTerminate() override {
        // The word is written only while a scene is still running, so finding it in story also
        // proves that the director was not yet torn down.
        if (Director::getInstance()->getRunningScene())
            story += "terminate";
    }

    std::string story;

private:
    static constexpr int MOST_FRAMES = 600;

    std::function<void(GLFWwindow*)> _action;
    int _frames = 0;
};

} // namespace

TEST(Application, runsUntilItIsAskedToEnd) {
    const std::function<void(GLFWwindow*)> ways[] = {
        [](GLFWwindow* window) { glfwSetWindowShouldClose(window, 1); },
        [](GLFWwindow*) { Director::getInstance()->end(); },
        [](GLFWwindow*) { std::raise(SIGTERM); },
        [](GLFWwindow*) { std::raise(SIGINT); },
        [](GLFWwindow*) { std::raise(SIGHUP); },
    };
    // An ignored signal stays ignored in a program started by the one that ignored it, so the
    // default is put back before an application is made.
    for (const int signal : {SIGINT, SIGHUP})
        std::signal(signal, SIG_DFL); // ignored in a test that was started in the background
    // A fresh application for each way starts again with no frames counted and an empty story.
    for (const auto& way : ways) {
        TestApplication application(way);
        EXPECT_EQ(Application::getInstance(), &application);
        EXPECT_EQ(application.run(), 0);
        EXPECT_EQ(application.story, "terminate") << "while the director still stands";
    }
}

TEST(Application, goesToTheBackgroundWhenMinimised) {
    TestApplication application([](GLFWwindow* window) { glfwIconifyWindow(window); });
    EXPECT_EQ(application.run(), 0);
    EXPECT_EQ(application.story, "background foreground terminate") << "this test needs a window manager";
}

TEST(Application, failsWithoutAStart) {
    struct Broken : TestApplication {
        using TestApplication::TestApplication;
        // Fails before a view or a callback exists, which is why the null action is not called.
        bool applicationDidFinishLaunching() override { return false; }
    } application(nullptr);
    EXPECT_EQ(application.run(), 1);
    EXPECT_TRUE(application.story.empty());
}

TEST(Application, knowsTheLanguageOfTheUser) {
    TestApplication application(nullptr);
    // Both variables are set so that the language does not depend on the machine. LANGUAGE is a
    // list in order of preference, here Japanese before English. The values stay set for later
    // tests in this process.
    setenv("LANGUAGE", "ja_JP:en", 1);
    setenv("LANG", "ja_JP.UTF-8", 1);
    EXPECT_EQ(application.getCurrentLanguage(), LanguageType::JAPANESE);
    EXPECT_FALSE(application.getVersion().empty());
    EXPECT_FALSE(application.openURL("file:///etc/passwd"));
}
