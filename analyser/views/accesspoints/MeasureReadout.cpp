/*
 * Composes the texts about the access point chosen for measuring from the shared state. The choice
 * is remembered by BSSID and name, so there is a readout even while the access point is not heard.
 * Missing numbers travel as NaN and become dashes only when they are formatted.
 */
#include "analyser/views/accesspoints/MeasureReadout.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/views/accesspoints/AccessPointTexts.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr const char* NO_VALUE = "--";

std::string getValueText(float value, const char* unit) {
    return std::isnan(value) ? NO_VALUE : AppState::getStringFromFloatWithPrecision(value, 2) + unit;
}

} // namespace

MeasureReadout MeasureReadout::read() {
    AppState& state = *AppState::sharedInstance();
    const auto text = AppState::getLocalizedString;
    const auto& measured = state.misc.ssidMeasureState;
    MeasureReadout readout;
    if (!measured.isSet()) {
        // With the tri-band accessory, or while the channel guide is open, the prompt is left out
        // and all texts stay empty.
        if (state.getAccessoryInfo().productId != AccessoryInfo::TRI_BAND &&
            !state.misc.isChannelGuidePopoverShown)
            readout.name = text("SPECTRUM_SSID_MEASURE_NO_SSID_SELECTED");
        return readout;
    }

    const std::optional<AccessPoint> heard = state.copyMeasuredAccessPoint();
    const float rssi = heard ? heard->rssi : NAN;
    float snr = NAN, sinr = NAN;
    // Without a grade this stays, and gradeColor stays empty.
    readout.grade = NO_VALUE;
    // Noise floor, channel level and grade come from the sweeps of the displayed band.
    if (heard && (state.isInDisplayedBand(*heard) || heard->band == AccessPointBand::Band6GHz)) {
        // At -50 dBm, a noise floor of -95 gives 45 dB and a channel level of -70 gives 20 dB.
        snr = rssi - state.misc.noiseFloor;
        sinr = rssi - heard->channelLevel;
        if (heard->isGraded) {
            const GradeText grade = getGradeText(heard->gradePercent);
            readout.grade = grade.letter;
            readout.gradeColor = grade.color;
        }
    }

    // An access point that is not heard goes by the name stored with the choice.
    readout.name = getOneLineText(heard ? heard->getSSID() : measured.getSSID()) + "  [" +
                   getBssidText(measured.bssid) + "]";
    readout.gradeTitle = text("SPECTRUM_SSID_MEASURE_GRADE_LINE_2_1") + " ";
    readout.rssi = "  " + AppState::string_format(text("SPECTRUM_SSID_MEASURE_GRADE_LINE_2_2"),
                                                  getValueText(rssi, "dBm"));
    readout.ratios = AppState::string_format(text("SPECTRUM_SSID_MEASURE_GRADE_LINE_3"),
                                             getValueText(snr, "dB"), getValueText(sinr, "dB"));
    return readout;
}
