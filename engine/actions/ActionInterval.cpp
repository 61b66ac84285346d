/*
 * Turns frame times into a normalised time for update(), after offering each update to the script
 * engine. A start resets the clock, so an action can run again.
 */
#include "engine/actions/ActionInterval.h"

#include "engine/base/Assert.h"

#include <algorithm>

namespace engine {

bool ActionInterval::initWithDuration(float duration) {
    _duration = duration;
    _elapsed = 0;
    _firstTick = true;
    _done = false;
    return true;
}

void ActionInterval::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    initWithDuration(_duration);
}

void ActionInterval::step(float dt) {
    // With a duration of 1 and frames of 0.5, the first three steps give t = 0, 0.5 and 1.
    if (!std::exchange(_firstTick, false))
        _elapsed += dt;
    // In this order a duration of 0, whose quotient may not be a number, gives 1.
    const float t = std::max(0.0f, std::min(1.0f, _elapsed / _duration));
    if (sendUpdateEventToScript(t, this))
        return;
    update(t);
    _done = _elapsed >= _duration;
}

// The result type converts to a pointer to any class, so each reverse() can return it directly.
std::nullptr_t ActionInterval::refuseReverse(const char* message) {
    ENGINE_ASSERT(false, message);
    return nullptr;
}

void ActionInterval::updateInner(Action* inner, float t) const {
    if (!sendUpdateEventToScript(t, inner))
        inner->update(t);
}

void ActionInterval::setAmplitudeRate(float) {
    ENGINE_ASSERT(false, "Subclass should implement this method!");
}

float ActionInterval::getAmplitudeRate() const {
    ENGINE_ASSERT(false, "Subclass should implement this method!");
    return 0;
}

} // namespace engine
