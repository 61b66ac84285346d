/*
 * Runs whole 3D worlds and checks falling, sleeping, collisions, triggers, queries and
 * constraints. Stage3D supplies the scene and world, add places objects on nodes, and run passes
 * the frames in which callbacks report. The later tests change worlds from inside those callbacks,
 * by a table, at random from a seed, and by releasing the parts in different orders. They count
 * entries and exits of triggers, which must balance once the stages have ended.
 */
#include "tests/engine/physics3d/Stage3D.h"

#include <algorithm>
#include <numeric>
#include <random>

using namespace engine;
using namespace testing;

namespace {

struct Physics3DWorldTest : Test, Stage3D {
    // The callbacks write to log through this fixture, so the trigger must not report anything
    // after log is gone.
    Physics3DCollider* loggingTrigger() {
        Physics3DCollider* trigger = makeTrigger();
        trigger->triggerEnterCallback = [this](Physics3DObject* other) { log.emplace_back('+', other); };
        trigger->triggerExitCallback = [this](Physics3DObject* other) { log.emplace_back('-', other); };
        return trigger;
    }
    // Ends the stage while log still exists. Members of this struct are destroyed before its
    // bases, so an exit reported when Stage3D is destroyed would write to a vector that is gone.
    ~Physics3DWorldTest() override { end(); }

