/*
 * Builds the rows of the spectrum menu that deal with access points, and carries out what their
 * controls ask for. The rows are given callbacks rather than values, which read the settings, the
 * program state and the main scene. An action changes the state first and then sends the settings,
 * with a scan where one is due. The question alerts name this menu as their delegate, so their
 * answers come back to alertViewLayerDidDismiss.
 */
#include "analyser/menus/spectrum/SpectrumMenu.h"

#include "analyser/Program.h"
#include "analyser/acquisition/AccessoryCommunicationDelegate.h"
#include "analyser/menus/rows/SliderScale.h"
#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/scene/MainScene.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <cmath>

namespace {

// The range divided by 100 gives the third number, 120 / 100 = 1.2, and the fourth is its
// reciprocal, so a new range changes both.
constexpr SliderScale REFRESH_SCALE{0.0f, 120.0f, 1.2f, 0.8333333f}; // seconds; 0 scans all the time
constexpr float REFRESH_STEP = 10.0f;
constexpr float SHORTEST_REFRESH = 20.0f;
constexpr int REFRESH_PERCENT_STEP = 10;

// The place of ALERTVIEW_WEBSITE in the button lists of both questions below. Reordering those
// lists changes what an answer means.
constexpr int WEBSITE_INDEX = 1;

std::string getRefreshText() {
    // An exact comparison is enough, because getSSIDRefreshFromPercent returns a literal 0 for the
    // lowest setting and otherwise at least SHORTEST_REFRESH.
    const float seconds = SpectrumMenu::getSSIDRefreshRate();
    return seconds == 0.0f ? AppState::getLocalizedString("SPECTRUM_MENU_REFRESH_ALWAYS")
                           : AppState::getStringFromFloatWithPrecision(seconds, 0) + "s";
}

// Without a main scene the table counts as hidden, so a true answer also proves that there is a
// scene.
bool isAccessPointTableShown() {
    const MainScene* scene = program::getMainScene();
    return scene && scene->getSSIDTableShown();
}

bool isUtilizationTableShown() {
    const MainScene* scene = program::getMainScene();
    return scene && scene->getSSIDUtilizationTableShown();
}

} // namespace

void SpectrumMenu::addAccessPointRows() {
    const auto canSwitch = [] {
        return isSpectrumShown() && (state().misc.isAccessoryConnected || !state().demoState.internalSSID);
    };
    addRow()
        .title("SPECTRUM_MENU_SSID_TITLE")
        .offOn(getEnableSSID, std::bind_front(&SpectrumMenu::switchAccessPoints, this), canSwitch)
        .button({.title = "SPECTRUM_MENU_SSID_TABLE_BUTTON",
                 .action = [this] { toggleAccessPointTable(); },
                 .isSelected = isAccessPointTableShown,
                 .isEnabled = [] { return getEnableSSID() && isSpectrumShown(); }});
    if (isRefreshSSIDSupported()) {
        _refreshRow = &addSliderRow(
            {.title = Caption("SPECTRUM_MENU_REFRESH_TITLE").followedBy("  "),
             .getPercent = [] { return getPercentFromSSIDRefreshValue(getSSIDRefreshRate()); },
             .setPercent = [](int percent) { setSSIDRefreshRate(getSSIDRefreshFromPercent(percent)); },
             .value = getRefreshText,
             .widestValue = Caption("SPECTRUM_MENU_REFRESH_ALWAYS").followedBy(" ")});
        // Support is asked for again here, as it may have changed since the row was built.
        _refreshRow->enabledWhen([] { return getEnableSSID() && isRefreshSSIDSupported(); });
    }
    addRow().button({.title = "SPECTRUM_MENU_UTILIZATION_BUTTON",
                     .action = [this] { toggleUtilizationTable(); },
                     .isSelected = isUtilizationTableShown,
                     .isEnabled = getEnableSSID});
}

// Buttons

