#pragma once

#include "analyser/views/plot/LevelAxis.h"
#include "engine/math/Vec2.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>

struct AccessPoint;

/// The outline of an access point on the spectrum plot of its band, in points.
struct AccessPointDisplay {
    /// Nothing for an access point that has no channel or no level, and for the 6 GHz band.
    static std::optional<AccessPointDisplay> of(const AccessPoint& accessPoint, float plotWidth,
                                                const LevelAxis& axis);

    bool contains(const engine::Vec2& point) const;

    std::array<std::uint8_t, 6> bssid{};
    std::string ssid;       // any bytes; empty: a hidden network
    bool isEllipse = false; // otherwise a trapezoid
    engine::Vec2 center;    // of its base
    float height = 0;
    float baseWidth = 0;
    float topWidth = 0;
};

/// Fades the outline of a new access point in, and moves it towards the level last heard.
void animateOutline(AccessPoint& accessPoint, float seconds);
