/*
 * Decides from the shared state when the scene opens a question or warning, and acts on the
 * answers. The checks poll flags, the battery voltage and the time, and keep each alert they open
 * in a field which, together with a few flags, prevents repeats. Answers come back through
 * alertViewLayerDidDismiss, which frees the field and starts the action of the chosen button.
 * Alerts that have become pointless are dismissed with the cancel index.
 */
#include "analyser/Program.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/scene/MainScene.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "engine/window/Application.h"
#include "engine/window/Device.h"

#include <cmath>
#include <string>

namespace {

constexpr float BATTERY_LOW = 4.0f; // volts
// Between BATTERY_LOW and this value the low-battery alert is neither opened nor withdrawn, so a
// voltage wavering around 4.0 does not make it come and go.
constexpr float BATTERY_GOOD = 4.58f;
constexpr int FIRST_BUTTON = 0;
constexpr int SECOND_BUTTON = 1;

void withdraw(AlertViewLayer* alert) {
    if (alert)
        alert->dismiss(AlertViewLayer::CANCEL_INDEX);
}

void writeToSupport() {
    constexpr int LINES = 11;
    std::string body;
    for (int line = 1; line <= LINES; ++line) {
        body += AppState::getLocalizedString("MAIN_SCENE_SSID_SUPPORT_EMAIL_" + std::to_string(line));
        if (line == LINES)
            body += engine::Device::getModelName();
        body += line == 3 || line == 10 ? "\n\n" : "\n";
    }
    if (!engine::Application::getInstance()->sendEmail(SUPPORT_ADDRESS,
                                                       "[Bug Report] - Error Initializing Skarvo SSID Engine",
                                                       body, nullptr, 0, "none", ""))
        AlertViewLayer::showNotice("EMAIL_FAIL_ALERT_TITLE", "EMAIL_FAIL_ALERT_MSG");
}

/// Scanning is what needs the battery.
void switchAccessPoints(bool on) {
    AppState& state = *AppState::sharedInstance();
    // An unchanged switch ends here, so the access points gathered so far are kept and no settings
    // are sent.
    if (state.spectrumSettings.enableSSID == on)
        return;
    state.spectrumSettings.enableSSID = on;
    state.spectrumSettings.enableInternalSSID = !on; // or the accessory would not be asked
    // During editing of the utilization table the gathered access points are kept, so the user
    // does not lose what is being edited.
    if (!state.misc.ssidUtilizationTableEditMode) {
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        state.clearSpectrumSSIDData();
    }
    if (on && state.commonSettings.spectrumMode)
        program::sendSettingsAndScan();
    else
        program::sendSettings();
}

} // namespace

void MainScene::alertViewLayerDidDismiss(AlertViewLayer* alert, int index) {
    // Frees the field whichever button was pressed, and before the action runs, so that a later
    // check can open a new alert. The result tells whether it was the button that calls for the
    // action.
    const auto answered = [alert, index](AlertViewLayer*& place, int button) {
        if (place != alert)
            return false;
        place = nullptr;
        return index == button;
    };
    if (answered(_ssidPowerErrorAlert, SECOND_BUTTON))
        writeToSupport();
    if (answered(_siteEvalConfirmAlert, FIRST_BUTTON))
        performSiteEvaluationSequence();
    if (answered(_batteryAlert, FIRST_BUTTON))
        switchAccessPoints(false);
    if (answered(_batteryDetectedAlert, FIRST_BUTTON))
        switchAccessPoints(true);
    if (answered(_buyHardwareAlert, SECOND_BUTTON))
        engine::Application::getInstance()->openURL(PRODUCT_PAGE);
}

void MainScene::checkSSIDPowerError() {
    AppState& state = *AppState::sharedInstance();
    // The flag is exchanged last, after the mode and the open alert have been tested. An error
    // raised outside spectrum mode or under an open alert thus stays pending instead of being
    // lost.
    if (state.commonSettings.spectrumMode && !_ssidPowerErrorAlert &&
        state.misc.ssidPowerError.exchange(false))
        _ssidPowerErrorAlert = AlertViewLayer::showQuestion(this, "MAIN_SCENE_SSID_POWER_ERROR_ALERT_TITLE",
                                                            "MAIN_SCENE_SSID_POWER_ERROR_ALERT_MSG",
                                                            {"ALERTVIEW_OK", "ALERTVIEW_CONTACT_US"});
}

