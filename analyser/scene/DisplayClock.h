#pragma once

#include <cstdint>

class DatabaseController;
struct MiscellaneousSettingsAndInfo;

/// Moves the ends of the data, the trim and the display window with the wall clock or the replay, and has the
/// live recording forget what lies before the data. The wall clock may be set forwards or back at any time.
class DisplayClock {
public:
    /// One frame of dt seconds, at the time now in milliseconds since 1970.
    void advance(MiscellaneousSettingsAndInfo& misc, DatabaseController& liveRecording, std::int64_t now,
                 float dt);

private:
    /// These return the milliseconds that have passed.
    std::int64_t followReplay(float dt);
    std::int64_t followWallClock(MiscellaneousSettingsAndInfo& misc, DatabaseController& liveRecording,
                                 std::int64_t now);

    double _unplayed = 0.0; // the fraction of a millisecond that the last frame of a replay left over
    std::int64_t _nextPruneTime = 0;
};
