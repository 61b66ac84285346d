/*
 * Bends the time that reaches another action. update() runs t through a curve and hands the result
 * to the inner action, which does the real work on the node. The curves are template arguments, so
 * one class template serves a whole family and an alias only picks the functions. Curves with a
 * rate or a period read it from a base class that does not depend on the curve. The clone() and
 * reverse() given here build a new ease around a clone or a reverse of the inner action.
 */
#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/actions/TweenFunctions.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action with its time bent by a curve; this base leaves it straight.
class ActionEase : public ActionInterval {
public:
    bool initWithAction(ActionInterval* action);
    virtual ActionInterval* getInnerAction() const { return _inner; }

    void startWithTarget(Node* target) override;
    void stop() override;
    // Subclasses replace this to bend t. The inner action is updated directly, so its own step()
    // plays no part.
    void update(float t) override { _inner->update(t); }

protected:
    // Set by initWithAction() and used without a check by the other methods.
    Held<ActionInterval> _inner;
};

/// An ease whose curve takes no parameter, and the curve that plays it backwards.
template <float (*CURVE)(float), float (*REVERSED)(float) = CURVE>
class EaseCurve : public ActionEase {
public:
    static EaseCurve* create(ActionInterval* action) {
        auto* ease = new EaseCurve;
        return finishCreate(ease, ease->initWithAction(action));
    }
    EaseCurve* clone() const override { return create(_inner->clone()); }
    // The two curves change places, so reversing twice leads back to the first type. A curve
    // without a partner is its own and stays the same.
    ActionEase* reverse() const override { return EaseCurve<REVERSED, CURVE>::create(_inner->reverse()); }
    // The result need not lie between 0 and 1: the back curves overshoot, and the inner action
    // then gets a time below 0 or above 1.
    void update(float t) override { _inner->update(CURVE(t)); }
};

using EaseExponentialIn = EaseCurve<tweenfunc::expoEaseIn, tweenfunc::expoEaseOut>;
using EaseExponentialOut = EaseCurve<tweenfunc::expoEaseOut, tweenfunc::expoEaseIn>;
using EaseExponentialInOut = EaseCurve<tweenfunc::expoEaseInOut>;
using EaseSineIn = EaseCurve<tweenfunc::sineEaseIn, tweenfunc::sineEaseOut>;
using EaseSineOut = EaseCurve<tweenfunc::sineEaseOut, tweenfunc::sineEaseIn>;
using EaseSineInOut = EaseCurve<tweenfunc::sineEaseInOut>;
using EaseBounceIn = EaseCurve<tweenfunc::bounceEaseIn, tweenfunc::bounceEaseOut>;
using EaseBounceOut = EaseCurve<tweenfunc::bounceEaseOut, tweenfunc::bounceEaseIn>;
using EaseBounceInOut = EaseCurve<tweenfunc::bounceEaseInOut>;
using EaseBackIn = EaseCurve<tweenfunc::backEaseIn, tweenfunc::backEaseOut>;
using EaseBackOut = EaseCurve<tweenfunc::backEaseOut, tweenfunc::backEaseIn>;
using EaseBackInOut = EaseCurve<tweenfunc::backEaseInOut>;
using EaseQuadraticActionIn = EaseCurve<tweenfunc::quadraticIn>;
using EaseQuadraticActionOut = EaseCurve<tweenfunc::quadraticOut>;
using EaseQuadraticActionInOut = EaseCurve<tweenfunc::quadraticInOut>;
using EaseQuarticActionIn = EaseCurve<tweenfunc::quartEaseIn>;
using EaseQuarticActionOut = EaseCurve<tweenfunc::quartEaseOut>;
using EaseQuarticActionInOut = EaseCurve<tweenfunc::quartEaseInOut>;
using EaseQuinticActionIn = EaseCurve<tweenfunc::quintEaseIn>;
using EaseQuinticActionOut = EaseCurve<tweenfunc::quintEaseOut>;
using EaseQuinticActionInOut = EaseCurve<tweenfunc::quintEaseInOut>;
using EaseCircleActionIn = EaseCurve<tweenfunc::circEaseIn>;
using EaseCircleActionOut = EaseCurve<tweenfunc::circEaseOut>;
using EaseCircleActionInOut = EaseCurve<tweenfunc::circEaseInOut>;
using EaseCubicActionIn = EaseCurve<tweenfunc::cubicEaseIn>;
using EaseCubicActionOut = EaseCurve<tweenfunc::cubicEaseOut>;
using EaseCubicActionInOut = EaseCurve<tweenfunc::cubicEaseInOut>;

