/*
 * Checks how the world divides time into steps, when it calls its callbacks, and how it finds
 * shapes by area, point or ray. Step lengths are not read from the world but recorded during each
 * step, by a contact listener that asks the underlying space for its current time step. The
 * queries use two balls at known places, and a third body in a transformed layer shows which
 * queries take in bodies that have not been stepped yet.
 */
#include "tests/engine/physics/PhysicsFixture.h"

using namespace engine;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

using PhysicsWorldTest = PhysicsFixture;

TEST_F(PhysicsWorldTest, CutsTimeIntoStepsAsItIsSet) {
    const struct {
        const char* mode;
        std::function<void(PhysicsWorld&)> act;
        std::vector<float> steps;
    } cases[] = {
        {"every third update",
         [](PhysicsWorld& w) {
             w.setUpdateRate(3);
             w.setSpeed(2);
             for (int i = 0; i < 5; ++i)
                 w.update(0.01f);
         },
         {0.06f}},
        {"substeps",
         [](PhysicsWorld& w) {
             w.setUpdateRate(5);
             w.setSubsteps(2);
             // Zero substeps are refused. Setting two also ends the update rate of 5, since the
             // single update steps at once.
             w.setSubsteps(0);
             w.update(0.1f);
         },
         {0.05f, 0.05f}},
        {"fixed rate, with the remainder carried",
         [](PhysicsWorld& w) {
             // A rate of 50 gives steps of 0.02, doubled by the speed to 0.04. The first update
             // makes two and keeps 0.01; with 0.015 more that is enough for a third.
             w.setFixedUpdateRate(50);
             w.setSpeed(2);
             w.update(0.05f);
             w.update(0.015f);
         },
         {0.04f, 0.04f, 0.04f}},
        {"negative fixed rate",
         [](PhysicsWorld& w) {
             w.setFixedUpdateRate(-1);
             w.update(0.1f);
         },
         {0.1f}},
        {"by hand",
         [](PhysicsWorld& w) {
             // A manual step is ignored while the world steps by itself. Once it does not, the
             // time is taken as given, without the speed.
             w.step(0.3f);
             w.setAutoStep(false);
             w.setSpeed(2);
             w.step(0.1f);
         },
         {0.1f}},
    };
    for (const auto& [mode, act, expected] : cases) {
        std::vector<float> steps;
        Stage stage;
        PhysicsBody* ball = stage.addBall({0, 0});
        // Two balls in the same place are in contact from the start, so each step reports exactly
        // one time.
        stage.addBall({0, 0});
        stage.listen()->contactPreSolveCallback = [&](PhysicsContact&, PhysicsContactPreSolve&) {
            steps.push_back(static_cast<float>(cpSpaceGetCurrentTimeStep(cpBodyGetSpace(ball->getCPBody()))));
            return false;
        };
        act(*stage.world);
        EXPECT_THAT(steps, testing::Pointwise(testing::FloatEq(), expected)) << mode;
    }
}

TEST_F(PhysicsWorldTest, AnUpdateOfNoTimeOnlyPlacesTheBodies) {
    std::string calls;
    world->setPreUpdateCallback([&] { calls += "pre "; });
    world->setPostUpdateCallback([&] { calls += "post "; });
    PhysicsBody* ball = addBall({3, 4});
    world->update(0);
    EXPECT_TRUE(isSimulated(ball));
    EXPECT_THAT(ball->getPosition(), IsAt(3, 4));
    run(1);
    world->setAutoStep(false);
    run(1);
    // The update of no time makes only the first call, the normal frame makes both, and with
    // automatic stepping off there are none.
    EXPECT_EQ(calls, "pre pre post ");
}

TEST_F(PhysicsWorldTest, FindsShapes) {
    world->setGravity(Vec2::ZERO);
    PhysicsShape* left = addBall({100, 0})->getShapes().front();
    PhysicsShape* right = addBall({200, 0})->getShapes().front();
    run(1);

    std::vector<PhysicsShape*> found;
    const auto collect = [](PhysicsWorld&, PhysicsShape& shape, void* list) {
        static_cast<std::vector<PhysicsShape*>*>(list)->push_back(&shape);
        return true;
    };
    // The rectangle covers x from 109 to 191 and y from 9 to 14. It meets only the corners of the
    // balls' bounding boxes, and that is enough here.
    world->queryRect(collect, Rect(109, 9, 82, 5), &found);
    EXPECT_THAT(std::exchange(found, {}), UnorderedElementsAre(left, right));
    // A point must lie in the shape itself: (109, 9) is about 12.7 from the left ball's centre,
    // beyond its radius of 10.
    world->queryPoint(collect, {109, 9}, &found);
    world->queryPoint(collect, {205, 0}, &found);
    EXPECT_THAT(std::exchange(found, {}), ElementsAre(right));
    EXPECT_TRUE(std::ranges::equal(world->getShapes({100, 5}), std::array{left}));
    EXPECT_EQ(world->getShape({150, 0}), nullptr);

    std::vector<PhysicsRayCastInfo> hits;
    bool wantsMore = true;
    const auto note = [&](PhysicsWorld&, const PhysicsRayCastInfo& hit, void*) {
        hits.push_back(hit);
        return wantsMore;
    };
    world->rayCast(note, {0, 0}, {300, 0}, nullptr);
    ASSERT_EQ(hits.size(), 2u);
    // Hits may come in any order, so the nearest one is found by its fraction, here 90 / 300.
    const PhysicsRayCastInfo first = std::ranges::min(hits, {}, &PhysicsRayCastInfo::fraction);
    EXPECT_EQ(first.shape, left);
    EXPECT_THAT(first.contact, IsAt(90, 0));
    EXPECT_THAT(first.normal, IsAt(-1, 0));
    EXPECT_THAT(first.end, IsAt(300, 0));
    EXPECT_FLOAT_EQ(first.fraction, 0.3f);
    // Returning false ends the cast, so only one hit is added to the two.
    wantsMore = false;
    world->rayCast(note, {0, 0}, {300, 0}, nullptr);
    EXPECT_EQ(hits.size(), 3u);

    Node* layer = Node::create();
    scene->addChild(layer);
    PhysicsBody* newcomer = add(PhysicsBody::createBox(Size(20, 2)), {10, 0}, layer);
    layer->setPosition(500, 0);
    layer->setScale(-2);
    layer->setRotation(90);
    // The layer puts the box's centre at (500, 20) and stands it upright, 40 long, so the point is
    // inside. This call does not see the new body yet, while the query after it brings the world
    // up to date first.
    EXPECT_EQ(world->getShape({500, 35}), nullptr);
    world->queryPoint(collect, {500, 35}, &found);
    EXPECT_THAT(found, ElementsAre(newcomer->getShapes().front()));
    const PhysicsShape* later = newcomer->addShape(PhysicsShapeBox::create(Size(3, 1)));
    run(1);
    // A shape added later takes on the node's scale as well: 3 * 1 * 2 * 2 = 12.
    EXPECT_FLOAT_EQ(later->getArea(), 12);
}

} // namespace
