#pragma once

#include "engine/math/Color.h"

#include <array>
#include <cstdint>
#include <string>

/// Such as "0a:1b:2c:3d:4e:5f".
std::string getBssidText(const std::array<std::uint8_t, 6>& bssid);

/// An SSID is any bytes; this is text of one line that can be counted, cut and joined with more. Control
/// characters become blanks.
std::string getOneLineText(const std::string& bytes);

/// At most 25 characters; of a hidden network, its BSSID.
std::string getShortAccessPointName(const std::string& ssid, const std::array<std::uint8_t, 6>& bssid);

struct GradeText {
    std::string letter;
    engine::Color4B color;
};

GradeText getGradeText(float gradePercent);
