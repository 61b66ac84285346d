/*
 * Checks that obstacles cut holes into the mesh and that the holes keep up with their nodes. The
 * tests change nodes or components, run frames so that the change reaches the mesh, and then look
 * at chosen places or at the obstacle itself. Two of them strain the limits on requests and slots.
 */
#include "tests/engine/navmesh/Terrain.h"

using namespace engine;

namespace {

using NavMeshObstacleTest = NavTest;

TEST_F(NavMeshObstacleTest, TheHoleFollowsTheNode) {
    NavMeshObstacle* obstacle = addObstacle(4, 4, 1);
    run(2);
    EXPECT_FALSE(isWalkable(4, 4));
    EXPECT_TRUE(isWalkable(6, 4));

    // From x = 4 a radius of 2.5 reaches to 6.5 and takes in x = 6, which radius 1 left free.
    obstacle->setRadius(2.5f);
    run(2);
    EXPECT_FALSE(isWalkable(6, 4));

    obstacle->getOwner()->setPositionX(12);
    run(3);
    EXPECT_TRUE(isWalkable(4, 4));
    EXPECT_FALSE(isWalkable(12, 4));

    // Now the mesh leads, so the node moved to x = 4 is put back to 12, where the hole is.
    obstacle->setSyncFlag(NavMeshObstacle::SYNC_MESH_TO_NODE);
    obstacle->getOwner()->setPositionX(4);
    run(2);
    EXPECT_THAT(placeOf(obstacle), IsAt3D(12, 5, 4));

    obstacle->getOwner()->removeComponent(obstacle);
    run(2);
    EXPECT_TRUE(isWalkable(12, 4));
}

TEST_F(NavMeshObstacleTest, OneAtRestIsCutOutOnce) {
    Node* parent = Node::create();
    // Turned and scaled, the parent gives the obstacle an uneven world position. Rounding must not
    // pass for movement, since an obstacle cut out anew would get another reference.
    parent->setPosition3D({7.3f, 5, 9.1f});
    parent->setRotationQuat({Vec3::UNIT_Y, 0.7f});
    parent->setScale(1.3f);
    scene->addChild(parent);
    const NavMeshObstacle* obstacle = add(NavMeshObstacle::create(1, 2), {1.7f, 0, 0.9f}, parent);
    const dtObstacleRef first = obstacle->getObstacleRef();
    run(10);
    EXPECT_NE(first, NavMeshObstacle::NO_REFERENCE);
    EXPECT_EQ(obstacle->getObstacleRef(), first);
}

TEST_F(NavMeshObstacleTest, MoreChangesThanTheTileCacheTakesAreCaughtUpOn) {
    constexpr int COUNT = 100;
    use({.tilesAcross = 12, .cells = 16, .maxObstacles = COUNT, .hasFloor = [](float, float) {
             return true;
         }});
    // Tiles are 4 units wide, so an obstacle on the edge needs two of them rebuilt. Number 57
    // stands at x = 3 + 7 * 4 = 31, z = 4 + 5 * 4 = 24.
    const auto x = [](int i) { return 3.0f + i % 10 * 4; };
    const auto z = [](int i) { return 4.0f + i / 10 * 4; }; // on the edge between two tiles
    const auto holes = [&](float shift) {
        run(600);
        int count = 0;
        for (int i = 0; i < COUNT; ++i)
            count += !isWalkable(x(i) + shift, z(i) - 0.2f) && !isWalkable(x(i) + shift, z(i) + 0.2f);
        return count;
    };
    std::vector<Node*> nodes;
    for (int i = 0; i < COUNT; ++i)
        nodes.push_back(addObstacle(x(i), z(i), 0.7f)->getOwner());
    EXPECT_EQ(addObstacle(1, 1, 1)->getNavMesh(), nullptr) << "no slot is left";
    EXPECT_EQ(holes(0), COUNT);

    for (Node* node : nodes)
        node->setPositionX(node->getPositionX() + 2);
    EXPECT_EQ(holes(2), COUNT);
    EXPECT_EQ(holes(0), 0);

    scene->removeAllChildren();
    EXPECT_EQ(holes(2), 0);
}

TEST_F(NavMeshObstacleTest, ComesBackFromBesideTheMesh) {
    use({.maxObstacles = 4});
    Node* node = addObstacle(-30, 4, 1)->getOwner();
    while (node->getPositionX() < 4) {
        // That makes 34 moves with 4 slots, so slots have to be given back on the way.
        node->setPositionX(node->getPositionX() + 1);
        run(1);
    }
    run(10);
    EXPECT_FALSE(isWalkable(4, 4));
    EXPECT_TRUE(isWalkable(1, 4));
}

} // namespace
