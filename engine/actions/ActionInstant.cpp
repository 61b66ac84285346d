/*
 * Runs its whole effect in one step, with time 1; each start clears the done flag again.
 */
#include "engine/actions/ActionInstant.h"

namespace engine {

void ActionInstant::startWithTarget(Node* target) {
    FiniteTimeAction::startWithTarget(target);
    _done = false;
}

void ActionInstant::step(float) {
    if (!sendUpdateEventToScript(1, this))
        update(1);
}

void ActionInstant::update(float) {
    _done = true;
}

} // namespace engine
