/*
 * Checks the points that a path search returns and how a corridor of polygons is mended after a
 * move. The path tests lay out a floor, ask for a way and compare the points, which come in steps
 * of about 0.5 units. The corridor test calls fixupCorridor() by itself, without mesh or scene.
 */
#include "engine/navmesh/PathSteering.h"
#include "tests/engine/navmesh/Terrain.h"

#include <random>

using namespace engine;
using namespace testing;

namespace {

using NavMeshPathTest = NavTest;

TEST_F(NavMeshPathTest, AppendsStepsFromTheStartToTheEnd) {
    std::vector<Vec3> points{Vec3::ZERO};
    mesh->findPath({1, 6, 2}, {2.2f, 4, 2}, points);
    EXPECT_THAT(points, ElementsAre(Vec3::ZERO, IsAt3D(1, 5, 2), IsAt3D(1.5f, 5, 2), IsAt3D(2, 5, 2),
                                    IsAt3D(2.2f, 5, 2)));
    EXPECT_THAT(path({1, 5, 2}, {-3, 5, 2}), IsEmpty());
    EXPECT_THAT(path({1, 10, 2}, {3, 5, 2}), IsEmpty());
}

TEST_F(NavMeshPathTest, StaysOnTheFloorAndRoundObstacles) {
    addObstacle(8, 12, 3);
    addObstacle(5, 4, 1.5f);
    run(10);
    std::mt19937 random(1);
    const auto anywhere = [&] { return Vec3(random() % 1600 / 100.0f, 5, random() % 2400 / 100.0f); };
    for (int i = 0; i < 300; ++i) {
        const Vec3 start = anywhere(), end = anywhere();
        if (!isWalkable(start.x, start.z) || !isWalkable(end.x, end.z))
            continue;
        const std::vector<Vec3> points = path(start, end);
        ASSERT_THAT(points.back(), IsNear3D(end.x, end.y, end.z, 0.02f));
        Vec3 previous = start;
        for (const Vec3& point : points) {
            ASSERT_NEAR(point.y, 5, 0.001);
            ASSERT_LT(point.distance(previous), 0.511f);
            // The hole's outline is simplified by up to 1.3 cells of 0.25, or 0.325 units, so it
            // may cut inside the circle: 3 - 0.325 = 2.675.
            ASSERT_GT(point.distance({8, 5, 12}), 2.6f);
            previous = point;
        }
    }
}

TEST_F(NavMeshPathTest, GoesStraightFromCornerToCorner) {
    // Leaves out the square from 1.5 to 2.5 in x and z. The straight line between the first two
    // places, x + z = 3.2, would cut its corner (1.5, 1.5), so the way bends there; both halves
    // are 0.45 long and need no step between.
    const auto hasFloor = [](float x, float z) { return std::max(std::abs(x - 2), std::abs(z - 2)) > 0.5f; };
    use({.tilesAcross = 2, .cells = 16, .hasFloor = hasFloor}, "none");
    EXPECT_THAT(path({1.3f, 5, 1.9f}, {1.9f, 5, 1.3f}),
                ElementsAre(IsAt3D(1.3f, 5, 1.9f), IsAt3D(1.5f, 5, 1.5f), IsAt3D(1.9f, 5, 1.3f)));
    // Along the edges of polygons.
    EXPECT_THAT(path({0.1f, 5, 1.7f}, {0.1f, 5, 0.1f}), SizeIs(5));
    // The way is 1.003 units long; the 0.003 beyond two steps gets no point of its own.
    EXPECT_THAT(path({3.998f, 5, 2.497f}, {4, 5, 3.5f}), SizeIs(3));
}

TEST_F(NavMeshPathTest, CrossesAConnection) {
    const auto start = IsAt3D(15, 5, 12);
    const auto end = IsAt3D(19, 5, 12);
    // On the way out the near end is the third point and comes twice; on the way back it is the
    // second and comes once.
    EXPECT_THAT(path({14.2f, 5, 12}, {19.8f, 5, 12}),
                ElementsAre(_, _, start, start, end, IsAt3D(19.5f, 5, 12), IsAt3D(19.8f, 5, 12)));
    EXPECT_THAT(path({19.3f, 5, 12}, {14.8f, 5, 12}), ElementsAre(_, end, start, IsAt3D(14.8f, 5, 12)));
}

TEST_F(NavMeshPathTest, EndsAsNearAsItGetsWithoutAConnection) {
    // No connection, one that leads only from 19 to 15, and one whose missing flags count as 0, so
    // that the search may not use it.
    for (const char* geometry : {"none", "c 19 5 12 15 5 12 0.6 0 5 1", "c 15 5 12 19 5 12 0.6 1"}) {
        use(Terrain(), geometry);
        EXPECT_NEAR(path({3, 5, 12}, {20, 5, 12}).back().x, 16, 0.001) << geometry;
    }
}

TEST_F(NavMeshPathTest, StopsAfter2048Points) {
    // Lanes along z, joined at alternate ends: a way of some 1,400 units.
    const auto serpentine = [](float x, float z) {
        const int lane = x / 4;
        return x - lane * 4 < 3 || (lane % 2 ? z < 3 : z > 77);
    };
    use({.tilesAcross = 5, .cells = 64, .hasFloor = serpentine}, "none");
    EXPECT_EQ(path({1, 5, 1}, {77, 5, 1}).size(), 2048u);
}

TEST(PathSteeringTest, TheCorridorBeginsWhereTheMoveEnded) {
    using Polygons = std::vector<dtPolyRef>;
    const struct {
        Polygons visited;
        Polygons expected;
    } cases[] = {{{1, 2, 3}, {3, 4}},
                 {{1, 2, 9}, {9, 2, 3, 4}},
                 {{1, 7, 8, 9}, {9, 8, 7, 1, 2}},
                 {{8, 9}, {1, 2, 3, 4}}};
    for (const auto& c : cases) {
        // Four polygons and a spare place. The corridor is joined to the visited polygons at the
        // last one they share: with 1, 2, 9 that is 2, so 9 goes in front of 2, 3, 4. A longer
        // result is cut to five, and with none in common the corridor stays as it is.
        Polygons corridor{1, 2, 3, 4, 0};
        corridor.resize(fixupCorridor(corridor.data(), 4, 5, c.visited.data(), c.visited.size()));
        EXPECT_EQ(corridor, c.expected);
    }
}

} // namespace
