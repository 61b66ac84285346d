#pragma once

#include "engine/director/Director.h"
#include "engine/renderer/backend/DeviceInfo.h"
#include "engine/window/Application.h"
#include "engine/window/GLView.h"
#include "tests/support/RecordingDevice.h"

#include <memory>

namespace engine {

/// A director that runs whole frames without a window and, unless asked for, without a GPU. It ends with this
/// object.
class HeadlessDirector {
public:
    static constexpr float WIDTH = 960;
    static constexpr float HEIGHT = 640;

    explicit HeadlessDirector(bool withGPU = false) : _device(withGPU ? nullptr : new Device) {
        auto* view = new View;
        view->setDesignResolutionSize(WIDTH, HEIGHT, ResolutionPolicy::SHOW_ALL);
        Director::getInstance()->setOpenGLView(view);
        view->release();
    }
    ~HeadlessDirector() {
        Director::getInstance()->end();
        frame();
    }

    Director* operator->() const { return Director::getInstance(); }

    void frame(float dt = 0.1f) const { Director::getInstance()->mainLoop(dt); }

private:
    struct View : GLView {
        void end() override { release(); }
        bool isOpenGLReady() const override { return true; }
        void swapBuffers() override {}
    };

    struct Device : RecordingDevice {
        struct Info : backend::DeviceInfo {
            bool init() override { return true; }
            const char* getVendor() const override { return ""; }
            const char* getRenderer() const override { return ""; }
            const char* getVersion() const override { return ""; }
            const char* getExtension() const override { return ""; }
            bool checkForFeatureSupported(backend::FeatureType) override { return false; }
        };
        Device() { _deviceInfo = new Info; }
    };

    struct Program : Application {
        bool applicationDidFinishLaunching() override { return true; }
        void applicationDidEnterBackground() override {}
        void applicationWillEnterForeground() override {}
    };

    std::unique_ptr<Device> _device;
    Program _program;
};

} // namespace engine
