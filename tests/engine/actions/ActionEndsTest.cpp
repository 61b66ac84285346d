/*
 * Runs each action of a table in each way of another and compares where the node ends with a
 * second node, changed directly by plain setters. An entry of the first table pairs a factory with
 * the effect of one run, and an entry of the second wraps the action and says how often that
 * effect shows. The tests multiply the two, so a new entry in either table is tried with the whole
 * of the other. Further tests let actions run backwards, on another target and side by side.
 */
#include "engine/actions/AppearanceActions.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Repeat.h"
#include "engine/actions/ReverseTime.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/Spawn.h"
#include "engine/actions/Speed.h"
#include "engine/actions/SplineActions.h"
#include "engine/actions/TargetedAction.h"
#include "engine/actions/TransformActions.h"
#include "tests/engine/actions/ActionFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::FloatNear;
using testing::Pointwise;

namespace {

/// Everything that these actions change.
std::vector<float> stateOf(const Node* node) {
    // A flat list of floats lets one matcher compare the whole state with a tolerance. An action
    // that changes another property needs an entry here, or its end goes unchecked.
    const Vec3 position = node->getPosition3D();
    const Size& size = node->getContentSize();
    const Color3B& color = node->getColor();
    return {position.x,
            position.y,
            position.z,
            node->getRotationSkewX(),
            node->getRotationSkewY(),
            node->getScaleX(),
            node->getScaleY(),
            node->getScaleZ(),
            node->getSkewX(),
            node->getSkewY(),
            size.width,
            size.height,
            static_cast<float>(node->getOpacity()),
            static_cast<float>(color.r),
            static_cast<float>(color.g),
            static_cast<float>(color.b),
            static_cast<float>(node->isVisible())};
}

// The values differ from a new node's defaults, so an action that starts from a default instead of
// the node's own value ends in the wrong place. The tables rely on some of them, such as the
// position (10, 20).
Node* createNode() {
    Node* node = Node::create();
    node->setPosition3D({10, 20, 5});
    node->setRotation(30);
    node->setScale(2, 3);
    node->setSkewX(15);
    node->setSkewY(25);
    node->setContentSize({40, 50});
    node->setOpacity(200);
    node->setColor({100, 110, 120});
    return node;
}

void move(Node* node, float x, float y, float z = 0) {
    node->setPosition3D(node->getPosition3D() + Vec3(x, y, z));
}

// The path ends at (30, -40). For the relative splines it has to begin at zero, and for the
// absolute ones at the node's own (10, 20), so that the node does not jump at the start and the
// reverse leads back to it.
PointArray* points(const Vec2& first) {
    PointArray* array = PointArray::create(3);
    array->setControlPoints({first, {50, 10}, {30, -40}});
    return array;
}

// The first point is the end of the curve. The other two only bend it and leave no trace in the
// final state.
const BezierConfig CURVE{{30, 40}, {-10, 0}, {50, 20}};

// Tells whether an action followed by its reverse brings back the state of createNode. The answer
// can depend on that state: Hide restores because the node is visible at first.
enum Reverse { RESTORES, RESTORES_NOT };

/// An action, and what one run of it makes of a node.
const struct {
    const char* name;
    // A factory and not an action, since each run needs a fresh object without progress or target.
    std::function<FiniteTimeAction*()> create;
    // Must hold for repeated runs as well: a relative effect adds up, and an absolute one gives
    // the same result again.
    std::function<void(Node*)> effect;
    Reverse reverse;
} ACTIONS[] = {
    {"MoveBy", [] { return MoveBy::create(1, Vec2(7, -8)); }, [](Node* n) { move(n, 7, -8); }, RESTORES},
    {"MoveBy in space", [] { return MoveBy::create(1, Vec3(7, -8, 9)); }, [](Node* n) { move(n, 7, -8, 9); },
     RESTORES},
    {"MoveTo", [] { return MoveTo::create(1, Vec2(7, -8)); },
     [](Node* n) { n->setPosition3D(Vec3(7, -8, 0)); }, RESTORES_NOT},
    {"JumpBy", [] { return JumpBy::create(1, Vec2(7, -8), 30, 2); }, [](Node* n) { move(n, 7, -8); },
     RESTORES},
    {"JumpTo", [] { return JumpTo::create(1, Vec2(7, -8), 30, 2); }, [](Node* n) { n->setPosition(7, -8); },
     RESTORES_NOT},
    {"BezierBy", [] { return BezierBy::create(1, CURVE); }, [](Node* n) { move(n, 30, 40); }, RESTORES},
    {"BezierTo", [] { return BezierTo::create(1, CURVE); }, [](Node* n) { n->setPosition(30, 40); },
     RESTORES_NOT},
    {"CardinalSplineBy", [] { return CardinalSplineBy::create(1, points(Vec2::ZERO), 0.2f); },
     [](Node* n) { move(n, 30, -40); }, RESTORES},
    {"CardinalSplineTo", [] { return CardinalSplineTo::create(1, points(Vec2(10, 20)), 0.2f); },
     [](Node* n) { n->setPosition(30, -40); }, RESTORES},
    {"CatmullRomBy", [] { return CatmullRomBy::create(1, points(Vec2::ZERO)); },
     [](Node* n) { move(n, 30, -40); }, RESTORES},
    {"CatmullRomTo", [] { return CatmullRomTo::create(1, points(Vec2(10, 20))); },
     [](Node* n) { n->setPosition(30, -40); }, RESTORES},
    {"RotateBy", [] { return RotateBy::create(1, 100); },
     [](Node* n) { n->setRotation(n->getRotation() + 100); }, RESTORES},
    {"RotateBy with skew", [] { return RotateBy::create(1, 10, 20); },
     [](Node* n) {
         n->setRotationSkewX(n->getRotationSkewX() + 10);
         n->setRotationSkewY(n->getRotationSkewY() + 20);
     },
     RESTORES},
    {"RotateTo", [] { return RotateTo::create(1, 100); }, [](Node* n) { n->setRotation(100); }, RESTORES_NOT},
    {"ScaleBy", [] { return ScaleBy::create(1, 2, 0.5f); },
     [](Node* n) { n->setScale(n->getScaleX() * 2, n->getScaleY() * 0.5f); }, RESTORES},
    {"ScaleTo", [] { return ScaleTo::create(1, 7); },
     [](Node* n) {
         n->setScale(7);
         // A single factor is expected to reach z too, unlike in ScaleBy, whose two factors leave
         // it alone.
         n->setScaleZ(7);
     },
     RESTORES_NOT},
    {"SkewBy", [] { return SkewBy::create(1, 10, 20); },
     [](Node* n) {
         n->setSkewX(n->getSkewX() + 10);
         n->setSkewY(n->getSkewY() + 20);
     },
     RESTORES},
    {"SkewTo", [] { return SkewTo::create(1, 10, 20); },
     [](Node* n) {
         n->setSkewX(10);
         n->setSkewY(20);
     },
     RESTORES_NOT},
    {"ResizeBy", [] { return ResizeBy::create(1, Size(7, 8)); },
     [](Node* n) { n->setContentSize(n->getContentSize() + Size(7, 8)); }, RESTORES},
    {"ResizeTo", [] { return ResizeTo::create(1, Size(7, 8)); },
     [](Node* n) { n->setContentSize(Size(7, 8)); }, RESTORES_NOT},
    {"Blink", [] { return Blink::create(1, 3); }, [](Node*) {}, RESTORES},
    {"FadeTo", [] { return FadeTo::create(1, 50); }, [](Node* n) { n->setOpacity(50); }, RESTORES_NOT},
    {"FadeIn", [] { return FadeIn::create(1); }, [](Node* n) { n->setOpacity(255); }, RESTORES},
    {"FadeOut", [] { return FadeOut::create(1); }, [](Node* n) { n->setOpacity(0); }, RESTORES},
    {"TintBy", [] { return TintBy::create(1, 20, -30, 0); },
     [](Node* n) {
         const Color3B& color = n->getColor();
         // The sums must stay within a byte even after three runs, or the cast would wrap. From
         // (100, 110, 120) they end at (160, 20, 120).
         n->setColor(Color3B(static_cast<std::uint8_t>(color.r + 20), static_cast<std::uint8_t>(color.g - 30),
                             color.b));
     },
     RESTORES},
    {"TintTo", [] { return TintTo::create(1, 0, 255, 7); }, [](Node* n) { n->setColor(Color3B(0, 255, 7)); },
     RESTORES_NOT},
    {"Show", [] { return Show::create(); }, [](Node*) {}, RESTORES_NOT},
    {"Hide", [] { return Hide::create(); }, [](Node* n) { n->setVisible(false); }, RESTORES},
    {"ToggleVisibility", [] { return ToggleVisibility::create(); },
     [](Node* n) { n->setVisible(!n->isVisible()); }, RESTORES},
    {"Place", [] { return Place::create(Vec2(7, 8)); }, [](Node* n) { n->setPosition(7, 8); }, RESTORES_NOT},
};

// Speed and the eases want an ActionInterval, which instant actions such as Show are not. A
// sequence of one makes any finite action fit.
ActionInterval* interval(FiniteTimeAction* action) {
    return Sequence::create(action, nullptr);
}

// Removes the running actions from inside one of them, so the sequence that contains this call is
// taken off its node in the middle of its own step.
CallFuncN* stopAll() {
    return CallFuncN::create([](Node* node) { node->stopAllActions(); });
}

/// A way to run an action, and how often its effect then shows.
const struct {
    const char* name;
    std::function<Action*(FiniteTimeAction*)> wrap;
    // How often the effect is applied to the expected node. It is 1 even where the action occurs
    // twice, if the second one must not run.
    int runs;
} WAYS[] = {
    {"alone", [](FiniteTimeAction* a) { return a; }, 1},
    {"as a clone", [](FiniteTimeAction* a) { return a->clone(); }, 1},
    {"at the beginning",
     [](FiniteTimeAction* a) { return Sequence::create(a, DelayTime::create(1), nullptr); }, 1},
    {"in the middle",
     [](FiniteTimeAction* a) {
         // The clone is made of the finished sequence, so the copy has to reach the nested actions
         // too.
         return Sequence::create(DelayTime::create(1), a, DelayTime::create(1), nullptr)->clone();
     },
     1},
    {"at the end", [](FiniteTimeAction* a) { return Sequence::create(DelayTime::create(1), a, nullptr); }, 1},
    {"beside a longer one",
     [](FiniteTimeAction* a) { return Spawn::create(a, DelayTime::create(2), nullptr); }, 1},
    {"beside a shorter one",
     [](FiniteTimeAction* a) { return Spawn::create(DelayTime::create(0.5f), a, nullptr); }, 1},
    {"three times", [](FiniteTimeAction* a) { return Repeat::create(a, 3); }, 3},
    {"three times in a sequence",
     [](FiniteTimeAction* a) {
         return Sequence::create(Repeat::create(a, 3), DelayTime::create(1), nullptr);
     },
     3},
    {"sped up", [](FiniteTimeAction* a) { return Speed::create(interval(a), 3); }, 1},
    {"slowed down", [](FiniteTimeAction* a) { return Speed::create(interval(a), 0.3f)->clone(); }, 1},
    {"eased", [](FiniteTimeAction* a) { return EaseSineInOut::create(interval(a)); }, 1},
    {"until it removes itself",
     [](FiniteTimeAction* a) {
         // The clone at the end must never run. If it did, MoveBy would show 14 instead of 7 in x.
         return Sequence::create(a, stopAll(), DelayTime::create(1), a->clone(), nullptr);
     },
     1},
    {"for ever, until it removes itself",
     [](FiniteTimeAction* a) {
         // Only the call at the end breaks the loop, in the first round, so the effect shows once.
         return RepeatForever::create(Sequence::create(a, DelayTime::create(1), stopAll(), nullptr));
     },
     1},
};

class ActionEndsTest : public ActionFixture {
protected:
    // Takes a new node for the fixture, runs the action on it to its end, and applies the effect
    // to a twin as often as given. With 0 runs the action must leave the node as it was created.
    // The tolerance of 0.01 allows for rounding in the interpolation.
    void expectRuns(int runs, Action* action, const std::function<void(Node*)>& effect) {
        adopt(createNode());
        finish(action);
        Node* expected = createNode();
        for (int i = 0; i < runs; ++i)
            effect(expected);
        EXPECT_THAT(stateOf(node), Pointwise(FloatNear(0.01f), stateOf(expected)));
    }
};

TEST_F(ActionEndsTest, IsTheSameWhateverRunsTheAction) {
    for (const auto& [actionName, create, effect, reverse] : ACTIONS) {
        for (const auto& [wayName, wrap, runs] : WAYS) {
            SCOPED_TRACE(std::string(actionName) + " " + wayName);
            // The action is created anew for every way, so no run can influence the next.
            expectRuns(runs, wrap(create()), effect);
        }
    }
}

TEST_F(ActionEndsTest, IsTheBeginningAfterTheReverse) {
    for (const auto& [name, create, effect, reverse] : ACTIONS) {
        if (reverse == RESTORES_NOT)
            continue;
        SCOPED_TRACE(name);
        FiniteTimeAction* action = create();
        // The reverse is made before the action has run, so it cannot yet know the state it has to
        // restore.
        expectRuns(0, Sequence::create(action, action->reverse(), nullptr), effect);
        // Reversing a sequence also has to turn the order of its parts, and each part must go back
        // to where it began and not to where the whole did.
        Sequence* twice = Sequence::create(create(), create(), nullptr);
        expectRuns(0, Sequence::create(twice, twice->reverse(), nullptr), effect);
    }
}

TEST_F(ActionEndsTest, IsTheBeginningWhenTimeRunsBack) {
    for (const auto& [name, create, effect, reverse] : ACTIONS) {
        FiniteTimeAction* action = create();
        // Instant actions have no time that could run backwards.
        if (action->getDuration() == 0)
            continue;
        SCOPED_TRACE(name);
        // This includes the actions that have no restoring reverse, because at their time 0 they
        // still show the state they started from.
        expectRuns(0, ReverseTime::create(action), effect);
        // Reversed twice, the action runs forwards again. It has already run on the node before,
        // so it must also pick up its start afresh from the new one.
        expectRuns(1, ReverseTime::create(action)->reverse(), effect);
    }
}

TEST_F(ActionEndsTest, ShowsOnTheForcedTarget) {
    Node* other = createNode();
    auto* action = TargetedAction::create(other, MoveBy::create(1, Vec2(7, 8)));
    // The action runs on the fixture's node, which must stay untouched while the other one moves
    // from (10, 20) to (17, 28).
    expectRuns(0, action, [](Node*) {});
    EXPECT_EQ(other->getPosition(), Vec2(17, 28));
    // The reverse has to keep the forced target, or the other node would stay at (17, 28).
    finish(action->reverse());
    EXPECT_EQ(other->getPosition(), Vec2(10, 20));
}

TEST_F(ActionEndsTest, AddsUpForMovesSideBySide) {
    node->setPosition(1, 1);
    node->runAction(MoveBy::create(1, Vec2(100, 0)));
    node->runAction(JumpBy::create(1, {0, 50}, 20, 3));
    // A step without time starts both actions before the clock moves.
    step(0);
    step(0.5f);
    // A change from outside in the middle of the moves must survive. That works only if each
    // action adds its own progress to the current position instead of setting one computed from
    // the start.
    node->setPosition(node->getPosition() + Vec2(1000, 0));
    step(0.5f);
    // The start, the move and the shift make 1 + 100 + 1000 = 1101. In y the three jumps have come
    // down again, which leaves 1 + 50 = 51.
    EXPECT_THAT(node->getPosition().x, FloatNear(1101, 0.01f));
    EXPECT_THAT(node->getPosition().y, FloatNear(51, 0.01f));
}

} // namespace
