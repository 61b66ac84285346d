/*
 * Turns one scene edge-on in the first half of the duration and the other from edge-on to flat in
 * the second. The direction picks the tilts and the usual orientation from a table, and the
 * orientation picks the sense of the turn. Only the incoming scene's sequence calls finish, as it
 * is the one that moves last.
 */
#include "engine/transitions/FlipTransitions.h"

#include "engine/actions/CameraActions.h"
#include "engine/actions/DelayTime.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/Spawn.h"
#include "engine/actions/TransformActions.h"

namespace engine {

namespace {

constexpr float EDGE_ON_SCALE = 0.5f;

struct Style {
    TransitionScene::Orientation usualOrientation;
    // Degrees between the horizontal and the way in which each scene turns.
    float inTilt;
    float outTilt;
};
// By direction.
constexpr Style STYLES[] = {
    {TransitionScene::SECOND_SIDE_OVER, 0, 0},
    {TransitionScene::FIRST_SIDE_OVER, 90, 90},
    {TransitionScene::SECOND_SIDE_OVER, -45, 45},
};

// Degrees. Both scenes turn by the same quarter, and the start angle makes the incoming one end
// face on: 270 + 90 = 360, or 90 - 90 = 0.
struct Sense {
    float inStartAngle;
    float quarterTurn;
};
constexpr Sense USUAL_SENSE{270, 90};
constexpr Sense OTHER_SENSE{90, -90};

} // namespace

bool TransitionFlip::initWithDuration(float duration, Scene* scene) {
    return initWithDuration(duration, scene, STYLES[_direction].usualOrientation);
}

FiniteTimeAction* TransitionFlip::turn(float fromAngle, float byAngle, float tilt, float toScale) const {
    const float half = _duration / 2;
    OrbitCamera* orbit = OrbitCamera::create(half, 1, 0, fromAngle, byAngle, tilt, 0);
    // Without zoom toScale is ignored and the scene keeps its size.
    if (_zoom == PLAIN)
        return orbit;
    return Spawn::create(orbit, ScaleTo::create(half, toScale), nullptr);
}

void TransitionFlip::onEnter() {
    TransitionScene::onEnter();
    _inScene->setVisible(false);
    // Matches the scale at which the outgoing scene disappears, so the size does not jump at half
    // time.
    if (_zoom == ZOOM)
        _inScene->setScale(EDGE_ON_SCALE);

    const Style& style = STYLES[_direction];
    const Sense& sense = _orientation == style.usualOrientation ? USUAL_SENSE : OTHER_SENSE;
    animate(_inScene, Sequence::create(DelayTime::create(_duration / 2), Show::create(),
                                       turn(sense.inStartAngle, sense.quarterTurn, style.inTilt, 1),
                                       finishStep(), nullptr));
    animate(_outScene, Sequence::create(turn(0, sense.quarterTurn, style.outTilt, EDGE_ON_SCALE),
                                        Hide::create(), DelayTime::create(_duration / 2), nullptr));
}

} // namespace engine
