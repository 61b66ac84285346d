/*
 * Sets the external attenuation and handles the reference of the power display. A grab copies the
 * present power history into referencePowerHistory and switches the reference on; the other
 * buttons switch it on or off, or clear it. The reference is read and changed here under the
 * SPECTRUM_DATA lock.
 */
#include "analyser/menus/power/PowerMenu.h"

#include "analyser/popovers/ScreenMetrics.h"

PowerMenu* PowerMenu::create() {
    auto* menu = new PowerMenu;
    return engine::finishCreate(menu, menu->init());
}

bool PowerMenu::init() {
    if (!MenuLayer::init())
        return false;
    const auto grab = [] {
        grabReferenceChannel();
        // Follows the copy, so the reference is not switched on with the points of an earlier
        // grab.
        setReferenceActive(true);
        state().analyticsState.referenceGrabCount++;
    };
    addAttenuationRows("POWER_EXTERNAL_ATTEN_TITLE");
    addRow()
        .button({.title = "POWER_REFERENCE_BUTTON",
                 .action = [] { setReferenceActive(!getReferenceActive()); },
                 .isSelected = getReferenceActive})
        .button({"POWER_REFERENCE_GRAB_BUTTON", grab})
        .button({.title = "POWER_REFERENCE_CLEAR_BUTTON",
                 .action = clearReferenceChannel,
                 .isEnabled = getReferenceValid});
    return true;
}

float PowerMenu::getRecommendedWidth(ScreenType) {
    return widthForScreenType(0.5f, 0.4f, 0.4f, 384);
}

bool PowerMenu::getReferenceValid() {
    AppState::DataLock lock({AppState::SPECTRUM_DATA});
    return state().referencePowerHistory.isValid;
}

void PowerMenu::grabReferenceChannel() {
    const PowerSettings& settings = state().powerSettings;
    // POWER_DATA is added for the history that is read. Both locks last until the copy is
    // complete, so it holds one state of the data.
    AppState::DataLock lock({AppState::SPECTRUM_DATA, AppState::POWER_DATA});
    // The scale indices go along with the points, as the settings can change after the grab.
    state().referencePowerHistory.copyFromPowerHistory(state().powerHistory, settings.timeScaleIndex,
                                                       settings.amplitudeScaleIndex,
                                                       state().getAccessoryInfo().powerPointsPerSweep);
}

void PowerMenu::clearReferenceChannel() {
    AppState::DataLock lock({AppState::SPECTRUM_DATA});
    state().referencePowerHistory.clear();
}
