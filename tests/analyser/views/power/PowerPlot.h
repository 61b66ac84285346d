#pragma once

#include "tests/analyser/views/ViewTest.h"

/// A power meter of -40 to 0 dBm and 240 samples across, on a plot with 10 points to the dB.
class PowerPlotTest : public ViewTest {
protected:
    using Misc = MiscellaneousSettingsAndInfo;

    static constexpr int SCALE_ROLLING = 0;
    static constexpr int SCALE_2MS = 8;
    static constexpr int SCALE_1MS = 9;

    PowerPlotTest() {
        info.setProduct(2);
        info.powerMinLevel = -40;
        info.powerMaxLevel = 0;
        state.setAccessoryInfo(info);
        state.commonSettings.spectrumMode = false;
        state.powerSettings.timeScaleIndex = SCALE_1MS;
        state.powerChannel.color = engine::Color3B::GREEN;
        state.referenceChannel.color = engine::Color3B::RED;
    }

    /// In the scene.
    engine::Vec2 at(float fraction, float level) const {
        return plot.origin + engine::Vec2(fraction * plot.size.width, (level + 40) * 10);
    }

    AccessoryInfo info;
};
