/*
 * Checks the values that actions give a node at chosen points of their course. The helper at()
 * starts an action on the fixture's node and sets one normalised time directly, without the
 * manager, while finish() takes an action through its whole life, including its stop. Both read
 * the starting values from the node as it is then, so the tests set position, rotation, colour or
 * opacity first.
 */
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/CameraActions.h"
#include "engine/actions/Follow.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TransformActions.h"
#include "tests/engine/actions/ActionFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

PointArray* array(std::vector<Vec2> points) {
    PointArray* result = PointArray::create(0);
    result->setControlPoints(std::move(points));
    return result;
}

/// What a node passes on its way.
class ActionPathsTest : public ActionFixture {
protected:
    // t is the share of the duration from 0 to 1, not seconds. The action is not stopped
    // afterwards, so nothing that stop() would restore is restored.
    void at(float t, Action* action) {
        action->startWithTarget(node);
        action->update(t);
    }
    void expectPosition(float x, float y) {
        EXPECT_NEAR(node->getPosition().x, x, 0.001f);
        EXPECT_NEAR(node->getPosition().y, y, 0.001f);
    }
};

TEST_F(ActionPathsTest, LeadOverHopsAndCurves) {
    // With two hops, time 0.25 is the middle of the first, at full height 50, and 0.5 is the
    // landing between them. The Bezier lists give the end first, then the two control points: at
    // 0.5, x is 0.375 * 0 + 0.375 * 80 + 0.125 * 80 = 40. The three spline points make two
    // sections, so 0.25 is the middle of the first. There the third point, weighted -0.03125,
    // pulls y to -3.125, while tension 1 takes that pull away.
    const struct {
        const char* name;
        Action* action;
        float t;
        Vec2 position;
    } cases[] = {
        {"first hop", JumpBy::create(1, {100, 0}, 50, 2), 0.25f, {25, 50}},
        {"between hops", JumpBy::create(1, {100, 0}, 50, 2), 0.5f, {50, 0}},
        {"no hop", JumpBy::create(1, {100, 20}, 50, 0), 0.25f, {25, 5}},
        {"curve", BezierBy::create(1, {{80, 0}, {0, 80}, {80, 80}}), 0.5f, {40, 60}},
        {"curve to a point", BezierTo::create(1, {{80, 0}, {0, 80}, {80, 80}}), 0.25f, {12.5f, 45}},
        {"spline", CatmullRomTo::create(1, array({{0, 0}, {100, 0}, {100, 100}})), 0.25f, {50, -3.125f}},
        {"point of a spline", CatmullRomTo::create(1, array({{0, 0}, {100, 0}, {100, 100}})), 0.5f, {100, 0}},
        {"tight spline",
         CardinalSplineTo::create(1, array({{0, 0}, {100, 0}, {100, 100}}), 1),
         0.25f,
         {50, 0}},
        {"spline of one point", CatmullRomBy::create(1, array({{7, 8}})), 0.3f, {7, 8}},
    };
    for (const auto& [name, action, t, position] : cases) {
        SCOPED_TRACE(name);
        // Relative actions add to the position at their start, so each case has to begin at the
        // origin.
        node->setPosition(Vec2::ZERO);
        at(t, action);
        expectPosition(position.x, position.y);
    }
}

TEST_F(ActionPathsTest, TakeTheShorterWayRound) {
    const struct {
        float from;
        float to;
        float end;
    } cases[] = {{350, 10, 370}, {-350, 10, -350}, {0, 540, 180}, {730, 0, 0}, {30, -170, 190}};
    for (const auto& [from, to, end] : cases) {
        SCOPED_TRACE(testing::Message() << from << " to " << to);
        node->setRotation(from);
        finish(RotateTo::create(1, to));
        EXPECT_NEAR(node->getRotation(), end, 0.001f);
        node->setRotation(from);
        finish(RotateTo::create(1, Vec3(0, 0, to)));
        EXPECT_NEAR(node->getRotation3D().z, end, 0.001f);
    }

    node->setSkewX(200);
    node->setSkewY(200);
    // At time 0 the node already shows the reduced start: 200 becomes 20 on X, but stays 200 on Y.
    at(0, SkewTo::create(1, 0, 0));
    EXPECT_EQ(node->getSkewX(), 20);
    EXPECT_EQ(node->getSkewY(), 200);
}

