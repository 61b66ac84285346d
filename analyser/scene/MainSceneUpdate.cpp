/*
 * Brings the scene up to date with the shared state once a frame. update() advances the display
 * clock, settles the band, rebuilds the plots if they are outdated, and then refreshes what lies
 * over them. Other threads leave requests as flags, which are exchanged for false so that each is
 * served once. A changed connection is dealt with before a waiting site evaluation, since it may
 * make that pointless.
 */
#include "analyser/Program.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/menus/bar/MenuBar.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/MenuLayer.h"
#include "analyser/scene/AcquirePopover.h"
#include "analyser/scene/MainScene.h"
#include "analyser/scene/PlotStack.h"
#include "analyser/state/AppState.h"

#include <cmath>

namespace {

MenuBar::BatteryLevel getBatteryLevel(float volts) {
    // Without this test NaN would fail all the comparisons below and show as critical.
    if (std::isnan(volts))
        return MenuBar::BATTERY_NONE;
    // The limits belong to the lower level: 5.1 is high, 5.035 medium, 4.6 low and 4.58 critical.
    return volts > 5.035f  ? MenuBar::BATTERY_HIGH
           : volts > 4.69f ? MenuBar::BATTERY_MEDIUM
           : volts > 4.58f ? MenuBar::BATTERY_LOW
                           : MenuBar::BATTERY_CRITICAL;
}

/// The access points of the host's own scanner are shown over the sweeps of one simulated model.
void serveInternalScanner(AppState& state) {
    DemoState& demo = state.demoState;
    if (state.misc.isAccessoryConnected || !demo.internalSSID)
        return;
    state.spectrumSettings.enableSSID = true;
    // This runs every frame; once the model is set, the acquisition is not restarted again.
    if (demo.hardware == DemoState::DEMO_HDWR_SKARVO_Tarsel_V2)
        return;
    demo.hardware = DemoState::DEMO_HDWR_SKARVO_Tarsel_V2;
    demo.signalType = DemoState::SIGNAL_WIFI;
    program::restartFromDiscovery();
}

/// Until it has answered, the state still describes the accessory before it.
bool isAwaitingAccessory(const AppState& state) {
    AccessoryCommunicationDelegate* acquisition = program::getAcquisition();
    // A replay does not depend on the acquisition, so there is nothing to wait for in playback or
    // when no acquisition exists.
    return acquisition && !state.misc.isPlaybackMode &&
           acquisition->getCommunicationStage() < AccessoryCommunicationDelegate::Stage::DiscoverReceived;
}

void checkBand(AppState& state, SupportedBand& band) {
    if (!state.commonSettings.spectrumMode || isAwaitingAccessory(state))
        return;
    {
        const AppState::DataLock lock({AppState::SPECTRUM_DATA}); // a replay may just turn to its own band
        const bool hasTurned = state.misc.isPlaybackMode
                                   ? turnToSupportedBand(state.spectrumSettings, state.getAccessoryInfo())
                                   : band.turn(state.spectrumSettings, state.getAccessoryInfo(),
                                               !state.misc.isAccessoryConnected);
        // The rest discards the spectra and starts a new scan, so it must run just when the band
        // has really been turned.
        if (!hasTurned)
            return;
    }
    if (!state.misc.isPlaybackMode)
        state.beginLiveDisplay();
    state.resetRssiLimits();
    program::sendSettingsAndScan({.clearData = true, .keepAccessPoints = true});
}

void updateTopMenu() {
    if (MenuLayer* menu = MenuController::getInstance()->getTopMenu())
        menu->setNeedContentUpdate();
}

} // namespace

void MainScene::update(float dt) {
    AppState& state = *AppState::sharedInstance();
    MiscellaneousSettingsAndInfo& misc = state.misc;
    const std::int64_t now = AppState::getTimestamp();

    _clock.advance(misc, *state.liveDatabase, now, dt);
    Scene::update(dt);
    updateMenuBar();
    serveInternalScanner(state);
    updateBadges();
    checkBand(state, _band);
    checkSSIDPowerError();
    checkHardwareSeen(now);

    // Comes after checkBand, so that a band turned in this frame can be laid out at once, and
    // before updateGrids, which works on the newly built grids.
    if (_plots->isOutdated()) {
        layoutView();
        updateTopMenu(); // which may name another band
    }
    _plots->updateGrids(state);
    updateLabelContent();
    // Turns percent shown into a hidden fraction: 100 gives 0, 25 gives 0.75.
    positionlabels(1 - MenuController::getInstance()->getMenuBar()->getPercentShown() / 100);
    updateConnectionPopover();
    updateTables(dt);
    checkBattery(state.getAccessoryInfo());

    if (!state.commonSettings.spectrumMode)
        misc.ssidScanInProgress = false;
    if (_acquirePopover)
        _acquirePopover->countDown(dt);
    // The measured access point is reset and the evaluation given up before
    // checkSiteEvaluationRequest runs, so that no confirmation opens for an access point of the
    // former accessory.
    if (misc.connectionChanged.exchange(false)) {
        misc.ssidMeasureState = {};
        giveUpSiteEvaluation();
        updateTopMenu(); // some buttons work only with an accessory
    }
    checkSiteEvaluationRequest();
}

void MainScene::updateMenuBar() {
    constexpr std::int64_t STILL_LIVE = 3000; // ms behind the newest data
    MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    MenuBar* bar = MenuController::getInstance()->getMenuBar();
    // With data up to 10,000, a display ending at 7,000 still counts as live and one ending at
    // 6,999 does not.
    if (misc.isPlaybackMode || misc.displayEndTime + STILL_LIVE < misc.dataEndTime)
        bar->hideLiveText();
    else
        bar->showLiveText();

    const bool connected = misc.isAccessoryConnected;
    bar->setConnectedStatus(connected);
    // After a disconnection the last voltage may still be in the state, so it is ignored.
    bar->setBatteryLevel(connected ? getBatteryLevel(misc.batteryLevel) : MenuBar::BATTERY_NONE);
    if (misc.menuBarUpdateRequested.exchange(false))
        bar->updateMenuBar();
}

void MainScene::updateBadges() {
    const AppState& state = *AppState::sharedInstance();
    const bool replay = state.misc.isPlaybackMode;
    // A replay takes precedence, so the two badges are not visible together.
    _demoBadge->setVisible(state.misc.isDemo && !replay && !state.demoState.internalSSID);
    _replayBadge->setVisible(replay);
}

void MainScene::updateConnectionPopover() {
    // A change of the connecting flag during a fade is not lost: the flag itself is read again in
    // the first frame after it.
    if (_connectionPopoverFading)
        return;
    if (AppState::sharedInstance()->misc.connecting)
        showConnectionPopover(true);
    else
        hideConnectionPopover(true);
}
