/*
 * Checks that a touch keeps its start and previous position across updates, and that view and
 * world coordinates differ in the direction of y.
 */
#include "engine/events/Touch.h"

#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TouchTest, RemembersWhereItWas) {
    const HeadlessDirector director;
    Touch touch;
    touch.setTouchInfo(3, 10, 20, 0.5f, 1);
    EXPECT_EQ(touch.getPreviousLocationInView(), Vec2(10, 20));
    // The shorter call also resets the force from 0.5 to 0.
    touch.setTouchInfo(3, 15, 40);
    EXPECT_EQ(touch.getID(), 3);
    EXPECT_EQ(touch.getStartLocationInView(), Vec2(10, 20));
    EXPECT_EQ(touch.getPreviousLocationInView(), Vec2(10, 20));
    EXPECT_EQ(touch.getLocationInView(), Vec2(15, 40));
    EXPECT_EQ(touch.getCurrentForce(), 0);

    EXPECT_NEAR(touch.getLocation().y, HeadlessDirector::HEIGHT - 40, 0.01f);
    EXPECT_NEAR(touch.getDelta().x, 5, 0.01f);
    // In the view y grows downwards from 20 to 40, which is -20 in the world, where it grows
    // upwards.
    EXPECT_NEAR(touch.getDelta().y, -20, 0.01f);
}
