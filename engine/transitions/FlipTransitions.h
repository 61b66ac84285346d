#pragma once

#include "engine/transitions/TransitionSceneOriented.h"

namespace engine {

/// Turns the window over like a card, with the outgoing scene on its face and the incoming one on its back.
class TransitionFlip : public TransitionSceneOriented {
public:
    enum Direction { X, Y, ANGULAR };
    /// Whether the card shrinks to half its size as it turns edge-on.
    enum Zoom { PLAIN, ZOOM };

    using TransitionSceneOriented::initWithDuration;
    /// In the sense that is usual for the direction.
    bool initWithDuration(float duration, Scene* scene);

    void onEnter() override;

protected:
    TransitionFlip(Direction direction, Zoom zoom) : _direction(direction), _zoom(zoom) {}

private:
    /// A quarter of a turn, in half the time.
    FiniteTimeAction* turn(float fromAngle, float byAngle, float tilt, float toScale) const;

    const Direction _direction;
    const Zoom _zoom;
};

using TransitionFlipX = TransitionVariant<TransitionFlip, TransitionFlip::X, TransitionFlip::PLAIN>;
using TransitionFlipY = TransitionVariant<TransitionFlip, TransitionFlip::Y, TransitionFlip::PLAIN>;
using TransitionFlipAngular =
    TransitionVariant<TransitionFlip, TransitionFlip::ANGULAR, TransitionFlip::PLAIN>;
using TransitionZoomFlipX = TransitionVariant<TransitionFlip, TransitionFlip::X, TransitionFlip::ZOOM>;
using TransitionZoomFlipY = TransitionVariant<TransitionFlip, TransitionFlip::Y, TransitionFlip::ZOOM>;
using TransitionZoomFlipAngular =
    TransitionVariant<TransitionFlip, TransitionFlip::ANGULAR, TransitionFlip::ZOOM>;

} // namespace engine
