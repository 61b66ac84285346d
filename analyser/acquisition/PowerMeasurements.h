#pragma once

#include <vector>

struct PowerMeasureData;

/// Measures a trace of samples in dBm like an oscilloscope. Does nothing without samples or a time between
/// them.
void setPowerMeasureDataFromData(PowerMeasureData* result, const std::vector<float>& samples,
                                 float secondsPerSample);
