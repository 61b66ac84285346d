#pragma once

#include "engine/transitions/TransitionEaseScene.h"
#include "engine/transitions/TransitionScene.h"

namespace engine {

// The scenes keep the anchor points that these transitions give them.

/// The outgoing scene shrinks towards the left while the incoming one grows from the right.
class TransitionShrinkGrow : public TransitionScene, public TransitionEaseScene {
public:
    static TransitionShrinkGrow* create(float duration, Scene* scene) {
        return createWithDuration<TransitionShrinkGrow>(duration, scene);
    }
    void onEnter() override;
    ActionInterval* easeActionWithAction(ActionInterval* action) override;
};

/// The outgoing scene spins away into the middle, and the incoming one back out of it.
class TransitionRotoZoom : public TransitionScene {
public:
    static TransitionRotoZoom* create(float duration, Scene* scene) {
        return createWithDuration<TransitionRotoZoom>(duration, scene);
    }
    void onEnter() override;
};

/// The outgoing scene shrinks and hops off to the left; the incoming one hops in from the right and grows.
class TransitionJumpZoom : public TransitionScene {
public:
    static TransitionJumpZoom* create(float duration, Scene* scene) {
        return createWithDuration<TransitionJumpZoom>(duration, scene);
    }
    void onEnter() override;
};

} // namespace engine
