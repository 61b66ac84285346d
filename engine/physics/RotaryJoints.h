#pragma once

#include "engine/physics/PhysicsJoint.h"

// Joints that hold the angle between two bodies. Their angles are Chipmunk's: radians, counter-clockwise.

namespace engine {

/// A spring that is at rest in the angle that it finds.
class PhysicsJointRotarySpring : public PhysicsJoint {
public:
    static PhysicsJointRotarySpring* construct(PhysicsBody* a, PhysicsBody* b, float stiffness,
                                               float damping);

    float getRestAngle() const { return read(_writeCache.restAngle, cpDampedRotarySpringGetRestAngle); }
    void setRestAngle(float restAngle) {
        write(_writeCache.restAngle, cpDampedRotarySpringSetRestAngle, restAngle);
    }
    float getStiffness() const { return read(_writeCache.stiffness, cpDampedRotarySpringGetStiffness); }
    void setStiffness(float stiffness) {
        write(_writeCache.stiffness, cpDampedRotarySpringSetStiffness, stiffness);
    }
    float getDamping() const { return read(_writeCache.damping, cpDampedRotarySpringGetDamping); }
    void setDamping(float damping) { write(_writeCache.damping, cpDampedRotarySpringSetDamping, damping); }

protected:
    PhysicsJointRotarySpring(float stiffness, float damping) : _stiffness(stiffness), _damping(damping) {}
    bool createConstraints() override;

private:
    float _stiffness;
    float _damping;
};

/// Keeps the angle of body B, less that of body A, within a range.
class PhysicsJointRotaryLimit : public PhysicsJoint {
public:
    static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b, float min, float max);
    /// Both bodies keep the same angle.
    static PhysicsJointRotaryLimit* construct(PhysicsBody* a, PhysicsBody* b);

    float getMin() const { return read(_writeCache.min, cpRotaryLimitJointGetMin); }
    void setMin(float min) { write(_writeCache.min, cpRotaryLimitJointSetMin, min); }
    float getMax() const { return read(_writeCache.max, cpRotaryLimitJointGetMax); }
    void setMax(float max) { write(_writeCache.max, cpRotaryLimitJointSetMax, max); }

protected:
    PhysicsJointRotaryLimit(float min, float max) : _min(min), _max(max) {}
    bool createConstraints() override;

private:
    float _min;
    float _max;
};

/// Lets body B turn one way against body A, and catches it every so many radians.
class PhysicsJointRatchet : public PhysicsJoint {
public:
    static PhysicsJointRatchet* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratchet);

    float getAngle() const { return read(_writeCache.angle, cpRatchetJointGetAngle); }
    void setAngle(float angle) { write(_writeCache.angle, cpRatchetJointSetAngle, angle); }
    float getPhase() const { return read(_writeCache.phase, cpRatchetJointGetPhase); }
    void setPhase(float phase) { write(_writeCache.phase, cpRatchetJointSetPhase, phase); }
    float getRatchet() const { return read(_writeCache.ratchet, cpRatchetJointGetRatchet); }
    void setRatchet(float ratchet) { write(_writeCache.ratchet, cpRatchetJointSetRatchet, ratchet); }

protected:
    PhysicsJointRatchet(float phase, float ratchet) : _phase(phase), _ratchet(ratchet) {}
    bool createConstraints() override;

private:
    float _phase;
    float _ratchet;
};

/// Body A turns so many times as fast as body B.
class PhysicsJointGear : public PhysicsJoint {
public:
    static PhysicsJointGear* construct(PhysicsBody* a, PhysicsBody* b, float phase, float ratio);

    float getPhase() const { return read(_writeCache.phase, cpGearJointGetPhase); }
    void setPhase(float phase) { write(_writeCache.phase, cpGearJointSetPhase, phase); }
    float getRatio() const { return read(_writeCache.ratio, cpGearJointGetRatio); }
    void setRatio(float ratio) { write(_writeCache.ratio, cpGearJointSetRatio, ratio); }

protected:
    PhysicsJointGear(float phase, float ratio) : _phase(phase), _ratio(ratio) {}
    bool createConstraints() override;

private:
    float _phase;
    float _ratio;
};

/// Turns body A against body B at a constant rate.
class PhysicsJointMotor : public PhysicsJoint {
public:
    static PhysicsJointMotor* construct(PhysicsBody* a, PhysicsBody* b, float rate);

    float getRate() const { return read(_writeCache.rate, cpSimpleMotorGetRate); }
    void setRate(float rate) { write(_writeCache.rate, cpSimpleMotorSetRate, rate); }

protected:
    explicit PhysicsJointMotor(float rate) : _rate(rate) {}
    bool createConstraints() override;

private:
    float _rate;
};

} // namespace engine
