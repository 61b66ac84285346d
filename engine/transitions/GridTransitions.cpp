/*
 * Runs a grid effect on a grid node that stands in for a scene, then finishes. The base class sets
 * the node's target and starts the eased effect; subclasses supply the effect and decide what is
 * drawn. Tiles draw the incoming scene too, while a split draws the grid node alone.
 */
#include "engine/transitions/GridTransitions.h"

#include "engine/actions/EaseActions.h"
#include "engine/actions/InstantActions.h"
#include "engine/actions/Sequence.h"
#include "engine/director/Director.h"
#include "engine/grids/GridControlActions.h"

#include <algorithm>
#include <cmath>

namespace engine {

void TransitionWithGrid::onEnter() {
    TransitionScene::onEnter();
    _gridNode->setTarget(_outScene);
    _gridNode->onEnter();
    animate(_gridNode,
            Sequence::create(easeActionWithAction(effect()), finishStep(), StopGrid::create(), nullptr));
}

void TransitionWithGrid::onExit() {
    _gridNode->setTarget(nullptr);
    _gridNode->onExit();
    TransitionScene::onExit();
}

ActionInterval* TransitionTiles::effect() {
    constexpr float ROWS = 12;
    const Size& window = _director->getWinSize();
    // Keeps tiles roughly square: a 960 by 640 window gets 12 * 1.5 = 18 columns. A very narrow
    // one would truncate to 0, hence the minimum of 1 below.
    const float columns = std::trunc(ROWS * (window.width / window.height));
    return actionWithSize({std::max(1.0f, columns), ROWS});
}

void TransitionTiles::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    drawScenes(_gridNode, renderer, transform, flags);
}

ActionInterval* TransitionSplit::effect() {
    ActionInterval* split = action();
    // The target changes between the two halves, so the reversed split brings the incoming scene
    // together.
    return Sequence::create(split, CallFunc::create([this] { switchTargetToInscene(); }), split->reverse(),
                            nullptr);
}

ActionInterval* TransitionSplit::easeActionWithAction(ActionInterval* action) {
    constexpr float EASE_RATE = 3;
    return EaseInOut::create(action, EASE_RATE);
}

void TransitionSplit::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    _gridNode->visit(renderer, transform, flags);
}

} // namespace engine