void SpectrumMenu::switchAccessPoints(bool on) {
    MiscellaneousSettingsAndInfo& misc = state().misc;
    setEnableSSID(on);
    setEnableInternalSSID(!on);
    // The lock lives only in this block, so it is released before anything is sent or an alert
    // opens. In edit mode the collected data stays.
    if (!misc.ssidUtilizationTableEditMode) {
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        state().clearSpectrumSSIDData();
    }

    const bool isSupported = isSSIDSupported();
    if (on && isSupported) {
        // Scans need the battery, so it is judged anew.
        misc.batteryLevel = NAN;
        if (AccessoryCommunicationDelegate* acquisition = program::getAcquisition())
            acquisition->sendStatusRequest();
        program::sendSettingsAndScan();
    } else {
        // Also ends a scan, which would never end by itself while the interval is 0.
        program::sendSettings();
    }
    if (on)
        misc.batteryAlertArmed = misc.alertShown = false;
    if (!isSupported)
        showSSIDUnableAlertView();
}

// Where refreshing is supported, both removing and showing the table end in a new scan. Only a
// table shown without access point support returns early, with the alert.
void SpectrumMenu::toggleAccessPointTable() {
    if (MainScene* scene = program::getMainScene(); isAccessPointTableShown()) {
        scene->removeSSIDTable();
    } else if (scene) {
        scene->showSSIDTable();
        if (!isSSIDSupported())
            return showSSIDUnableAlertView();
    }
    // The table has all bands scanned, the plot only its own.
    if (isRefreshSSIDSupported())
        program::sendSettingsAndScan();
}

void SpectrumMenu::toggleUtilizationTable() {
    if (MainScene* scene = program::getMainScene(); isUtilizationTableShown()) {
        scene->removeSSIDUtilizationTable();
    } else if (scene) {
        scene->showSSIDUtilizationTable();
        if (!isSSIDSupported())
            showAccessPointUtilizationUnableAlertView();
    }
}

// Interval between scans

void SpectrumMenu::setSSIDRefreshRate(float seconds) {
    settings().ssidRefreshRate = std::clamp(seconds, REFRESH_SCALE.lowest, REFRESH_SCALE.highest);
}

float SpectrumMenu::getSSIDRefreshFromPercent(int percent) {
    // 45 s becomes 10 * trunc(4.5) = 40 s, and 12 s becomes 10 s, which is raised to 20 s. What
    // lies between 0 and 20 s thus turns into 20 s, while 0 itself stays.
    const float seconds = REFRESH_SCALE.getValue(percent);
    return seconds > 0.0f ? std::max(REFRESH_STEP * std::trunc(seconds / REFRESH_STEP), SHORTEST_REFRESH)
                          : 0.0f;
}

int SpectrumMenu::getPercentFromSSIDRefreshValue(float seconds) {
    // Integer division drops the remainder, so the slider rests on steps of ten: 83 / 10 * 10 =
    // 80.
    return REFRESH_SCALE.getPercent(seconds) / REFRESH_PERCENT_STEP * REFRESH_PERCENT_STEP;
}

void SpectrumMenu::updateSSIDRefreshValueText() {
    // There is no row if refreshing was unsupported when the rows were added.
    if (_refreshRow)
        _refreshRow->refreshTexts();
}

// Alerts

void SpectrumMenu::showSSIDUnableAlertView() {
    AlertViewLayer::showQuestion(this, "SPECTRUM_MENU_SSID_UNAVAILABLE_ALERT_TITLE",
                                 "SPECTRUM_MENU_SSID_UNAVAILABLE_ALERT_MSG",
                                 {"ALERTVIEW_OK", "ALERTVIEW_WEBSITE"});
}

void SpectrumMenu::showSSIDUnableInWaterfallAlertView() {
    AlertViewLayer::showNotice("SPECTRUM_MENU_SSID_WATERFALL_ALERT_TITLE",
                               "SPECTRUM_MENU_SSID_WATERFALL_ALERT_MSG");
}

void SpectrumMenu::showAccessPointUtilizationUnableAlertView() {
    AlertViewLayer::showQuestion(this, "SPECTRUM_MENU_SSID_UTILIZATION_ALERT_TITLE",
                                 "SPECTRUM_MENU_SSID_UTILIZATION_ALERT_MSG",
                                 {"ALERTVIEW_OK", "ALERTVIEW_WEBSITE"});
}

void SpectrumMenu::alertViewLayerDidDismiss(AlertViewLayer*, int index) {
    // Index 0 is the OK button, which needs no action, just like CANCEL_INDEX.
    if (index == WEBSITE_INDEX)
        engine::log("Website");
    else if (index != AlertViewLayer::CANCEL_INDEX && index != 0)
        engine::log("Other button: %d", index);
}
