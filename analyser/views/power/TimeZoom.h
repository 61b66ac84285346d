#pragma once

#include <span>

struct MiscellaneousSettingsAndInfo;

/// Shows a trace as it would look under another time scale and trigger delay than it was taken with. Places
/// are fractions of the plot's width.
struct TimeZoom {
    /// scales are the accessory's seconds per division.
    static TimeZoom ofLiveTrace(std::span<const float> scales, const MiscellaneousSettingsAndInfo& misc);
    static TimeZoom ofReference(std::span<const float> scales, const MiscellaneousSettingsAndInfo& misc,
                                int capturedScaleIndex, int currentScaleIndex);

    float toPlot(float place) const { return MIDDLE + scale * (place - MIDDLE + shift); }
    float toTrace(float place) const { return MIDDLE + (place - MIDDLE) / scale - shift; }

    static constexpr float MIDDLE = 0.5f;

    float scale = 1; // about the middle
    float shift = 0; // before scaling
};
