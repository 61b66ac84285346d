/*
 * Declares timed actions for a node's rotation, scale, skew and content size, in pairs of a base
 * class and one derived from it. The base holds the values and the interpolation; the derived
 * class changes how the start of the action yields the change. _given is what clone and reverse
 * build new actions from, while _start and _delta are overwritten at each start. Since they exist
 * once per action, one action can serve one running animation at a time.
 */
#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Size.h"
#include "engine/math/Vec2.h"
#include "engine/math/Vec3.h"

namespace engine {

// "By" adds to what the node is at the start; "To" leads to a fixed end and cannot be reversed. Angles are in
// degrees, and "To" takes the shorter way round.

/// Two different angles skew the node too; three turn it in space.
class RotateBy : public ActionInterval {
public:
    static RotateBy* create(float duration, float angle) { return create(duration, angle, angle); }
    static RotateBy* create(float duration, float angleX, float angleY) {
        return createWithDuration<RotateBy>(duration, angleX, angleY);
    }
    // The overload with a vector chooses turning in space, even if just one axis differs from 0.
    static RotateBy* create(float duration, const Vec3& angle) {
        return createWithDuration<RotateBy>(duration, angle);
    }
    bool initWithDuration(float duration, float angle) { return initWithDuration(duration, angle, angle); }
    bool initWithDuration(float duration, float angleX, float angleY);
    bool initWithDuration(float duration, const Vec3& angle);
    // Built from the given angle and the duration, so a copy of a running action carries none of
    // its progress.
    RotateBy* clone() const override { return copy<RotateBy>(_given); }
    // A turn by 90 gives one by -90. It starts from wherever the node is then, so it leads back
    // only when it follows this action.
    RotateBy* reverse() const override { return copy<RotateBy>(-_given); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    // T lets RotateTo make objects of its own class. The overload matters: passing the vector on
    // would put a two-axis copy into the mode for space, where update uses another setter. The z
    // that is dropped is 0 in that case.
    template <class T>
    T* copy(const Vec3& angle) const {
        return _is3D ? T::create(_duration, angle) : T::create(_duration, angle.x, angle.y);
    }

    // Set by the overload of initWithDuration that takes a vector. It decides what is read from
    // the node, which setters update calls and how copies are made.
    bool _is3D = false;
    // The change for RotateBy, the end angles for RotateTo. Without _is3D the z stays 0.
    Vec3 _given;
    // The node's angles when the action started; RotateTo reduces them to less than one turn.
    Vec3 _start;
    // What is added to _start at t = 1.
    Vec3 _delta;
};

// Takes initWithDuration and update from RotateBy. Only the start differs: the given angles are
// the end, and the change is worked out from where the node stands.
class RotateTo : public RotateBy {
public:
    static RotateTo* create(float duration, float angle) { return create(duration, angle, angle); }
    static RotateTo* create(float duration, float angleX, float angleY) {
        return createWithDuration<RotateTo>(duration, angleX, angleY);
    }
    static RotateTo* create(float duration, const Vec3& angle) {
        return createWithDuration<RotateTo>(duration, angle);
    }
    RotateTo* clone() const override { return copy<RotateTo>(_given); }
    // Needed because the inherited method would return a turn to the negated end angle. The angle
    // to go back to isn't known before the action starts.
    RotateTo* reverse() const override {
        return refuseReverse("RotateTo doesn't support the 'reverse' method");
    }

    void startWithTarget(Node* target) override;
};

/// Without a third factor the depth gets 1.
class ScaleTo : public ActionInterval {
public:
    // One factor also applies to the depth, unlike two: create(2, 0.5f) leads z to 0.5, create(2,
    // 0.5f, 0.5f) leads it to 1.
    static ScaleTo* create(float duration, float scale) { return create(duration, scale, scale, scale); }
    static ScaleTo* create(float duration, float scaleX, float scaleY, float scaleZ = 1) {
        return createWithDuration<ScaleTo>(duration, scaleX, scaleY, scaleZ);
    }
    bool initWithDuration(float duration, float scale) {
        return initWithDuration(duration, scale, scale, scale);
    }
    bool initWithDuration(float duration, float scaleX, float scaleY, float scaleZ = 1);
    ScaleTo* clone() const override { return create(_duration, _given.x, _given.y, _given.z); }
    ScaleTo* reverse() const override { return refuseReverse("reverse() not supported in ScaleTo"); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    // The end scale for ScaleTo, the factors for ScaleBy.
    Vec3 _given;
    Vec3 _start;
    Vec3 _delta;
};

/// Multiplies the scale by factors.
class ScaleBy : public ScaleTo {
public:
    static ScaleBy* create(float duration, float factor) { return create(duration, factor, factor, factor); }
    static ScaleBy* create(float duration, float factorX, float factorY, float factorZ = 1) {
        return createWithDuration<ScaleBy>(duration, factorX, factorY, factorZ);
    }
    ScaleBy* clone() const override { return create(_duration, _given.x, _given.y, _given.z); }
    // The reciprocal undoes the factor: with 4, a scale of 2 grows to 8, and 0.25 brings it back
    // to 2. This needs factors other than 0.
    ScaleBy* reverse() const override { return create(_duration, 1 / _given.x, 1 / _given.y, 1 / _given.z); }

    void startWithTarget(Node* target) override;
};

// The base of the skew pair; SkewBy reuses its update and its reading of the start.
class SkewTo : public ActionInterval {
public:
    static SkewTo* create(float duration, float skewX, float skewY) {
        return createWithDuration<SkewTo>(duration, skewX, skewY);
    }
    bool initWithDuration(float duration, float skewX, float skewY);
    SkewTo* clone() const override { return create(_duration, _given.x, _given.y); }
    SkewTo* reverse() const override { return refuseReverse("reverse() not supported in SkewTo"); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    // The end angles for SkewTo, the change for SkewBy.
    Vec2 _given;
    Vec2 _start;
    Vec2 _delta;
};

// Skews by a given change. Unlike the end angles of SkewTo, this can be negated, so it can be
// reversed.
class SkewBy : public SkewTo {
public:
    static SkewBy* create(float duration, float skewX, float skewY) {
        return createWithDuration<SkewBy>(duration, skewX, skewY);
    }
    SkewBy* clone() const override { return create(_duration, _given.x, _given.y); }
    SkewBy* reverse() const override { return create(_duration, -_given.x, -_given.y); }

    void startWithTarget(Node* target) override;
};

/// Changes the content size.
class ResizeBy : public ActionInterval {
public:
    static ResizeBy* create(float duration, const Size& size) {
        return createWithDuration<ResizeBy>(duration, size);
    }
    bool initWithDuration(float duration, const Size& size);
    ResizeBy* clone() const override { return create(_duration, _given); }
    // Negates both sides: a change of 30 by -10 is answered with -30 by 10.
    ResizeBy* reverse() const override { return create(_duration, _given * -1); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    // The change in size for ResizeBy, the end size for ResizeTo.
    Size _given;
    Size _start;
    Size _delta;
};

// Here the pair is the other way round from scale and skew: the class with the fixed end derives
// from the one with the change.
class ResizeTo : public ResizeBy {
public:
    static ResizeTo* create(float duration, const Size& size) {
        return createWithDuration<ResizeTo>(duration, size);
    }
    ResizeTo* clone() const override { return create(_duration, _given); }
    ResizeTo* reverse() const override { return refuseReverse(""); }

    void startWithTarget(Node* target) override;
};

} // namespace engine
