#include "tests/analyser/CarelessUser.h"

#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/state/AccessPoint.h"
#include "engine/ui/controls/Text.h"
#include "tests/analyser/Damage.h"
#include "tests/support/RunningProgram.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <unistd.h>

// A long run, best under a sanitizer:
//   cmake --preset address && cmake --build --preset address --target analyser_tests
//   export CARELESS_SEED=7 CARELESS_MINUTES=30
//   scripts/display build/address/tests/analyser/analyser_tests --gtest_filter='CarelessUserTest.*'

namespace {

using namespace engine;
using Clock = std::chrono::steady_clock;

enum Sitting { FROM_THE_FACTORY, AS_IT_WAS_LEFT, ON_DAMAGED_SETTINGS, SITTING_COUNT };

constexpr int ACTIONS_OF_A_BRIEF_SITTING = 40;
constexpr int ACTIONS_OF_A_LONG_SITTING = 400;
constexpr int ACTIONS_BETWEEN_RESTS = 20;
constexpr unsigned SECONDS_OF_A_HANG = 120;

unsigned readNumber(const char* variable, unsigned otherwise) {
    const char* text = std::getenv(variable);
    return text ? static_cast<unsigned>(std::stoul(text)) : otherwise;
}

/// No finger is down between two actions. A view that thinks otherwise locks the others out.
void checkNoGestureIsLeft(RunningProgram& program) {
    const MiscellaneousSettingsAndInfo& misc = program.state.misc;
    ASSERT_FALSE(misc.touchOwnedByView);
    ASSERT_FALSE(misc.multiTouchInProgress);
}

/// As a person would say it: the screen says LIVE, and no button on it shows a pause.
bool looksLive(const RunningProgram& program) {
    const std::string live = AppState::getLocalizedString("MENU_BAR_LIVE_TEXT");
    for (const ui::Text* text : program.findAll<ui::Text>(MenuController::getInstance()->getMenuBar()))
        if (text->getString() == live && text->getOpacity() > 0)
            return program.state.commonSettings.spectrumMode ||
                   program.state.misc.runMode == MiscellaneousSettingsAndInfo::RUN;
    return false;
}

/// Whether anything on show was measured after a time.
bool hasNewData(RunningProgram& program, std::int64_t time) {
    AppState& state = program.state;
    if (state.commonSettings.spectrumMode) {
        const AppState::DataLock lock({AppState::SPECTRUM_DATA, AppState::ACCESS_POINT_DATA});
        bool hasSweep = false;
        std::size_t band = 0;
        state.forEachSpectrumGroup([&](const auto& group) {
            const auto& sweeps = group.history.entries;
            if (band++ == state.spectrumSettings.getBandIndex() && !sweeps.empty())
                hasSweep = std::cmp_greater(sweeps.back().timestamp, time);
        });
        // An accessory that is told to scan all the time never sweeps.
        const bool scansOnly = state.spectrumSettings.ssidRefreshRate == 0.0f;
        return hasSweep || (scansOnly && std::ranges::any_of(state.accessPoints, [time](const auto* heard) {
                                return heard->timestamp > time;
                            }));
    }
    const AppState::DataLock lock({AppState::POWER_DATA});
    return state.isRollingMode() ? !state.powerHistory.rollingHistory.empty()
                                 : !state.powerHistory.history.empty();
}

/// Damaged settings can leave all scans to a scanner of the host, which has none.
bool isLeftToTheHost(const SpectrumSettings& spectrum) {
    return spectrum.enableSSID && spectrum.enableInternalSSID && spectrum.ssidRefreshRate == 0.0f;
}

std::string describe(RunningProgram& program) {
    AppState& state = program.state;
    const MiscellaneousSettingsAndInfo& misc = state.misc;
    std::ostringstream text;
    text << "stage " << static_cast<int>(program.getAccessoryCommunicationDelegate()->getCommunicationStage())
         << ", accessory " << int{state.getAccessoryInfo().productId}
         << (misc.isAccessoryConnected ? "" : " of the demo") << ", spectrum "
         << state.commonSettings.spectrumMode << ", band " << state.spectrumSettings.frequencyBand
         << ", display mode " << int{state.spectrumSettings.displayMode} << ", paused "
         << misc.isTimelinePaused << ", run mode " << misc.runMode << ", window "
         << misc.dataStartTime - misc.dataEndTime << " to " << misc.displayEndTime - misc.dataEndTime
         << " of " << misc.displayTimeRange << " ms, follows " << misc.displayFollowsDataEnd;
    return text.str();
}

/// Whatever was done before, a display that looks live gets data.
void checkDisplayLives(RunningProgram& program) {
    {
        const AppState::DataLock lock({AppState::POWER_DATA});
        program.state.powerHistory.clear();
    }
    const std::int64_t begin = AppState::getTimestamp();
    // Asked each time, since a file picker that is still fading out may yet begin a replay.
    ASSERT_TRUE(program.waitUntil([&] {
        return !looksLive(program) || isLeftToTheHost(program.state.spectrumSettings) ||
               hasNewData(program, begin);
    })) << describe(program);
}

class CarelessUserTest : public testing::Test {
protected:
    // Where no launcher is found, no link opens a browser.
    void SetUp() override { setenv("PATH", std::getenv("TEST_HOME"), 1); }
    void TearDown() override {
        alarm(0);
        setenv("PATH", _path.c_str(), 1);
    }

    /// From start to end of the program, which comes in the middle of whatever is going on.
    void sit(Sitting sitting, int actions, Dice& dice) {
        if (sitting == ON_DAMAGED_SETTINGS)
            damageStoredSettings(dice);
        RunningProgram program(sitting == FROM_THE_FACTORY ? RunningProgram::FIRST_START
                                                           : RunningProgram::RESTART);
        CarelessUser user(program, dice.bits());
        for (int action = 0; action < actions; ++action) {
            alarm(SECONDS_OF_A_HANG);
            user.act();
            ASSERT_NO_FATAL_FAILURE(checkNoGestureIsLeft(program)) << "after action " << action;
            if (action % ACTIONS_BETWEEN_RESTS == ACTIONS_BETWEEN_RESTS / 2) {
                ASSERT_NO_FATAL_FAILURE(checkDisplayLives(program)) << "after action " << action;
            }
        }
        popoversSeen.insert(user.getPopoversSeen().begin(), user.getPopoversSeen().end());
    }

    std::set<std::string> popoversSeen;

private:
    const std::string _path = std::getenv("PATH");
};

} // namespace

// A crash, an assertion, a sanitizer's report or the alarm fails it.
TEST_F(CarelessUserTest, BreaksNothing) {
    const unsigned seed = readNumber("CARELESS_SEED", 1);
    const std::chrono::minutes length(readNumber("CARELESS_MINUTES", 0));
    const int actions = length.count() > 0 ? ACTIONS_OF_A_LONG_SITTING : ACTIONS_OF_A_BRIEF_SITTING;
    const Clock::time_point end = Clock::now() + length;

    Dice dice(seed);
    for (int count = 0; !HasFailure() && (count < SITTING_COUNT || Clock::now() < end); ++count) {
        std::fprintf(stderr, "Careless user, seed %u: %d actions so far\n", seed, count * actions);
        sit(Sitting((seed + count) % SITTING_COUNT), actions, dice);
    }
    std::fprintf(stderr, "Careless user, seed %u: came by %s\n", seed,
                 testing::PrintToString(popoversSeen).c_str());
    EXPECT_GE(popoversSeen.size(), 2u) << "the clicks reach nothing";
}
