/*
 * Dresses the menu bar's buttons and status signs to match the current state. updateMenuBar is the
 * hub: it reads the spectrum flag and the run mode from the shared AppState, works out from the
 * position of _middleLayout whether the replay bar is in view, and hands the buttons their skins.
 * The setters for connection and run mode store the new value and then call it, but only on a real
 * change. A battery change redraws just the connection sprite.
 */
#include "analyser/menus/bar/MenuBar.h"

#include "analyser/menus/bar/ButtonSkin.h"
#include "analyser/popovers/PanelWidgets.h"
#include "analyser/state/AppState.h"
#include "engine/director/Director.h"
#include "engine/sprites/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Text.h"
#include "engine/ui/layout/Layout.h"

using namespace engine;

namespace {

// The picture is the opposite of the mode: RUN shows PAUSE and PAUSED shows PLAY. Other modes get
// the single shot skin.
const ButtonSkin& getRunSkin(MenuBar::RunMode runMode) {
    switch (runMode) {
    case MiscellaneousSettingsAndInfo::RUN:
        return skins::PAUSE;
    case MiscellaneousSettingsAndInfo::PAUSED:
        return skins::PLAY;
    default:
        return skins::SINGLE_SHOT;
    }
}

// A level without a case of its own falls back to white, the colour the sprite also has while
// disconnected.
Color3B getBatteryColor(MenuBar::BatteryLevel level) {
    switch (level) {
    case MenuBar::BATTERY_CRITICAL:
    case MenuBar::BATTERY_LOW:
        return Color3B::RED;
    case MenuBar::BATTERY_MEDIUM:
        return Color3B::YELLOW;
    case MenuBar::BATTERY_HIGH:
        return Color3B::GREEN;
    default:
        return Color3B::WHITE;
    }
}

} // namespace

const Color4B MenuBar::TITLE_COLOR(127, 127, 127, 255);

// One button

void MenuBar::loadImages(ui::Button* button, const ButtonSkin& skin) {
    // A skin without an image stem gets the blank picture for both states, so that no picture of
    // an earlier skin stays on the button.
    const auto image = [&](const char* state) {
        return skin.imageStem ? std::string(skin.imageStem) + state + ".png" : "BlankIcon.png";
    };
    button->loadTextureNormal(image("Unselected"));
    button->loadTexturePressed(image("Selected"));
}

void MenuBar::showTitle(ui::Button* button, const ButtonSkin& skin) const {
    // A null title key gives an empty title, which wipes the one left by the skin before.
    updateTitleLabelInButton(button, skin.titleKey ? AppState::getLocalizedString(skin.titleKey) : "",
                             AppState::FONT_BOLD, getTitleSize(), TITLE_COLOR);
}

void MenuBar::applySkin(ui::Button* button, const ButtonSkin& skin) const {
    loadImages(button, skin);
    showTitle(button, skin);
}

void MenuBar::updateTitleLabelInButton(ui::Button* button, const std::string& title,
                                       const std::string& fontFile, float fontSize, const Color4B& color) {
    // Like the images, titles are drawn at twice their size, which keeps them sharp on a dense screen.
    constexpr float OVERSIZE = 2;
    button->setTitleFontName(fontFile);
    // A size of 10 is set as 20 here and scaled by 0.5 below, so it shows as 10.
    button->setTitleFontSize(OVERSIZE * fontSize);
    button->setTitleText(title);
    button->setTitleColor(Color3B(color));

    const Size size = button->getContentSize();
    button->getTitleRenderer()->setPosition(size.width / 2, size.height / 4);
    button->getTitleRenderer()->setScale(1 / OVERSIZE);
}

// The whole bar

bool MenuBar::isSpectrumApplication() {
    return AppState::sharedInstance()->commonSettings.spectrumMode;
}

// Judged by position, so it holds during a slide too. With a handle 40 wide and a _leftLayout 200
// wide, the run button rests at 240 when the replay bar is hidden and at 40 when it is shown; from
// 140 downwards the bar counts as shown.
bool MenuBar::isPlayBarShown() const {
    return isSpectrumApplication() && _middleLayout->getPositionX() <= getRunButtonX(0.5f);
}

// In the expanded layout the demo button never turns into the settings button, even when
// connected; updateMenuBar then makes it blank.
bool MenuBar::demoButtonStandsForSettings() const {
    return !_isExpandedLayout && (_showSettingsInDemoButton || _isConnected);
}

