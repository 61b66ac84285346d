#pragma once

#include "analyser/state/Settings.h"

#include <string>

/// False for an empty slot, and for a stored value that names no kind.
bool isMeasurement(PowerSettings::MeasureType kind);

std::string getMeasurementName(PowerSettings::MeasureType kind);
/// value is as acquired, that is without the attenuation; NaN when there is none.
std::string getMeasurementText(PowerSettings::MeasureType kind, float value, float attenuation,
                               CommonSettings::Units units);
