#pragma once

#include "engine/window/Application.h"

namespace engine {

/// The director needs an application, also where the test runs the frames itself.
struct IdleApplication : Application {
    bool applicationDidFinishLaunching() override { return true; }
    void applicationDidEnterBackground() override {}
    void applicationWillEnterForeground() override {}
};

} // namespace engine
