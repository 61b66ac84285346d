#pragma once

#include "engine/actions/Action.h"

#include <cstddef>

namespace engine {

/// An action that takes time. The first step after a start only sets the beginning; each further one adds the
/// time of its frame.
class ActionInterval : public FiniteTimeAction {
public:
    bool initWithDuration(float duration);

    ActionInterval* clone() const override { return static_cast<ActionInterval*>(Action::clone()); }
    ActionInterval* reverse() const override { return static_cast<ActionInterval*>(Action::reverse()); }

    bool isDone() const override { return _done; }
    void startWithTarget(Node* target) override;
    void step(float dt) override;

    /// Only for actions that have an amplitude.
    virtual void setAmplitudeRate(float rate);
    virtual float getAmplitudeRate() const;

    /// Seconds since the first step.
    float getElapsed() const { return _elapsed; }

protected:
    /// What create() does in a class whose initialiser is called initWithDuration.
    template <class T, class... Parameters>
    static T* createWithDuration(float duration, const Parameters&... parameters) {
        auto* action = new T;
        return finishCreate(action, action->initWithDuration(duration, parameters...));
    }

    /// What reverse() does in a class that leads to a fixed end.
    static std::nullptr_t refuseReverse(const char* message);

    /// Updates an action that this one runs.
    void updateInner(Action* inner, float t) const;

    float _elapsed = 0;
    bool _firstTick = true;
    bool _done = false;
};

} // namespace engine
