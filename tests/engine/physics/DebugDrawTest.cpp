/*
 * Draws a small physics scene under different debug-draw masks and checks single pixels for the
 * parts that each mask should show. The lambda sets the mask, steps the world once, then draws and
 * renders. The background colour taken from the first picture is the reference for the later ones.
 */
#include "engine/physics/AnchorJoints.h"
#include "tests/engine/physics/PhysicsFixture.h"
#include "tests/support/Canvas.h"

using namespace engine;

namespace {

TEST(DebugDrawTest, ShowsWhatTheMaskNames) {
    Canvas canvas(200, 100);
    Stage stage;
    stage.add(PhysicsBody::createEdgeSegment({0, 0}, {200, 0}), {0, 10});
    stage.add(PhysicsBody::createCircle(20), {30, 30});
    PhysicsBody* post = stage.add(PhysicsBody::createBox(Size(20, 20)), {100, 70});
    post->setDynamic(false);
    stage.world->addJoint(PhysicsJointDistance::construct(post, stage.addBall({170, 70}), {}, {}));
    const auto show = [&](int mask) {
        stage.world->setDebugDrawMask(mask);
        stage.run(1);
        canvas.draw(*stage.scene);
        canvas.render();
    };

    show(PhysicsWorld::DEBUGDRAW_ALL);
    const Color4B nothing = canvas.pixel(100, 40);
    // The ball of radius 20 at height 30 touches the ground line at (30, 10). The post's right
    // edge is at x = 100 + 10 = 110, and y = 76 keeps clear of the joint's line at y = 70.
    EXPECT_EQ(canvas.pixel(150, 10), Color4B(255, 0, 0, 255)) << "the ground";
    EXPECT_EQ(canvas.pixel(110, 76), Color4B(255, 0, 0, 255)) << "the outline of the post";
    EXPECT_EQ(canvas.pixel(135, 70), Color4B(0, 191, 0, 255)) << "the joint";
    EXPECT_EQ(canvas.pixel(30, 10), Color4B(0, 0, 255, 255)) << "the contact";
    EXPECT_GT(canvas.pixel(30, 30).r, nothing.r) << "the inside of the ball";

    show(PhysicsWorld::DEBUGDRAW_JOINT);
    EXPECT_EQ(canvas.pixel(30, 30), nothing);
    EXPECT_NE(canvas.pixel(135, 70), nothing);

    show(PhysicsWorld::DEBUGDRAW_NONE);
    EXPECT_EQ(canvas.pixel(135, 70), nothing);
}

} // namespace
