#pragma once

#include "analyser/AppDelegate.h"
#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "engine/base/Assert.h"
#include "engine/director/Director.h"
#include "engine/files/FileUtils.h"
#include "engine/ui/controls/Button.h"
#include "engine/window/GLViewImpl.h"
#include "tests/support/SimulatedAccessory.h"
#include "tests/support/Touches.h"

#include <GLFW/glfw3.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <thread>
#include <vector>

/// The whole program in a window, with all its threads and a simulated bus in place of the USB. The test
/// draws the frames. It begins with the factory settings and an empty folder, unless it is a restart.
class RunningProgram : public AppDelegate {
public:
    enum Start { FIRST_START, RESTART };
    using Stage = AccessoryCommunicationDelegate::Stage;

    explicit RunningProgram(Start start = FIRST_START) {
        if (start == FIRST_START) {
            std::filesystem::remove_all(AppState::getWritablePath());
            for (int slot = 0; slot < AppState::SLOT_COUNT; ++slot)
                StoredState().save(slot);
        }
        engine::FileUtils::getInstance()->setDefaultResourceRootPath(std::filesystem::absolute("resources"));
        initGLContextAttrs();
        const bool launched = applicationDidFinishLaunching();
        ENGINE_ASSERT(launched, "this test needs a display");
        // As under a window manager that heeds no smallest size.
        static_cast<engine::GLViewImpl*>(engine::Director::getInstance()->getOpenGLView())
            ->setSmallestSize({1, 1});
        frame();
    }

    ~RunningProgram() override {
        applicationWillTerminate();
        engine::Director::getInstance()->end();
        engine::Director::getInstance()->mainLoop();

        state.playbackDatabase->closeDatabase();
        state.beginLiveDisplay();
        state.clearAllData(false);
        state.wifiChannelStatistics = {};
        state.misc = {};
        state.reset();
        state.setAccessoryInfo({});
        state.setChannelZoom({});
    }

    MainScene& scene() const { return *MainScene::getRunning(); }

    void frame(float dt = 1.0f / 60) {
        engine::Director::getInstance()->mainLoop(dt);
        engine::Director::getInstance()->getOpenGLView()->pollEvents();
    }

    /// Lets fades and slides run for so many of their seconds, as fast as frames can be drawn.
    void pass(float seconds = 1) {
        constexpr float STEP = 0.125f;
        for (; seconds > 0; seconds -= STEP)
            frame(STEP);
    }

    /// Draws frames while the other threads work. False when it has not come true after a long time.
    [[nodiscard]] bool waitUntil(const std::function<bool()>& condition) {
        using namespace std::chrono_literals;
        const auto end = std::chrono::steady_clock::now() + 60s;
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            frame(0.05f);
            std::this_thread::sleep_for(20ms);
        }
        return true;
    }

    [[nodiscard]] bool waitUntilStreaming() {
        return waitUntil([this] {
            // An accessory that is asked for each sweep stays at the requests.
            const Stage stage = getAccessoryCommunicationDelegate()->getCommunicationStage();
            return stage == Stage::Streaming ||
                   (stage == Stage::SendDataRequests && state.getAccessoryInfo().polledData);
        });
    }

    /// Returns once it streams and its popover has gone.
    [[nodiscard]] bool plugIn(std::uint8_t product) {
        bus.plugIn(product);
        const bool connected =
            waitUntil([this] { return state.misc.isAccessoryConnected.get(); }) && waitUntilStreaming();
        pass(1.5f);
        return connected;
    }

    void resize(int width, int height) {
        auto* view = static_cast<engine::GLViewImpl*>(engine::Director::getInstance()->getOpenGLView());
        glfwSetWindowSize(view->getWindow(), width, height);
        const engine::Size size(static_cast<float>(width), static_cast<float>(height));
        const bool resized = waitUntil([&] { return view->getFrameSize().equals(size); });
        ENGINE_ASSERT(resized, "the window keeps its size");
        frame();
    }

    /// The visible nodes of a class in the scene, or below one node of it, in the order of their drawing.
    template <class T>
    std::vector<T*> findAll(engine::Node* root = nullptr) const {
        std::vector<T*> found;
        root = root ? root : &scene();
        root->sortAllChildren();
        for (engine::Node* child : root->getChildren()) {
            if (!child->isVisible())
                continue;
            if (auto* match = dynamic_cast<T*>(child))
                found.push_back(match);
            const std::vector<T*> below = findAll<T>(child);
            found.insert(found.end(), below.begin(), below.end());
        }
        return found;
    }

    /// The one in front, or null.
    template <class T>
    T* find(engine::Node* root = nullptr) const {
        const std::vector<T*> found = findAll<T>(root);
        return found.empty() ? nullptr : found.back();
    }

    /// The one in front whose title is the text of this localisation key, or this text; or null.
    engine::ui::Button* findButton(const std::string& key, engine::Node* root = nullptr) const {
        engine::ui::Button* found = nullptr;
        for (engine::ui::Button* button : findAll<engine::ui::Button>(root))
            if (button->getTitleText() == AppState::getLocalizedString(key))
                found = button;
        return found;
    }

    /// Clicks where that button is and lets what it starts come to rest. False when there is none.
    [[nodiscard]] bool press(const std::string& key, engine::Node* root = nullptr) {
        const engine::ui::Button* button = findButton(key, root);
        if (!button)
            return false;
        engine::touches::click(button);
        pass();
        return true;
    }

    AppState& state = *AppState::sharedInstance();
    SimulatedBus bus;

private:
    std::unique_ptr<AccessoryCommunication> createLink() override {
        return std::make_unique<AccessoryCommunication>(bus.makeManager());
    }
};
