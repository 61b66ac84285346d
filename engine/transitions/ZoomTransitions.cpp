/*
 * Changes scenes by scaling them, with a spin or a jump in two of the three cases. The base
 * onEnter comes first, then the starting scales and anchor points, then one animation for each
 * scene. Only one of the two sequences ends with finish, since that stops both and resets scale,
 * position and rotation.
 */
#include "engine/transitions/ZoomTransitions.h"

#include "engine/actions/DelayTime.h"
#include "engine/actions/EaseActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/Spawn.h"
#include "engine/actions/TransformActions.h"
#include "engine/director/Director.h"

namespace engine {

namespace {

// Not zero, because the spin also uses it as a factor, and reversing a scale by 0 would mean
// dividing by 0.
constexpr float UNSEEN_SCALE = 0.001f;

} // namespace

void TransitionShrinkGrow::onEnter() {
    constexpr float SHRUNK_SCALE = 0.01f;
    TransitionScene::onEnter();
    _inScene->setScale(UNSEEN_SCALE);
    // Scaling works about the anchor point, so this scene grows from two thirds across the window
    // and the other shrinks towards one third.
    _inScene->setAnchorPoint({2 / 3.0f, 0.5f});
    _outScene->setScale(1);
    _outScene->setAnchorPoint({1 / 3.0f, 0.5f});

    animate(_inScene, easeActionWithAction(ScaleTo::create(_duration, 1)));
    animate(_outScene, Sequence::create(easeActionWithAction(ScaleTo::create(_duration, SHRUNK_SCALE)),
                                        finishStep(), nullptr));
}

ActionInterval* TransitionShrinkGrow::easeActionWithAction(ActionInterval* action) {
    constexpr float EASE_RATE = 2;
    return EaseOut::create(action, EASE_RATE);
}

void TransitionRotoZoom::onEnter() {
    constexpr float TWO_TURNS = 720;
    TransitionScene::onEnter();
    _inScene->setScale(UNSEEN_SCALE);
    _inScene->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _outScene->setScale(1);
    _outScene->setAnchorPoint(Vec2::ANCHOR_MIDDLE);

    const float half = _duration / 2;
    Spawn* spin =
        Spawn::create(ScaleBy::create(half, UNSEEN_SCALE), RotateBy::create(half, TWO_TURNS), nullptr);
    Sequence* spinAndWait = Sequence::create(spin, DelayTime::create(half), nullptr);
    animate(_outScene, spinAndWait);
    // Reversed, the wait comes first and the spin second, so this scene starts when the other has
    // gone. Its scale goes from 0.001 by a factor of 1000 back to 1.
    animate(_inScene, Sequence::create(spinAndWait->reverse(), finishStep(), nullptr));
}

void TransitionJumpZoom::onEnter() {
    constexpr float JUMPING_SCALE = 0.5f;
    constexpr int HOPS = 2;
    TransitionScene::onEnter();
    const float width = _director->getWinSize().width;
    _inScene->setScale(JUMPING_SCALE);
    // One window width to the right, which the jump below takes back to 0.
    _inScene->setPosition(width, 0);
    _inScene->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _outScene->setAnchorPoint(Vec2::ANCHOR_MIDDLE);

    // With a duration of 4, the outgoing scene shrinks until 1 and jumps until 2; the incoming one
    // then jumps until 3 and grows until 4.
    const float quarter = _duration / 4;
    // In a window 800 wide this moves 800 to the left in two hops, each 200 high.
    JumpBy* jump = JumpBy::create(quarter, {-width, 0}, width / 4, HOPS);
    animate(_outScene, Sequence::create(ScaleTo::create(quarter, JUMPING_SCALE), jump, nullptr));
    // A jump of its own: the one ends in the frame in which the other starts.
    animate(_inScene, Sequence::create(DelayTime::create(2 * quarter), jump->clone(),
                                       ScaleTo::create(quarter, 1), finishStep(), nullptr));
}

} // namespace engine
