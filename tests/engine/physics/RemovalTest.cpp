/*
 * Changes physics worlds from inside their own callbacks and checks that the contacts stay in
 * balance. callAtEveryContactEvent ties a stage's contact listener to one action and a
 * ContactCount, so an action can remove or alter bodies in the middle of a step. The first test
 * goes through a table of changes at chosen moments, the second takes a body out and puts it back,
 * and the last lets two worlds change at random from a seed. Where a stage is ended, the count of
 * open contacts has to come back to zero.
 */
#include "engine/physics/AnchorJoints.h"
#include "tests/engine/physics/PhysicsFixture.h"

#include <random>

// Much of what these tests check is seen by the address sanitizer and by Chipmunk's own assertions.

using namespace engine;

namespace {

// A begin raises both numbers and a separation lowers open alone. An open above zero at the end
// means a contact never separated, below zero that one separated twice, while begun shows that
// there were contacts to judge by.
struct ContactCount {
    int open = 0;
    int begun = 0;
};

enum class Moment { BEGIN, PRE_SOLVE, POST_SOLVE, SEPARATE, QUERY };

// Holds count by reference, so the count has to outlive the stage; the callers declare it before
// their stages for that reason. The count changes before act runs, because act may itself cause a
// separation and that has to find the begin already counted.
void callAtEveryContactEvent(Stage& stage, ContactCount& count, const std::function<void(Moment)>& act) {
    EventListenerPhysicsContact* listener = stage.listen();
    listener->contactBeginCallback = [&count, act](PhysicsContact&) {
        ++count.open;
        ++count.begun;
        act(Moment::BEGIN);
        return true;
    };
    listener->contactPreSolveCallback = [act](PhysicsContact&, PhysicsContactPreSolve&) {
        act(Moment::PRE_SOLVE);
        return true;
    };
    listener->contactPostSolveCallback = [act](PhysicsContact&, const PhysicsContactPostSolve&) {
        act(Moment::POST_SOLVE);
    };
    listener->contactSeparateCallback = [&count, act](PhysicsContact&) {
        --count.open;
        act(Moment::SEPARATE);
    };
}

// Runs act for each shape that the query reports in a square from -1000 to 1000 on both axes, so
// act may change the world while the query is still going through it.
void queryEverything(PhysicsWorld* world, const std::function<void()>& act) {
    const auto callback = [&](PhysicsWorld&, PhysicsShape&, void*) {
        act();
        return true;
    };
    world->queryRect(callback, Rect(-1000, -1000, 2000, 2000), nullptr);
}

/// A ball on the ground, on a slack rope from a post, and a second rope that was never added to the world.
struct Yard : Stage {
    // The members below are set before this body runs, so the rope exists here. It goes to the
    // world before the pool is cleared, since the member is a plain pointer and keeps nothing
    // alive.
    Yard() {
        world->addJoint(rope);
        PhysicsJointLimit::construct(ball, ground, {}, {}, 0, 1000);
        clearPool();
    }