    // Entries and exits in the order they were reported, '+' for an entry and '-' for an exit.
    std::vector<std::pair<char, Physics3DObject*>> log;
};

// Bullet lets a body at rest sleep, and wakes it only for what it sees itself.
TEST(SleepingBodyTest, WakesWhateverDisturbsItsRest) {
    // The ground's box reaches 1 above its centre at 4, so its top is at 5 and the ball of radius
    // 0.5 starts at rest on it. ball comes first because node is made from it.
    struct Scene3D : Stage3D {
        Physics3DRigidBody* ball = makeBall();
        Node* ground = add(makeBody(boxShape({2, 1, 2}), 0), {0, 4, 0});
        Node* node = add(ball, {0, 5.5f, 0});
    };
    using Disturbance = void (*)(Scene3D&);
    const std::pair<const char*, Disturbance> disturbances[] = {
        {"its node is lifted", [](Scene3D& stage) { stage.node->setPositionY(15); }},
        {"its node is pushed off", [](Scene3D& stage) { stage.node->setPositionX(9); }},
        {"the ground goes", [](Scene3D& stage) { stage.ground->removeFromParent(); }},
        {"the ground moves away", [](Scene3D& stage) { stage.ground->setPositionX(50); }},
        {"a push",
         [](Scene3D& stage) {
             stage.ball->applyCentralImpulse({9, 0, 0});
         }},
        {"a velocity",
         [](Scene3D& stage) {
             stage.ball->setLinearVelocity({9, 0, 0});
         }},
        {"other gravity",
         [](Scene3D& stage) {
             stage.world->setGravity({0, 5, 0});
         }},
        {"gravity of its own", [](Scene3D& stage) {
             stage.ball->setGravity({0, 5, 0});
         }}};
    for (const auto& [name, disturb] : disturbances) {
        SCOPED_TRACE(name);
        Scene3D stage;
        stage.run(300);
        // Without this the test could pass for a ball that never slept and so needed no waking.
        ASSERT_FALSE(stage.ball->getRigidBody()->isActive());
        disturb(stage);
        stage.run(30);
        // Taken 30 frames after the disturbance, since moving the node is itself a jump. What
        // counts is that the ball is still moving later, by more than 0.2 in ten frames.
        const Vec3 before = stage.node->getPosition3D();
        stage.run(10);
        EXPECT_GT(before.distance(stage.node->getPosition3D()), 0.2f);
    }
}

TEST_F(Physics3DWorldTest, ABoxFallsRestsAndReportsWhereItTouches) {
    Physics3DRigidBody* ground = addGround();
    Physics3DRigidBody* box = makeBody(boxShape({0.5f, 0.5f, 0.5f}), 1);
    const Node* node = add(box, {3, 6, -2});
    run(30);
    // Half a second of fall from 6 gives 6 - 9.8 * 0.25 / 2, about 4.78. The margin allows for the
    // world moving in steps.
    EXPECT_NEAR(node->getPositionY(), 6 - 9.8 * 0.5 * 0.5 / 2, 0.1);

    Physics3DCollisionInfo last;
    // Each report replaces the one before, so last describes the box at rest and not its first
    // impact.
    box->setCollisionCallback([&](const Physics3DCollisionInfo& info) { last = info; });
    run(150);
    EXPECT_THAT(node->getPosition3D(), IsNear3D(3, 0.5f, -2, 0.05f));
    // Which of the two comes as A is left open, so the checks below ask for it each time.
    EXPECT_THAT((std::vector{last.objectA, last.objectB}), UnorderedElementsAre(ground, box));
    // The box lies flat and touches with the four corners of its lower face.
    ASSERT_EQ(last.points.size(), 4u);
    for (const auto& point : last.points) {
        EXPECT_NEAR(point.worldPointA.y, 0, 0.02);
        // The normal on B points towards A: up if the ground is B, down if the box is.
        EXPECT_THAT(point.worldNormalB, IsNear3D(0, last.objectB == ground ? 1 : -1, 0, 0.01f));
        // In the box's own coordinates its lower face is at -0.5, wherever the box has come to
        // rest.
        EXPECT_NEAR((last.objectA == box ? point.localPointA : point.localPointB).y, -0.5, 0.02);
    }
}

TEST_F(Physics3DWorldTest, ATriggerReportsWhatFallsThroughIt) {
    Physics3DRigidBody* ball = makeBall();
    const Node* node = add(ball, {0, 3, 0});
    add(loggingTrigger(), {0, 0, 0});
    Physics3DCollider* solid = loggingTrigger();
    // It keeps its callbacks, so an entry reported by a collider that is no trigger would show up
    // in the log.
    solid->setTrigger(false);
    add(solid, {0, -10, 0});
    run(240);
    EXPECT_THAT(log, ElementsAre(Pair('+', ball), Pair('-', ball)));
    // The ball's centre rests 1.5 above the collider's: its own radius of 0.5 and the collider's
    // reach of 1.
    EXPECT_NEAR(node->getPositionY(), -8.5, 0.1) << "a collider that is no trigger stops it, silently";
}

TEST_F(Physics3DWorldTest, ATriggerReportsWhatIsWhereItIsPut) {
    Physics3DRigidBody* atOrigin = makeBody(ballShape(), 0);
    Physics3DRigidBody* aside = makeBody(ballShape(), 0);
    add(atOrigin, {0, 0, 0});
    add(aside, {10, 0, 0});
    run(5);
    add(loggingTrigger(), {10, 0, 0});
    run(5);
    add(loggingTrigger(), {20, 0, 0});
    run(5);
    // The trigger at 10 finds what was already there and the one at 20 finds nothing. An entry for
    // atOrigin would mean that a trigger was tested at the origin before it took its node's place.
    EXPECT_THAT(log, ElementsAre(Pair('+', aside)));

    log.clear();
    Physics3DCollider* withoutNode = loggingTrigger();
    world->addPhysics3DObject(withoutNode);
    // Adding it a second time must change nothing, so a single entry is expected below.
    world->addPhysics3DObject(withoutNode);
    run(1);
    EXPECT_THAT(log, ElementsAre(Pair('+', atOrigin)));

    log.clear();
    world->removeAllPhysics3DObjects();
    // The two overlaps are still open when the world is emptied, and each has to be closed with an
    // exit.
    EXPECT_THAT(log, ElementsAre(Pair('-', atOrigin), Pair('-', aside)));
    EXPECT_TRUE(world->getPhysicsObjects().empty());
}

TEST_F(Physics3DWorldTest, QueriesFindTheClosestObject) {
    Physics3DRigidBody* ground = addGround();
    Physics3DRigidBody* ball = makeBall();
    add(ball, {0, 3, 0});

    Physics3DWorld::HitResult hit;
    // The ray goes down through the ball and then the ground. The nearer hit counts, at the ball's
    // top, 3 + 0.5 = 3.5.
    ASSERT_TRUE(world->rayCast({0, 9, 0}, {0, -9, 0}, &hit));
    EXPECT_EQ(hit.object, ball);
    EXPECT_THAT(hit.position, IsNear3D(0, 3.5f, 0, 0.01f));

    // Five units to the side the swept ball passes the other one and meets the ground.
    ASSERT_TRUE(world->sweepShape(ballShape(), placedAt({5, 9, 0}), placedAt({5, -9, 0}), &hit));
    EXPECT_EQ(hit.object, ground);
    EXPECT_THAT(hit.normal, IsNear3D(0, 1, 0, 0.01f));

    // The segment ends at a height of 8, above everything. On a miss the object is reset while the
    // other fields keep their values, so callers must go by the return value or the object.
    EXPECT_FALSE(world->rayCast({5, 9, 0}, {5, 8, 0}, &hit));
    EXPECT_EQ(hit.object, nullptr);
    EXPECT_THAT(hit.position, IsNear3D(5, 0, 0, 0.05f)) << "as the last hit left it";

    // Bullet sweeps convex shapes only, and a static plane is not one, so the call has to stop at
    // an assertion.
    Physics3DShape* plane =
        Physics3DShape::create(std::make_unique<btStaticPlaneShape>(btVector3(0, 1, 0), 0));
    EXPECT_DEATH(world->sweepShape(plane, {}, {}, &hit), "ShapeType::MESH");
}

TEST_F(Physics3DWorldTest, AConstraintHoldsWhileBothBodiesAreInTheWorld) {
    Physics3DRigidBody* upper = makeBall();
    Physics3DRigidBody* lower = makeBall();
    // Without linear movement this ball hangs in the air like a fixed hook, though it has mass.
    upper->setLinearFactor(Vec3::ZERO);
    Physics3DConstraint* link = makeLink(upper, lower);
    // Neither a node nor a world holds upper yet, and run comes before it is added.
    const Held<Physics3DRigidBody> held(upper);
    // Added before either body is in the world, so the constraint has to wait and take effect when
    // the second one arrives.
    world->addPhysics3DConstraint(link, true);
    const Node* node = add(lower, {0, 8, 0});
    run(1); // the upper one has never been in a world

    const Node* hook = add(upper, {0, 10, 0});
    run(60);
    // The link keeps the lower ball 2 below the hook at 10.
    EXPECT_THAT(node->getPosition3D(), IsNear3D(0, 8, 0, 0.05f));

    // Takes the hook out of the world without destroying it or the constraint. The lower ball then
    // falls freely, about 0.54 in 20 frames, which brings it below 7.6.
    componentOf(hook)->setEnabled(false);
    run(20);
    EXPECT_LT(node->getPositionY(), 7.6f);
    // The same constraint has to act again without being added anew, and pull the ball back up to
    // 8.
    componentOf(hook)->setEnabled(true);
    run(60);
    EXPECT_THAT(node->getPosition3D(), IsNear3D(0, 8, 0, 0.1f));

    world->removePhysics3DConstraint(link); // nobody else holds it
    // Removal also takes the constraint off the lists of both bodies. The pointer link must not be
    // used from here on.
    EXPECT_EQ(upper->getConstraintCount() + lower->getConstraintCount(), 0u);
    run(20);
    EXPECT_LT(node->getPositionY(), 7.6f);
}

TEST_F(Physics3DWorldTest, AConstraintMayBeOfAnyKind) {
    const btTransform frame = btTransform::getIdentity();
    // Seen from the hook at a height of 2 this frame lies at the origin, where the ball is. A
    // constraint that works therefore holds the ball there against gravity.
    const btTransform belowHook(btQuaternion::getIdentity(), {0, -2, 0});
    Physics3DRigidBody* hook = makeBody(ballShape(), 0, {0, 2, 0});
    Physics3DRigidBody* ball = makeBall();
    world->addPhysics3DObject(hook);
    world->addPhysics3DObject(ball);
    btRigidBody& a = *ball->getRigidBody();
    btRigidBody& b = *hook->getRigidBody();
    // The second body goes along with the Bullet constraint because the wrapper is given it
    // separately. It is null for the hinge that ties the ball to the world itself.
    std::pair<std::unique_ptr<btTypedConstraint>, Physics3DRigidBody*> cases[] = {
        {std::make_unique<btHingeConstraint>(a, b, frame, belowHook), hook},
        {std::make_unique<btHingeConstraint>(a, frame), nullptr},
        {std::make_unique<btSliderConstraint>(a, b, frame, belowHook, true), hook},
        {std::make_unique<btConeTwistConstraint>(a, b, frame, belowHook), hook},
        {std::make_unique<btGeneric6DofConstraint>(a, b, frame, belowHook, true), hook},
        {std::make_unique<btFixedConstraint>(a, b, frame, belowHook), hook},
    };
    for (auto& [kind, second] : cases) {
        // Read before the next line moves kind into the constraint and leaves it null.
        SCOPED_TRACE(kind->getConstraintType());
        Physics3DConstraint* constraint = Physics3DConstraint::create(std::move(kind), ball, second);
        world->addPhysics3DConstraint(constraint, true);
        run(30);
        EXPECT_THAT(positionOf(ball), IsNear3D(0, 0, 0, 0.05f));
        // Removed so that the next kind has to hold the ball by itself.
        world->removePhysics3DConstraint(constraint);
    }
}

TEST(Physics3DRemovalTest, ACallbackMayRemoveAnything) {
    // What the removals below can act on: the stage, and the nodes of the ball and the trigger.
    struct Cast {
        Stage3D& stage;
        Node* ball;
        Node* trigger;
    };
    const struct {
        const char* what;
        void (*remove)(Cast&);
        // The stage holds four objects: the ground, two balls and the trigger. Removing one leaves
        // 3, and removing the constraints leaves 4.
        int objectsLeft;
    } cases[] = {
        {"the ball", [](Cast& c) { c.ball->removeFromParent(); }, 3},
        {"the trigger", [](Cast& c) { c.trigger->removeFromParent(); }, 3},
        {"the component", [](Cast& c) { c.ball->removeAllComponents(); }, 3},
        {"all nodes", [](Cast& c) { c.stage.scene->removeAllChildren(); }, 0},
        {"all objects", [](Cast& c) { c.stage.world->removeAllPhysics3DObjects(); }, 0},
        {"all constraints", [](Cast& c) { c.stage.world->removeAllPhysics3DConstraints(); }, 4},
    };
    for (const auto& c : cases) {
        for (const bool fromTrigger : {true, false}) {
            SCOPED_TRACE(std::string(c.what) + (fromTrigger ? " from the trigger" : " from the collision"));
            Stage3D stage;
            stage.addGround();
            Physics3DRigidBody* ball = makeBall();
            Physics3DRigidBody* upper = makeBall();
            Physics3DCollider* trigger = makeTrigger();
            stage.add(upper, {0, 7, 0});
            Cast cast{stage, stage.add(ball, {0, 5, 0}), stage.add(trigger, {0, 2, 0})};
            stage.world->addPhysics3DConstraint(makeLink(upper, ball), true);

            int calls = 0;
            int inside = 0;
            const auto removeOnce = [&](bool isTrigger) {
                // Calls from the other source are not counted. The count rises before the removal
                // runs, so a callback that the removal itself causes does not start it again.
                if (isTrigger == fromTrigger && ++calls == 1)
                    c.remove(cast);
            };
            // Entries and exits are balanced in inside, so a trigger or ball that is removed while
            // they overlap still has to report an exit.
            trigger->triggerEnterCallback = [&](Physics3DObject*) {
                ++inside;
                removeOnce(true);
            };
            trigger->triggerExitCallback = [&](Physics3DObject*) { --inside; };
            ball->setCollisionCallback([&](const Physics3DCollisionInfo& info) {
                removeOnce(false);
                // Reads both objects after the removal above may have taken them out, so they have
                // to stay alive until the callback returns.
                EXPECT_GT(info.objectA->getFriction() + info.objectB->getFriction(), 0) << "both still live";
            });
            stage.run(120);
            // Makes sure that the chosen callback was reached and the removal took place.
            EXPECT_GT(calls, 0);
            EXPECT_EQ(stage.world->getPhysicsObjects().size(), c.objectsLeft);
            stage.end();
            EXPECT_EQ(inside, 0);
        }
    }
}

TEST(Physics3DRemovalTest, ACallbackMayPutBackWhatMovesToAnotherWorld) {
    Stage3D stage;
    Stage3D other;
    Physics3DRigidBody* ball = makeBall();
    Physics3DCollider* trigger = makeTrigger();
    stage.world->addPhysics3DObject(ball);
    stage.world->addPhysics3DObject(trigger);
    // Puts the ball back into the first world while it is on its way to the second.
    trigger->triggerExitCallback = [&](Physics3DObject* object) { stage.world->addPhysics3DObject(object); };
    // Taking the ball out of the first world reports the exit, and the callback returns it there
    // at once. The move must then give way and not list the ball in both worlds. No frame runs in
    // between, so this all happens within the call.
    other.world->addPhysics3DObject(ball);
    EXPECT_TRUE(ball->isIn(stage.world));

    // With the callback still set, the removal below would bring the ball back again.
    trigger->triggerExitCallback = nullptr;
    stage.world->removePhysics3DObject(ball);
    stage.run(1);
    // Only the trigger is left.
    EXPECT_EQ(stage.world->getPhysicsObjects().size(), 1);
    EXPECT_TRUE(other.world->getPhysicsObjects().empty());
}

/// Two worlds in which objects crowd, and things happen to them at random.
class Turmoil {
public:
    explicit Turmoil(unsigned int seed) : _random(seed) {}

