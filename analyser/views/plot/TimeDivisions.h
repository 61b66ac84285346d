#pragma once

#include <cstdint>

/// Into how many parts the time axis of a waterfall is divided, by tics and by labels. A range (in
/// milliseconds) between two of the display's scales is divided like the smaller one.
unsigned getTimeDivisions(std::int64_t displayTimeRange);
