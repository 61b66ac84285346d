/*
 * Works out how far a trace must be stretched and moved to look as if taken with another time
 * scale and trigger delay. Both public functions end in between, which compares two entries of the
 * scale list; a frozen view also brings in the difference between its frozen and previewed delays.
 */
#include "analyser/views/power/TimeZoom.h"

#include "analyser/state/AccessoryInfo.h"
#include "analyser/state/MiscellaneousSettingsAndInfo.h"

#include <algorithm>

namespace {

TimeZoom between(std::span<const float> scales, int takenIndex, int shownIndex, float earlierBy) {
    // The default zoom leaves a trace as it is.
    if (scales.empty() || takenIndex < 0 || shownIndex < 0)
        return {};
    // Indexes are stored, and may come from an accessory with a longer list.
    const auto scaleAt = [scales](std::size_t index) { return scales[std::min(index, scales.size() - 1)]; };
    const float taken = scaleAt(takenIndex);
    // Taken at 0.002 and shown at 0.001 seconds per division, a trace is stretched by 2. The shift
    // is the delay difference over the time that the whole plot spanned when taken.
    return {taken / scaleAt(shownIndex), earlierBy / (AccessoryInfo::POWER_TIME_DIVISIONS * taken)};
}

TimeZoom preview(std::span<const float> scales, int takenIndex, const MiscellaneousSettingsAndInfo& misc) {
    return between(scales, takenIndex, misc.previewTimeScaleIndex,
                   misc.frozenTriggerDelay - misc.previewTriggerDelay);
}

} // namespace

TimeZoom TimeZoom::ofLiveTrace(std::span<const float> scales, const MiscellaneousSettingsAndInfo& misc) {
    return misc.powerViewFrozen ? preview(scales, misc.frozenTimeScaleIndex, misc) : TimeZoom{};
}

TimeZoom TimeZoom::ofReference(std::span<const float> scales, const MiscellaneousSettingsAndInfo& misc,
                               int capturedScaleIndex, int currentScaleIndex) {
    // Without a previewed scale, a reference is fitted to the current one and not shifted.
    if (misc.powerViewFrozen && misc.previewTimeScaleIndex >= 0)
        return preview(scales, capturedScaleIndex, misc);
    return between(scales, capturedScaleIndex, currentScaleIndex, 0);
}