/// An ease whose curve takes an exponent.
class EaseRateAction : public ActionEase {
public:
    /// Leaves the time as it is.
    static EaseRateAction* create(ActionInterval* action, float rate);
    // It has another signature than the base method and hides it, so an ease with a rate is set up
    // with both arguments.
    bool initWithAction(ActionInterval* action, float rate);

    float getRate() const { return _rate; }
    // A running ease follows the new rate from its next update(), because the subclasses read it
    // each time.
    void setRate(float rate) { _rate = rate; }

protected:
    float _rate = 0;
};

// Binds a curve to the rate stored in the base. Code that only needs the rate can work with
// EaseRateAction, whatever the curve.
template <float (*CURVE)(float, float)>
class EaseRateCurve : public EaseRateAction {
public:
    static EaseRateCurve* create(ActionInterval* action, float rate) {
        auto* ease = new EaseRateCurve;
        return finishCreate(ease, ease->initWithAction(action, rate));
    }
    EaseRateCurve* clone() const override { return create(_inner->clone(), _rate); }
    // The curve stays and the rate is inverted: 2 becomes 0.5, and reversing again gives 2. The
    // rate must not be 0 here, as it has no inverse.
    EaseRateCurve* reverse() const override { return create(_inner->reverse(), 1 / _rate); }
    void update(float t) override { _inner->update(CURVE(t, _rate)); }
};

using EaseIn = EaseRateCurve<tweenfunc::easeIn>;
using EaseOut = EaseRateCurve<tweenfunc::easeOut>;
using EaseInOut = EaseRateCurve<tweenfunc::easeInOut>;

/// An ease that swings, with a period in shares of the duration.
class EaseElastic : public ActionEase {
public:
    bool initWithAction(ActionInterval* action, float period);

    float getPeriod() const { return _period; }
    // Like the rate, it is read at every update() and may change during a run.
    void setPeriod(float period) { _period = period; }

protected:
    float _period = 0;
};

// Works as EaseCurve does, with the period as the second argument of both curves.
template <float (*CURVE)(float, float), float (*REVERSED)(float, float) = CURVE>
class EaseElasticCurve : public EaseElastic {
public:
    static EaseElasticCurve* create(ActionInterval* action, float period = 0.3f) {
        auto* ease = new EaseElasticCurve;
        return finishCreate(ease, ease->initWithAction(action, period));
    }
    EaseElasticCurve* clone() const override { return create(_inner->clone(), _period); }
    EaseElastic* reverse() const override {
        // The period goes over unchanged; only the curves change places.
        return EaseElasticCurve<REVERSED, CURVE>::create(_inner->reverse(), _period);
    }
    void update(float t) override { _inner->update(CURVE(t, _period)); }
};

using EaseElasticIn = EaseElasticCurve<tweenfunc::elasticEaseIn, tweenfunc::elasticEaseOut>;
using EaseElasticOut = EaseElasticCurve<tweenfunc::elasticEaseOut, tweenfunc::elasticEaseIn>;
using EaseElasticInOut = EaseElasticCurve<tweenfunc::elasticEaseInOut>;

/// An ease along a cubic Bezier polynomial of four values, 0 and 1 at the ends for a whole run.
class EaseBezierAction : public ActionEase {
public:
    static EaseBezierAction* create(ActionInterval* action);
    // The values are not checked. Call it after create(), which starts from the defaults below.
    virtual void setBezierParamer(float p0, float p1, float p2, float p3);
    EaseBezierAction* clone() const override;
    EaseBezierAction* reverse() const override;
    void update(float t) override;

private:
    // These defaults give 3t² - 2t³, a slow start and a slow end: t = 0.25 becomes about 0.156,
    // and 0.5 stays 0.5.
    float _p0 = 0;
    float _p1 = 0;
    float _p2 = 1;
    float _p3 = 1;
};

} // namespace engine
