#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action a number of times.
class Repeat : public ActionInterval {
public:
    static Repeat* create(FiniteTimeAction* action, unsigned int times);
    bool initWithAction(FiniteTimeAction* action, unsigned int times);
    Repeat* clone() const override;
    Repeat* reverse() const override;

    FiniteTimeAction* getInnerAction() const { return _innerAction; }

    bool isDone() const override { return _count == _times; }
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    unsigned int _times = 0;
    unsigned int _count = 0;
    float _share = 0; // of one repetition in the duration
    float _nextBoundary = 0;
    bool _innerIsInstant = false;
    Held<FiniteTimeAction> _innerAction;
};

/// Runs an action until it is removed from its node. It cannot be part of another action.
class RepeatForever : public ActionInterval {
public:
    static RepeatForever* create(ActionInterval* action);
    bool initWithAction(ActionInterval* action);
    RepeatForever* clone() const override;
    RepeatForever* reverse() const override;

    ActionInterval* getInnerAction() const { return _innerAction; }

    bool isDone() const override { return false; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;

private:
    Held<ActionInterval> _innerAction;
};

} // namespace engine
