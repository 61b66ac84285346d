#pragma once

#include "engine/base/Assert.h"
#include "engine/math/Vec2.h"

namespace engine {

/// A value that must not be read before it is written.
template <class T>
class Optional {
public:
    void set(const T& value) {
        _value = value;
        _isSet = true;
    }
    T get() const {
        ENGINE_ASSERT(_isSet, "data should be set!");
        return _value;
    }

private:
    bool _isSet = false;
    T _value{};
};

/// What a joint's setters were given while it had no constraint.
struct WriteCache {
    Optional<Vec2> grooveA, grooveB, anchr1, anchr2;
    Optional<float> min, max, distance, restLength, restAngle, stiffness, damping;
    Optional<float> angle, phase, ratchet, ratio, rate;
};

} // namespace engine
