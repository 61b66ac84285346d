/*
 * Sorts a finished touch by its duration and distance, testing for a tap first because a quick
 * touch would otherwise pass as a flick.
 */
#include "analyser/menus/bar/Gesture.h"

Gesture classifyGesture(const engine::Vec2& start, const engine::Vec2& end, std::int64_t milliseconds,
                        int dpi) {
    constexpr std::int64_t TAP_MILLISECONDS = 400;
    constexpr std::int64_t FLICK_MILLISECONDS = 200;
    constexpr float TAP_INCHES = 0.02f;

    if (milliseconds < TAP_MILLISECONDS && start.fuzzyEquals(end, dpi * TAP_INCHES))
        return Gesture::TAP;
    // Equal x counts as a flick to the left.
    if (milliseconds <= FLICK_MILLISECONDS)
        return start.x < end.x ? Gesture::FLICK_RIGHT : Gesture::FLICK_LEFT;
    return Gesture::DROP;
}
