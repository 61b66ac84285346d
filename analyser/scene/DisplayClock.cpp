#include "analyser/scene/DisplayClock.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/MiscellaneousSettingsAndInfo.h"

#include <algorithm>

namespace {

constexpr std::int64_t MINUTE = 60 * 1000;
constexpr std::int64_t LONGEST_DATA = 24 * 60 * MINUTE;
constexpr std::int64_t PRUNE_PERIOD = MINUTE;
constexpr std::int64_t PRUNE_MARGIN = MINUTE;

void moveWindow(MiscellaneousSettingsAndInfo& misc, std::int64_t elapsed) {
    const std::int64_t end = misc.dataEndTime;
    const std::int64_t start = std::min(misc.dataStartTime.get(), end);
    const std::int64_t trimStart =
        misc.trimStartFollowsDataStart ? start : std::clamp(misc.trimStartTime.get(), start, end);
    misc.trimStartTime = trimStart;
    misc.trimEndTime = misc.trimEndFollowsDataEnd ? end : std::clamp(misc.trimEndTime.get(), trimStart, end);

    std::int64_t display = misc.displayEndTime;
    if (!misc.isTimelinePaused)
        display = misc.displayFollowsDataEnd ? end : display + elapsed;
    misc.displayEndTime = std::clamp(display, start, end);
}

} // namespace

void DisplayClock::advance(MiscellaneousSettingsAndInfo& misc, DatabaseController& liveRecording,
                           std::int64_t now, float dt) {
    if (misc.isPlaybackMode)
        return moveWindow(misc, followReplay(dt));

    moveWindow(misc, followWallClock(misc, liveRecording, now));
    if (now >= _nextPruneTime && liveRecording.isOpen()) {
        liveRecording.removeEventsWithinTimeRange(0, std::min(misc.dataStartTime.get(), now) - PRUNE_MARGIN);
        _nextPruneTime = now + PRUNE_PERIOD;
    }
}

std::int64_t DisplayClock::followReplay(float dt) {
    _unplayed += dt * 1000.0;
    const auto elapsed = static_cast<std::int64_t>(_unplayed);
    _unplayed -= static_cast<double>(elapsed);
    return elapsed;
}

// The acquisition resets the start of the data from its own thread, so it is written only when it is wrong.
std::int64_t DisplayClock::followWallClock(MiscellaneousSettingsAndInfo& misc,
                                           DatabaseController& liveRecording, std::int64_t now) {
    const std::int64_t elapsed = now - misc.dataEndTime;
    misc.dataEndTime = now;

    const std::int64_t start = misc.dataStartTime;
    if (start > now + PRUNE_MARGIN) {
        // The clock was set back: what has been recorded since then belongs to the data.
        const std::int64_t oldest = liveRecording.getMinTimestamp();
        misc.dataStartTime = oldest < 0 ? now : std::clamp(oldest, now - LONGEST_DATA, now);
    } else if (start > now || start < now - LONGEST_DATA) {
        misc.dataStartTime = std::clamp(start, now - LONGEST_DATA, now);
    }

    // After a leap, what was recorded a moment ago only seems old: it is kept for its day too.
    if (elapsed > LONGEST_DATA)
        _nextPruneTime = now + LONGEST_DATA;
    else if (elapsed < -PRUNE_PERIOD)
        _nextPruneTime = now + PRUNE_PERIOD;
    return elapsed;
}
