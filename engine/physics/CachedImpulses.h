#pragma once

#include <chipmunk/chipmunk.h>

namespace engine {

/// Chipmunk begins a step by applying the impulses of the step before once more. Those that stopped an
/// infinite mass would fling a body that has since become light out of the range of numbers, so a body that
/// loses most of its mass or moment forgets them. One that is not dynamic counts as infinitely heavy.
class CachedImpulses {
public:
    /// For the body's velocity update, which comes after the contacts are known and before they push.
    void forgetIfLighter(cpBody* body);
    static void forget(cpConstraint* constraint);

private:
    cpFloat _lastMass = 0;
    cpFloat _lastMoment = 0;
    cpTimestamp _stepsToForget = 0;
};

} // namespace engine