    void run() {
        for (int frame = 0; frame < 100; ++frame) {
            addObject();
            changeSomething();
            _stages[pick(2)].run(1);
        }
        const auto isEmpty = [](const Stage3D& stage) { return stage.world->getPhysicsObjects().empty(); };
        // An exit reported during the removal may lead through hear to an object being added to
        // either world. One pass is therefore not enough, and the loop goes on until both are
        // empty at the same time.
        while (!std::ranges::all_of(_stages, isEmpty)) // callbacks may put some back
            for (Stage3D& stage : _stages)
                stage.world->removeAllPhysics3DObjects();
        for (Stage3D& stage : _stages)
            stage.end();
    }

    // entered only grows and shows that overlaps happened; inside also falls with each exit and
    // has to end at 0. Both cover the triggers of the two worlds together.
    int entered = 0;
    int inside = 0;

private:
    // A result is below choices, which must not be 0, so lists are checked for being empty before
    // a pick.
    int pick(std::int64_t choices) { return static_cast<int>(_random() % choices); }

    // A change can set off callbacks that come back here, so changes also happen inside other
    // changes.
    void hear() {
        if (pick(8) == 0)
            changeSomething();
    }

    // The counters change before hear, so that events caused from within it start from numbers
    // that are up to date.
    Physics3DCollider* listeningTrigger() {
        Physics3DCollider* trigger = makeTrigger();
        trigger->triggerEnterCallback = [this](Physics3DObject*) {
            ++entered;
            ++inside;
            hear();
        };
        trigger->triggerExitCallback = [this](Physics3DObject*) {
            --inside;
            hear();
        };
        return trigger;
    }

