/*
 * Gives derived menus the rows for internal and external attenuation, and anyone static access to
 * the two settings behind them. The values live in the shared state, not in the menu, so every
 * menu of this kind shows the same ones.
 */
#pragma once

#include "analyser/menus/rows/PickerRowMenu.h"

/// A menu with the two attenuation rows, which the spectrum and the power application share.
class AttenuationMenu : public PickerRowMenu {
public:
    using Attenuation = CommonSettings::Attenuation;

    static bool isInternalAttenuationSupported() { return state().getAccessoryInfo().hasInternalAttenuator; }
    static Attenuation getInternalAttenuation() { return state().commonSettings.internalAttenuation; }
    // This only stores the step; the picker's callback sends it.
    static void setInternalAttenuation(Attenuation step) {
        state().commonSettings.internalAttenuation = step;
    }
    static std::string getStringFromInternalAttenuation(Attenuation step);
    // The inverse of getPickerViewIndexFromInternalAttenuation for steps in range.
    static Attenuation getInternalAttenuationFromPickerViewIndex(unsigned row);
    static unsigned getPickerViewIndexFromInternalAttenuation(Attenuation step);

    static float getExternalAttenuation() { return state().commonSettings.externalAttenuation; }
    static void setExternalAttenuation(float dB) { state().commonSettings.externalAttenuation = dB; }
    static std::string stringFromValue(float dB);
    static Picker::Rows getSelectionRowFromValue(float dB);
    static float getValueFromSelectionRow(const Picker::Rows& rows);

protected:
    /// Those that the accessory connected now has use for.
    void addAttenuationRows(const std::optional<Caption>& widestTitle = {});

private:
    // Both pickers start from the setting as it is when they are made, so they are made anew at
    // each opening.
    static Picker makeInternalAttenuationPicker();
    static Picker makeExternalAttenuationPicker();
};