    // The order counts: rope is made from post and ball. Both balls lie one unit lower than their
    // radius, so they already press into the ground and their contacts begin in the first frame,
    // the one frame the test runs before it asks whether the change took place.
    PhysicsBody* ground = addGround();
    PhysicsBody* post = addBall({100, RADIUS - 1});
    PhysicsBody* ball = addBall({0, RADIUS - 1});
    PhysicsJoint* rope = PhysicsJointLimit::construct(post, ball, {}, {}, 0, 1000);
};

class RemovalTest : public testing::Test, protected WithDirector {};

TEST_F(RemovalTest, EveryChangeMayComeFromEveryCallback) {
    // Looks for a shape at a point one unit above the ball's starting centre, well inside the ball
    // if it is still there.
    const auto ballIsGone = [](Yard& y) { return !y.world->getShape({0, Stage::RADIUS}); };
    const struct {
        const char* what;
        std::function<void(Yard&)> change;
        std::function<bool(Yard&)> done;
    } cases[] = {
        {"node", [](Yard& y) { y.ball->getNode()->removeFromParent(); },
         [&](Yard& y) {
             // Both lists must be empty: the post loses the rope that was in the world, and the
             // ground loses the joint that never was.
             return ballIsGone(y) && y.post->getJoints().empty() && y.ground->getJoints().empty();
         }},
        {"component", [](Yard& y) { y.ball->getNode()->removeAllComponents(); }, ballIsGone},
        {"all nodes", [](Yard& y) { y.scene->removeAllChildren(); }, ballIsGone},
        {"all bodies, then their nodes",
         [](Yard& y) {
             // The bodies leave the world first, so their nodes then go with bodies that are
             // already out of it.
             y.world->removeAllBodies();
             y.scene->removeAllChildren();
         },
         ballIsGone},
        {"shape", [](Yard& y) { y.ball->removeAllShapes(); }, ballIsGone},
        {"shape to another body", [](Yard& y) { y.ground->addShape(y.ball->getShapes().front()); },
         [](Yard& y) {
             return y.world->getShape({0, -51}) != nullptr;
         }},
        {"joint", [](Yard& y) { y.world->removeJoint(y.rope); },
         [](Yard& y) { return y.post->getJoints().empty(); }},
        {"dynamics", [](Yard& y) { y.ball->setDynamic(false); },
         [](Yard& y) { return cpBodyGetType(y.ball->getCPBody()) == CP_BODY_TYPE_KINEMATIC; }},
        {"new node",
         [](Yard& y) {
             // The pointer moves on to the new ball, so that the check below looks at that one.
             y.ball = y.addBall({300, 500});
         },
         [](Yard& y) {
             // The margin of 5 allows for what the new ball falls in the few frames after it was
             // added.
             return Stage::placeOf(y.ball).fuzzyEquals({300, 500}, 5);
         }},
    };
    // Nine changes at five moments, each with and without further frames, make 90 yards, and each
    // is built afresh so that no change affects the next.
    for (const auto& [what, change, done] : cases)
        for (const Moment moment :
             {Moment::BEGIN, Moment::PRE_SOLVE, Moment::POST_SOLVE, Moment::SEPARATE, Moment::QUERY})
            for (const bool updatedAgain : {true, false}) {
                SCOPED_TRACE(testing::Message() << what << " at " << static_cast<int>(moment));
                ContactCount count;
                bool changed = false;
                Yard yard;
                const auto act = [&](Moment now) {
                    // The exchange is reached only at the chosen moment and sets the flag before
                    // the change runs. Removing the ball during a separation causes another
                    // separation, which then finds the flag set and does not start the change
                    // again.
                    if (now == moment && !std::exchange(changed, true))
                        change(yard);
                };
                callAtEveryContactEvent(yard, count, act);
                yard.run(1);
                // The balls rest and would not separate by themselves, so disabling the post ends
                // its contact with the ground.
                if (moment == Moment::SEPARATE)
                    yard.post->setEnabled(false);
                if (moment == Moment::QUERY)
                    queryEverything(yard.world, [&] { act(moment); });
                ASSERT_TRUE(changed);
                // Without further frames the yard ends right after the change, before the world
                // has been stepped again. The result is checked only in the other case, once the
                // world has had frames to carry the change out.
                if (updatedAgain) {
                    yard.run(2);
                    Stage::clearPool();
                    EXPECT_TRUE(done(yard));
                }
                // Ending has to report the separation of contacts that are still open, such as
                // that of the post when only the ball was removed, so the count is read
                // afterwards.
                yard.end();
                EXPECT_EQ(count.open, 0);
            }
}

TEST_F(RemovalTest, ABodyThatACallbackRemovesAndAddsAgainKeepsItsContact) {
    ContactCount count;
    Stage stage;
    stage.addGround();
    PhysicsBody* ball = stage.addBall({0, Stage::RADIUS - 1});
    callAtEveryContactEvent(stage, count, [&](Moment moment) {
        if (moment != Moment::BEGIN)
            return;
        // Both calls happen inside the begin callback, while the step that found the contact is
        // still running.
        ball->removeFromWorld();
        ball->addToPhysicsWorld();
    });
    stage.run(5);
    // A contact that separated and began anew would also leave open at 1, so it is begun that
    // tells a kept contact from a second one.
    EXPECT_EQ(count.begun, 1);
    EXPECT_EQ(count.open, 1);
}

/// Two worlds in which bodies crowd, and things happen to them at random.
class Turmoil {
public:
    explicit Turmoil(unsigned int seed) : _random(seed) {
        // Only the first stage is listened to, so count covers its contacts alone. The second is a
        // world that bodies come from and go to.
        callAtEveryContactEvent(_stages[0], count, [this](Moment) { hear(); });
    }

