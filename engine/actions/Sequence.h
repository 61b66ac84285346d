#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/actions/ActionList.h"
#include "engine/base/Held.h"

namespace engine {

/// Runs actions one after the other. Each sequence has two parts, of which the first can be a sequence.
class Sequence : public ActionInterval {
public:
    /// The list ends with a null: create(first, second, nullptr). An empty one gives null.
    template <class... Actions>
    static Sequence* create(FiniteTimeAction* first, Actions... others) {
        return create(actionsUntilNull({first, others...}));
    }
    static Sequence* create(const Vector<FiniteTimeAction*>& actions);
    static Sequence* createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second);
    bool init(const Vector<FiniteTimeAction*>& actions) { return initWithList(this, actions); }
    bool initWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second);
    Sequence* clone() const override;
    Sequence* reverse() const override;

    bool isDone() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    void finish(int part, float t);

    Held<FiniteTimeAction> _actions[2];
    float _split = 0; // the share of the first part in the duration
    int _last = -1;   // the part that was updated last
};

} // namespace engine
