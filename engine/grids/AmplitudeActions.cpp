/*
 * Runs the wrapped action in step with its wrapper, setting its amplitude rate before each update.
 */
#include "engine/grids/AmplitudeActions.h"

#include "engine/base/Assert.h"

#include <cmath>

namespace engine {

bool AmplitudeAction::initWithAction(Action* action, float duration) {
    _inner = dynamic_cast<ActionInterval*>(action);
    ENGINE_ASSERT(_inner, "only an interval action has an amplitude");
    _rate = 1;
    return initWithDuration(duration);
}

void AmplitudeAction::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _inner->startWithTarget(target);
}

void AmplitudeAction::update(float t) {
    // With a falling curve and _rate 2, t = 0.25 gives 0.75 squared, 0.5625.
    _inner->setAmplitudeRate(std::pow(curve(t), _rate));
    _inner->update(t);
}

} // namespace engine
