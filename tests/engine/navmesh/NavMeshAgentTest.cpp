/*
 * Runs navigation agents on a small terrain with a connection between two areas, frame by frame,
 * and checks where their nodes end up. The tests cover steering, pausing and stopping, crossings
 * that are held or broken off, and which side follows when node and agent disagree. The last ones
 * take things away during a callback or replace the mesh, since agents and obstacles have to
 * survive both. Thirty frames make one second.
 */
#include "tests/engine/navmesh/Terrain.h"

using namespace engine;

namespace {

struct NavMeshAgentTest : NavTest {
    // Returns an agent that is in the middle of a crossing, which it reaches by walking towards a
    // goal on the far side. The position is relative to the parent, the goal is in world space.
    // The loop gives up after 100 frames, and the expectation then reports it.
    NavMeshAgent* agentOnConnection(Node* parent = nullptr, const Vec3& position = {12, 5, 12}) {
        NavMeshAgent* agent = add(NavMeshAgent::create({}), position, parent);
        agent->move({22, 5, 12});
        for (int frame = 0; frame < 100 && !agent->isOnOffMeshLink(); ++frame)
            run(1);
        EXPECT_TRUE(agent->isOnOffMeshLink());
        return agent;
    }
};

TEST_F(NavMeshAgentTest, WalksRoundAnObstacleAndOverAConnection) {
    addObstacle(8, 12, 2);
    NavMeshAgent* agent = addAgent(2, 12.3f);
    agent->move({22, 5, 4});
    bool crossed = false;
    for (int frame = 0; frame < 400; ++frame) {
        run(1);
        crossed |= agent->isOnOffMeshLink();
        // Checked in every frame, because a path cut through the obstacle would still end at the
        // right place.
        ASSERT_GT(placeOf(agent).distance({8, 5, 12}), 1.7f);
    }
    EXPECT_TRUE(crossed);
    EXPECT_THAT(placeOf(agent), IsNear3D(22, 5, 4, 0.1f));
}

TEST_F(NavMeshAgentTest, TurnsItsNodeWhereItGoes) {
    for (const Vec3& way : {Vec3::UNIT_X, Vec3::UNIT_Z, -Vec3::UNIT_Z}) {
        NavMeshAgentParam param;
        param.updateFlags = 0; // dead straight
        NavMeshAgent* agent = add(NavMeshAgent::create(param), {4, 5, 4});
        agent->move(placeOf(agent) + way * 3.5f);
        run(15);
        const Mat4 transform = agent->getOwner()->getNodeToWorldTransform();
        // The third column of the matrix is the node's z axis, which has to point along the way;
        // the second shows that the node stays upright.
        EXPECT_THAT(Vec3(transform.m + 8), IsAt3D(way.x, way.y, way.z));
        EXPECT_THAT(Vec3(transform.m + 4), IsAt3D(0, 1, 0));
        // The next agent starts at the same spot and would be pushed aside by this one.
        agent->getOwner()->removeFromParent();
    }
}

TEST_F(NavMeshAgentTest, StopsResumesAndMovesAgain) {
    NavMeshAgent* agent = addAgent(2, 2);
    std::vector<float> times;
    const auto note = [&](NavMeshAgent*, float seconds) { times.push_back(seconds); };
    agent->setMaxSpeed(1);
    agent->move({2, 5, 22}, note);
    run(31);
    // The first call reports 0 seconds, so 31 frames make exactly one second.
    EXPECT_NEAR(times.back(), 1, 0.001);
    EXPECT_THAT(agent->getVelocity(), IsNear3D(0, 0, 1, 0.1f));

    agent->pause();
    const Vec3 pausedAt = placeOf(agent);
    run(30);
    EXPECT_EQ(placeOf(agent), pausedAt);
    // While paused, the agent neither moves nor calls back.
    EXPECT_EQ(times.size(), 31u);
    agent->resume();
    run(30);
    EXPECT_NEAR(placeOf(agent).z, pausedAt.z + 1, 0.1);

    agent->stop();
    run(1);
    agent->move({4, 5, 4}, note);
    run(241);
    EXPECT_THAT(placeOf(agent), IsNear3D(4, 5, 4, 0.1f));
    // A new move starts its clock again: 240 frames after the first are 8 seconds.
    EXPECT_NEAR(times.back(), 8, 0.001);
}

TEST_F(NavMeshAgentTest, OnlyItsCallerStopsIt) {
    NavMeshAgent* crossing = agentOnConnection();
    // Stopping in mid-crossing lets the agent land but drops the goal at x = 22.
    crossing->stop();
    NavMeshAgent* covered = addAgent(4, 4);
    covered->move({14, 5, 4});
    run(2);
    // The obstacle takes away the ground under the agent. That interrupts the walk without
    // cancelling the goal.
    NavMeshObstacle* obstacle = addObstacle(4, 4, 3.3f);
    run(20);
    obstacle->getOwner()->removeFromParent();
    run(200);
    EXPECT_LT(placeOf(crossing).x, 21) << "it stands where it has landed";
    EXPECT_EQ(crossing->getVelocity(), Vec3::ZERO);
    EXPECT_NEAR(placeOf(covered).x, 14, 0.2) << "it goes on when the ground is back";
}

TEST_F(NavMeshAgentTest, CanBeHeldOnAConnectionAndCarriedAcross) {
    Node* parent = Node::create();
    parent->setPosition3D({10, 5, 10});
    scene->addChild(parent);
    NavMeshAgent* agent = agentOnConnection(parent, {2, 0, 2});
    const OffMeshLinkData link = agent->getCurrentOffMeshLinkData();
    // Link ends are given in the space of the node's parent: with the parent at (10, 5, 10), this
    // is (15, 5, 12) in the world.
    EXPECT_THAT(link.startPosition, IsAt3D(5, 0, 2));
    EXPECT_THAT(link.endPosition, IsAt3D(9, 0, 2));

    agent->setAutoTraverseOffMeshLink(false);
    // A goal set during the crossing is kept until the crossing is over. In the parent's space it
    // is (10, 0, 10).
    agent->move({20, 5, 20});
    const Vec3 heldAt = placeOf(agent);
    run(60);
    EXPECT_EQ(placeOf(agent), heldAt);

    // The node has to be at the far end before the crossing is declared complete, as the agent
    // goes on from there.
    agent->getOwner()->setPosition3D(link.endPosition);
    agent->completeOffMeshLink();
    run(150);
    EXPECT_THAT(placeOf(agent), IsNear3D(10, 0, 10, 0.1f)) << "the move has waited";
    EXPECT_EQ(agent->getCurrentOffMeshLinkData().endPosition, Vec3::ZERO);
}

TEST_F(NavMeshAgentTest, LeavesNoCrossingBehindForTheNextAgent) {
    // Held keeps the node alive between leaving the scene and coming back. It returns with a fresh
    // place in the crowd, and an old crossing would drag it away from (2, 5, 2).
    const Held<Node> node(agentOnConnection()->getOwner());
    node->removeFromParent();
    node->setPosition3D({2, 5, 2});
    scene->addChild(node);
    run(30);
    EXPECT_THAT(node->getPosition3D(), IsAt3D(2, 5, 2));
}

TEST_F(NavMeshAgentTest, TheSyncFlagSaysWhoFollowsWhom) {
    NavMeshAgent* agent = addAgent(2, 2);
    agent->setSyncFlag(NavMeshAgent::SYNC_MESH_TO_NODE);
    agent->getOwner()->setPosition3D({3, 5, 3});
    run(1);
    // With this flag the agent's place is written to the node, so the move by hand is undone.
    EXPECT_THAT(placeOf(agent), IsAt3D(2, 5, 2));

    agent->setSyncFlag(NavMeshAgent::SYNC_NODE_TO_MESH);
    agent->move({6, 5, 2});
    run(10);
    EXPECT_THAT(placeOf(agent), IsAt3D(2, 5, 2));
    // The agent walks on in the crowd, but nothing carries its place over to the node.
    EXPECT_GT(agent->getCurrentVelocity().x, 1);
}

TEST_F(NavMeshAgentTest, SettingsThatTheCrowdDoesNotHaveCountAsTheFirst) {
    NavMeshAgentParam param;
    // The crowd has 8 avoidance settings and 16 filters, so these are the first numbers past the
    // end.
    param.obstacleAvoidanceType = 8;
    param.queryFilterType = 16;
    dtCrowdAgentParams converted;
    NavMeshAgent::convertTodtAgentParam(param, converted);
    EXPECT_EQ(converted.obstacleAvoidanceType, 0);
    EXPECT_EQ(converted.queryFilterType, 0);
}

TEST_F(NavMeshAgentTest, WaitsForAFreeSlot) {
    NavMeshAgent* first = addAgent(1, 1);
    // Together with the first agent this fills the crowd, twelve agents to a row.
    for (int i = 1; i < NavMesh::MAX_AGENTS; ++i)
        addAgent(1 + i % 12, 1 + i / 12);
    EXPECT_EQ(addAgent(1, 20)->getNavMesh(), nullptr);
    first->getOwner()->removeComponent(first);
    // A removed agent frees its slot at once. The frame after this runs with one agent still
    // outside the crowd.
    EXPECT_EQ(addAgent(1, 20)->getNavMesh(), mesh);
    run(1);
}

TEST_F(NavMeshAgentTest, TheMoveCallbackMayRemoveAnything) {
    const std::pair<const char*, std::function<void(NavMeshAgent*)>> cases[] = {
        {"itself",
         [](NavMeshAgent* agent) {
             // A new move replaces the callback that is running at this moment.
             agent->move({3, 5, 3});
         }},
        {"its node", [](NavMeshAgent* agent) { agent->getOwner()->removeFromParent(); }},
        {"its component", [](NavMeshAgent* agent) { agent->getOwner()->removeComponent(agent); }},
        {"all nodes", [this](NavMeshAgent*) { scene->removeAllChildren(); }},
        {"the mesh", [this](NavMeshAgent*) { scene->setNavMesh(nullptr); }},
    };
    for (const auto& [what, remove] : cases) {
        std::string called;
        addAgent(2, 2)->move({9, 5, 9}, [&, name = std::string(what)](NavMeshAgent* agent, float) {
            remove(agent);
            // The name lives inside the callback, so reading it here needs the callback to survive
            // what was just removed. It also shows that the callback ran once in three frames.
            called += name;
        });
        addAgent(4, 4);
        addObstacle(6, 6, 1);
        run(3);
        EXPECT_EQ(called, what);
    }
}

TEST_F(NavMeshAgentTest, OutlivesItsMesh) {
    NavMeshAgent* agent = agentOnConnection();
    NavMeshObstacle* obstacle = addObstacle(6, 6, 1);
    // This replaces the mesh in the middle of a crossing. Agent and obstacle must drop their ties
    // to the old one, and the sync calls below must cope with having none.
    use(Terrain());
    EXPECT_EQ(agent->getVelocity(), Vec3::ZERO);
    EXPECT_EQ(obstacle->getObstacleRef(), NavMeshObstacle::NO_REFERENCE);
    agent->syncToNode();
    obstacle->syncToObstacle();

    // Leaving and entering again registers both with the new mesh: the agent walks and the
    // obstacle blocks the ground.
    scene->onExit();
    scene->onEnter();
    agent->move({12, 5, 4});
    run(150);
    EXPECT_THAT(placeOf(agent), IsNear3D(12, 5, 4, 0.1f));
    EXPECT_FALSE(isWalkable(6, 6));
}

} // namespace
