#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action on another node than the one it is itself run on.
class TargetedAction : public ActionInterval {
public:
    static TargetedAction* create(Node* target, FiniteTimeAction* action);
    bool initWithTarget(Node* target, FiniteTimeAction* action);
    ~TargetedAction() override;
    TargetedAction* clone() const override;
    TargetedAction* reverse() const override;

    Node* getForcedTarget() const { return _forcedTarget; }
    void setForcedTarget(Node* target);

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    Held<FiniteTimeAction> _action;
    Held<Node> _forcedTarget;
};

} // namespace engine
