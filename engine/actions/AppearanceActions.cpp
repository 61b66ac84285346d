/*
 * Changes a node's visibility, opacity or colour over time. Each action notes the node's state in
 * startWithTarget; fades and tints then work out every step from that state and the progress, not
 * from the step before, so rounding does not build up. TintTo only turns its goal into differences
 * at the start and leaves the stepping to TintBy.
 */
#include "engine/actions/AppearanceActions.h"

#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

#include <cmath>

namespace engine {

namespace {

/// The low 8 bits of what a value between 0 and 255 has become.
std::uint8_t channelAt(float t, std::uint8_t from, int delta) {
    // Goes through int because converting an out-of-range float straight to 8 bits is undefined.
    // From 200 with a delta of -100, t = 0.25 gives 175; from 250 with a delta of 10, t = 1 gives
    // 260, which wraps to 4.
    return static_cast<std::uint8_t>(static_cast<int>(from + static_cast<float>(delta) * t));
}

} // namespace

bool Blink::initWithDuration(float duration, int blinks) {
    ENGINE_ASSERT(blinks >= 0, "blinks should be >= 0");
    _times = blinks;
    return ActionInterval::initWithDuration(duration);
}

void Blink::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _wasVisible = target->isVisible();
}

void Blink::stop() {
    // Blinking may end in either phase, so the node gets back the visibility it had at the start.
    if (_target)
        _target->setVisible(_wasVisible);
    ActionInterval::stop();
}

void Blink::update(float t) {
    if (!_target || isDone())
        return;
    // Each blink is hidden for the first half of its slice and visible for the second. With 2
    // blinks the slice is 0.5: t = 0.2 hides the node, and t = 0.3 shows it.
    const float slice = 1 / static_cast<float>(_times);
    _target->setVisible(std::fmod(t, slice) > slice / 2);
}

bool FadeTo::initWithDuration(float duration, std::uint8_t opacity) {
    _toOpacity = opacity;
    return ActionInterval::initWithDuration(duration);
}

void FadeTo::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _fromOpacity = target->getOpacity();
}

void FadeTo::update(float t) {
    // The difference is taken as int, so it can be negative: fading from 255 to 0 uses -255.
    if (_target)
        _target->setOpacity(channelAt(t, _fromOpacity, _toOpacity - _fromOpacity));
}

bool TintBy::initWithDuration(float duration, short red, short green, short blue) {
    _red = red;
    _green = green;
    _blue = blue;
    return ActionInterval::initWithDuration(duration);
}

TintBy* TintBy::reverse() const {
    return create(_duration, static_cast<short>(-_red), static_cast<short>(-_green),
                  static_cast<short>(-_blue));
}

void TintBy::startWithTarget(Node* target) {
    ActionInterval::startWithTarget(target);
    _from = target->getColor();
}

void TintBy::update(float t) {
    if (_target)
        _target->setColor(
            {channelAt(t, _from.r, _red), channelAt(t, _from.g, _green), channelAt(t, _from.b, _blue)});
}

bool TintTo::initWithDuration(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
    _to = {red, green, blue};
    return ActionInterval::initWithDuration(duration);
}

void TintTo::startWithTarget(Node* target) {
    // Must come first, as it sets _from, on which the differences rest. Red going from 200 to 50
    // gives -150. They are worked out at each start, so a restarted action sets out from the
    // colour the node has then.
    TintBy::startWithTarget(target);
    _red = static_cast<short>(_to.r - _from.r);
    _green = static_cast<short>(_to.g - _from.g);
    _blue = static_cast<short>(_to.b - _from.b);
}

} // namespace engine
