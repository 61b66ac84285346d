#pragma once

#include "engine/actions/ActionInterval.h"

#include <string>

namespace engine {

/// A node that has named values for an ActionTween to change.
class ActionTweenDelegate {
public:
    virtual ~ActionTweenDelegate() = default;
    virtual void updateTweenAction(float value, const std::string& key) = 0;
};

/// Leads a named value of its node, which must be an ActionTweenDelegate, from one number to another.
class ActionTween : public ActionInterval {
public:
    static ActionTween* create(float duration, const std::string& key, float from, float to);
    bool initWithDuration(float duration, const std::string& key, float from, float to);
    ActionTween* clone() const override;
    ActionTween* reverse() const override;

    void startWithTarget(Node* target) override;
    void update(float t) override;

private:
    std::string _key;
    float _from = 0;
    float _to = 0;
};

} // namespace engine
