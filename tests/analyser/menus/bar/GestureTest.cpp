#include "analyser/menus/bar/Gesture.h"

#include <gtest/gtest.h>

TEST(GestureTest, TellsTapsFlicksAndDropsApart) {
    constexpr int DPI = 100; // a tap may stray by 2 points
    const struct {
        engine::Vec2 moved;
        int milliseconds;
        Gesture gesture;
    } cases[] = {
        {{0, 0}, 399, Gesture::TAP},         {{2, -2}, 100, Gesture::TAP},
        {{0, 0}, 400, Gesture::DROP},        {{3, 0}, 200, Gesture::FLICK_RIGHT},
        {{-3, 0}, 200, Gesture::FLICK_LEFT}, {{0, 3}, 100, Gesture::FLICK_LEFT},
        {{300, 0}, 201, Gesture::DROP},
    };
    for (const auto& [moved, milliseconds, gesture] : cases) {
        const engine::Vec2 start(50, 30);
        EXPECT_EQ(classifyGesture(start, start + moved, milliseconds, DPI), gesture)
            << moved.x << ", " << moved.y << " in " << milliseconds;
    }
}
