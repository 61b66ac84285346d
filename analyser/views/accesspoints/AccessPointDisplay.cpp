/*
 * Turns an access point into the shape that is drawn and touched on the spectrum plot.
 * animateOutline() moves the displayed level and the fade on by one frame, and
 * AccessPointDisplay::of() then converts that level, the channel's centre and its width into
 * points. The result holds copies, so contains() can test a touch without the access point.
 */
#include "analyser/views/accesspoints/AccessPointDisplay.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/ChannelGuide.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr float ANIMATION_SECONDS = 3;

bool speaksOnly11b(const AccessPoint& accessPoint) {
    constexpr int LATER_MODES = AccessPoint::PHY_G | AccessPoint::PHY_N | AccessPoint::PHY_A |
                                AccessPoint::PHY_AC | AccessPoint::PHY_AX;
    return (accessPoint.phyFlags & AccessPoint::PHY_B) && !(accessPoint.phyFlags & LATER_MODES);
}

/// The part of a 2.4 GHz channel that its carriers fill, in MHz.
float getTopWidth2p4GHz(float baseWidth) {
    static constexpr std::pair<float, float> TOP_OF_BASE[] = {{20, 16.25f}, {22, 20}, {40, 33.75f}};
    for (const auto& [base, top] : TOP_OF_BASE) {
        if (base == baseWidth)
            return top;
    }
    // A width that is not in the table keeps its size, which makes the outline a rectangle.
    return baseWidth;
}

} // namespace

std::optional<AccessPointDisplay> AccessPointDisplay::of(const AccessPoint& accessPoint, float plotWidth,
                                                         const LevelAxis& axis) {
    float centre = 0, width = 0;
    if (accessPoint.band == AccessPointBand::Band6GHz || std::isnan(accessPoint.levelDisplayed) ||
        !accessPoint.getChannelGeometry(&centre, &width))
        return {};
    const bool is2p4GHz = accessPoint.band == AccessPointBand::Band2p4GHz;
    const FrequencyRange band = getBand(accessPoint.band).range;
    // On a plot of 1000 points for 100 MHz this is 10, so a 2.4 GHz channel of 20 MHz gets a base
    // of 200 and a top of 162.5 points.
    const float pointsPerMHz = plotWidth / (band.high - band.low);
    // In whole points, or a moving outline would make every frame another picture.
    const float height = std::round(std::clamp(axis.getY(accessPoint.levelDisplayed), 0.0f, axis.height));
    return AccessPointDisplay{.bssid = accessPoint.bssid,
                              .ssid = accessPoint.getSSID(),
                              .isEllipse = is2p4GHz && speaksOnly11b(accessPoint),
                              .center = {(centre - band.low) * pointsPerMHz, 0},
                              .height = height,
                              .baseWidth = width * pointsPerMHz,
                              .topWidth = (is2p4GHz ? getTopWidth2p4GHz(width) : width) * pointsPerMHz};
}

bool AccessPointDisplay::contains(const Vec2& point) const {
    if (height <= 0)
        return false;
    const float across = std::abs(point.x - center.x);
    const float up = (point.y - center.y) / height;
    if (isEllipse)
        return std::hypot(across / (baseWidth / 2), up) <= 1;
    // The allowed width narrows linearly on the way up: halfway between a base of 200 and a top of
    // 162.5 it is 181.25, about 90.6 to each side.
    return up >= 0 && up <= 1 && across <= std::lerp(baseWidth, topWidth, up) / 2;
}

void animateOutline(AccessPoint& accessPoint, float seconds) {
    const float progress = seconds / ANIMATION_SECONDS;
    accessPoint.fadeIn = std::min(accessPoint.fadeIn + progress, 1.0f);

    float& level = accessPoint.levelDisplayed;
    // A new level restarts the movement from where the outline stands now, not from the old
    // target.
    if (accessPoint.levelTarget != accessPoint.rssi) {
        accessPoint.levelTarget = accessPoint.rssi;
        accessPoint.levelStart = level;
    }
    // With a NaN among them the outline jumps, and so recovers.
    const float step = (accessPoint.levelTarget - accessPoint.levelStart) * progress;
    // The step is a fixed share of the whole distance: from -80 to -50 at 0.1 seconds a frame it
    // is 1, so the way takes 3 seconds. A step that would reach or pass the target ends on it.
    const bool isOnItsWay = std::abs(step) < std::abs(accessPoint.levelTarget - level);
    level = isOnItsWay ? level + step : accessPoint.levelTarget;
}
