#pragma once

#include "analyser/recording/ChannelUtilization.h"
#include "tests/support/RunningProgram.h"

/// Has the streaming demo send in a few seconds the sweeps that a grade needs, which at its own pace take
/// nearly half a minute. They take the usual way through the recording and the loader.
[[nodiscard]] inline bool hurryToGrading(RunningProgram& program) {
    const AccessoryInfo usual = program.state.getAccessoryInfo();
    AccessoryInfo hurried = usual;
    hurried.sweepPeriod.fill(0.01f); // one in each pass of the acquisition
    program.state.setAccessoryInfo(hurried);
    const bool complete = program.waitUntil([&] { return getSweepsUntilGrading(program.state) == 0; });
    program.state.setAccessoryInfo(usual);
    return complete;
}

/// Has the streaming demo report its access points twice a second from now on.
inline void hurryScans(AppState& state) {
    AccessoryInfo hurried = state.getAccessoryInfo();
    hurried.ssidReportInterval = 0.5f;
    state.setAccessoryInfo(hurried);
}
