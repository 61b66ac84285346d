/*
 * Carries out what the bar's buttons do when pressed. Most open a popover through openMenuOver;
 * the switch button changes between the spectrum and power applications, and the status button
 * shows the hardware information. The run button works in two steps in the power application: the
 * long-press timer may choose a run mode, and the release then brings state and acquisition in
 * line with it. Actions that change what the buttons show end with updateMenuBar, because the bar
 * does not watch the state.
 */
#include "analyser/menus/bar/MenuBar.h"

#include "analyser/Program.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/state/AppState.h"
#include "engine/ui/controls/Button.h"
#include "engine/window/Application.h"

using namespace engine;

namespace {

AppState& state() {
    return *AppState::sharedInstance();
}

// The state may refuse the power display. The stream is restarted only after it has agreed;
// otherwise the user gets a notice and the spectrum stays.
void switchToPower() {
    if (state().beginPowerDisplay())
        program::restartStream({.fromSettings = true, .clearData = true});
    else
        AlertViewLayer::showNotice("", "MENU_BAR_NO_POWER_MODE_ALERT_MSG");
}

void switchToSpectrum() {
    const AccessoryInfo info = state().getAccessoryInfo();
    const bool hasBand = info.supportsSub1GHz || info.supports2p4GHz || info.supports5GHz || info.supports6E;
    // The bands matter only while an accessory is connected. Without one the switch goes ahead,
    // although no band is reported.
    if (state().misc.isAccessoryConnected && !hasBand) {
        AlertViewLayer::showNotice("", "MENU_BAR_NO_SPECTRUM_MODE_ALERT_MSG");
        return;
    }

    state().commonSettings.spectrumMode = true;
    state().beginLiveDisplay();
    program::sendSettingsAndScan({.clearData = true});
}

// Counts the shot here, at the long press. runPausePressed counts only shots armed by a tap, so
// one press is not counted twice.
void armSingleShot() {
    state().setRunMode(MiscellaneousSettingsAndInfo::SINGLE_ARMED);
    state().analyticsState.singleShotCount++;
}

} // namespace

// Menus

void MenuBar::openMenuOver(ui::Button* button, MenuController::Menu menu) {
    // The box is in the coordinates of the button's group, while the popover needs world
    // coordinates. Only the origin is converted, so the size is right as long as the bar and its
    // groups are not scaled.
    Rect box = button->getBoundingBox();
    box.origin = button->getParent()->convertToWorldSpace(box.origin);
    MenuController::getInstance()->showMenuOverBox(menu, box);
    button->setHighlighted(true);
    state().analyticsState.uiActionCount++;
}

void MenuBar::modePressed() {
    openMenuOver(_modeButton,
                 isSpectrumApplication() ? MenuController::SPECTRUM_MENU : MenuController::POWER_MENU);
}

void MenuBar::cursorsPressed() {
    openMenuOver(_cursorsButton, MenuController::SPECTRUM_CURSORS_MENU);
}

void MenuBar::measurePressed() {
    openMenuOver(_measureButton, isSpectrumApplication() ? MenuController::SPECTRUM_MEASURE_MENU
                                                         : MenuController::POWER_MEASURE_MENU);
}

void MenuBar::triggerPressed() {
    if (!isSpectrumApplication())
        openMenuOver(_triggerButton, MenuController::TRIGGER_MENU);
}

// When the button stands for settings it opens them whether or not an accessory is connected. As
// the demo button it does nothing while one is connected.
void MenuBar::demoPressed() {
    if (demoButtonStandsForSettings())
        openMenuOver(_demoButton, MenuController::SETTINGS_MENU);
    else if (!_isConnected)
        openMenuOver(_demoButton, MenuController::DEMO_MENU);
}

void MenuBar::settingsPressed() {
    openMenuOver(_settingsButton, MenuController::SETTINGS_MENU);
}

// The right group

void MenuBar::switchPressed() {
    // While the replay bar is in, this button opens the history menu instead of switching.
    // openMenuOver counts that action itself, so the other branch has its own count.
    if (isPlayBarShown()) {
        openMenuOver(_switchButton, MenuController::HISTORY_MENU);
    } else {
        if (state().misc.isPlaybackMode)
            AlertViewLayer::showNotice("", "MENU_BAR_SWITCH_DURING_PLAYBACK_ALERT_MSG");
        else if (isSpectrumApplication())
            switchToPower();
        else
            switchToSpectrum();
        // No menu of this button stays open here, so its highlight has to go at once.
        _switchButton->setHighlighted(false);
        state().analyticsState.uiActionCount++;
    }
    state().misc.powerViewFrozen = false;
    updateMenuBar();
}

void MenuBar::statusPressed() {
    AccessoryCommunicationDelegate* acquisition = program::getAcquisition();
    if (!state().misc.isAccessoryConnected || !acquisition)
        return;
    const std::string message = "App Version: " + Application::getInstance()->getVersion() + "\n" +
                                acquisition->getConnectedDeviceInfoString();
    AlertViewLayer::create("Hardware Info:", message, "", {"OK"})->show();
    state().analyticsState.uiActionCount++;
}

// The run button of the power application. A long press only chooses the run mode; the release starts it.

void MenuBar::runPauseButtonPressTimeout(float) {
    if (isSpectrumApplication()) // since an accessory came or went under the finger
        return;
    // Tells the release that the mode is already chosen, so that runPausePressed does not toggle
    // it again.
    _runPauseLongPressFired = true;
    // Running or paused changes to an armed single shot, and either single-shot mode changes back
    // to running.
    if (getRunMode() == MiscellaneousSettingsAndInfo::RUN ||
        getRunMode() == MiscellaneousSettingsAndInfo::PAUSED)
        armSingleShot();
    else
        state().setRunMode(MiscellaneousSettingsAndInfo::RUN);
    updateMenuBar();
}

void MenuBar::runPausePressed() {
    RunMode wanted = getRunMode();
    // A tap turns RUN into PAUSED, PAUSED into RUN, and either single-shot mode into SINGLE_ARMED.
    // After a long press the mode set by the timer stands: from RUN it is SINGLE_ARMED, and the
    // release merely starts it.
    if (!_runPauseLongPressFired) {
        wanted = wanted == MiscellaneousSettingsAndInfo::RUN ? MiscellaneousSettingsAndInfo::PAUSED
                 : wanted == MiscellaneousSettingsAndInfo::PAUSED
                     ? MiscellaneousSettingsAndInfo::RUN
                     : MiscellaneousSettingsAndInfo::SINGLE_ARMED;
        if (wanted == MiscellaneousSettingsAndInfo::SINGLE_ARMED)
            state().analyticsState.singleShotCount++;
    } else if (wanted == MiscellaneousSettingsAndInfo::SINGLE_TAKEN) {
        wanted = MiscellaneousSettingsAndInfo::SINGLE_ARMED; // a shot was taken while the button was held
    }

    AccessoryCommunicationDelegate* acquisition = program::getAcquisition();
    // First, or the shot could be taken before the old data are cleared, and go with them.
    if (acquisition && wanted == MiscellaneousSettingsAndInfo::SINGLE_ARMED)
        acquisition->resumeData({.fromSettings = true, .clearData = true});
    // Set even without an acquisition, so the button still changes its mode when there is nothing
    // to pause or resume.
    state().setRunMode(wanted);
    if (acquisition && wanted == MiscellaneousSettingsAndInfo::PAUSED)
        acquisition->pauseData();
    else if (acquisition && wanted == MiscellaneousSettingsAndInfo::RUN)
        acquisition->resumeData({});
    updateMenuBar();
}
