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
    Action* clone() const override;
    virtual Action* reverse() const;

    virtual bool isDone() const;
    virtual void startWithTarget(Node* target);
    virtual void stop();
    virtual void step(float dt);
    /// Applies the effect for the normalised time t, from 0 (beginning) to 1 (end).
    virtual void update(float t);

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

} // namespace engine
