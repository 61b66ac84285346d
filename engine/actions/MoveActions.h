#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Vec2.h"
#include "engine/math/Vec3.h"

namespace engine {

// "By" leads away from where the node is at the start; "To" leads to a fixed end and cannot be reversed.

/// Lets several moves on one node, and whatever else sets its position, add up.
template <class Position>
struct MovingPath {
    void begin(const Position& current) { start = previous = current; }
    /// The new position, at an offset from the start. The start follows what others did to the node.
    const Position& moveTo(const Position& offset, const Position& current) {
        start = start + (current - previous);
        return previous = start + offset;
    }

    Position start;
    Position previous;
};

/// In a straight line. What is given in the plane has depth 0.
class MoveBy : public ActionInterval {
public:
    static MoveBy* create(float duration, const Vec3& delta) {
        return createWithDuration<MoveBy>(duration, delta);
    }
    static MoveBy* create(float duration, const Vec2& delta) {
        return createWithDuration<MoveBy>(duration, delta);
    }
    bool initWithDuration(float duration, const Vec3& delta);
    bool initWithDuration(float duration, const Vec2& delta) {
        return initWithDuration(duration, {delta.x, delta.y, 0});
    }
    MoveBy* clone() const override { return create(_duration, _given); }
    MoveBy* reverse() const override { return create(_duration, -_given); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    Vec3 _given;
    Vec3 _delta;
    MovingPath<Vec3> _path;
};

class MoveTo : public MoveBy {
public:
    static MoveTo* create(float duration, const Vec3& position) {
        return createWithDuration<MoveTo>(duration, position);
    }
    static MoveTo* create(float duration, const Vec2& position) {
        return createWithDuration<MoveTo>(duration, position);
    }
    MoveTo* clone() const override { return create(_duration, _given); }
    MoveTo* reverse() const override { return refuseReverse("reverse() not supported in MoveTo"); }

    void startWithTarget(Node* target) override;
};

/// In hops of a height.
class JumpBy : public ActionInterval {
public:
    static JumpBy* create(float duration, const Vec2& delta, float height, int jumps) {
        return createWithDuration<JumpBy>(duration, delta, height, jumps);
    }
    bool initWithDuration(float duration, const Vec2& delta, float height, int jumps);
    JumpBy* clone() const override { return create(_duration, _given, _height, _jumps); }
    JumpBy* reverse() const override { return create(_duration, -_given, _height, _jumps); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    Vec2 _given;
    Vec2 _delta;
    float _height = 0;
    int _jumps = 0;
    MovingPath<Vec2> _path;
};

class JumpTo : public JumpBy {
public:
    static JumpTo* create(float duration, const Vec2& position, float height, int jumps) {
        return createWithDuration<JumpTo>(duration, position, height, jumps);
    }
    JumpTo* clone() const override { return create(_duration, _given, _height, _jumps); }
    JumpTo* reverse() const override { return refuseReverse("reverse() not supported in JumpTo"); }

    void startWithTarget(Node* target) override;
};

/// The points of a cubic Bezier curve, whose first is where the node starts.
struct BezierConfig {
    Vec2 endPosition;
    Vec2 controlPoint_1;
    Vec2 controlPoint_2;
};

/// One coordinate of a cubic Bezier curve with these four.
float bezierat(float a, float b, float c, float d, float t);

/// Along a curve. The points of a BezierBy are relative to its start.
class BezierBy : public ActionInterval {
public:
    static BezierBy* create(float duration, const BezierConfig& config) {
        return createWithDuration<BezierBy>(duration, config);
    }
    bool initWithDuration(float duration, const BezierConfig& config);
    BezierBy* clone() const override { return create(_duration, _given); }
    BezierBy* reverse() const override;

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    BezierConfig _given;
    BezierConfig _relative;
    MovingPath<Vec2> _path;
};

class BezierTo : public BezierBy {
public:
    static BezierTo* create(float duration, const BezierConfig& config) {
        return createWithDuration<BezierTo>(duration, config);
    }
    BezierTo* clone() const override { return create(_duration, _given); }
    BezierTo* reverse() const override {
        return refuseReverse("BezierTo doesn't support the 'reverse' method");
    }

    void startWithTarget(Node* target) override;
};

} // namespace engine
