/*
 * Checks which times actions hand to their parts when they are chained, run side by side,
 * repeated, eased, reversed or sped up. Tracks and calls write into the shared list times, and
 * run() empties it, plays an action in frames of 0.25 seconds and returns the entries. A track's
 * offset tells the entries apart: 10.5 is the middle of the track with offset 10.
 */
#include "engine/actions/ActionFloat.h"
#include "engine/actions/ActionTween.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Repeat.h"
#include "engine/actions/ReverseTime.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/Spawn.h"
#include "engine/actions/Speed.h"
#include "tests/engine/actions/ActionFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace {

/// Actions that write down when they are updated.
class ActionTimeTest : public ActionFixture {
protected:
    /// Writes its normalised time, from 0 to 1.
    ActionFloat* track(float duration, float offset = 0) {
        // The track keeps no copy of the list but writes through the fixture, so it must not run
        // after the test.
        return ActionFloat::create(duration, offset, offset + 1, [this](float t) { times.push_back(t); });
    }
    CallFunc* call() {
        return CallFunc::create([this] { times.push_back(CALL); });
    }
    /// What the action does in frames of a quarter of a second.
    std::vector<float> run(Action* action) {
        times.clear();
        finish(action, 0.25f);
        return times;
    }

    // Tracks here write no negative numbers, so -1 cannot be taken for one of their times.
    static constexpr float CALL = -1;
    Node* other = Node::create();
    std::vector<float> times;
};

