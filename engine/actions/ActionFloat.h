#pragma once

#include "engine/actions/ActionInterval.h"

#include <functional>

namespace engine {

/// Hands a number, on its way from one value to another, to a function.
class ActionFloat : public ActionInterval {
public:
    using Callback = std::function<void(float)>;

    static ActionFloat* create(float duration, float from, float to, const Callback& callback);
    bool initWithDuration(float duration, float from, float to, const Callback& callback);
    ActionFloat* clone() const override;
    ActionFloat* reverse() const override;
    void update(float t) override;

private:
    float _from = 0;
    float _to = 0;
    Callback _callback;
};

} // namespace engine
