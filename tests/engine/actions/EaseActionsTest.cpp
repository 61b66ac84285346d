/*
 * Checks the easing curves along two roads: as actions wrapped around a float action that counts
 * from 0 to 1, and as plain functions picked by type. The inner action's callback stores its value
 * in the fixture, so after one update the stored number is the bent time itself. Tables give the
 * value expected a quarter of the way in, and many numbers appear in both since the same curve is
 * reached either way.
 */
#include "engine/actions/EaseActions.h"

#include "engine/actions/ActionFloat.h"
#include "tests/engine/actions/ActionFixture.h"

#include <gmock/gmock.h>

using namespace engine;
using tweenfunc::TweenType;

namespace {

class EaseActionsTest : public ActionFixture {
protected:
    ActionFloat* inner() {
        // Counting from 0 to 1 over one second makes the reported value equal to the eased time.
        // The callback holds the fixture, so the inner actions of the whole table write to the one
        // progress field.
        return ActionFloat::create(1, 0, 1, [this](float value) { progress = value; });
    }
    /// Where the inner action is after some of the time.
    float at(float t, Action* ease) {
        // Starting afresh before the update lets one action be sampled repeatedly and out of
        // order, as the table does with 0.25, then 0, then 1.
        ease->startWithTarget(node);
        ease->update(t);
        return progress;
    }