void MainScene::checkHardwareSeen(std::int64_t now) {
    // 300,000 ms, or five minutes from _sceneStartTime. An accessory found connected before then
    // sets _hardwareSeen and rules the question out for this scene.
    constexpr std::int64_t PATIENCE = 5 * 60 * 1000;
    if (AppState::sharedInstance()->misc.isAccessoryConnected) {
        _hardwareSeen = true;
        withdraw(_buyHardwareAlert);
    } else if (!_hardwareSeen && now >= _sceneStartTime + PATIENCE) {
        _hardwareSeen = true; // asked once is enough
        _buyHardwareAlert = AlertViewLayer::showQuestion(this, "", "MAIN_SCENE_BUY_HDWR_ALERT_MSG",
                                                         {"ALERTVIEW_OK", "ALERTVIEW_WEBSITE"});
    }
}

void MainScene::checkBattery(const AccessoryInfo& accessory) {
    AppState& state = *AppState::sharedInstance();
    MiscellaneousSettingsAndInfo& misc = state.misc;
    const float volts = misc.batteryLevel;
    const std::size_t band = state.spectrumSettings.getBandIndex();
    // A band index beyond the flags counts as a band that cannot be scanned; the size test has to
    // come first to keep the lookup in bounds.
    const bool canScan = band < accessory.ssidCapabilityFlags.size() && accessory.ssidCapabilityFlags[band];
    const bool scanning = state.spectrumSettings.enableSSID;

    // NaN needs its own test because the comparison is false for it. Clearing alertShown here lets
    // the next drop warn again.
    if (std::isnan(volts) || volts >= BATTERY_GOOD) {
        withdraw(_batteryAlert);
        misc.alertShown = false;
    } else if (volts < BATTERY_LOW && canScan && scanning && !_batteryAlert && !misc.alertShown) {
        _batteryAlert =
            volts > 0 ? AlertViewLayer::showNotice("BATTERY_LOW_ALERT_TITLE", "BATTERY_LOW_ALERT_MSG")
                      : AlertViewLayer::showNotice("BATTERY_NONE_ALERT_TITLE", "BATTERY_NONE_ALERT_MSG");
        // showNotice is given no delegate, so it is set here; the answer is needed to clear
        // _batteryAlert and to turn scanning off.
        _batteryAlert->setDelegate(this);
        misc.alertShown = misc.batteryAlertArmed = true;
    }

    // Say 3.9 V while scanning opens the warning and arms this question. If the user then turns
    // scanning off, 4.7 V brings the question up and disarms it. A fall to 4.3 V withdraws it, and
    // it stays away until another warning has armed it.
    const bool couldScanAgain = volts > BATTERY_GOOD && canScan && !scanning;
    if (!couldScanAgain)
        withdraw(_batteryDetectedAlert);
    else if (!_batteryDetectedAlert && misc.batteryAlertArmed.exchange(false))
        _batteryDetectedAlert =
            AlertViewLayer::showQuestion(this, "BATTERY_DETECTED_ALERT_TITLE", "BATTERY_DETECTED_ALERT_MSG",
                                         {"ALERTVIEW_YES", "ALERTVIEW_NO"});
}

void MainScene::checkSiteEvaluationRequest() {
    AppState& state = *AppState::sharedInstance();
    if (!state.misc.siteEvaluationRequested || !state.commonSettings.spectrumMode)
        return;
    if (!state.misc.ssidMeasureState.isSet()) // the accessory changed before the request was made
        return giveUpSiteEvaluation();
    {
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        const AccessPoint* measured = state.findMeasuredAccessPoint();
        // The request stays set, so the lookup is repeated frame by frame until the access point
        // is there and graded.
        if (!measured || !measured->isGraded)
            return;
    }
    state.misc.siteEvaluationRequested = false;
    // The request is used up even while the confirmation is open, so asking twice does not open it
    // twice.
    if (!_siteEvalConfirmAlert)
        _siteEvalConfirmAlert = AlertViewLayer::showQuestion(this, "MAIN_SCENE_SITE_EVAL_CONFIRM_ALERT_TITLE",
                                                             "MAIN_SCENE_SITE_EVAL_CONFIGM_ALERT_MSG",
                                                             {"ALERTVIEW_YES"}, "ALERTVIEW_CANCEL");
}
