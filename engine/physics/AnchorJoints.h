#pragma once

#include "engine/physics/PhysicsJoint.h"

#include <optional>

// Joints that hold points. Anchor 1 and the groove are in the space of body A, anchor 2 in that of body B.

namespace engine {

/// Welds the bodies together at a point of the world, to which it also moves their nodes. They no longer
/// collide with each other.
class PhysicsJointFixed : public PhysicsJoint {
public:
    static PhysicsJointFixed* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchor);

protected:
    explicit PhysicsJointFixed(const Vec2& anchor) : _anchor(anchor) {}
    bool createConstraints() override;

private:
    Vec2 _anchor;
};

/// Lets the bodies turn about a common point.
class PhysicsJointPin : public PhysicsJoint {
public:
    /// The pivot is a point of the world.
    static PhysicsJointPin* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& pivot);
    static PhysicsJointPin* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1, const Vec2& anchr2);

protected:
    PhysicsJointPin(const Vec2& anchr1, const std::optional<Vec2>& anchr2)
        : _anchr1(anchr1), _anchr2(anchr2) {}
    bool createConstraints() override;

private:
    Vec2 _anchr1;
    std::optional<Vec2> _anchr2;
};

/// Keeps the distance of the anchors within a range.
class PhysicsJointLimit : public PhysicsJoint {
public:
    static PhysicsJointLimit* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                        const Vec2& anchr2, float min, float max);
    /// A rope as long as the anchors are apart now.
    static PhysicsJointLimit* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                        const Vec2& anchr2);

    Vec2 getAnchr1() const { return read(_writeCache.anchr1, cpSlideJointGetAnchorA); }
    void setAnchr1(const Vec2& anchr1) { write(_writeCache.anchr1, cpSlideJointSetAnchorA, anchr1); }
    Vec2 getAnchr2() const { return read(_writeCache.anchr2, cpSlideJointGetAnchorB); }
    void setAnchr2(const Vec2& anchr2) { write(_writeCache.anchr2, cpSlideJointSetAnchorB, anchr2); }
    float getMin() const { return read(_writeCache.min, cpSlideJointGetMin); }
    void setMin(float min) { write(_writeCache.min, cpSlideJointSetMin, min); }
    float getMax() const { return read(_writeCache.max, cpSlideJointGetMax); }
    void setMax(float max) { write(_writeCache.max, cpSlideJointSetMax, max); }

protected:
    PhysicsJointLimit(const Vec2& anchr1, const Vec2& anchr2, float min, float max)
        : _anchr1(anchr1), _anchr2(anchr2), _min(min), _max(max) {}
    bool createConstraints() override;

private:
    Vec2 _anchr1;
    Vec2 _anchr2;
    float _min;
    float _max;
};

/// Keeps the anchors as far apart as it finds them.
class PhysicsJointDistance : public PhysicsJoint {
public:
    static PhysicsJointDistance* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                           const Vec2& anchr2);

    float getDistance() const { return read(_writeCache.distance, cpPinJointGetDist); }
    void setDistance(float distance) { write(_writeCache.distance, cpPinJointSetDist, distance); }

protected:
    PhysicsJointDistance(const Vec2& anchr1, const Vec2& anchr2) : _anchr1(anchr1), _anchr2(anchr2) {}
    bool createConstraints() override;

private:
    Vec2 _anchr1;
    Vec2 _anchr2;
};

/// A spring between the anchors, at rest in the length that it finds.
class PhysicsJointSpring : public PhysicsJoint {
public:
    static PhysicsJointSpring* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& anchr1,
                                         const Vec2& anchr2, float stiffness, float damping);

    Vec2 getAnchr1() const { return read(_writeCache.anchr1, cpDampedSpringGetAnchorA); }
    void setAnchr1(const Vec2& anchr1) { write(_writeCache.anchr1, cpDampedSpringSetAnchorA, anchr1); }
    Vec2 getAnchr2() const { return read(_writeCache.anchr2, cpDampedSpringGetAnchorB); }
    void setAnchr2(const Vec2& anchr2) { write(_writeCache.anchr2, cpDampedSpringSetAnchorB, anchr2); }
    float getRestLength() const { return read(_writeCache.restLength, cpDampedSpringGetRestLength); }
    void setRestLength(float restLength) {
        write(_writeCache.restLength, cpDampedSpringSetRestLength, restLength);
    }
    float getStiffness() const { return read(_writeCache.stiffness, cpDampedSpringGetStiffness); }
    void setStiffness(float stiffness) {
        write(_writeCache.stiffness, cpDampedSpringSetStiffness, stiffness);
    }
    float getDamping() const { return read(_writeCache.damping, cpDampedSpringGetDamping); }
    void setDamping(float damping) { write(_writeCache.damping, cpDampedSpringSetDamping, damping); }

protected:
    PhysicsJointSpring(const Vec2& anchr1, const Vec2& anchr2, float stiffness, float damping)
        : _anchr1(anchr1), _anchr2(anchr2), _stiffness(stiffness), _damping(damping) {}
    bool createConstraints() override;

private:
    Vec2 _anchr1;
    Vec2 _anchr2;
    float _stiffness;
    float _damping;
};

/// Lets the anchor slide between the two ends of a groove.
class PhysicsJointGroove : public PhysicsJoint {
public:
    static PhysicsJointGroove* construct(PhysicsBody* a, PhysicsBody* b, const Vec2& grooveA,
                                         const Vec2& grooveB, const Vec2& anchr2);

    Vec2 getGrooveA() const { return read(_writeCache.grooveA, cpGrooveJointGetGrooveA); }
    void setGrooveA(const Vec2& grooveA) { write(_writeCache.grooveA, cpGrooveJointSetGrooveA, grooveA); }
    Vec2 getGrooveB() const { return read(_writeCache.grooveB, cpGrooveJointGetGrooveB); }
    void setGrooveB(const Vec2& grooveB) { write(_writeCache.grooveB, cpGrooveJointSetGrooveB, grooveB); }
    Vec2 getAnchr2() const { return read(_writeCache.anchr2, cpGrooveJointGetAnchorB); }
    void setAnchr2(const Vec2& anchr2) { write(_writeCache.anchr2, cpGrooveJointSetAnchorB, anchr2); }

protected:
    PhysicsJointGroove(const Vec2& grooveA, const Vec2& grooveB, const Vec2& anchr2)
        : _grooveA(grooveA), _grooveB(grooveB), _anchr2(anchr2) {}
    bool createConstraints() override;

private:
    Vec2 _grooveA;
    Vec2 _grooveB;
    Vec2 _anchr2;
};

} // namespace engine
