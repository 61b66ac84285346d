#pragma once

#include "analyser/menus/rows/Picker.h"

#include <functional>
#include <vector>

/// A kind of number that is chosen on four wheels: sign, whole part, hundredths and unit.
struct NumberWheels {
    enum Wheel { SIGN, WHOLE, HUNDREDTHS, UNIT };

    /// The nearest that the wheels can show, 99.99 at most, with the signs "-" and "+".
    static Picker::Rows getRows(float number, unsigned unit = 0);
    /// The way back, whatever the unit. A missing row counts as 0.
    static float getNumber(const Picker::Rows& rows);

    /// Wheels that were left where they stood store the value as it is, also one that they can only round.
    /// So do wheels that stand for no finite value.
    Picker makePicker(float value, std::function<void(float)> store) const;

    std::vector<const char*> signs;
    const char* afterWholePart;
    std::vector<const char*> units;
    Picker::Rows (*toRows)(float value);
    float (*toValue)(const Picker::Rows& rows);
};
