/*
 * Gives each slot of powerSettings.measureTypes a button that names its measurement and opens a
 * picker to change it. The menu keeps no copy: the buttons read and write the settings through
 * getMeasureType and setMeasureType. Names come from two lists, one of the types that the picker
 * offers and one of those it leaves out.
 */
#include "analyser/menus/power/PowerMeasureMenu.h"

#include "analyser/menus/rows/ChoiceList.h"
#include "analyser/popovers/ScreenMetrics.h"
#include "engine/director/Director.h"

namespace {

// The picker and both row conversions go by this list, so it decides what the user can choose. A
// type that moves to the other list keeps its name but loses its row.
const ChoiceList<PowerSettings::MeasureType> OFFERED{
    {PowerSettings::MEASURE_NONE, "POWER_MEASURE_NONE"},
    {PowerSettings::MEASURE_MIN, "POWER_MEASURE_MIN"},
    {PowerSettings::MEASURE_MAX, "POWER_MEASURE_MAX"},
    {PowerSettings::MEASURE_MEAN, "POWER_MEASURE_MEAN"},
    {PowerSettings::MEASURE_PEAK_TO_PEAK, "POWER_MEASURE_PEAK_TO_PEAK"},
    {PowerSettings::MEASURE_RMS, "POWER_MEASURE_RMS"},
    {PowerSettings::MEASURE_POS_DUTY_CYCLE, "POWER_MEASURE_POS_DUTY_CYCLE"},
    {PowerSettings::MEASURE_NEG_DUTY_CYCLE, "POWER_MEASURE_NEG_DUTY_CYCLE"},
    {PowerSettings::MEASURE_POS_PULSE_WIDTH, "POWER_MEASURE_POS_PULSE_WIDTH"},
    {PowerSettings::MEASURE_NEG_PULSE_WIDTH, "POWER_MEASURE_NEG_PULSE_WIDTH"},
    {PowerSettings::MEASURE_CYCLE_MEAN, "POWER_MEASURE_CYCLE_MEAN"},
    {PowerSettings::MEASURE_CYCLE_RMS, "POWER_MEASURE_CYCLE_RMS"},
    {PowerSettings::MEASURE_FREQUENCY, "POWER_MEASURE_FREQUENCY"},
    {PowerSettings::MEASURE_PERIOD, "POWER_MEASURE_PERIOD"},
    {PowerSettings::MEASURE_RISE_TIME, "POWER_MEASURE_RISE_TIME"},
    {PowerSettings::MEASURE_FALL_TIME, "POWER_MEASURE_FALL_TIME"}};

/// A stored configuration can still hold these.
const ChoiceList<PowerSettings::MeasureType> NOT_OFFERED{
    {PowerSettings::MEASURE_DELAY, "POWER_MEASURE_DELAY"},
    {PowerSettings::MEASURE_BURST_WIDTH, "POWER_MEASURE_BURST_WIDTH"},
    {PowerSettings::MEASURE_PHASE, "POWER_MEASURE_PHASE"},
    {PowerSettings::MEASURE_POS_OVERSHOOT, "POWER_MEASURE_POS_OVERSHOOT"},
    {PowerSettings::MEASURE_NEG_OVERSHOOT, "POWER_MEASURE_NEG_OVERSHOOT"},
    {PowerSettings::MEASURE_AMPLITUDE, "POWER_MEASURE_AMPLITUDE"},
    {PowerSettings::MEASURE_HIGH, "POWER_MEASURE_HIGH"},
    {PowerSettings::MEASURE_LOW, "POWER_MEASURE_LOW"}};

} // namespace

PowerMeasureMenu* PowerMeasureMenu::create() {
    auto* menu = new PowerMeasureMenu;
    return engine::finishCreate(menu, menu->init());
}

bool PowerMeasureMenu::init() {
    if (!MenuLayer::init())
        return false;
    for (unsigned slot = 0; slot < state().powerSettings.measureTypes.size(); ++slot) {
        // Takes the slot by value, because the picker is made at a press, when the loop has long
        // ended. bind_front fixes the slot in the setter too, so the picker has only the chosen
        // type to pass.
        const auto makePicker = [slot] {
            return OFFERED.makePicker(getMeasureType(slot), std::bind_front(setMeasureType, slot));
        };
        // The title is a function and not a text, so it can follow the type that the picker has
        // set.
        addRow().button(
            {[slot] { return getStringFromMeasureType(getMeasureType(slot)); }, opens(makePicker)});
    }
    return true;
}

float PowerMeasureMenu::getRecommendedWidth(ScreenType) {
    // A share of the window's width: at 1000, a factor of 0.3 gives 300.
    return forScreenType<float>({0.5f, 0.3f, 0.3f, 0.3f}) *
           engine::Director::getInstance()->getVisibleSize().width;
}

PowerSettings::MeasureType PowerMeasureMenu::getMeasureType(unsigned slot) {
    const auto& types = state().powerSettings.measureTypes;
    // A slot past the end reads as no measurement, and setMeasureType ignores it. With six slots,
    // 5 is the last that counts.
    return slot < types.size() ? types[slot].get() : PowerSettings::MEASURE_NONE;
}

void PowerMeasureMenu::setMeasureType(unsigned slot, MeasureType type) {
    if (auto& types = state().powerSettings.measureTypes; slot < types.size())
        types[slot] = type;
}

std::string PowerMeasureMenu::getStringFromMeasureType(MeasureType type) {
    // MEASURE_PHASE, for example, is not in OFFERED and gets its name from the second list, so a
    // button can name a type that its picker does not show.
    return (OFFERED.contains(type) ? OFFERED : NOT_OFFERED).getName(type, "");
}

unsigned PowerMeasureMenu::getPickerViewIndexFromMeasureType(MeasureType type) {
    // For offered types. One from NOT_OFFERED has no row of its own, so its index cannot lead back
    // to it.
    return OFFERED.getRow(type);
}

PowerSettings::MeasureType PowerMeasureMenu::getMeasureTypeFromPickerViewIndex(unsigned row) {
    return OFFERED.getValue(row);
}
