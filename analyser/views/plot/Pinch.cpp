/*
 * Looks the popover up through the main scene on every call, so hiding it does nothing when there
 * is none.
 */
#include "analyser/views/plot/Pinch.h"

#include "analyser/Program.h"
#include "analyser/scene/MainScene.h"
#include "analyser/scene/ScalingPopoverLayer.h"

ScalingPopoverLayer* findScalingPopover() {
    const MainScene* scene = program::getMainScene();
    return scene ? scene->getScalingPopover() : nullptr;
}

void hideScalingPopover() {
    if (ScalingPopoverLayer* popover = findScalingPopover())
        popover->hide(true);
}
