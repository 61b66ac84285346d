/*
 * Checks what the mesh and its pen paint by rendering into a small canvas and reading pixels back.
 * The fixture sets a projection under which places on the floor map straight to pixels. One test
 * draws a whole stage, the other feeds the pen hand-made triangles. Pixels are read after
 * canvas.render(), which works off the queued commands.
 */
#include "engine/renderer/Renderer.h"
#include "tests/engine/navmesh/Terrain.h"
#include "tests/support/Canvas.h"

using namespace engine;

namespace {

constexpr int SIZE = 96;
const Color4B NOTHING(0, 0, 0, 0);

/// Looks down on the terrain: x to the right, z upwards, four pixels to the unit.
struct NavMeshDebugDrawTest : testing::Test {
    NavMeshDebugDrawTest() {
        Mat4 projection;
        Mat4::createOrthographicOffCenter(0, 24, 0, 24, -20, 20, &projection);
        // Swaps y and z, so that height becomes depth: a higher surface is nearer to the eye and
        // hides a lower one. Heights from -20 to 20 fit between the planes.
        const Mat4 fromAbove(1, 0, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 1);
        Director::getInstance()->loadMatrix(PROJECTION_STACK, projection * fromAbove);
    }

    Color4B at(float x, float z) const { return canvas.pixel(x * 4, z * 4); }

    /// Round the place (x, 2).
    static void triangle(NavMeshDebugDraw& pen, float x, float height, unsigned int color) {
        // With corners at z = 0 and z = 6 the centroid is (x, 2), well away from the edges.
        pen.vertex(x - 2, height, 0, color);
        pen.vertex(x + 2, height, 0, color);
        pen.vertex(x, height, 6, color);
    }

    // The renderer below is taken from the canvas, so the canvas has to be declared first.
    Canvas canvas{SIZE, SIZE};
    Renderer& renderer = canvas.renderer();
};

TEST_F(NavMeshDebugDrawTest, ShowsFloorObstaclesAgentsAndConnections) {
    NavStage stage;
    stage.use(Terrain(), "c 15 5 12.125 19 5 12.125 0.6 1 5 1");
    stage.addObstacle(4, 4, 2);
    stage.add(NavMeshAgent::create({.radius = 1.5f}), {12, 5, 20});
    stage.run(2);
    stage.mesh->debugDraw(&renderer);
    canvas.render();
    EXPECT_EQ(at(11, 5), NOTHING) << "until it is switched on";

    stage.mesh->setDebugDrawEnable(true);
    stage.mesh->debugDraw(&renderer);
    canvas.render();
    const Color4B floor = at(11, 5);
    EXPECT_GT(floor.b, floor.r + 30);
    EXPECT_EQ(at(17, 5), NOTHING) << "the gap";
    EXPECT_GT(at(4.5f, 4.5f).r, at(4.5f, 4.5f).b + 100) << "the obstacle";
    EXPECT_GT(at(12.5f, 20.2f).r, floor.r + 60) << "the agent";
    EXPECT_GT(at(17, 12.125f).r, at(17, 12.125f).g + 60) << "the connection";
}

TEST_F(NavMeshDebugDrawTest, DrawsBatchesInOrderWithTheirDepthMasks) {
    const unsigned int red = duRGBA(255, 0, 0, 255);
    const unsigned int green = duRGBA(0, 255, 0, 255);
    NavMeshDebugDraw pen;
    const auto batch = [&](duDebugDrawPrimitives kind, bool depthMask, float x, float height,
                           unsigned int color) {
        pen.depthMask(depthMask);
        pen.begin(kind);
        pen.begin(DU_DRAW_LINES); // is ignored
        triangle(pen, x, height, color);
        pen.end();
    };
    pen.begin(DU_DRAW_POINTS);
    for (int i = 0; i < 70000; ++i) // more than 16 bits number
        pen.vertex(0, 0, 0, red);
    pen.end();
    // Both pairs draw red at height 2, then green at height 1. At x = 3 red leaves its depth
    // behind and green fails against it; at x = 9 red wrote no depth, so the later green wins.
    batch(DU_DRAW_TRIS, true, 3, 2, red);
    batch(DU_DRAW_TRIS, true, 3, 1, green);
    batch(DU_DRAW_TRIS, false, 9, 2, red);
    batch(DU_DRAW_TRIS, true, 9, 1, green);
    batch(DU_DRAW_QUADS, true, 15, 1, green);
    triangle(pen, 21, 1, green);

    const auto state = [&] {
        return std::tuple(renderer.getDepthTest(), renderer.getDepthWrite(), renderer.getCullMode());
    };
    std::vector<decltype(state())> states;
    CallbackCommand probe;
    probe.func = [&] { states.push_back(state()); };
    probe.init(0, Mat4::IDENTITY, Node::FLAGS_RENDER_AS_3D);
    renderer.clearDrawStats();
    // The same probe is queued before and after the pen, so equal entries mean that the pen's
    // commands leave depth and culling as they found them.
    renderer.addCommand(&probe);
    pen.draw(&renderer);
    renderer.addCommand(&probe);
    canvas.render();

    EXPECT_EQ(at(3, 2), Color4B::RED) << "hides what lies below it";
    EXPECT_EQ(at(9, 2), Color4B::GREEN) << "is painted over";
    EXPECT_EQ(at(15, 2), NOTHING) << "quads";
    EXPECT_EQ(at(21, 2), NOTHING) << "outside a batch";
    // Four triangle batches of 3 vertices; the points, the quads and the stray triangle add
    // nothing.
    EXPECT_EQ(renderer.getDrawnVertices(), 12);
    ASSERT_EQ(states.size(), 2u);
    EXPECT_EQ(states[0], states[1]);
}

} // namespace
