/*
 * Moves scenes in from one side of the window. The side gives a starting offset, the incoming
 * scene is placed there, and an eased move takes it to the origin. A slide gives the outgoing
 * scene the same relative move, and finish is called at the end of just one sequence.
 */
#include "engine/transitions/MoveTransitions.h"

#include "engine/actions/EaseActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Sequence.h"
#include "engine/director/Director.h"

namespace engine {

namespace {

constexpr float EASE_RATE = 2;
// Keeps a seam from showing between two scenes that slide side by side.
constexpr float SLIDE_OVERLAP = 0.5f;

} // namespace

ActionInterval* TransitionFromSide::easeActionWithAction(ActionInterval* action) {
    return EaseOut::create(action, EASE_RATE);
}

Vec2 TransitionFromSide::besideWindow(float overlap) const {
    const auto [width, height] = _director->getWinSize() - Size(overlap, overlap);
    // In the order of Side. For an 800 by 600 window and an overlap of 0.5, LEFT gives (-799.5,
    // 0).
    const Vec2 bySide[] = {{-width, 0}, {width, 0}, {0, height}, {0, -height}};
    return bySide[_side];
}

void TransitionMoveIn::onEnter() {
    TransitionScene::onEnter();
    initScenes();
    animate(_inScene, Sequence::create(easeActionWithAction(action()), finishStep(), nullptr));
}

void TransitionMoveIn::initScenes() {
    _inScene->setPosition(besideWindow(0));
}

ActionInterval* TransitionMoveIn::action() {
    return MoveTo::create(_duration, Vec2::ZERO);
}

void TransitionSlideIn::onEnter() {
    TransitionScene::onEnter();
    initScenes();
    animate(_inScene, easeActionWithAction(action()));
    // A second call to action makes a separate move, since each scene needs a running action of
    // its own.
    animate(_outScene, Sequence::create(easeActionWithAction(action()), finishStep(), nullptr));
}

void TransitionSlideIn::initScenes() {
    _inScene->setPosition(besideWindow(SLIDE_OVERLAP));
}

ActionInterval* TransitionSlideIn::action() {
    // Relative, so it serves both scenes: from LEFT, one goes from -799.5 to 0 and the other from
    // 0 to 799.5.
    return MoveBy::create(_duration, -besideWindow(SLIDE_OVERLAP));
}

} // namespace engine
