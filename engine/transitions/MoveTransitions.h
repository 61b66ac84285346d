#pragma once

#include "engine/transitions/TransitionEaseScene.h"
#include "engine/transitions/TransitionScene.h"

namespace engine {

/// A transition whose incoming scene comes from beyond one side of the window, slowing down.
class TransitionFromSide : public TransitionScene, public TransitionEaseScene {
public:
    enum Side { LEFT, RIGHT, TOP, BOTTOM };

    /// Puts the incoming scene where it starts.
    virtual void initScenes() = 0;
    /// The move, before it is eased.
    virtual ActionInterval* action() = 0;
    ActionInterval* easeActionWithAction(ActionInterval* action) override;

protected:
    explicit TransitionFromSide(Side side) : _side(side) {}

    /// Where a scene stands beside the window when it reaches into it by the overlap.
    Vec2 besideWindow(float overlap) const;

    const Side _side;
};

/// The incoming scene moves in over the outgoing one.
class TransitionMoveIn : public TransitionFromSide {
public:
    void onEnter() override;
    void initScenes() override;
    ActionInterval* action() override;

protected:
    using TransitionFromSide::TransitionFromSide;
};

using TransitionMoveInL = TransitionVariant<TransitionMoveIn, TransitionFromSide::LEFT>;
using TransitionMoveInR = TransitionVariant<TransitionMoveIn, TransitionFromSide::RIGHT>;
using TransitionMoveInT = TransitionVariant<TransitionMoveIn, TransitionFromSide::TOP>;
using TransitionMoveInB = TransitionVariant<TransitionMoveIn, TransitionFromSide::BOTTOM>;

/// The incoming scene pushes the outgoing one out of the window.
class TransitionSlideIn : public TransitionFromSide {
public:
    void onEnter() override;
    void initScenes() override;
    ActionInterval* action() override;

protected:
    using TransitionFromSide::TransitionFromSide;
    void sceneOrder() override { _inSceneOnTop = _side == RIGHT || _side == BOTTOM; }
};

using TransitionSlideInL = TransitionVariant<TransitionSlideIn, TransitionFromSide::LEFT>;
using TransitionSlideInR = TransitionVariant<TransitionSlideIn, TransitionFromSide::RIGHT>;
using TransitionSlideInT = TransitionVariant<TransitionSlideIn, TransitionFromSide::TOP>;
using TransitionSlideInB = TransitionVariant<TransitionSlideIn, TransitionFromSide::BOTTOM>;

} // namespace engine