TEST_F(ActionTimeTest, BeginsWithTheFirstStep) {
    // The first step sets time 0 whatever its length, so one second takes five frames. With 0.6
    // seconds the frames give 0.25 / 0.6 and 0.5 / 0.6, and the last is capped at 1. Without any
    // duration the action goes straight to its end.
    EXPECT_THAT(run(track(1)), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
    EXPECT_THAT(run(track(0.6f)), Pointwise(FloatNear(1e-5f), {0.0f, 0.41667f, 0.83333f, 1.0f}));
    EXPECT_THAT(run(track(0)), ElementsAre(1));
    EXPECT_THAT(run(track(-1)), ElementsAre(0));
}

TEST_F(ActionTimeTest, PassesFromPartToPart) {
    // Five frames give six entries, because the frame at 0.5 seconds ends the first part and
    // begins the second.
    const std::vector<float> parts = {0, 0.5f, 1, 10, 10.5f, 11};
    EXPECT_EQ(run(Sequence::create(track(0.5f), track(0.5f, 10), nullptr)), parts);
    // Parts that a frame leaves out are done all the same, in order.
    EXPECT_THAT(run(Sequence::create(track(0.1f), call(), track(0.1f, 10), track(0.3f, 20), nullptr)),
                Pointwise(FloatNear(1e-5f), {0.0f, 1.0f, CALL, 11.0f, 20.16667f, 21.0f}));
}

TEST_F(ActionTimeTest, CallsInstantPartsOnce) {
    const struct {
        const char* name;
        Action* action;
        std::vector<float> times;
        // A call shares the frame of its neighbours and adds no step. In the last case the frame
        // at 0.25 seconds ends the first round and begins the second, hence 1, CALL, 0 together.
        int steps;
    } cases[] = {
        {"alone", call(), {CALL}, 1},
        {"first", Sequence::create(call(), track(0.5f), nullptr), {CALL, 0, 0.5f, 1}, 3},
        {"last", Sequence::create(track(0.5f), call(), nullptr), {0, 0.5f, 1, CALL}, 3},
        {"only instant parts", Sequence::create(call(), call(), call(), nullptr), {CALL, CALL, CALL}, 1},
        {"beside a long part", Spawn::create(track(0.5f), call(), nullptr), {0, CALL, 0.5f, 1}, 3},
        {"repeated", Repeat::create(call(), 3), {CALL, CALL, CALL}, 1},
        {"no times", Repeat::create(call(), 0), {}, 1},
        {"twice in a sequence",
         Repeat::create(Sequence::create(call(), track(0.25f), nullptr), 2),
         {CALL, 0, 1, CALL, 0, 1},
         3},
    };
    for (const auto& [name, action, expected, steps] : cases) {
        SCOPED_TRACE(name);
        // Cleared by hand, because run() would not return the number of steps.
        times.clear();
        EXPECT_EQ(finish(action, 0.25f), steps);
        EXPECT_EQ(times, expected);
    }
}

TEST_F(ActionTimeTest, RunsPartsSideBySide) {
    // The shorter track falls silent after its 1. Reversed, it waits half a second instead, so
    // that both reach their beginnings together.
    EXPECT_THAT(run(Spawn::create(track(0.5f), track(1, 10), nullptr)),
                ElementsAre(0, 10, 0.5f, 10.25f, 1, 10.5f, 10.75f, 11));
    EXPECT_THAT(run(Spawn::create(track(0.5f), track(1, 10), nullptr)->reverse()),
                ElementsAre(11, 10.75f, 1, 10.5f, 0.5f, 10.25f, 0, 10));
}

TEST_F(ActionTimeTest, RepeatsWithoutLosingTime) {
    EXPECT_THAT(run(Repeat::create(track(0.5f), 2)), ElementsAre(0, 0.5f, 1, 0, 0.5f, 1));
    EXPECT_THAT(run(Repeat::create(track(0), 3)), ElementsAre(1, 1, 1));
    EXPECT_THAT(run(Repeat::create(track(1), 0)), ElementsAre(0));
    EXPECT_EQ(Repeat::create(nullptr, 3), nullptr);

    times.clear();
    // Time beyond the end of a round carries over: the fourth frame stands at 1.125 seconds, so it
    // writes 1, 0 and 0.125.
    node->runAction(RepeatForever::create(track(1)));
    for (int i = 0; i < 5; ++i)
        step(0.375f);
    EXPECT_THAT(times, ElementsAre(0, 0.375f, 0.75f, 1, 0, 0.125f, 0.5f));
    // Three whole rounds pass in this one step, and the action is again in the middle of a round.
    step(3);
    EXPECT_EQ(times.back(), 0.5f);
    node->stopAllActions();
}

TEST_F(ActionTimeTest, BeginsNoRepetitionAfterItsRemoval) {
    const auto once = [this] {
        // The round is over after 0.1 seconds, so the frame at 0.25 would also begin the next one.
        // The last part has removed the action by then, so no second call may follow.
        auto* stopAll = CallFuncN::create([](Node* target) { target->stopAllActions(); });
        return Sequence::create(call(), DelayTime::create(0.1f), stopAll, nullptr);
    };
    EXPECT_THAT(run(Repeat::create(once(), 3)), ElementsAre(CALL));
    EXPECT_THAT(run(RepeatForever::create(once())), ElementsAre(CALL));
}

TEST_F(ActionTimeTest, SurvivesEasedTimeThatComesBack) {
    // Bouncing time runs back, and BackInOut also leaves the range from 0 to 1, so parts are
    // entered again from behind. Just the final value is fixed here.
    FiniteTimeAction* part = Sequence::create(call(), track(0.25f), nullptr);
    EXPECT_EQ(run(EaseBounceOut::create(Repeat::create(part, 2))).back(), 1);
    EXPECT_EQ(run(EaseBackInOut::create(Sequence::create(part, track(1), nullptr))).back(), 1);
}

TEST_F(ActionTimeTest, RunsBackAndAtAnotherSpeed) {
    EXPECT_THAT(run(ReverseTime::create(track(1))), ElementsAre(1, 0.75f, 0.5f, 0.25f, 0));
    // The second 10 comes from the step back into the first part, which first sets the second part
    // to its beginning.
    EXPECT_THAT(run(ReverseTime::create(Sequence::create(track(0.5f), track(0.5f, 10), nullptr))),
                ElementsAre(1, 11, 10.5f, 10, 10, 0.5f, 0));
    EXPECT_THAT(run(ReverseTime::create(call())->reverse()), ElementsAre(CALL));
    EXPECT_THAT(run(Speed::create(track(1), 2)), ElementsAre(0, 0.5f, 1));
    EXPECT_THAT(run(Speed::create(track(1), 2)->reverse()), ElementsAre(1, 0.5f, 0));

    times.clear();
    // At speed 0 the action never ends, so it is stepped three times by hand instead of with
    // finish().
    node->runAction(Speed::create(track(1), 0));
    for (int i = 0; i < 3; ++i)
        step(1);
    EXPECT_THAT(times, ElementsAre(0, 0, 0));
}

TEST_F(ActionTimeTest, IsEmptyWithoutParts) {
    EXPECT_EQ(Sequence::create(nullptr), nullptr);
    EXPECT_EQ(Sequence::create(Vector<FiniteTimeAction*>()), nullptr);
    EXPECT_EQ(Spawn::create(nullptr), nullptr);
    // The null ends the list of arguments, so the second call is not taken up.
    EXPECT_THAT(run(Sequence::create(call(), nullptr, call())), ElementsAre(CALL));
}

TEST_F(ActionTimeTest, TweensNamedValues) {
    // The tween reaches its target through the delegate interface, so the target must be both a
    // node and a delegate.
    struct Zooming : Node, ActionTweenDelegate {
        void updateTweenAction(float value, const std::string& key) override {
            calls.push_back(key + " " + std::to_string(value).substr(0, 3));
        }
        Events calls;
    };
    auto* zooming = new Zooming;
    adopt(zooming);
    // The fixture has taken its own reference in adopt(), so the one from new is given up.
    zooming->release();
    ActionTween* tween = ActionTween::create(2, "zoomScale", 1, 3);
    // Steps of one second in a tween of two give the start, the middle and the end.
    finish(tween, 1);
    EXPECT_THAT(zooming->calls, ElementsAre("zoomScale 1.0", "zoomScale 2.0", "zoomScale 3.0"));
    zooming->calls.clear();
    finish(tween->reverse(), 2);
    EXPECT_THAT(zooming->calls, ElementsAre("zoomScale 3.0", "zoomScale 1.0"));
    // The other node is a plain Node without the delegate, which the tween refuses.
    EXPECT_DEATH(other->runAction(tween), "Assertion");
}

} // namespace
