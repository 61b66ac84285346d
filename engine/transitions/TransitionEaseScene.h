#pragma once

namespace engine {

class ActionInterval;

/// A transition whose pace a subclass can change.
class TransitionEaseScene {
public:
    virtual ~TransitionEaseScene() = default;

    /// The action within an ease action, or as it is.
    virtual ActionInterval* easeActionWithAction(ActionInterval* action) = 0;
};

} // namespace engine
