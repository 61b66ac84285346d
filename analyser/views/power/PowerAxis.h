#pragma once

#include "analyser/state/AccessoryInfo.h"
#include "analyser/views/plot/LevelAxis.h"

/// The levels of the power plot, without the attenuation. Not usable in a plot that has no area.
inline LevelAxis getPowerAxis(const AccessoryInfo& info, const engine::Size& plot) {
    return {info.powerMinLevel, info.powerMaxLevel, isUsableSize(plot) ? plot.height : 0};
}
