/*
 * Turns the normalised time of an interval into a number between two ends and passes it to a
 * callback.
 */
#include "engine/actions/ActionFloat.h"

namespace engine {

ActionFloat* ActionFloat::create(float duration, float from, float to, const Callback& callback) {
    return createWithDuration<ActionFloat>(duration, from, to, callback);
}

bool ActionFloat::initWithDuration(float duration, float from, float to, const Callback& callback) {
    _from = from;
    _to = to;
    _callback = callback;
    return ActionInterval::initWithDuration(duration);
}

ActionFloat* ActionFloat::clone() const {
    return create(_duration, _from, _to, _callback);
}

ActionFloat* ActionFloat::reverse() const {
    return create(_duration, _to, _from, _callback);
}

void ActionFloat::update(float t) {
    // From 2 to 6, t = 0.25 gives 6 - 4 * 0.75 = 3. At t = 1 the subtracted part is 0, so the
    // result is exactly the end value.
    if (_callback)
        _callback(_to - (_to - _from) * (1 - t));
}

} // namespace engine
