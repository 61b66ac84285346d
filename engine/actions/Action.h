#pragma once

#include "engine/base/Ref.h"

#include <string>

namespace engine {

class Node;

/// Changes a node over a span of time or at one moment. The action manager steps it once a frame and removes
/// it when it reports that it is done. It holds no reference on its node.
class Action : public Ref, public Clonable {
public:
    static constexpr int INVALID_TAG = -1;

    virtual std::string description() const;
    /// A new action with the same parameters, which hasn't started.
    Action* clone() const override;
    /// A new action that plays the effect backwards. Those that lead to a fixed end have none.
    virtual Action* reverse() const;

    virtual bool isDone() const;
    /// Begins anew, with the node as it is now.
    virtual void startWithTarget(Node* target);
    virtual void stop();
    virtual void step(float dt);
    /// Applies the effect for the normalised time t, from 0 (beginning) to 1 (end). Eased time can leave that
    /// range and run back.
    virtual void update(float t);

    /// Offers an update of this action, or of one that it runs, to the script engine. True when that took it
    /// over.
    bool sendUpdateEventToScript(float t, Action* action) const;

    /// Null unless the action runs.
    Node* getTarget() const { return _target; }
    /// The node the action was last started on, also after it stopped.
    Node* getOriginalTarget() const { return _originalTarget; }
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    unsigned int getFlags() const { return _flags; }
    void setFlags(unsigned int flags) { _flags = flags; }

protected:
    Action();

    Node* _originalTarget = nullptr;
    Node* _target = nullptr;
    int _tag = INVALID_TAG;
    unsigned int _flags = 0;
    int _scriptType = 0;
};

/// An action that ends by itself, after a duration in seconds. Sequences are made of these.
class FiniteTimeAction : public Action {
public:
    FiniteTimeAction* clone() const override { return static_cast<FiniteTimeAction*>(Action::clone()); }
    FiniteTimeAction* reverse() const override { return static_cast<FiniteTimeAction*>(Action::reverse()); }

    float getDuration() const { return _duration; }

protected:
    float _duration = 0;
};

} // namespace engine
