/*
 * Starts the real program in child processes and judges it by its exit code. A run ends itself
 * through a callback scheduled at launch. The second test expects a copy started beside a running
 * one to give up and leave the recording as it was.
 */
#include "analyser/AppDelegate.h"
#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "platform/foundation/FolderLock.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

/// The whole program, ended after some seconds.
class ShortRun : public AppDelegate {
public:
    explicit ShortRun(float seconds) : _seconds(seconds) {}

protected:
    bool applicationDidFinishLaunching() override {
        // Set before the base class launches, so that whatever it loads is looked for there.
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

TEST(AppDelegateDeathTest, LeavesTheRecordingOfARunningCopyAlone) {
    const std::string folder = AppState::getWritableTempPath();
    // The temporary stream closes at the end of the statement, so the 4 bytes are in the file
    // before the child starts.
    std::ofstream(folder + "history.db") << "1234";
    platform::FolderLock runningCopy;
    // Held by this process, so the child finds the folder taken.
    runningCopy.take(folder);
    EXPECT_EXIT(std::exit(ShortRun(0).run()), testing::ExitedWithCode(1), "");
    EXPECT_EQ(std::filesystem::file_size(folder + "history.db"), 4u);
}

} // namespace
