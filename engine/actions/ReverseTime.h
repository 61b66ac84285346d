#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs an action from its end to its beginning.
class ReverseTime : public ActionInterval {
public:
    /// Runs a clone of the action.
    static ReverseTime* create(const FiniteTimeAction* action);
    bool initWithAction(FiniteTimeAction* action);
    ReverseTime* clone() const override { return create(_other); }
    ActionInterval* reverse() const override;

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

    /// The amplitude is that of the action that is run.
    void setAmplitudeRate(float rate) override { otherAsInterval()->setAmplitudeRate(rate); }
    float getAmplitudeRate() const override { return otherAsInterval()->getAmplitudeRate(); }

private:
    ActionInterval* otherAsInterval() const;

    Held<FiniteTimeAction> _other;
};

} // namespace engine