TEST_F(ActionPathsTest, TurnInSpace) {
    node->setRotation3D({10, 20, 30});
    RotateBy* turn = RotateBy::create(1, Vec3(2, 4, 6));
    // Half of the turn adds (1, 2, 3). The reversed clone starts from there and takes the same
    // away, so clone() and reverse() must both carry the three axes.
    at(0.5f, turn);
    EXPECT_EQ(node->getRotation3D(), Vec3(11, 22, 33));
    at(0.5f, turn->clone()->reverse());
    EXPECT_EQ(node->getRotation3D(), Vec3(10, 20, 30));
}

TEST_F(ActionPathsTest, BlinkInEqualParts) {
    for (const bool visible : {true, false}) {
        node->setVisible(visible);
        Blink* blink = Blink::create(1, 2);
        blink->startWithTarget(node);
        std::string pattern;
        // Two blinks give parts of 0.5 each, hidden in the first half and visible in the second.
        // The middle itself, at 0.25 and 0.75, still counts as hidden.
        for (const float t : {0.0f, 0.25f, 0.3f, 0.49f, 0.5f, 0.75f, 0.8f, 0.99f}) {
            blink->update(t);
            pattern += node->isVisible() ? "+" : "-";
        }
        EXPECT_EQ(pattern, "--++--++");
        // Stopping gives back the visibility from the start, also to a node that was hidden.
        blink->stop();
        EXPECT_EQ(node->isVisible(), visible);
    }
}

TEST_F(ActionPathsTest, FadeAndTintInWholeSteps) {
    // Halfway from 255 to 0 is 127.5, and the fraction is cut off, not rounded.
    at(0.5f, FadeTo::create(1, 0));
    EXPECT_EQ(node->getOpacity(), 127);
    node->setColor(Color3B::BLACK);
    at(0.5f, TintTo::create(1, 255, 128, 0));
    EXPECT_EQ(node->getColor(), Color3B(127, 64, 0));
    node->setColor({200, 0, 0});
    // Channels wrap round like bytes: 200 + 100 = 300 becomes 44, and 0 - 1 becomes 255.
    at(1, TintBy::create(1, 100, 0, -1));
    EXPECT_EQ(node->getColor(), Color3B(44, 0, 255));
}

TEST_F(ActionPathsTest, FadeBackToWhereTheReversedFadeBegan) {
    node->setOpacity(128);
    Action* back = nullptr;
    {
        const AutoreleasePool pool;
        FadeOut* fade = FadeOut::create(1);
        finish(fade);
        back = fade->reverse();
        // This reference carries the reversed action past the end of the pool, which gives up its
        // hold on the fade. What back needs from the fade must survive that.
        back->retain();
    }
    EXPECT_EQ(node->getOpacity(), 0);
    // The clone does not know where the fade began, so it goes to full opacity. The reversed
    // action itself returns to 128.
    finish(back->clone());
    EXPECT_EQ(node->getOpacity(), 255);
    finish(back);
    EXPECT_EQ(node->getOpacity(), 128);
    back->release();
}

TEST_F(ActionPathsTest, SplineShowsAMoveByOthersForOneUpdate) {
    node->setPosition(10, 10);
    // Tension 1 and two points give 25 at half time, added to the start at 10.
    CardinalSplineBy* spline = CardinalSplineBy::create(1, array({{0, 0}, {50, 0}}), 1);
    at(0.5f, spline);
    expectPosition(35, 10);
    // The push from 35 to 40 is added to the next update, which would otherwise return to 35. The
    // one after it goes by the path alone, to 10 + 50 = 60 and not 65.
    node->setPosition(40, 10);
    spline->update(0.5f);
    expectPosition(40, 10);
    spline->update(1);
    expectPosition(60, 10);
}

TEST_F(ActionPathsTest, SplineReversesItsPoints) {
    PointArray* points = array({{0, 0}, {10, 0}, {10, 10}});
    // Relative points are counted from the new start: from (10, 10) back to (10, 0) is (0, -10),
    // and to (0, 0) is (-10, -10). The absolute spline below just turns the order round.
    EXPECT_THAT(CardinalSplineBy::create(1, points, 0)->reverse()->getPoints()->getControlPoints(),
                ElementsAre(Vec2(0, 0), Vec2(0, -10), Vec2(-10, -10)));
    EXPECT_THAT(CatmullRomTo::create(1, points)->reverse()->getPoints()->getControlPoints(),
                ElementsAre(Vec2(10, 10), Vec2(10, 0), Vec2(0, 0)));
    // Both calls to reverse() must leave the array they were given as it was.
    EXPECT_THAT(points->getControlPoints(), ElementsAre(Vec2(0, 0), Vec2(10, 0), Vec2(10, 10)));
}

