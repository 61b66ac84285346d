#pragma once

#include "engine/actions/ActionInterval.h"

namespace engine {

/// Waits.
class DelayTime : public ActionInterval {
public:
    static DelayTime* create(float duration) { return createWithDuration<DelayTime>(duration); }
    DelayTime* clone() const override { return create(_duration); }
    DelayTime* reverse() const override { return create(_duration); }
    void update(float) override {}
};

/// Does nothing and takes no time: the partner of an action that is alone in its sequence.
class ExtraAction : public FiniteTimeAction {
public:
    static ExtraAction* create() { return finishCreate(new ExtraAction, true); }
    ExtraAction* clone() const override { return create(); }
    ExtraAction* reverse() const override { return create(); }
    void step(float) override {}
    void update(float) override {}
};

} // namespace engine
