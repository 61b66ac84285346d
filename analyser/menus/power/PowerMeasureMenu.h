/*
 * Lets the user set the measurement of each readout through a button and a picker, with static
 * accessors that work on the shared settings and need no open menu.
 */
#pragma once

#include "analyser/menus/rows/PickerRowMenu.h"

/// Chooses what the six readouts of the power application measure.
class PowerMeasureMenu : public PickerRowMenu {
public:
    using MeasureType = PowerSettings::MeasureType;

    static PowerMeasureMenu* create();
    bool init() override;

    float getRecommendedWidth(ScreenType screenType) override;

    /// Slots count from 0.
    static MeasureType getMeasureType(unsigned slot);
    static void setMeasureType(unsigned slot, MeasureType type);
    static std::string getStringFromMeasureType(MeasureType type);
    // Rows are those of the offered types only.
    static unsigned getPickerViewIndexFromMeasureType(MeasureType type);
    static MeasureType getMeasureTypeFromPickerViewIndex(unsigned row);

private:
    PowerMeasureMenu() = default;
};