    void run() {
        for (int frame = 0; frame < 150; ++frame) {
            addBody();
            changeSomething();
            Stage::clearPool();
            _stages[pick(2)].run(1);
        }
        // The stages end in either order. Exit callbacks of the first to end may still change the
        // other, while changeSomething leaves an ended stage alone.
        const int first = pick(2);
        _stages[first].end();
        _stages[1 - first].end();
        Stage::clearPool(); // a scene that a callback has worked on ends here
    }

    ContactCount count;

private:
    // Gives a number from 0 to choices - 1. As choices must not be 0, callers ask whether a list
    // is empty before they pick from it. The seed fixes the sequence of numbers, which is why
    // failures name it.
    int pick(std::int64_t choices) { return static_cast<int>(_random() % choices); }

    // A change may cause further callbacks that land here again, so changes nest; odds of one in
    // eight keep such chains short.
    void hear() {
        if (pick(8) == 0)
            changeSomething();
    }

    void addBody() {
        PhysicsShape* shape = PhysicsShapeCircle::create(10);
        if (pick(4) == 0)
            shape = PhysicsShapeEdgeBox::create(Size(15, 15));
        PhysicsBody* body = PhysicsBody::create();
        body->addShape(shape);
        Stage& stage = _stages[pick(2)];
        const Vector<PhysicsBody*>& others = stage.world->getAllBodies();
        // With no bodies the test stops before pick could divide by zero. Otherwise about half the
        // new nodes hang below the node of a body already in that world.
        Node* parent = others.empty() || pick(2) ? nullptr : others.at(pick(others.size()))->getNode();
        // Positions from 0 to 59 on both axes are close together for circles of radius 10, so
        // bodies touch often.
        stage.add(body, Vec2(pick(60), pick(60)), parent);
        // Set after the node was added, so hear is not called for that first entry, only for later
        // ones.
        body->getNode()->setOnEnterCallback([this] { hear(); });
        body->getNode()->setOnExitCallback([this] { hear(); });
    }

    void changeSomething() {
        const Stage& stage = _stages[pick(2)];
        if (!stage.scene) // it has ended
            return;
        PhysicsWorld* world = stage.world;
        const Vector<PhysicsBody*>& bodies = world->getAllBodies();
        if (bodies.empty())
            return;
        PhysicsBody* body = bodies.at(pick(bodies.size()));
        PhysicsBody* other = bodies.at(pick(bodies.size()));
        // One of these runs for each call. Clearing a whole scene or world goes ahead in one of
        // ten picks, as the worlds would otherwise hardly fill. body and other may be the same.
        const std::function<void()> changes[] = {
            [&] { body->getNode()->removeFromParent(); },
            [&] { body->getNode()->removeAllChildren(); },
            [&] { body->getNode()->removeAllComponents(); },
            [&] { pick(10) ? void() : stage.scene->removeAllChildren(); },
            [&] { pick(10) ? void() : world->removeAllBodies(); },
            [&] {
                // The target may be the world the body is already in, or one whose stage has
                // ended, which is passed over.
                if (const Stage& target = _stages[pick(2)]; target.scene)
                    target.world->addBody(body);
            },
            [&] { body->removeAllShapes(); },
            [&] { other->addShape(body->getShape(0)); },
            [&] { body->setDynamic(!body->isDynamic()); },
            [&] { body->setEnabled(!body->isEnabled()); },
            [&] { body->setResting(true); },
            [&] {
                // A body is not joined to itself; addJoint gets a null instead and has to put up
                // with it, as removeJoint does below.
                world->addJoint(body == other ? nullptr
                                              : PhysicsJointLimit::construct(body, other, {}, {}, 0, 50));
            },
            [&] { world->removeJoint(body->getJoints().empty() ? nullptr : body->getJoints().front()); },
            [&] { queryEverything(world, [&] { pick(30) ? void() : changeSomething(); }); },
        };
        changes[pick(std::size(changes))]();
    }

    std::mt19937 _random;
    // Callbacks of the stages use count and _random, which are declared earlier and so are
    // destroyed later than the stages.
    Stage _stages[2];
};

TEST_F(RemovalTest, EveryContactEndsWhateverHappens) {
    for (unsigned int seed = 0; seed < 50; ++seed) {
        Turmoil turmoil(seed);
        turmoil.run();
        // A run without contacts would pass the next check without proving anything.
        EXPECT_GT(turmoil.count.begun, 0) << seed;
        EXPECT_EQ(turmoil.count.open, 0) << seed;
    }
}

} // namespace
