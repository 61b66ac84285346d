/*
 * Checks how a physics body's mass, motion, rest and membership of a world follow from its shapes,
 * its node and the stepped simulation. Most tests put a body on a node in the fixture's running
 * scene, step it by frames of 1/60 second and compare the outcome with values worked out by hand.
 * Node and body must agree in both directions: moving a node reaches the body with the next step,
 * and the body's motion is written back to the node, through whatever transform the parent has.
 */
#include "tests/engine/physics/PhysicsFixture.h"

using namespace engine;

namespace {

using PhysicsBodyTest = PhysicsFixture;

TEST_F(PhysicsBodyTest, FallsAndComesToRestOnTheGroundWithItsNode) {
    addGround();
    PhysicsBody* ball = addBall({30, 200});
    run(60);
    // Sixty frames make one second, so a gravity of 98 gives a speed of 98 and a fall of about 49,
    // from 200 to 151. The tolerance of 1 takes up the error of stepping.
    EXPECT_THAT(ball->getVelocity(), IsAt(0, -98));
    EXPECT_THAT(placeOf(ball), IsNear(30, 151, 1));
    run(180);
    EXPECT_THAT(placeOf(ball), IsNear(30, RADIUS, 0.2f));
    EXPECT_THAT(ball->getVelocity(), IsAt(0, 0));
}

TEST_F(PhysicsBodyTest, MassFollowsTheShapesUnlessItWasSet) {
    PhysicsBody* body = PhysicsBody::create();
    PhysicsShape* box = body->addShape(PhysicsShapeBox::create(Size(5, 1), CLAY));
    // Adding a shape that the body already has must change nothing; counted twice, the box would
    // give a mass of 10.
    body->addShape(box);
    EXPECT_EQ(cpBodyGetMass(body->getCPBody()), 5);
    EXPECT_EQ(cpBodyGetMoment(body->getCPBody()), box->getMoment());
    body->addShape(PhysicsShapeBox::create(Size(1, 2), CLAY))->setTag(7);
    box->setDensity(2);
    // The box now weighs 5 * 2 = 10 and the second shape 1 * 2 = 2. Removing the latter leaves 10,
    // and doubling the width makes it 20.
    EXPECT_EQ(body->getMass(), 12);
    body->removeShape(7);
    body->setScale(2, 1);
    EXPECT_EQ(body->getMass(), 20);
    EXPECT_EQ(body->getDensity(), 2);
    body->removeAllShapes();
    // Without shapes the mass falls back to the default of 1, not to 0.
    EXPECT_EQ(body->getMass(), 1);

    body->addShape(box);
    body->setMass(3);
    // A mass of 0 is refused. The 3 set before it is kept, and from then on scaling the shapes no
    // longer changes it.
    body->setMass(0);
    body->setScale(5, 5);
    EXPECT_EQ(body->getMass(), 3);

    PhysicsBody* balls = PhysicsBody::create();
    // Adding and then subtracting these areas as floats need not end at exactly zero, so an
    // emptied body has to reset its totals.
    for (const float radius : {23.0f, 26.0f, 7.0f})
        balls->addShape(PhysicsShapeCircle::create(radius, CLAY));
    balls->removeAllShapes();
    EXPECT_EQ(balls->getMass(), 1) << "and not what rounding leaves";
    EXPECT_EQ(balls->getArea(), 0);

    PhysicsBody* edge = PhysicsBody::createEdgeSegment({0, 0}, {1, 0});
    edge->removeAllShapes();
    // A body made as an edge stays static with infinite mass even when no edge is left.
    EXPECT_EQ(edge->getMass(), PHYSICS_INFINITY);
    EXPECT_FALSE(edge->isDynamic());
}

TEST_F(PhysicsBodyTest, NoMassOrMomentStopsTheSimulation) {
    // The mass of 0 and the moments of -1 and 0 are all refused, which leaves the default moment
    // of 200 and a body that falls normally.
    PhysicsBody* nothing = add(PhysicsBody::create(0, -1), {0, 0});
    nothing->setMoment(0);
    PhysicsBody* everything = add(PhysicsBody::create(PHYSICS_INFINITY), {0, 0});
    // Adding to an infinite mass must leave it at exactly PHYSICS_INFINITY.
    everything->addMass(PHYSICS_INFINITY / 2);
    run(60);
    EXPECT_EQ(nothing->getMoment(), 200);
    EXPECT_EQ(everything->getMass(), PHYSICS_INFINITY);
    EXPECT_THAT(nothing->getVelocity(), IsAt(0, -98));
}

TEST_F(PhysicsBodyTest, AnswersToForcesWithinItsLimits) {
    PhysicsBody* body = add(PhysicsBody::create(2, 4), {0, 0});
    body->setGravityEnable(false);
    body->applyForce({120, 0});
    body->applyTorque(240);
    // A force acts for one step only: 120 / 2 / 60 = 1, and the torque gives 240 / 4 / 60 = 1. If
    // they lasted, the second frame would double both.
    run(2);
    EXPECT_THAT(body->getVelocity(), IsAt(1, 0));
    EXPECT_FLOAT_EQ(body->getAngularVelocity(), 1);

    body->setVelocity({30, 40});
    body->setVelocityLimit(5);
    body->setAngularVelocityLimit(0.5f);
    run(1);
    // The limit shortens the velocity and keeps its direction: (30, 40) has length 50, so a limit
    // of 5 leaves a tenth of it.
    EXPECT_THAT(body->getVelocity(), IsAt(3, 4));
    EXPECT_FLOAT_EQ(body->getAngularVelocity(), 0.5f);

    body->setLinearDamping(30);
    // One step of damping takes away 30 / 60, half of the speed. For the rotation 1000 / 60 is
    // more than the whole, and the result must stop at 0 instead of reversing.
    body->setAngularDamping(1000);
    run(1);
    EXPECT_THAT(body->getVelocity(), IsAt(1.5f, 2));
    EXPECT_EQ(body->getAngularVelocity(), 0);
}

TEST_F(PhysicsBodyTest, TurnsOnlyWhileDynamicWithRotationEnabled) {
    for (const bool dynamic : {false, true})
        for (const bool rotation : {false, true}) {
            PhysicsBody* body = PhysicsBody::createCircle(RADIUS);
            body->setDynamic(false);
            body->setRotationEnable(false);
            // Rotation is switched while the body is static, so the setting has to be remembered
            // until the body becomes dynamic.
            body->setRotationEnable(rotation);
            body->setDynamic(dynamic);
            body->applyImpulse({0, 1000}, {RADIUS, 0});
            EXPECT_EQ(body->getAngularVelocity() > 0.001f, dynamic && rotation);
        }
}

TEST_F(PhysicsBodyTest, OffsetsMoveTheShapesAndNotTheNode) {
    Node* node = Node::create();
    node->setRotation(30);
    PhysicsBody* body = PhysicsBody::createBox(Size(4, 2));
    body->setDynamic(false);
    node->addComponent(body);
    scene->addChild(node);
    run(1);
    EXPECT_NEAR(cpBodyGetAngle(body->getCPBody()), -std::numbers::pi / 6, 1e-6);

    body->setRotationOffset(60);
    body->setPositionOffset({10, 0});
    run(1);
    // Node rotation counts clockwise, so 30 + 60 turns the local point (1, 0) to (0, -1). The
    // position offset of (10, 0) is added without being turned.
    EXPECT_THAT(body->local2World({1, 0}), IsAt(10, -1));
    EXPECT_FLOAT_EQ(node->getRotation(), 30);
    EXPECT_THAT(node->getPosition(), IsAt(0, 0));
}

TEST_F(PhysicsBodyTest, StaysUnderItsPictureWhateverTheAnchorAndTheParent) {
    Node* layer = Node::create();
    layer->setPosition(50, 70);
    layer->setScale(2);
    layer->setRotation(25);
    scene->addChild(layer);
    world->setGravity(Vec2::ZERO);

    const std::pair<Vec2, bool> anchors[] = {{{0.5f, 0.5f}, false}, {{0, 0}, false}, {{0.5f, 0.5f}, true}};
    for (const auto& [anchor, ignored] : anchors)
        for (const Vec2& velocity : {Vec2(0, 0), Vec2(30, -12)}) {
            Node* node = Node::create();
            node->setContentSize(Size(20, 10));
            node->setAnchorPoint(anchor);
            node->setIgnoreAnchorPointForPosition(ignored);
            PhysicsBody* body = PhysicsBody::createBox(Size(20, 10));
            node->addComponent(body);
            layer->addChild(node);
            body->setVelocity(velocity);
            body->setAngularVelocity(2);

            // The body's origin is the middle of the picture, (10, 5) in node space. One second of
            // movement adds the velocity once.
            const Vec2 goal = node->convertToWorldSpace({10, 5}) + velocity;
            run(60);
            EXPECT_THAT(body->getPosition(), IsNear(goal.x, goal.y, 0.01f));
            // Body coordinates turn with the node but are not scaled: the corner lies (10, 5) from
            // the middle in the node, which the layer's scale of 2 makes (20, 10).
            const Vec2 corner = body->local2World({20, 10});
            EXPECT_THAT(node->convertToWorldSpace({20, 10}), IsNear(corner.x, corner.y, 0.01f));
            EXPECT_FLOAT_EQ(body->getArea(), 800);
            node->removeFromParent();
        }
}

TEST_F(PhysicsBodyTest, RestsUntilItsNodeMoves) {
    Node* layer = Node::create();
    // The turned parent makes the node's position a converted value; its rounding must not pass
    // for a movement that wakes the body.
    layer->setRotation(33);
    scene->addChild(layer);
    PhysicsBody* ball = add(PhysicsBody::createCircle(RADIUS), {100, 300}, layer);
    ball->setAngularVelocity(1);
    ball->setResting(true);
    EXPECT_FALSE(ball->isResting()) << "not simulated yet";

    run(5);
    ball->setResting(true);
    const Vec2 place = placeOf(ball);
    run(30);
    EXPECT_TRUE(ball->isResting());
    EXPECT_EQ(placeOf(ball), place);

    ball->getNode()->setPositionX(0);
    run(1);
    EXPECT_FALSE(ball->isResting());

    ball->setResting(true);
    // A static body cannot rest, so this ends the rest and the next request has no effect.
    ball->setDynamic(false);
    ball->setResting(true);
    EXPECT_FALSE(ball->isResting());
}

TEST_F(PhysicsBodyTest, CanBePutToRestWhileItTouchesOthers) {
    addGround();
    PhysicsBody* balls[] = {addBall({0, RADIUS}), addBall({0, 3 * RADIUS})};
    for (PhysicsBody* ball : balls) {
        run(30);
        ball->setResting(true);
        EXPECT_TRUE(ball->isResting());
    }
    run(30);
    EXPECT_THAT(placeOf(balls[1]), IsNear(0, 3 * RADIUS, 0.5f));
}

TEST_F(PhysicsBodyTest, TakesPartOnlyWhileEnabledAndInTheScene) {
    PhysicsBody* ball = addBall({0, 0});
    ball->setTag(5);
    run(1);
    ball->setEnabled(false);
    run(1);
    EXPECT_FALSE(isSimulated(ball));
    // A disabled body leaves the simulation but stays in the world's list, where its tag still
    // finds it.
    EXPECT_EQ(world->getBody(5), ball);
    ball->setEnabled(true);
    run(1);
    EXPECT_TRUE(isSimulated(ball));

    scene->onExit();
    EXPECT_FALSE(isSimulated(ball));
    // Leaving the scene detaches the body at once, without a step; entering again brings it back.
    EXPECT_EQ(ball->getWorld(), nullptr);
    scene->onEnter();
    run(1);
    EXPECT_TRUE(isSimulated(ball));

    world->removeBody(5);
    EXPECT_FALSE(isSimulated(ball));
    EXPECT_TRUE(world->getAllBodies().empty());
}

TEST_F(PhysicsBodyTest, LeavesASceneThatHasNeverRun) {
    Stage other;
    scene->onExit();
    Node* nodes[] = {Node::create(), Node::create()};
    for (Node* node : nodes) {
        scene->addChild(node);
        node->addComponent(PhysicsBody::createCircle(RADIUS));
    }
    // Bodies register with the world even while its scene is not running, so they must also be
    // able to leave before any step has taken them in.
    EXPECT_EQ(world->getAllBodies().size(), 2);

    scene->removeAllChildren();
    other.scene->addChild(nodes[0]);
    run(1);
    EXPECT_TRUE(world->getAllBodies().empty());
    EXPECT_EQ(nodes[0]->getPhysicsBody()->getWorld(), other.world);
}

} // namespace
