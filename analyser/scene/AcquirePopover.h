#pragma once

#include "engine/scene/LayerColor.h"

namespace engine {
class Label;
}

/// Two turning wheels in the top right corner of the window that say that access points are being scanned,
/// with a countdown if it begins above 0 seconds.
class AcquirePopover : public engine::LayerColor {
public:
    static AcquirePopover* create(float seconds);

    void countDown(float dt);
    float getSecondsLeft() const { return _secondsLeft; }

private:
    explicit AcquirePopover(float seconds) : _secondsLeft(seconds) {}
    bool init() override;

    float _secondsLeft;
    engine::Label* _countdown = nullptr; // a child, if any
};
