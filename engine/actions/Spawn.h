#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/actions/ActionList.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs actions at the same time, for as long as the longest takes.
class Spawn : public ActionInterval {
public:
    /// The list ends with a null: create(first, second, nullptr). An empty one gives null.
    template <class... Actions>
    static Spawn* create(FiniteTimeAction* first, Actions... others) {
        return create(actionsUntilNull({first, others...}));
    }
    static Spawn* create(const Vector<FiniteTimeAction*>& actions);
    static Spawn* createWithTwoActions(FiniteTimeAction* one, FiniteTimeAction* two);
    bool init(const Vector<FiniteTimeAction*>& actions) { return initWithList(this, actions); }
    bool initWithTwoActions(FiniteTimeAction* one, FiniteTimeAction* two);
    Spawn* clone() const override;
    Spawn* reverse() const override;

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    // The shorter one is followed by a delay.
    Held<FiniteTimeAction> _one;
    Held<FiniteTimeAction> _two;
};

} // namespace engine
