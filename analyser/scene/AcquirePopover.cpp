/*
 * Lays out two wheels and an optional countdown on a dark strip and places it at the visible
 * area's top right. init measures the wheels first and widens the strip if there is a countdown.
 * After that countDown has to be called with the time passed; it lowers the remaining seconds and
 * rewrites the label.
 */
#include "analyser/scene/AcquirePopover.h"

#include "analyser/popovers/PanelWidgets.h"
#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"

#include <algorithm>
#include <cmath>

using engine::Size;
using engine::Sprite;
using engine::Vec2;

namespace {

constexpr float MARGIN = 5;

// The placeholder text is there to be measured: init reserves its width before any time is shown.
// From 600 seconds on the minutes need two digits.
engine::Label* createCountdown(float seconds) {
    using enum MiscellaneousSettingsAndInfo::ScreenType;
    const auto screenType = AppState::sharedInstance()->misc.screenType;
    return engine::Label::createWithTTF(seconds >= 600 ? "(XX:XXs)" : "(X:XXs)", AppState::FONT_REGULAR,
                                        screenType == SCREEN_1 || screenType == SCREEN_2 ? 17 : 16);
}

} // namespace

AcquirePopover* AcquirePopover::create(float seconds) {
    auto* popover = new AcquirePopover(seconds);
    return engine::finishCreate(popover, popover->init());
}

bool AcquirePopover::init() {
    Sprite* outer = createOuterWheel();
    Sprite* inner = createInnerWheel();
    if (!outer || !inner || !initWithColor({26, 26, 26, 166}))
        return false;

    const Size wheel = outer->getContentSize();
    Size size(wheel.width + 3 * MARGIN, wheel.height);
    _countdown = _secondsLeft > 0 ? createCountdown(_secondsLeft) : nullptr;
    if (_countdown) {
        size.width += _countdown->getContentSize().width + 1;
        size.height = std::max(size.height, _countdown->getContentSize().height);
        // Anchored at its right edge, so a text of another width moves only the left end.
        _countdown->setAnchorPoint(Vec2::ANCHOR_MIDDLE_RIGHT);
        _countdown->setPosition(size.width - MARGIN, size.height / 2);
        addChild(_countdown);
    }

    for (Sprite* sprite : {outer, inner}) {
        sprite->setPosition(MARGIN + wheel.width / 2, size.height / 2);
        addChild(sprite);
    }

    const Size room = _director->getVisibleSize() - size;
    setContentSize(size);
    setPosition(_director->getVisibleOrigin() + Vec2(room.width, room.height - 1));
    // Takes off no time, but replaces the placeholder with the real one.
    countDown(0);
    return true;
}

void AcquirePopover::countDown(float dt) {
    if (!_countdown)
        return;
    _secondsLeft = std::max(_secondsLeft - dt, 0.0f);
    // Rounded up, so that zero appears only when the time has run out: 61.2 seconds count as 62
    // and read "(1:02s)".
    const auto seconds = static_cast<int>(std::ceil(_secondsLeft));
    _countdown->setString(AppState::string_format("(%d:%02ds)", seconds / 60, seconds % 60));
}
