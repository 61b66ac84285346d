#pragma once

#include "engine/math/Vec2.h"

#include <cstdint>

/// What a touch on a handle turns out to be when it ends. A drop is a drag that took its time.
enum class Gesture { TAP, FLICK_LEFT, FLICK_RIGHT, DROP };

Gesture classifyGesture(const engine::Vec2& start, const engine::Vec2& end, std::int64_t milliseconds,
                        int dpi);
