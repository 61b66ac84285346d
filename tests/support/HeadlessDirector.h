#pragma once

#include "engine/director/Director.h"
#include "engine/renderer/backend/DeviceInfo.h"
#include "engine/window/GLView.h"
#include "tests/support/IdleApplication.h"
#include "tests/support/RecordingDevice.h"

namespace engine {

/// A director that runs whole frames without a window and without a GPU. It ends with this object.
class HeadlessDirector {
public:
    static constexpr float WIDTH = 960;
    static constexpr float HEIGHT = 640;

    /// Tells a director as much of itself as that needs.
    struct Device : RecordingDevice {
        struct Info : backend::DeviceInfo {
            Info() { _maxTextureSize = 4096; }
            bool init() override { return true; }
            const char* getVendor() const override { return ""; }
            const char* getRenderer() const override { return ""; }
            const char* getVersion() const override { return ""; }
            const char* getExtension() const override { return ""; }
            bool checkForFeatureSupported(backend::FeatureType) override { return false; }
        };
        Device() { _deviceInfo = new Info; }
    };

    HeadlessDirector() {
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
    /// What was drawn so far; it grows until it is cleared.
    std::vector<RecordingDevice::Draw>& draws() { return _device.draws; }

private:
    struct View : GLView {
        void end() override { release(); }
        bool isOpenGLReady() const override { return true; }
        void swapBuffers() override {}
    };

    Device _device;
    IdleApplication _application;
};

} // namespace engine