    void addObject() {
        Physics3DObject* object = makeBall();
        // About a third of the objects are triggers; the ball made above is then left unused.
        if (pick(3) == 0)
            object = listeningTrigger();
        object->setCollisionCallback([this](const Physics3DCollisionInfo&) { hear(); });

        Stage3D& stage = _stages[pick(2)];
        const Vector<Node*>& nodes = stage.scene->getChildren();
        Node* parent = nodes.empty() || pick(2) ? nullptr : nodes.at(pick(nodes.size()));
        // Coordinates from 0 to 3 crowd the objects, as a ball is 1 across, so overlaps and
        // collisions come early.
        Node* node = stage.add(object, Vec3(pick(4), pick(4), pick(4)), parent);
        node->setOnEnterCallback([this] { hear(); });
        node->setOnExitCallback([this] { hear(); });
    }

    // Makes one random change, or none if a stage it picked has ended or there is nothing to
    // change. Source and target may be the same stage, which also tries adding an object to the
    // world it is already in.
    void changeSomething() {
        const Stage3D& stage = _stages[pick(2)];
        const Stage3D& target = _stages[pick(2)];
        if (!stage.scene || !target.scene) // it has ended
            return;
        const Vector<Node*>& nodes = stage.scene->getChildren();
        const Vector<Physics3DObject*>& objects = stage.world->getPhysicsObjects();
        if (nodes.empty() || objects.empty())
            return;
        Node* node = nodes.at(pick(nodes.size()));
        Physics3DObject* object = objects.at(pick(objects.size()));
        Physics3DObject* other = objects.at(pick(objects.size()));
        // The changes that empty a scene or world go ahead in one of ten picks, so that objects
        // have time to gather.
        const std::function<void()> changes[] = {
            [&] { node->removeFromParent(); },
            [&] { node->removeAllChildren(); },
            [&] { node->removeAllComponents(); },
            [&] { pick(10) ? void() : stage.scene->removeAllChildren(); },
            [&] { pick(10) ? void() : stage.world->removeAllPhysics3DObjects(); },
            [&] { pick(10) ? void() : stage.world->removeAllPhysics3DConstraints(); },
            [&] { stage.world->removePhysics3DObject(object); },
            [&] { target.world->addPhysics3DObject(object); },
            [&] { object->setPhysicsWorld(target.world); },
            [&] {
                // The node may have lost its component through an earlier change.
                if (Physics3DComponent* component = componentOf(node))
                    component->setEnabled(!component->isEnabled());
            },
            [&] {
                // Triggers are no rigid bodies and give null here. A link needs two different
                // bodies, so other picks change nothing.
                auto* upper = dynamic_cast<Physics3DRigidBody*>(object);
                auto* lower = dynamic_cast<Physics3DRigidBody*>(other);
                if (upper && lower && upper != lower)
                    stage.world->addPhysics3DConstraint(makeLink(upper, lower), pick(2));
            },
        };
        changes[pick(std::size(changes))]();
    }

