/*
 * Counts down in an optional that is empty while no hiding is due. A further start begins the full
 * time again, and update has to be called with the seconds that have passed.
 */
#include "analyser/views/plot/ScalingPopoverTimer.h"

#include "analyser/Program.h"
#include "analyser/scene/MainScene.h"
#include "analyser/scene/ScalingPopoverLayer.h"

ScalingPopoverLayer* findScalingPopover() {
    const MainScene* scene = program::getMainScene();
    return scene ? scene->getScalingPopover() : nullptr;
}

void ScalingPopoverTimer::start() {
    constexpr float SECONDS_AFTER_KEY = 1.5f;
    _secondsLeft = SECONDS_AFTER_KEY;
}

void ScalingPopoverTimer::update(float dt) {
    if (_secondsLeft && (*_secondsLeft -= dt) <= 0)
        hideNow();
}

void ScalingPopoverTimer::hideNow() {
    // Emptied first, so that hiding at once also cancels a countdown.
    _secondsLeft.reset();
    if (ScalingPopoverLayer* popover = findScalingPopover())
        popover->hide(true);
}
