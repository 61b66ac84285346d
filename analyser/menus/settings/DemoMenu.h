/*
 * Gives other code direct access to the demo settings and keeps the user's own path to them
 * private. The public setters write a single field of the shared state, while the private choose
 * methods also correct the signal and restart the data.
 */
#pragma once

#include "analyser/menus/rows/PickerRowMenu.h"

/// Chooses the model and the signal that the demo plays.
class DemoMenu : public PickerRowMenu {
public:
    using Hardware = DemoState::Hardware;
    using SignalType = DemoState::SignalType;

    // The way to get a menu, as it also runs init(), which adds the rows.
    static DemoMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    static Hardware getHardware() { return state().demoState.hardware; }
    // Neither checks the signal against the new model nor restarts anything; chooseHardware() does
    // both.
    static void setHardware(Hardware hardware) { state().demoState.hardware = hardware; }
    static SignalType getSignalType() { return state().demoState.signalType; }
    // Stores the signal even if the model does not offer it.
    static void setSignalType(SignalType signal) { state().demoState.signalType = signal; }
    static bool getWifiSSID() { return state().demoState.wifiSSID; }
    static void setWifiSSID(bool on) { state().demoState.wifiSSID = on; }
    static bool getInternalSSID() { return state().demoState.internalSSID; }
    static void setInternalSSID(bool on) { state().demoState.internalSSID = on; }

    static std::string getStringFromHardware(Hardware hardware);
    static Hardware getHardwareFromPickerViewIndex(unsigned row);
    static unsigned getPickerViewIndexToHardware(Hardware hardware);
    static std::string getStringFromSignalType(SignalType signal);
    /// Among the signals of the model that is set, as the next.
    static SignalType getSignalTypeFromPickerViewIndex(unsigned row);
    static unsigned getPickerViewIndexToSignalType(SignalType signal);

private:
    DemoMenu() = default;

    static void chooseHardware(Hardware hardware);
    // Called when the picker closes, with the signal of the selected row.
    static void chooseSignal(SignalType signal);
};
