/*
 * Checks which touching bodies collide, which contacts reach listeners, and what the listeners can
 * change. Balls are dropped on or placed against the fixture's ground, callbacks record what they
 * hear, and the result is read from the ball's height or from the record. Collision and reporting
 * are separate outcomes: a contact may be solved without being reported, or reported without being
 * solved. Listeners run in order of priority and the answer of the last one counts.
 */
#include "engine/physics/AnchorJoints.h"
#include "tests/engine/physics/PhysicsFixture.h"

using namespace engine;

namespace {

using PhysicsContactTest = PhysicsFixture;

TEST_F(PhysicsContactTest, MasksGroupsJointsAndListenersDecide) {
    using Arrange = std::function<void(Stage&, PhysicsBody * ball, PhysicsBody * ground)>;
    // The groups are set one after the other, so a case can show that only the last one counts.
    // The list is captured by value because the returned function runs after this call has ended.
    const auto groups = [](std::vector<int> inTurn, int collisionMask) -> Arrange {
        return [=](Stage&, PhysicsBody* ball, PhysicsBody* ground) {
            ball->setCollisionBitmask(collisionMask);
            for (const int group : inTurn) {
                ball->setGroup(group);
                ground->setGroup(group);
            }
        };
    };
    const auto refuseAt = [](int priority) -> Arrange {
        return [=](Stage& stage, PhysicsBody*, PhysicsBody*) {
            stage.listen(priority)->contactBeginCallback = [](PhysicsContact&) { return false; };
        };
    };
    const struct {
        const char* what;
        Arrange arrange;
        bool collides;
        bool reports;
    } cases[] = {
        {"plain", groups({}, -1), true, true},
        {"no contact test", [](Stage&, PhysicsBody* ball, PhysicsBody*) { ball->setContactTestBitmask(0); },
         true, false},
        {"no collision", groups({}, 0), false, true},
        {"positive group", groups({3}, 0), true, true},
        {"negative group", groups({-2}, -1), false, false},
        {"negative, then positive group", groups({-2, 3}, 0), true, true},
        {"sensor",
         [](Stage&, PhysicsBody* ball, PhysicsBody*) { ball->getShapes().front()->setSensor(true); }, false,
         true},
        {"joined",
         [](Stage& stage, PhysicsBody* ball, PhysicsBody* ground) {
             // The range of 0 to 1000 is wide enough never to hold the ball, so only the joint's
             // collision setting can let it through.
             PhysicsJoint* joint = PhysicsJointLimit::construct(ground, ball, {}, {}, 0, 1000);
             joint->setCollisionEnable(false);
             stage.world->addJoint(joint);
         },
         false, false},
        {"refused by the last listener", refuseAt(3), false, true},
        {"refused by an earlier listener", refuseAt(1), true, true},
        {"ignored before solving",
         [](Stage& stage, PhysicsBody*, PhysicsBody*) {
             stage.listen()->contactPreSolveCallback = [](PhysicsContact&, PhysicsContactPreSolve& solve) {
                 solve.ignore();
                 return true;
             };
         },
         false, true},
    };
    for (const auto& [what, arrange, collides, reports] : cases) {
        bool reported = false;
        Stage stage;
        PhysicsBody* ball = stage.addBall({0, 20});
        // This runs after the ball was added, so a case can replace the contact test mask that
        // adding a body sets.
        arrange(stage, ball, stage.addGround());
        stage.listen(2)->contactBeginCallback = [&](PhysicsContact&) { return reported = true; };
        stage.run(60);
        // A ball that is let through falls about 49 in the second, from 20 to about -29; one that
        // collides stops at its radius, 10.
        EXPECT_EQ(placeOf(ball).y > 0, collides) << what;
        EXPECT_EQ(reported, reports) << what;
    }
}

TEST_F(PhysicsContactTest, ABounceGoesThroughAllPhases) {
    addGround();
    PhysicsBody* ball = addBall({40, 20});
    std::string phases;
    EventListenerPhysicsContact* listener = listen();
    listener->contactBeginCallback = [&](PhysicsContact& contact) {
        phases += "begin ";
        const PhysicsContactData& data = *contact.getContactData();
        EXPECT_EQ(data.count, 1);
        EXPECT_THAT(data.points[0], IsNear(40, 0, 1));
        // The normal points from shape A to shape B, and either of the two may be the ball, so the
        // expected sign depends on the order.
        EXPECT_THAT(data.normal, IsAt(0, contact.getShapeA()->getBody() == ball ? -1 : 1));
        // There is no earlier contact data at the first touch; it exists once the pre-solve phase
        // is reached.
        EXPECT_EQ(contact.getPreContactData(), nullptr);
        return true;
    };
    listener->contactPreSolveCallback = [&](PhysicsContact& contact, PhysicsContactPreSolve& solve) {
        phases += "pre ";
        EXPECT_NE(contact.getPreContactData(), nullptr);
        // The clay has no bounce of its own. A restitution of 2 throws the ball off at about twice
        // its speed of impact, so it leaves after a single solved step and rises above its
        // starting height.
        solve.setRestitution(2);
        return true;
    };
    listener->contactPostSolveCallback = [&](PhysicsContact&, const PhysicsContactPostSolve& solve) {
        phases += "post ";
        EXPECT_EQ(solve.getRestitution(), 2);
        // The friction of a contact is the product of both shapes' values: 0.5 * 0.5.
        EXPECT_EQ(solve.getFriction(), 0.25f);
    };
    listener->contactSeparateCallback = [&](PhysicsContact&) { phases += "separate"; };
    run(60);
    EXPECT_EQ(phases, "begin pre post separate");
    EXPECT_GT(placeOf(ball).y, 30);
}

TEST_F(PhysicsContactTest, NarrowListenersAndTheirClonesHearOnlyTheirOwn) {
    PhysicsBody* ground = addGround();
    PhysicsBody* ball = addBall({0, RADIUS});
    addBall({100, RADIUS});
    // Only the ball is in the group; the ground is not, so the negative number does not stop these
    // two from touching.
    ball->setGroup(-3);
    PhysicsShape* shapes[] = {ground->getShapes().front(), ball->getShapes().front()};

    const std::vector<EventListenerPhysicsContact*> listeners = {
        EventListenerPhysicsContact::create(),
        EventListenerPhysicsContactWithBodies::create(ball, ground),
        EventListenerPhysicsContactWithBodies::create(ground, ball),
        EventListenerPhysicsContactWithShapes::create(shapes[0], shapes[1]),
        EventListenerPhysicsContactWithGroup::create(-3),
    };
    std::vector<int> heard(listeners.size());
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        listeners[i]->contactBeginCallback = [&heard, i](PhysicsContact&) { return ++heard[i] > 0; };
        // Only the clones are registered, so a count shows that both the callback and the filter
        // were copied. Two balls touch the ground, hence 2 for the unfiltered listener and 1 for
        // each of the others.
        listen(listeners[i]->clone());
    }
    run(10);
    EXPECT_THAT(heard, testing::ElementsAre(2, 1, 1, 1, 1));
}

} // namespace
