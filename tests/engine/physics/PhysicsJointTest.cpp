/*
 * Checks that each kind of joint holds the distance, angle or speed it is meant to hold, and that
 * joints survive early settings, changes to their bodies and removal from the world. The tests
 * join a static post at the origin to a ball that gravity pulls down, step long enough for the
 * joint to settle, and measure the ball. Joints take hold with a step after they were added, so
 * settings made before that have to be kept for later.
 */
#include "engine/physics/AnchorJoints.h"
#include "engine/physics/RotaryJoints.h"
#include "tests/engine/physics/PhysicsFixture.h"

using namespace engine;

namespace {

constexpr float DEGREES = 180 / std::numbers::pi_v<float>;

/// A post at the origin and a ball to its right.
struct Pair : Stage {
    // The bodies are made by the member initialisers below, which run after the base stage has
    // entered its scene.
    Pair() { post->setDynamic(false); }

    template <class Joint>
    Joint* join(Joint* joint) {
        world->addJoint(joint);
        return joint;
    }
    float distance() const { return ball->getPosition().getDistance(post->getPosition()); }

    PhysicsBody* post = addBall({0, 0});
    PhysicsBody* ball = addBall({100, 0});
};

class PhysicsJointTest : public testing::Test, protected WithDirector, protected Pair {};

TEST_F(PhysicsJointTest, EachKindHoldsItsQuantity) {
    const auto distance = [](Pair& p) { return p.distance(); };
    const auto rotation = [](Pair& p) { return p.ball->getRotation(); };
    const struct {
        const char* kind;
        std::function<void(Pair&)> join;
        std::function<float(Pair&)> quantity;
        float expected;
    } cases[] = {
        {"fixed",
         [](Pair& p) {
             Node* layer = Node::create();
             layer->setPosition(70, 0);
             p.scene->addChild(layer);
             p.ball->getNode()->removeFromParent();
             layer->addChild(p.ball->getNode());
             // A fixed joint moves both bodies to the pivot. The sum is zero only if the ball is
             // there, the post is with it, and the ball has not turned.
             p.join(PhysicsJointFixed::construct(p.post, p.ball, {50, 50}));
         },
         [](Pair& p) {
             return p.ball->getPosition().getDistance({50, 50}) + p.distance() +
                    std::abs(p.ball->getRotation());
         },
         0},
        {"pin at a pivot",
         [](Pair& p) {
             // The ball starts 10 from the pivot and keeps that distance while it swings.
             p.join(PhysicsJointPin::construct(p.post, p.ball, {90, 0}));
         },
         [](Pair& p) {
             return p.ball->getPosition().getDistance({90, 0});
         },
         10},
        {"pin of two anchors",
         [](Pair& p) {
             p.join(PhysicsJointPin::construct(p.post, p.ball, {0, 50}, {}));
         },
         distance, 50},
        {"limit", [](Pair& p) { p.join(PhysicsJointLimit::construct(p.post, p.ball, {}, {}, 0, 110)); },
         distance, 110},
        {"limit as found",
         [](Pair& p) {
             p.ball->getNode()->setPosition(0, -100);
             // Without a given range, the distance found at construction is the maximum: from (10,
             // 0) to (0, -100) is the root of 10100, about 100.5.
             p.join(PhysicsJointLimit::construct(p.post, p.ball, {10, 0}, {}));
         },
         [](Pair& p) {
             return p.ball->getPosition().getDistance({10, 0});
         },
         100.5f},
        {"distance", [](Pair& p) { p.join(PhysicsJointDistance::construct(p.post, p.ball, {}, {})); },
         distance, 100},
        {"spring, stretched by the weight",
         [](Pair& p) {
             p.ball->setMass(1);
             p.ball->getNode()->setPosition(0, -100);
             // The spring's rest length is the 100 found here. A weight of 98 on a stiffness of 20
             // stretches it by 4.9.
             p.join(PhysicsJointSpring::construct(p.post, p.ball, {}, {}, 20, 8));
         },
         distance, 104.9f},
        {"groove",
         [](Pair& p) {
             // The groove slopes down to (120, -20), so gravity slides the ball to that end.
             p.join(PhysicsJointGroove::construct(p.post, p.ball, {100, 0}, {120, -20}, {}));
         },
         [](Pair& p) {
             return p.ball->getPosition().getDistance({120, -20});
         },
         0},
        {"rotary spring",
         [](Pair& p) {
             p.ball->setMoment(1);
             p.ball->getNode()->setRotation(30);
             // The angle at construction becomes the rest angle, to which the damped spring
             // returns the ball despite its initial spin.
             p.join(PhysicsJointRotarySpring::construct(p.post, p.ball, 50, 12));
         },
         rotation, 30},
        {"rotary limit", [](Pair& p) { p.join(PhysicsJointRotaryLimit::construct(p.post, p.ball, 0, 1)); },
         rotation, -DEGREES},
        {"ratchet", [](Pair& p) { p.join(PhysicsJointRatchet::construct(p.post, p.ball, 0, -1)); },
         [](Pair& p) { return std::max(-p.ball->getRotation(), 0.0f); }, 0},
        {"gear",
         [](Pair& p) {
             p.post->setAngularVelocity(6);
             // With a ratio of 3 the post's speed of 6 goes with a speed of 2 for the ball, which
             // is the spin it already has.
             p.join(PhysicsJointGear::construct(p.post, p.ball, 0, 3));
         },
         [](Pair& p) { return p.post->getRotation() / p.ball->getRotation(); }, 3},
        {"motor", [](Pair& p) { p.join(PhysicsJointMotor::construct(p.post, p.ball, 5)); },
         [](Pair& p) { return p.ball->getAngularVelocity(); }, -5},
    };
    for (const auto& [kind, join, quantity, expected] : cases) {
        Pair pair;
        pair.ball->setAngularVelocity(2);
        join(pair);
        pair.run(100);
        EXPECT_NEAR(quantity(pair), expected, 0.3f) << kind;
    }
}

TEST_F(PhysicsJointTest, WhatIsSetEarlyReachesTheConstraint) {
    auto* joint = join(PhysicsJointLimit::construct(post, ball, {}, {}, 0, 500));
    // Reading the maximum before it was set or a step was made ends the process. After the setters
    // below it can be read without a step.
    EXPECT_DEATH(joint->getMax(), "");
    joint->setMax(200);
    joint->setMax(50);
    joint->setAnchr1({100, 50});
    joint->setMaxForce(1e7f);
    // A negative force is refused, so the limit stays at 1e7.
    joint->setMaxForce(-1);
    EXPECT_EQ(joint->getMax(), 50);
    run(100);
    // The anchor is 50 above the ball, so a maximum of 50 holds it in place; with 200 or 500 it
    // would have fallen. Raising the maximum to 60 lowers it by 10.
    EXPECT_THAT(placeOf(ball), IsNear(100, 0, 0.2f));
    EXPECT_EQ(joint->getAnchr1(), Vec2(100, 50));
    EXPECT_EQ(cpConstraintGetMaxForce(joint->getCPConstraints().front()), 1e7);

    joint->setMax(60);
    run(100);
    EXPECT_THAT(placeOf(ball), IsNear(100, -10, 0.2f));
}

TEST_F(PhysicsJointTest, WaitsWhileThereIsNothingToMove) {
    join(PhysicsJointPin::construct(post, ball, {100, 0}));
    PhysicsBody* sleeper = addBall({500, 0});
    run(1);
    sleeper->setResting(true);
    ball->setResting(true);
    // A ball held by a joint to the post does not go to rest on request.
    EXPECT_FALSE(ball->isResting());

    // Each setting is switched off and then on again, so the second one starts from a normal body,
    // and the joint must hold again once the ball is back.
    for (const auto toggle : {&PhysicsBody::setDynamic, &PhysicsBody::setEnabled})
        for (const bool on : {false, true}) {
            (ball->*toggle)(on);
            run(30);
            EXPECT_THAT(placeOf(ball), IsNear(100, 0, 0.1f));
        }
}

TEST_F(PhysicsJointTest, HoldsAnInfiniteMassThatCanTurn) {
    ball->setMass(PHYSICS_INFINITY);
    join(PhysicsJointPin::construct(post, ball, {130, 40}));
    run(100);
    // The pivot lies (30, 40) from the ball, at distance 50. Only the mass is infinite; the moment
    // still lets the ball swing.
    EXPECT_NEAR(ball->getPosition().getDistance({130, 40}), 50, 0.3f);
}

TEST_F(PhysicsJointTest, WhatHeldAnInfiniteMassDoesNotFlingALightOne) {
    for (const bool jointed : {true, false})
        for (const bool disabledMeanwhile : {true, false}) {
            Pair pair;
            pair.addGround();
            pair.ball->getNode()->setPosition(100, jointed ? 50 : RADIUS);
            pair.ball->setMass(PHYSICS_INFINITY);
            // Without rotation the ball hangs rigidly 10 below the pivot, so its place must not
            // change at all.
            pair.ball->setRotationEnable(false);
            if (jointed)
                pair.join(PhysicsJointPin::construct(pair.post, pair.ball, {100, 60}));
            pair.run(10);

            pair.ball->setEnabled(!disabledMeanwhile);
            pair.run(1);
            // Whatever built up while the infinite mass was being held must not be released on a
            // mass of 1. The case with the ball disabled makes the change while it is out of the
            // simulation.
            pair.ball->setMass(1);
            pair.ball->setEnabled(true);
            pair.run(10);
            EXPECT_THAT(placeOf(pair.ball), IsNear(100, jointed ? 50 : RADIUS, 0.5f));
        }
}

TEST_F(PhysicsJointTest, ARemovedJointBelongsToTheCaller) {
    PhysicsJoint* joint = join(PhysicsJointPin::construct(post, ball, {100, 0}));
    run(1);
    joint->setEnable(true);
    // Disabling takes the joint off its bodies; half a second of free fall is about 12.
    joint->setEnable(false);
    EXPECT_TRUE(ball->getJoints().empty());
    run(30);
    EXPECT_LT(placeOf(ball).y, -10);

    world->addJoint(joint);
    EXPECT_THAT(post->getJoints(), testing::ElementsAre(joint));
    run(60);
    // The anchors were fixed at construction, so the joint pulls the fallen ball back up to where
    // it was.
    EXPECT_THAT(placeOf(ball), IsNear(100, 0, 0.1f));

    joint->removeFormWorld();
    // After removal the world no longer owns the joint, and the caller has to delete it. Here it
    // outlives both bodies, which clear its pointers to them as they go.
    const std::unique_ptr<PhysicsJoint> owned(joint);
    end();
    EXPECT_EQ(joint->getBodyA(), nullptr);
    joint->setMaxForce(1);
}

} // namespace
