/*
 * Renders debug lines to a small canvas and reads single pixels back. One test draws through a
 * world and its switch, the other feeds a Physics3DDebugDrawer directly and checks depth, the
 * renderer's state and that lines last for one frame.
 */
#include "engine/physics3d/Physics3DDebugDrawer.h"
#include "engine/director/Director.h"
#include "engine/renderer/Renderer.h"
#include "tests/engine/physics3d/Stage3D.h"
#include "tests/support/Canvas.h"

using namespace engine;

namespace {

constexpr int SIZE = 40;
const Color4B NOTHING(0, 0, 0, 0);

struct Physics3DDebugDrawerTest : testing::Test {
    Physics3DDebugDrawerTest() {
        // Whole coordinates lie in the middle of pixels.
        Mat4 projection;
        // Depth runs from -10 to 10, and a greater z lies nearer to the viewer.
        Mat4::createOrthographicOffCenter(-0.5f, SIZE - 0.5f, -0.5f, SIZE - 0.5f, -10, 10, &projection);
        Director::getInstance()->loadMatrix(PROJECTION_STACK, projection);
    }

    Canvas canvas{SIZE, SIZE};
};

TEST_F(Physics3DDebugDrawerTest, TheWorldShowsItsObjectsWhileEnabled) {
    Stage3D stage;
    stage.add(makeBody(boxShape({10, 5, 1}), 1), {20, 20, 0});
    // Going back and forth shows that switching off also stops lines that were drawn before.
    for (const bool enabled : {false, true, false, true}) {
        stage.world->setDebugDrawEnable(enabled);
        EXPECT_EQ(stage.world->isDebugDrawEnabled(), enabled);
        stage.world->debugDraw(&canvas.renderer());
        canvas.render();
        // The box reaches from 10 to 30 across and from 15 to 25 up. The first two pixels lie on
        // its top and right edges, and the third is inside, where an outline leaves nothing.
        EXPECT_EQ(canvas.pixel(15, 25), enabled ? Color4B::WHITE : NOTHING);
        EXPECT_EQ(canvas.pixel(30, 17), enabled ? Color4B::WHITE : NOTHING);
        EXPECT_EQ(canvas.pixel(15, 22), NOTHING);
    }
}

TEST_F(Physics3DDebugDrawerTest, DrawsTheLinesOfThisFrameAgainstTheDepth) {
    Physics3DDebugDrawer drawer;
    // Lines are cleared only after rendering, so each call shows what was added since the last
    // one. The statistics start at zero for the same reason.
    const auto show = [&] {
        canvas.renderer().clearDrawStats();
        drawer.draw(&canvas.renderer());
        canvas.render();
        drawer.clear();
    };
    drawer.drawLine({0, 5, 0}, {SIZE, 5, 0}, {1, 0, 0});
    show();
    EXPECT_EQ(canvas.pixel(20, 5), Color4B::RED);

    // The drawer has to test depth even though the renderer has it turned off, and must leave it
    // off afterwards.
    canvas.renderer().setDepthTest(false);
    canvas.renderer().setDepthWrite(true);
    drawer.drawLine({0, 10, 1}, {SIZE, 10, 1}, {0, 1, 0});
    // Gives a blue line straight up from {20, 0} at z = -1. It is added after the green one at z =
    // 1, so without a depth test it would cover the crossing at {20, 10}.
    drawer.drawContactPoint({20, 0, -1}, {0, 1, 0}, SIZE, 0, {0, 0, 1});
    show();
    canvas.renderer().setDepthWrite(false);
    EXPECT_EQ(canvas.pixel(10, 5), NOTHING);
    EXPECT_EQ(canvas.pixel(20, 30), Color4B::BLUE);
    EXPECT_EQ(canvas.pixel(20, 10), Color4B::GREEN) << "the nearer line wins";
    EXPECT_FALSE(canvas.renderer().getDepthTest());

    drawer.drawLine({0, 5, 0}, {SIZE, 5, 0}, {1, 0, 0});
    show();
    EXPECT_EQ(canvas.pixel(20, 30), NOTHING);
    // One line has two vertices; lines left from earlier frames would add more.
    EXPECT_EQ(canvas.renderer().getDrawnVertices(), 2);
}

} // namespace
