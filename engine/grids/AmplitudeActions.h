/*
 * Lets an amplitude rise or fall while another interval action plays. AmplitudeAction holds that
 * action and passes start and update on to it; AmplitudeCurve fills in curve() from a function
 * given as template argument, so each curve yields its own type with create(), clone() and
 * reverse().
 */
#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action that has an amplitude, and changes that amplitude over time.
class AmplitudeAction : public ActionInterval {
public:
    bool initWithAction(Action* action, float duration);

    /// The power that the curve is raised to. Copies begin with 1 again.
    float getRate() const { return _rate; }
    void setRate(float rate) { _rate = rate; }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    virtual float curve(float t) const = 0;

    Held<ActionInterval> _inner;

private:
    float _rate = 1;
};

template <float (*CURVE)(float)>
class AmplitudeCurve : public AmplitudeAction {
public:
    static AmplitudeCurve* create(Action* action, float duration) {
        auto* wrapper = new AmplitudeCurve;
        return finishCreate(wrapper, wrapper->initWithAction(action, duration));
    }
    AmplitudeCurve* clone() const override { return create(_inner->clone(), _duration); }
    // Only the inner action is reversed; the curve runs the same way as before.
    AmplitudeCurve* reverse() const override { return create(_inner->reverse(), _duration); }

private:
    float curve(float t) const override { return CURVE(t); }
};

namespace amplitude {
constexpr float rising(float t) {
    return t;
}
constexpr float falling(float t) {
    return 1 - t;
}
// Peaks at 1 for t = 0.5; 0.25 and 0.75 both give 0.5.
constexpr float risingAndFalling(float t) {
    return t > 0.5f ? 2 - 2 * t : 2 * t;
}
} // namespace amplitude

using AccelAmplitude = AmplitudeCurve<amplitude::rising>;
using DeccelAmplitude = AmplitudeCurve<amplitude::falling>;
using AccelDeccelAmplitude = AmplitudeCurve<amplitude::risingAndFalling>;

} // namespace engine
