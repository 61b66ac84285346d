#pragma once

#include "engine/math/Color.h"

#include <optional>
#include <string>

/// The texts about the access point under measurement.
struct MeasureReadout {
    /// Takes ACCESS_POINT_DATA itself.
    static MeasureReadout read();

    // Line by line
    std::string name;
    std::string gradeTitle, grade, rssi;
    std::string ratios;

    std::optional<engine::Color4B> gradeColor; // nothing without a grade
};