    std::mt19937 _random;
    // Declared after the counters and _random, which the callbacks of the stages use, and so
    // destroyed before them.
    Stage3D _stages[2];
};

TEST(Physics3DRemovalTest, EveryOverlapEndsWhateverHappens) {
    for (unsigned int seed = 0; seed < 50; ++seed) {
        Turmoil turmoil(seed);
        turmoil.run();
        // Without entries the balance below would hold trivially.
        EXPECT_GT(turmoil.entered, 0) << seed;
        EXPECT_EQ(turmoil.inside, 0) << seed;
    }
}

TEST(Physics3DRemovalTest, ThePartsMayEndInAnyOrder) {
    std::array<int, 5> order;
    // next_permutation gives all 120 orders only when it starts from the sorted one.
    std::iota(order.begin(), order.end(), 0);
    do {
        const Physics3DWorldDes description;
        Physics3DWorld* world = Physics3DWorld::create(&description);
        Physics3DRigidBody* inside = makeBall();
        Physics3DRigidBody* outside = makeBall();
        Physics3DConstraint* link = makeLink(inside, outside);
        Physics3DComponent* component = Physics3DComponent::create(makeTrigger());
        component->addToPhysicsWorld(world);
        world->addPhysics3DObject(inside);
        world->addPhysics3DObject(outside);
        world->addPhysics3DConstraint(link, true);
        // Leaves the constraint in the world with one of its bodies outside, so both situations
        // are covered as the parts end.
        world->removePhysics3DObject(outside);

        Held<engine::Ref> parts[] = {Held<engine::Ref>(world), Held<engine::Ref>(inside),
                                     Held<engine::Ref>(outside), Held<engine::Ref>(link),
                                     Held<engine::Ref>(component)};
        // Drops the references from creation. From here the parts are kept by the array and by one
        // another.
        clearPool();
        for (const int index : order) {
            // Lets go of one part. It may live on if another part still holds it, as the world
            // does with the objects in it.
            parts[index] = nullptr;
            // The world must still be able to step with any of the other parts gone.
            if (parts[0])
                world->stepSimulate(0.02f);
            if (parts[2]) {
                // A removed object still names its world, and has to be told when that world ends,
                // or the pointer would dangle.
                EXPECT_EQ(outside->getPhysicsWorld(), parts[0] ? world : nullptr);
            }
            if (parts[3]) {
                // The link does not keep its body alive, so it must forget the body when that
                // ends.
                EXPECT_EQ(link->getBodyB(), parts[2] ? outside : nullptr);
            }
            // Switches on each pass, so the component is both enabled and disabled after its world
            // has gone.
            if (parts[4])
                component->setEnabled(!component->isEnabled());
        }
    } while (std::next_permutation(order.begin(), order.end()));
}

} // namespace
