/*
 * Checks how a Physics3DComponent keeps a node and a physics object together. The tests put an
 * object on a node with the fixture's add, let frames pass with run, and compare where the node
 * and the object end up. They cover transforms of parents, a fixed offset, the sync flags and the
 * order of synchronisation. Others follow the object as its node leaves a scene, changes scenes or
 * is given another object.
 */
#include "tests/engine/physics3d/Stage3D.h"

#include <numbers>

using namespace engine;
using namespace testing;

namespace {

struct Physics3DComponentTest : Test, Stage3D {};

// The matrix is stored by columns, so its translation starts at element 12.
Vec3 inWorld(const Node* node) {
    return Vec3(node->getNodeToWorldTransform().m + 12);
}

TEST_F(Physics3DComponentTest, CarriesItsNodeUnderAMovedTurnedAndScaledParent) {
    addGround();
    Node* parent = Node::create();
    parent->setPosition3D({5, 1, 0});
    parent->setRotationQuat({Vec3::UNIT_Y, std::numbers::pi_v<float> / 2});
    parent->setScale(2);
    scene->addChild(parent);
    Physics3DRigidBody* box = makeBody(boxShape({0.5f, 0.5f, 0.5f}), 1);
    Node* node = add(box, {1, 1, 0}, parent);
    node->setScale(3);
    // The parent's scale makes {1, 1, 0} into {2, 2, 0}, its quarter turn about Y makes that {0,
    // 2, -2}, and its position {5, 1, 0} brings it to {5, 3, -2}.
    EXPECT_THAT(positionOf(box), IsAt3D(5, 3, -2));

    run(180);
    // The box rests at its own half height of 0.5, so neither the node's scale of 3 nor the
    // parent's 2 has enlarged the shape.
    EXPECT_THAT(inWorld(node), IsNear3D(5, 0.5f, -2, 0.05f));
    // The first column is the direction of the box's X axis. A quarter turn about Y points it
    // along -Z, and its length of 1 shows that no scale got in.
    EXPECT_THAT(Vec3(box->getWorldTransform().m), IsNear3D(0, 0, -1, 0.05f)) << "turned, and not scaled";
    // The parent's turn has to be taken out again when the object's transform is written back,
    // which leaves the node unturned in its parent.
    EXPECT_NEAR(node->getRotationQuat().w, 1, 0.001);
    EXPECT_EQ(node->getScale(), 3);
}

TEST_F(Physics3DComponentTest, KeepsTheOffsetBetweenNodeAndObject) {
    addGround();
    Physics3DRigidBody* ball = makeBall();
    const Node* node = add(ball, {0, 4, 0});
    componentOf(node)->setTransformInPhysics({0, 1, 0}, {Vec3::UNIT_X, 1});
    run(120);
    // The offset is the node's place as seen from the ball. The node starts unturned, so the ball
    // is turned by -1 about X, and one unit up in its frame is {0, cos 1, -sin 1}. The ball thus
    // lies at z = sin 1, about 0.84, and the node at z = 0 and a height of 0.5 + 0.54 = 1.04.
    EXPECT_THAT(positionOf(ball), IsNear3D(0, 0.5f, std::sin(1.0f), 0.05f));
    EXPECT_NEAR(node->getPosition3D().distance(positionOf(ball)), 1, 0.001);
    EXPECT_THAT(node->getPosition3D(), IsNear3D(0, 0.5f + std::cos(1.0f), 0, 0.05f));
}

TEST_F(Physics3DComponentTest, TheSyncFlagSaysWhoFollowsWhom) {
    const struct {
        Physics3DComponent::PhysicsSyncFlag flag;
        float objectX;
        float nodeX;
    } cases[] = {{Physics3DComponent::SYNC_NONE, 1, 10},
                 {Physics3DComponent::SYNC_NODE_TO_PHYSICS, 11, 10},
                 {Physics3DComponent::SYNC_PHYSICS_TO_NODE, 1, 1},
                 {Physics3DComponent::SYNC_BOTH, 11, 11}};
    for (const auto& c : cases) {
        Physics3DRigidBody* ball = makeBall();
        Node* node = add(ball, {});
        componentOf(node)->setSyncFlag(c.flag);
        // One frame at this speed moves the object by 1. It ends at 11 if it first took over the
        // node's 10, and at 1 if it did not; the node gives up its 10 only where the object is
        // written back to it after the step.
        ball->setLinearVelocity({60, 0, 0});
        node->setPositionX(10);
        run(1);
        EXPECT_NEAR(positionOf(ball).x, c.objectX, 0.001) << c.flag;
        EXPECT_NEAR(node->getPositionX(), c.nodeX, 0.001) << c.flag;
        // The next ball starts at the same place and would collide with this one.
        node->removeFromParent();
    }
}

TEST_F(Physics3DComponentTest, ChildrenSynchroniseBeforeTheirParents) {
    struct Logging : Node {
        // Notes the name instead of moving the node, so the log shows the order in which the
        // component writes positions.
        void setPosition3D(const Vec3&) override { log->push_back(getName()); }
        std::vector<std::string>* log;
    };
    std::vector<std::string> log;
    const auto addLogging = [&](const char* name, Node* parent) {
        auto* node = finishCreate(new Logging, true);
        node->log = &log;
        node->setName(name);
        node->addComponent(Physics3DComponent::create(makeTrigger()));
        parent->addChild(node);
        return node;
    };
    Node* child = addLogging("child", addLogging("parent", scene));
    addLogging("unrelated", scene);
    addLogging("grandchild", child);
    world->stepSimulate(0);
    // The nodes were added as parent, child, unrelated, grandchild. Neither that order nor its
    // reverse gives this list, and each node is written once.
    EXPECT_THAT(log, ElementsAre("unrelated", "grandchild", "child", "parent"));
}

TEST_F(Physics3DComponentTest, ComesBackAsItLeft) {
    const Node* falling = add(makeBall(), {0, 0, 0});
    const Node* disabled = add(makeBall(), {5, 0, 0});
    // Disabled before the scene is left, so entering again must bring back the falling ball and
    // leave this one out until it is enabled.
    componentOf(disabled)->setEnabled(false);
    scene->onExit();
    EXPECT_TRUE(world->getPhysicsObjects().empty());

    scene->onEnter();
    run(30);
    // Half a second of free fall is about 1.2 units.
    EXPECT_LT(falling->getPositionY(), -1);
    EXPECT_EQ(disabled->getPositionY(), 0);
    componentOf(disabled)->setEnabled(true);
    run(30);
    EXPECT_LT(disabled->getPositionY(), -1);
}

TEST_F(Physics3DComponentTest, MovesToTheWorldOfAnotherScene) {
    Physics3DRigidBody* ball = makeBall();
    // Keeps the node, and with it the ball, alive between the two scenes, when no parent holds it.
    const Held<Node> node(add(ball, {}));
    Stage3D other;
    node->removeFromParent();
    other.scene->addChild(node);
    EXPECT_TRUE(world->getPhysicsObjects().empty());
    EXPECT_TRUE(ball->isIn(other.world));
}

TEST_F(Physics3DComponentTest, AnotherObjectTakesThePlaceOfTheFirst) {
    // Held because the component lets go of it, and the test still asks it about its world
    // afterwards.
    const Held<Physics3DRigidBody> first(makeBall());
    Node* node = add(first, {0, 10, 0});
    run(5);
    Physics3DRigidBody* second = makeBall();
    componentOf(node)->setPhysics3DObject(second);
    run(60);
    EXPECT_FALSE(first->isIn(world));
    // The first five frames take the node down by a small fraction of a unit, so it gets below 8
    // only if the second ball carries it on.
    EXPECT_LT(node->getPositionY(), 8);
    EXPECT_NEAR(node->getPositionY(), positionOf(second).y, 0.001);
}

TEST_F(Physics3DComponentTest, ANodeScaledToNothingFallsAllTheSame) {
    addGround();
    Node* node = add(makeBall(), {0, 2, 0});
    // A scale of 0 gives the node a matrix that cannot be inverted and from which no rotation can
    // be read.
    node->setScale(0);
    run(120);
    EXPECT_THAT(node->getPosition3D(), IsNear3D(0, 0.5f, 0, 0.02f));
}

} // namespace
