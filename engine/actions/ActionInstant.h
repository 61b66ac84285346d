#pragma once

#include "engine/actions/Action.h"

namespace engine {

/// An action that does its work in a single update, whatever the time.
class ActionInstant : public FiniteTimeAction {
public:
    ActionInstant* clone() const override { return static_cast<ActionInstant*>(Action::clone()); }
    ActionInstant* reverse() const override { return static_cast<ActionInstant*>(Action::reverse()); }

    bool isDone() const override { return _done; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;
    /// A subclass calls this first.
    void update(float t) override;

private:
    bool _done = false;
};

} // namespace engine