TEST_F(ActionPathsTest, PointArrayKeepsToItsEnds) {
    PointArray* points = array({{1, 1}, {2, 2}});
    // Inserting at the size of the array appends. The list grows to 0, 1, 2, 3, then loses 1, and
    // 4 takes the place of 2.
    points->insertControlPoint({3, 3}, 2);
    points->insertControlPoint({0, 0}, 0);
    points->removeControlPointAtIndex(1);
    points->replaceControlPoint({4, 4}, 1);
    EXPECT_THAT(points->getControlPoints(), ElementsAre(Vec2(0, 0), Vec2(4, 4), Vec2(3, 3)));
    // Reading clamps an index to the nearest end, but replacing does not. An empty array has no
    // end to clamp to, and the 5 given to create() adds no points.
    EXPECT_EQ(points->getControlPointAtIndex(-1), Vec2(0, 0));
    EXPECT_EQ(points->getControlPointAtIndex(3), Vec2(3, 3));
    EXPECT_THROW(points->replaceControlPoint({}, 3), std::out_of_range);
    EXPECT_THROW(PointArray::create(5)->getControlPointAtIndex(0), std::out_of_range);
}

TEST_F(ActionPathsTest, FollowKeepsANodeInView) {
    const float width = HeadlessDirector::WIDTH;
    const float height = HeadlessDirector::HEIGHT;
    Node* hero = Node::create();
    node->addChild(hero);
    hero->setPosition(2000, 1000);
    node->setPosition(7, 8);

    // The order matters, since the first case expects the position set just above, and the later
    // ones move the node. Following puts half the screen size minus the hero's position on the
    // node, plus an offset if there is one. At the edge x stops at width - 2100, so that nothing
    // beyond the world shows. A world 100 narrower than the screen is centred, which leaves 50 on
    // each side.
    const struct {
        const char* name;
        Follow* follow;
        Vec2 position;
    } cases[] = {
        {"a world that fits the screen", Follow::create(hero, {0, 0, width, height}), {7, 8}},
        {"no boundary", Follow::create(hero), {width / 2 - 2000, height / 2 - 1000}},
        {"off the middle",
         Follow::createWithOffset(hero, 10, 20)->clone(),
         {width / 2 - 1990, height / 2 - 980}},
        {"at the edge", Follow::create(hero, {0, 0, 2100, 5000}), {width - 2100, height / 2 - 1000}},
        {"a narrow, high world",
         Follow::create(hero, {0, 0, width - 100, 5000})->reverse(),
         {50, height / 2 - 1000}},
    };
    for (const auto& [name, follow, position] : cases) {
        SCOPED_TRACE(name);
        node->runAction(follow);
        step(0.1f);
        expectPosition(position.x, position.y);
        // Follow has no end of its own while the hero is in the scene, so it must be stopped
        // before the next case.
        node->stopAction(follow);
    }

    node->runAction(Follow::create(hero));
    // Follow ends once the hero has left the running scene. The reference keeps the hero itself
    // alive beyond its removal.
    hero->retain();
    hero->removeFromParent();
    step(0.1f);
    EXPECT_EQ(node->getNumberOfRunningActions(), 0);
    hero->release();
}

TEST_F(ActionPathsTest, OrbitTurnsTheNodeAboutItsAnchor) {
    node->setPosition(100, 50);
    node->setContentSize({40, 20});
    // Takes the lower right corner into the parent's space. Unturned, it lies at 100 + 40 minus
    // the anchor's share of the width: 120 for the middle, 140 for the corner.
    const auto rightEdge = [this] {
        Vec3 corner;
        node->getNodeToParentTransform().transformPoint({40, 0, 0}, &corner);
        return corner.x;
    };
    for (const Vec2& anchor : {Vec2(0.5f, 0.5f), Vec2(0, 0)}) {
        // NaN makes the orbit take up the node's present values, which here equal radius 1 and
        // angles 0, so both passes must agree. NaN + 1 stays NaN, so the radius follows along.
        for (const float present : {0.0f, std::nanf("")}) {
            node->setAnchorPoint(anchor);
            node->setAdditionalTransform(nullptr);
            const float radius = present + 1;
            OrbitCamera* orbit = OrbitCamera::create(1, radius, 0, present, 90, present, 0);
            finish(orbit);
            // A quarter turn shows the node edge on, so every x falls together at the anchor, 100.
            EXPECT_NEAR(rightEdge(), 100, 0.001f);
            finish(orbit->reverse());
            EXPECT_NEAR(rightEdge(), 140 - 40 * anchor.x, 0.001f);
        }
    }
}

} // namespace
