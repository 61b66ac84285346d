/*
 * Builds the rows that choose what each trace of the spectrum shows, the button that clears the
 * display and the sliders for decay and average. WAVE_TYPES links a kind of trace to its name and
 * picker row, and the SliderScale constants link slider percents to settings. Both the rows and
 * the static conversion methods go through these tables. The last two methods change the shared
 * program state and take the data lock while they work on the collected data.
 */
#include "analyser/menus/spectrum/SpectrumMenu.h"

#include "analyser/menus/rows/SliderScale.h"
#include "analyser/menus/spectrum/WaveTypes.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/ColorMap.h"

#include <algorithm>

using engine::Color3B;
using Settings = SpectrumSettings;

namespace {

// In these scales the third number is a hundredth of the range and the fourth its reciprocal: 3 /
// 100 = 0.03 and 1 / 0.03 = 33.33. Both have to change together with the range.
constexpr SliderScale HOLD_SCALE{0.0f, 3.0f, 0.03f, 33.333332f}; // seconds
constexpr SliderScale RATE_SCALE{0.0f, 10.0f, 0.1f, 10.0f};      // dB
constexpr SliderScale AVERAGE_SCALE{0.0f, 4.0f, 0.04f, 25.0f};   // seconds

unsigned toRGB(Color3B color) {
    // Red ends up in the highest byte: 255, 128, 0 gives 0xFF8000.
    return color.r << 16 | color.g << 8 | color.b;
}

} // namespace

/// A setting that only traces of one kind have use for.
struct SpectrumMenu::TraceSlider {
    const char* titleKey;
    DisplayWaveType type;
    // A reference, so that the copies of this struct in the callbacks still read and write the one
    // setting, which has to outlive the rows.
    Shared<float>& setting;
    SliderScale scale;
    const char* unit;
};

void SpectrumMenu::addTraceRows() {
    // The callbacks copy the trace number, as they run after the loop is over.
    for (unsigned trace = 0; trace < settings().displayWaveTypes.size(); ++trace)
        addRow().button(
            {.title = [trace] { return getStringFromDisplayWaveType(getDisplayWaveType(trace)); },
             .action = opens(std::bind_front(makeTracePicker, trace)),
             .getTitleColor = [trace] { return getColorFromDisplayWaveType(getDisplayWaveType(trace)); }});
    addRow().button({"SPECTRUM_MENU_CLEAR_BUTTON", clearDisplay});
    _holdRow = &addTraceSliderRow(
        {"SPECTRUM_MENU_HOLD_TIME_TITLE", Settings::WAVE_DECAY, settings().decayHold, HOLD_SCALE, "s"});
    _rateRow = &addTraceSliderRow(
        {"SPECTRUM_MENU_DECAY_AMOUNT_TITLE", Settings::WAVE_DECAY, settings().decayRate, RATE_SCALE, "dB"});
    _averageRow = &addTraceSliderRow({"SPECTRUM_MENU_AVERAGE_AMOUNT_TITLE", Settings::WAVE_AVERAGE,
                                      settings().averageTimePeriod, AVERAGE_SCALE, "s"});
}

// The sliders share one widest title and one widest value, whatever their own texts are, so the
// same room is asked for in each row.
MenuRow& SpectrumMenu::addTraceSliderRow(const TraceSlider& slider) {
    MenuRow& row = addSliderRow(
        {.title = Caption(slider.titleKey).followedBy(" "),
         .widestTitle = Caption("SPECTRUM_MENU_AVERAGE_AMOUNT_TITLE").followedBy("   "),
         .getPercent = [slider] { return slider.scale.getPercent(slider.setting); },
         .setPercent = [slider](int percent) { slider.setting = slider.scale.getValue(percent); },
         .value = [slider] { return AppState::string_format("%.2f%s", slider.setting.get(), slider.unit); },
         .widestValue = Caption::literal("10.00dB  ")});
    return row.enabledWhen([type = slider.type] {
        // One trace of the kind is enough: with raw, decay and none chosen, the hold and rate rows
        // are enabled and the average row is not.
        return std::ranges::count(settings().displayWaveTypes, type, &Shared<DisplayWaveType>::get) > 0;
    });
}

