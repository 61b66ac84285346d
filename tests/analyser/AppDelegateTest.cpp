#include "analyser/AppDelegate.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

/// The whole program, ended after some seconds.
class ShortRun : public AppDelegate {
public:
    explicit ShortRun(float seconds) : _seconds(seconds) {}

protected:
    bool applicationDidFinishLaunching() override {
        engine::FileUtils::getInstance()->setDefaultResourceRootPath(std::filesystem::absolute("resources"));
        const bool launched = AppDelegate::applicationDidFinishLaunching();
        engine::Director::getInstance()->getScheduler()->schedule(
            [](float) { engine::Director::getInstance()->end(); }, this, 0.0f, 0, _seconds, false, "end");
        return launched;
    }

private:
    const float _seconds;
};

// Each run in a process of its own: at once, and after the search for devices has begun.
TEST(AppDelegateDeathTest, EndsInOrder) {
    for (const float seconds : {0.0f, 1.3f})
        EXPECT_EXIT(std::exit(ShortRun(seconds).run()), testing::ExitedWithCode(0), "") << seconds;
}

} // namespace
