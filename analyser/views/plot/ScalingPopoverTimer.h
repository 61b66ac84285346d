#pragma once

#include <optional>

class ScalingPopoverLayer;

/// Shows the steps of a plot's scales. Null without a main scene.
ScalingPopoverLayer* findScalingPopover();

/// Hides the scaling popover: at once, or a while after a key has brought it up.
class ScalingPopoverTimer {
public:
    void start();
    bool isRunning() const { return _secondsLeft.has_value(); }
    void update(float dt);
    void hideNow();

private:
    std::optional<float> _secondsLeft;
};