// Kinds of trace

Picker SpectrumMenu::makeTracePicker(unsigned trace) {
    Picker picker =
        WAVE_TYPES.makePicker(getDisplayWaveType(trace), std::bind_front(setDisplayWaveType, trace));
    // Colours are assigned by row number, which relies on the first column listing the kinds in
    // the order of WAVE_TYPES.
    for (unsigned row = 0; row < WAVE_TYPES.size(); ++row)
        picker.columns.front()[row].color = toRGB(getColorFromDisplayWaveType(WAVE_TYPES.getValue(row)));
    return picker;
}

Settings::DisplayWaveType SpectrumMenu::getDisplayWaveType(unsigned trace) {
    const auto& types = settings().displayWaveTypes;
    // A trace number past the end reads as no trace, and setDisplayWaveType ignores it likewise.
    return trace < types.size() ? types[trace].get() : Settings::WAVE_NONE;
}

void SpectrumMenu::setDisplayWaveType(unsigned trace, DisplayWaveType type) {
    if (auto& types = settings().displayWaveTypes; trace < types.size())
        types[trace] = type;
}

std::string SpectrumMenu::getStringFromDisplayWaveType(DisplayWaveType type) {
    return WAVE_TYPES.getName(type);
}

Color3B SpectrumMenu::getColorFromDisplayWaveType(DisplayWaveType type) {
    // The settings are asked for a colour only if the kind is a line, so this test has to come
    // before the lookup in waveColors.
    if (Settings::isLine(type))
        return lightenForText(settings().waveColors[Settings::getKind(type)]);
    return type == Settings::WAVE_NONE ? Color3B::GRAY : Color3B::WHITE;
}

Settings::DisplayWaveType SpectrumMenu::getDisplayWaveTypeFromPickerViewIndex(unsigned row) {
    return WAVE_TYPES.getValue(row);
}

unsigned SpectrumMenu::getPickerViewIndexToDisplayWaveType(DisplayWaveType type) {
    return WAVE_TYPES.getRow(type);
}

// Sliders

float SpectrumMenu::getDecayHoldFromPercent(int percent) {
    return HOLD_SCALE.getValue(percent);
}

int SpectrumMenu::getPercentFromDecayHold(float seconds) {
    return HOLD_SCALE.getPercent(seconds);
}

float SpectrumMenu::getDecayRateFromPercent(int percent) {
    return RATE_SCALE.getValue(percent);
}

int SpectrumMenu::getPercentFromDecayRate(float dB) {
    return RATE_SCALE.getPercent(dB);
}

float SpectrumMenu::getAverageTimePeriodFromPercent(int percent) {
    return AVERAGE_SCALE.getValue(percent);
}

int SpectrumMenu::getPercentFromAverageTimePeriod(float seconds) {
    return AVERAGE_SCALE.getPercent(seconds);
}

// Clearing and scaling

void SpectrumMenu::clearDisplay() {
    {
        // Both sorts of data are locked while they are cleared. The block ends before the event is
        // added, so the lock is not held during the call to the database.
        AppState::DataLock lock({AppState::SPECTRUM_DATA, AppState::ACCESS_POINT_DATA});
        state().clearSpectrumData(false);
        state().misc.connectionChanged = true;
    }
    state().analyticsState.clearCount++;
    state().liveDatabase->addClearWaveFormsEvent();
}

void SpectrumMenu::switchLevelScaling(bool on) {
    setEnableRssiScaling(on);
    if (!on)
        return state().resetRssiLimits();
    // The lock spans the reset and the search for the maximum. The reset has to come first, for
    // afterwards it would undo the raised limit.
    AppState::DataLock lock;
    state().resetRssiLimits();
    state().raiseRssiLimit(state().getMaxRssiInData());
}
