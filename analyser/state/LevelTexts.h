#pragma once

#include "analyser/state/AppState.h"

#include <string>

// All take the level in dBm, whatever the units that it is shown in.

inline float toWatts(float dBm) {
    return AppState::dBm2mW(dBm) * 0.001f;
}

/// With two decimals and the unit.
inline std::string getLevelText(float dBm, CommonSettings::Units units) {
    return units == CommonSettings::UNITS_DBM
               ? AppState::getStringFromFloatWithPrecision(dBm, 2) + "dBm"
               : AppState::getStringWithEngrUnitsFromFloatWithPrecision(toWatts(dBm), 2) + "W";
}
