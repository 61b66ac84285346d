/*
 * Moves the menu bar in and out from the side, and slides the replay bar over the left-hand
 * buttons. Each slide or bounce stops the running actions of the nodes it moves before it starts
 * new ones. Slides also schedule updateMenuBar for the moment they end, since the skins depend on
 * where things have come to rest. Replay bar moves are built by createPlayBarMove as three
 * matching actions and started together by runPlayBarMove.
 */
#include "analyser/menus/bar/MenuBar.h"

#include "engine/actions/AppearanceActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Sequence.h"
#include "engine/actions/Spawn.h"
#include "engine/director/Director.h"
#include "engine/ui/layout/Layout.h"

using namespace engine;

namespace {

constexpr float SLIDE_SECONDS = 0.2f;
constexpr float BOUNCE_LEG_SECONDS = 0.4f;
constexpr float BOUNCE_PAUSE_SECONDS = 0.1f;
constexpr float BOUNCE_REACH = 0.25f; // of the whole way
constexpr std::uint8_t BOUNCE_OPACITY = 127;

// The target takes the node's y at the time of this call, so the move is purely horizontal only if
// y stays unchanged until it has run.
MoveTo* moveToX(const Node* node, float seconds, float x) {
    return MoveTo::create(seconds, Vec2(x, node->getPositionY()));
}

Sequence* outAndBack(FiniteTimeAction* out, FiniteTimeAction* back) {
    return Sequence::create(out, DelayTime::create(BOUNCE_PAUSE_SECONDS), back, nullptr);
}

} // namespace

void MenuBar::updateMenuBarAfter(float seconds) {
    const auto selector = static_cast<TimerSelector>(&MenuBar::_updateMenuBar);
    // A refresh still pending from an earlier slide would come in the middle of the new one, so it
    // is dropped first.
    unschedule(selector);
    scheduleOnce(selector, seconds);
}

// The whole bar

float MenuBar::getShownX() const {
    return _director->getVisibleOrigin().x;
}

float MenuBar::getHiddenX() const {
    // The handle stays in view so that the bar can be pulled back: with the origin at 0, a width
    // of 1000 and a handle of 40, this is 960.
    return getShownX() + _director->getVisibleSize().width - getFlyInOutButtonWidth();
}

void MenuBar::show(bool animated) {
    slideTo(getShownX(), animated);
}

void MenuBar::hide(bool animated) {
    slideTo(getHiddenX(), animated);
}

void MenuBar::slideTo(float x, bool animated) {
    stopAllActions(); // moves would add up
    if (animated)
        runAction(moveToX(this, SLIDE_SECONDS, x));
    else
        setPositionX(x);
    updateMenuBarAfter(animated ? SLIDE_SECONDS : 0);
}

void MenuBar::animateBounceFromLeft() {
    bounce(BOUNCE_REACH, getShownX());
}

void MenuBar::animateBounceFromRight() {
    bounce(1 - BOUNCE_REACH, getHiddenX());
}

void MenuBar::bounce(float outFraction, float restX) {
    // With an origin of 0 and a width of 1000, the bounce from the left goes to 250 and back to 0,
    // the one from the right to 750 and back to the hidden place.
    const float outX = getShownX() + outFraction * _director->getVisibleSize().width;
    stopAllActions();
    runAction(outAndBack(moveToX(this, BOUNCE_LEG_SECONDS, outX), moveToX(this, BOUNCE_LEG_SECONDS, restX)));
}

// The replay bar

void MenuBar::showPlayBar(bool animated) {
    slidePlayBar(true, animated);
}

void MenuBar::hidePlayBar(bool animated) {
    slidePlayBar(false, animated);
}

void MenuBar::animatePlayBarBounceFromLeft() {
    bouncePlayBar(true);
}

void MenuBar::animatePlayBarBounceFromRight() {
    bouncePlayBar(false);
}

// shown runs from 0, with the buttons fully out, to 1, with the replay bar in their place.
float MenuBar::getRunButtonX(float shown) const {
    return getFlyInOutButtonWidth() + (1 - shown) * _leftLayout->getContentSize().width;
}

void MenuBar::stopPlayBar() {
    _leftLayout->stopAllActions();
    _middleLayout->stopAllActions();
    _playBarHolder->stopAllActions();
}

void MenuBar::placePlayBar(float runButtonX) {
    stopPlayBar();
    _middleLayout->setPositionX(runButtonX);
    // The left layout ends where the middle one begins, so the two travel as one strip.
    _leftLayout->setPositionX(runButtonX - _leftLayout->getContentSize().width);
}

void MenuBar::slidePlayBar(bool shown, bool animated) {
    const float seconds = animated ? SLIDE_SECONDS : 0;
    runPlayBarMove(createPlayBarMove(seconds, shown ? 1 : 0));
    updateMenuBarAfter(seconds);
}

void MenuBar::bouncePlayBar(bool shown) {
    // The way out stops a quarter short of the resting state: for a shown bar it goes to 0.75,
    // then back to 1.
    const PlayBarMove out = createPlayBarMove(BOUNCE_LEG_SECONDS, shown ? 1 - BOUNCE_REACH : BOUNCE_REACH);
    const PlayBarMove back = createPlayBarMove(BOUNCE_LEG_SECONDS, shown ? 1 : 0);
    runPlayBarMove({outAndBack(out.left, back.left), outAndBack(out.middle, back.middle),
                    outAndBack(out.holder, back.holder)});
}

MenuBar::PlayBarMove MenuBar::createPlayBarMove(float seconds, float shown) const {
    const bool between = shown > 0 && shown < 1;
    // At the ends one side is opaque and the other clear: 0 gives 0 and 255, 1 gives 255 and 0. In
    // between both are half clear, so that each can be seen through the other.
    const std::uint8_t playBarOpacity = between ? BOUNCE_OPACITY : 255 * shown;
    const std::uint8_t buttonsOpacity = between ? BOUNCE_OPACITY : 255 - playBarOpacity;
    const float x = getRunButtonX(shown);
    return {
        Spawn::createWithTwoActions(moveToX(_leftLayout, seconds, x - _leftLayout->getContentSize().width),
                                    FadeTo::create(seconds, buttonsOpacity)),
        moveToX(_middleLayout, seconds, x), FadeTo::create(seconds, playBarOpacity)};
}

void MenuBar::runPlayBarMove(const PlayBarMove& move) {
    stopPlayBar(); // moves would add up
    _leftLayout->runAction(move.left);
    _middleLayout->runAction(move.middle);
    _playBarHolder->runAction(move.holder);
}
