#pragma once

#include <algorithm>

/// Between a slider's percent and its setting, in single precision.
struct SliderScale {
    float getValue(int percent) const {
        return std::clamp(valuePerPercent * static_cast<float>(percent) + lowest, lowest, highest);
    }
    /// Cut toward zero, so a value can come back a step lower.
    int getPercent(float value) const {
        const float percent = (value - lowest) * percentPerValue;
        return percent > 0.0f ? static_cast<int>(std::min(percent, 100.0f)) : 0;
    }

    float lowest;
    float highest;
    float valuePerPercent;
    float percentPerValue;
};
