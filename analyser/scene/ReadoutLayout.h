#pragma once

#include "analyser/scene/Readouts.h"
#include "engine/math/Vec2.h"

#include <array>
#include <optional>

struct StoredState;

/// Where the readouts stand in their strip. All lengths are in points.
struct ReadoutLayout {
    /// The centre of each readout that is shown.
    using Places = std::array<std::optional<engine::Vec2>, READOUT_COUNT>;

    Places place(const StoredState& settings) const;

    engine::Size strip;
    float handleWidth = 0; // at the right end, where the bar's handle stands

    // The room that each kind of text needs at most
    float amplitudeScaleWidth = 0;
    float timeScaleWidth = 0;
    float triggerStatusWidth = 0;
    float atTimeWidth = 0;
    float deltaTimeWidth = 0;
    float atAmplitudeWidth = 0;
    float deltaAmplitudeWidth = 0;
};