void MenuBar::updateMenuBar() {
    const bool spectrum = isSpectrumApplication();
    const bool playBarShown = isPlayBarShown();
    // Outside the spectrum application there is no replay bar, so a slide still under way is
    // stopped and the buttons go back to their places at once.
    if (!spectrum)
        placePlayBar(getRunButtonX(0));

    // The handle's arrow depends on which half of the screen the bar's left edge is in, so this
    // must run again after each slide.
    const bool inLeftHalf = getPositionX() < getShownX() + _director->getVisibleSize().width / 2;
    const std::string handleImage = inLeftHalf ? "FlyinUnselected.png" : "FlyoutUnselected.png";
    _flyInOutButton->loadTextures(handleImage, handleImage, handleImage);
    updateBatteryLevelAndConnectedSpite();

    applySkin(_modeButton, spectrum ? skins::SPECTRUM : skins::POWER);
    applySkin(_triggerButton, spectrum ? skins::BLANK : skins::TRIGGER);
    if (demoButtonStandsForSettings())
        applySkin(_demoButton, skins::SETTINGS);
    else
        applySkin(_demoButton, _isConnected ? skins::BLANK : skins::DEMO);

    // Both buttons change their meaning while the replay bar is in view, and their skins must
    // agree with the value taken at the top.
    if (playBarShown) {
        applySkin(_runPauseButton, skins::PLAY_BAR_SHOWN);
        applySkin(_switchButton, skins::RECORDINGS);
    } else {
        applySkin(_runPauseButton, spectrum ? skins::PLAY_BAR_HIDDEN : getRunSkin(getRunMode()));
        applySkin(_switchButton, spectrum ? skins::SWITCH_TO_POWER : skins::SWITCH_TO_SPECTRUM);
    }

    setShown(_playBarHolder, playBarShown);
    setShown(_leftLayout, !playBarShown);
    for (Node* child : _leftLayout->getChildren()) {
        // Enabling anew would take the highlight off the button whose menu is open.
        auto* button = static_cast<ui::Button*>(child);
        // Equal values mean that the button is in the wrong state: enabled under the replay bar,
        // or disabled without it.
        if (button->isEnabled() == playBarShown)
            button->setEnabled(!playBarShown);
    }
}

void MenuBar::_updateMenuBar(float) {
    updateMenuBar();
}

void MenuBar::unHighlightAllButtons() {
    // The cast is unchecked, so _leftLayout may hold nothing but buttons. The same goes for the
    // loop in updateMenuBar.
    for (Node* button : _leftLayout->getChildren())
        static_cast<ui::Button*>(button)->setHighlighted(false);
    _switchButton->setHighlighted(false);
}

// Status

void MenuBar::updateBatteryLevelAndConnectedSpite() {
    _connectedSprite->setTexture(_isConnected ? "connectedIcon.png" : "disconnectedIcon.png");
    _connectedSprite->setColor(_isConnected ? getBatteryColor(_batteryLevel) : Color3B::WHITE);
}

void MenuBar::setConnectedStatus(bool connected) {
    // exchange stores the new value before the comparison, so the refresh already sees it. The
    // whole bar is refreshed because the demo button's skin depends on the connection too.
    if (std::exchange(_isConnected, connected) != connected)
        updateMenuBar();
}

void MenuBar::setBatteryLevel(BatteryLevel level) {
    if (std::exchange(_batteryLevel, level) != level)
        updateBatteryLevelAndConnectedSpite();
}

// The bar keeps no copy of the run mode; AppState holds the only one used here.
MenuBar::RunMode MenuBar::getRunMode() const {
    return AppState::sharedInstance()->misc.runMode;
}

void MenuBar::setRunMode(RunMode runMode) {
    if (runMode != getRunMode()) {
        AppState::sharedInstance()->misc.runMode = runMode;
        updateMenuBar();
    }
}

void MenuBar::showLiveText() {
    setShown(_liveText, true);
}

void MenuBar::hideLiveText() {
    setShown(_liveText, false);
}

void MenuBar::showLoadingAnimation() {
    setShown(_outerWheelSprite, true);
    setShown(_innerWheelSprite, true);
}

void MenuBar::hideLoadingAnimation() {
    setShown(_outerWheelSprite, false);
    setShown(_innerWheelSprite, false);
}
