#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action faster or slower.
class Speed : public Action {
public:
    static Speed* create(ActionInterval* action, float speed);
    bool initWithAction(ActionInterval* action, float speed);
    /// Null when there is no inner action.
    Speed* clone() const override;
    Speed* reverse() const override;

    float getSpeed() const { return _speed; }
    void setSpeed(float speed) { _speed = speed; }
    ActionInterval* getInnerAction() const { return _innerAction; }
    void setInnerAction(ActionInterval* action) { _innerAction = action; }

    bool isDone() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void step(float dt) override;

private:
    float _speed = 0;
    Held<ActionInterval> _innerAction;
};

} // namespace engine