    float progress = 0;
};

TEST_F(EaseActionsTest, BendsTimeBothWays) {
    // Made ahead of the table because its control values are set by a separate call, which has to
    // come before the first sample.
    EaseBezierAction* bezier = EaseBezierAction::create(inner());
    bezier->setBezierParamer(0, 0.2f, 0.9f, 1);
    const struct {
        const char* name;
        ActionEase* ease;
        float forwards; // after a quarter of the time
        // Eased time of the reversed action after a quarter of the time. Its inner action counts
        // from 1 down to 0, so the value read is 1 minus this: ExponentialIn gives 1 - 0.82322 =
        // 0.17678. Curves such as QuadraticIn keep their own shape when reversed and repeat the
        // first number. The mark -1 means there is no such check.
        float backwards;
    } cases[] = {
        {"ExponentialIn", EaseExponentialIn::create(inner()), 0.00452f, 0.82322f},
        {"ExponentialOut", EaseExponentialOut::create(inner()), 0.82322f, 0.00452f},
        {"ExponentialInOut", EaseExponentialInOut::create(inner()), 0.01562f, 0.01562f},
        {"SineIn", EaseSineIn::create(inner()), 0.07612f, 0.38268f},
        {"SineOut", EaseSineOut::create(inner()), 0.38268f, 0.07612f},
        {"SineInOut", EaseSineInOut::create(inner()), 0.14645f, 0.14645f},
        {"BounceIn", EaseBounceIn::create(inner()), 0.02734f, 0.47266f},
        {"BounceOut", EaseBounceOut::create(inner()), 0.47266f, 0.02734f},
        {"BounceInOut", EaseBounceInOut::create(inner()), 0.11719f, 0.11719f},
        {"BackIn", EaseBackIn::create(inner()), -0.06414f, 0.81741f},
        {"BackOut", EaseBackOut::create(inner()), 0.81741f, -0.06414f},
        {"BackInOut", EaseBackInOut::create(inner()), -0.09968f, -0.09968f},
        {"QuadraticIn", EaseQuadraticActionIn::create(inner()), 0.0625f, 0.0625f},
        {"QuadraticOut", EaseQuadraticActionOut::create(inner()), 0.4375f, 0.4375f},
        {"QuadraticInOut", EaseQuadraticActionInOut::create(inner()), 0.125f, 0.125f},
        {"QuarticIn", EaseQuarticActionIn::create(inner()), 0.00391f, 0.00391f},
        {"QuarticOut", EaseQuarticActionOut::create(inner()), 0.68359f, 0.68359f},
        {"QuarticInOut", EaseQuarticActionInOut::create(inner()), 0.03125f, 0.03125f},
        {"QuinticIn", EaseQuinticActionIn::create(inner()), 0.00098f, 0.00098f},
        {"QuinticOut", EaseQuinticActionOut::create(inner()), 0.7627f, 0.7627f},
        {"QuinticInOut", EaseQuinticActionInOut::create(inner()), 0.01562f, 0.01562f},
        {"CircleIn", EaseCircleActionIn::create(inner()), 0.03175f, 0.03175f},
        {"CircleOut", EaseCircleActionOut::create(inner()), 0.66144f, 0.66144f},
        {"CircleInOut", EaseCircleActionInOut::create(inner()), 0.06699f, 0.06699f},
        {"CubicIn", EaseCubicActionIn::create(inner()), 0.01562f, 0.01562f},
        {"CubicOut", EaseCubicActionOut::create(inner()), 0.57812f, 0.57812f},
        {"CubicInOut", EaseCubicActionInOut::create(inner()), 0.0625f, 0.0625f},
        {"rate", EaseRateAction::create(inner(), 2), 0.25f, -1},
        {"In", EaseIn::create(inner(), 2), 0.0625f, 0.5f},
        {"Out", EaseOut::create(inner(), 2), 0.5f, 0.0625f},
        {"InOut", EaseInOut::create(inner(), 2), 0.125f, 0.35355f},
        {"ElasticIn", EaseElasticIn::create(inner(), 0.45f), -0.00276f, 1.16612f},
        {"ElasticOut", EaseElasticOut::create(inner(), 0.45f), 1.16612f, -0.00276f},
        {"ElasticInOut", EaseElasticInOut::create(inner(), 0.45f), 0.01197f, 0.01197f},
        {"Bezier", bezier, 0.22656f, 0.82969f},
    };
    for (const auto& [name, ease, forwards, backwards] : cases) {
        SCOPED_TRACE(name);
        // The wrapper takes its duration from the inner action, which lasts 1.
        EXPECT_EQ(ease->getDuration(), 1);
        EXPECT_NEAR(at(0.25f, ease), forwards, 1e-5f);
        // Comparing floats exactly works here because -1 is written in the table and not computed.
        // Only the "rate" row has it, and that row also skips the clone and both ends.
        if (backwards == -1)
            continue;
        // The clone's inner action reports to the same field, so it can be read in the same way as
        // the original.
        EXPECT_NEAR(at(0.25f, ease->clone()), forwards, 1e-5f);
        EXPECT_NEAR(at(0.25f, ease->reverse()), 1 - backwards, 1e-5f);
        // The ends get a wider tolerance than the middle because the exponential curve misses them
        // slightly: it ends at 0.999, so 1e-5 would fail.
        EXPECT_NEAR(at(0, ease), 0, 0.001f);
        EXPECT_NEAR(at(1, ease), 1, 0.0011f);
    }
}

TEST_F(EaseActionsTest, StopsItsInnerAction) {
    ActionFloat* action = inner();
    EaseSineIn* ease = EaseSineIn::create(action);
    ease->startWithTarget(node);
    EXPECT_EQ(action->getTarget(), node);
    // Stopping has to be passed on, or the inner action would go on pointing at a node that may be
    // gone.
    ease->stop();
    EXPECT_EQ(action->getTarget(), nullptr);
}

TEST(TweenFunctionsTest, AreFoundByType) {
    const float linear = 0.25f;
    const float sineInOut = 0.14645f;
    // Indexed by the numeric value of the type, beginning at -1, so the rows must stay in the
    // order of the enumerators. A type added in the middle shifts the rows after it.
    const float expected[] = {
        linear,                                    // custom, without points
        linear,    0.07612f, 0.38268f,  sineInOut, // sine
        0.0625f,   0.4375f,  0.125f,               // quad
        0.01562f,  0.57812f, 0.0625f,              // cubic
        0.00391f,  0.68359f, 0.03125f,             // quart
        0.00098f,  0.7627f,  0.01562f,             // quint
        0.00452f,  0.82322f, 0.01562f,             // expo
        0.03175f,  0.66144f, 0.06699f,             // circ
        -0.00552f, 0.91161f, -0.00781f,            // elastic, with a period of 0.3
        -0.06414f, 0.81741f, -0.09968f,            // back
        0.02734f,  0.47266f, 0.11719f,             // bounce
        sineInOut,                                 // unknown
    };
    int type = -1;
    for (const float value : expected) {
        // Without parameters the custom curve returns the time unchanged and the elastic ones use
        // a period of 0.3.
        EXPECT_NEAR(tweenfunc::tweenTo(0.25f, TweenType(type), nullptr), value, 1e-5f) << type;
        ++type;
    }
    // Numbers below the known types fall back to the same curve as those above.
    EXPECT_NEAR(tweenfunc::tweenTo(0.25f, TweenType(-2), nullptr), sineInOut, 1e-5f);

    // The elastic curve reads only the period 0.45 in front. The custom curve reads the odd places
    // 0, 0.2, 0.9 and 1 as cubic Bezier values: 0.42188 * 0.2 + 0.14063 * 0.9 + 0.01563 = 0.22656.
    // The sevens would spoil the sum if they were used.
    const float parameters[] = {0.45f, 0, 7, 0.2f, 7, 0.9f, 7, 1};
    EXPECT_NEAR(tweenfunc::tweenTo(0.25f, TweenType::ELASTIC_OUT, parameters), 1.16612f, 1e-5f);
    EXPECT_NEAR(tweenfunc::tweenTo(0.25f, TweenType::CUSTOM, parameters), 0.22656f, 1e-5f);
}

TEST(TweenFunctionsTest, KeepTheirEndsAndHaveNoOthers) {
    EXPECT_EQ(tweenfunc::expoEaseIn(0), 0);
    EXPECT_FLOAT_EQ(tweenfunc::expoEaseIn(1), 0.999f);
    EXPECT_EQ(tweenfunc::expoEaseOut(1), 1);
    EXPECT_EQ(tweenfunc::elasticEaseIn(1, 0), 1);
    // A period of 0 stands for a default, which is one float step above 0.45f; the exact
    // comparison would notice the difference.
    EXPECT_EQ(tweenfunc::elasticEaseInOut(0.3f, 0), tweenfunc::elasticEaseInOut(0.3f, 0.45000002f));
    EXPECT_EQ(tweenfunc::bounceEaseInOut(0.5f), 0.5f);
    // Time is not clamped to 1: 2 * 2 = 4.
    EXPECT_EQ(tweenfunc::quadEaseIn(2), 4);
}

} // namespace
