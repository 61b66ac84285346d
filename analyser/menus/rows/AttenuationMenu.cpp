/*
 * Two attenuation settings are shown as rows whose buttons open pickers, and each picker writes
 * its choice back into the common settings. The internal one is a list of equal steps and is sent
 * with the settings. The external one is a number set on wheels; it is not sent from here, but the
 * live database is told to update the state.
 */
#include "analyser/menus/rows/AttenuationMenu.h"

#include "analyser/Program.h"
#include "analyser/menus/rows/NumberWheels.h"
#include "analyser/recording/DatabaseController.h"

namespace {

constexpr unsigned STEP_COUNT = CommonSettings::ATTENUATION_28DB + 1;
// Step 3 is 12 dB, for example.
constexpr unsigned DB_PER_STEP = 4;

} // namespace

void AttenuationMenu::addAttenuationRows(const std::optional<Caption>& widestTitle) {
    const auto isConnected = [] { return state().misc.isAccessoryConnected.get(); };
    const auto hasAttenuator = [=] { return isConnected() && isInternalAttenuationSupported(); };
    // What is connected now decides which rows are made; the same conditions then go on to enable
    // them. An accessory lost later disables its rows, but one connected later gets none until
    // this runs again.
    if (hasAttenuator())
        addRow()
            .title("POWER_INTERNAL_ATTEN_TITLE", widestTitle)
            .button({[] { return getStringFromInternalAttenuation(getInternalAttenuation()); },
                     opens(makeInternalAttenuationPicker)})
            .enabledWhen(hasAttenuator);
    if (isConnected())
        addRow()
            .title("POWER_EXTERNAL_ATTEN_TITLE", widestTitle)
            .button({[] { return stringFromValue(getExternalAttenuation()); },
                     opens(makeExternalAttenuationPicker)})
            .enabledWhen(isConnected);
}

// The accessory's own attenuator

std::string AttenuationMenu::getStringFromInternalAttenuation(Attenuation step) {
    // A step out of range reads UNKNOWN here, while the picker starts at row 0 for it.
    return step < STEP_COUNT ? std::to_string(step * DB_PER_STEP) + " dB" : "UNKNOWN";
}

AttenuationMenu::Attenuation AttenuationMenu::getInternalAttenuationFromPickerViewIndex(unsigned row) {
    // Rows and steps are the same numbers, and a row beyond the last falls back to step 0.
    return static_cast<Attenuation>(row < STEP_COUNT ? row : 0);
}

unsigned AttenuationMenu::getPickerViewIndexFromInternalAttenuation(Attenuation step) {
    return step < STEP_COUNT ? step : 0;
}

Picker AttenuationMenu::makeInternalAttenuationPicker() {
    return Picker::makeList(
        STEP_COUNT,
        [](unsigned row) {
            return getStringFromInternalAttenuation(getInternalAttenuationFromPickerViewIndex(row));
        },
        getPickerViewIndexFromInternalAttenuation(getInternalAttenuation()),
        [](unsigned row) {
            // The step has to be in the settings before they are sent.
            setInternalAttenuation(getInternalAttenuationFromPickerViewIndex(row));
            program::sendSettings();
        });
}

// What the user has put in front of it

std::string AttenuationMenu::stringFromValue(float dB) {
    return AppState::getStringFromFloatWithPrecision(dB, 2) + " dB";
}

Picker::Rows AttenuationMenu::getSelectionRowFromValue(float dB) {
    return NumberWheels::getRows(dB);
}

float AttenuationMenu::getValueFromSelectionRow(const Picker::Rows& rows) {
    return NumberWheels::getNumber(rows);
}

Picker AttenuationMenu::makeExternalAttenuationPicker() {
    // The sign wheel allows negative values, as for a gain.
    const NumberWheels wheels{{"-", "+"}, "", {"dB"}, getSelectionRowFromValue, getValueFromSelectionRow};
    return wheels.makePicker(getExternalAttenuation(), [](float dB) {
        // The new value is stored first, so that the update after it can take it into account.
        setExternalAttenuation(dB);
        state().liveDatabase->updateAppState(true); // a replay shows the levels as they were read
    });
}
