/*
 * Checks the geometry of an access point's outline without drawing it, and then the movement of
 * its level over time. The scales are chosen so that one unit is one MHz across and one dB
 * upwards, which lets the tables state plain frequencies and widths.
 */
#include "analyser/views/accesspoints/AccessPointDisplay.h"

#include "analyser/state/AccessPoint.h"

#include <gtest/gtest.h>

namespace {

TEST(AccessPointDisplay, TheShapeTellsModeAndBandwidth) {
    using enum AccessPointBandWidth;
    constexpr int B = AccessPoint::PHY_B, G = AccessPoint::PHY_G, AX = AccessPoint::PHY_AX;
    const struct {
        int channel, modes;
        AccessPointBandWidth bandwidth;
        // The centre counts from the plot's left edge, 2400 or 5145 MHz: channel 6 lies at 2437 -
        // 2400 = 37, channel 36 at 5180 - 5145 = 35.
        float x, base, top; // MHz; no top: an ellipse
    } cases[] = {{14, B, Width20, 84, 22, 0},      {1, B | G, Unknown, 12, 20, 16.25f},
                 {6, G, Width10, 37, 10, 10},      {6, G, Width40, 37, 40, 33.75f},
                 {6, G | AX, Width40, 37, 22, 20}, {36, B, Width20, 35, 20, 20},
                 {38, AX, Width40, 45, 40, 40}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const bool is5GHz = c.channel > 14;
        const AccessPoint accessPoint{.band =
                                          is5GHz ? AccessPointBand::Band5GHz : AccessPointBand::Band2p4GHz,
                                      .phyFlags = static_cast<std::uint8_t>(c.modes),
                                      .channel = static_cast<std::uint16_t>(c.channel),
                                      .bandwidth = c.bandwidth,
                                      .levelDisplayed = -50,
                                      .optimizedChannelHistory = {}};
        // A level of -50 on a scale from -100 to 0 that is 100 high puts the top at 50, hence the
        // probes at 49 and 51.
        const auto outline = AccessPointDisplay::of(accessPoint, is5GHz ? 715 : 100, {-100, 0, 100}).value();
        EXPECT_FLOAT_EQ(outline.center.x, c.x);
        EXPECT_FLOAT_EQ(outline.baseWidth, c.base);
        EXPECT_FLOAT_EQ(outline.isEllipse ? 0 : outline.topWidth, c.top);
        EXPECT_TRUE(outline.contains({c.x + c.base / 2 - 0.1f, 0.1f}));
        EXPECT_TRUE(outline.contains({c.x, 49}));
        EXPECT_FALSE(outline.contains({c.x, 51}));
        // Just inside the corner of the base but near the top: only a shape as wide above as below
        // contains this point. Trapezoids and the ellipse have narrowed by then.
        EXPECT_EQ(outline.contains({c.x + c.base / 2 - 0.1f, 49}), c.top == c.base);
    }
}

TEST(AccessPointDisplay, ANewLevelIsReachedInThreeSecondsAndKept) {
    AccessPoint accessPoint;
    accessPoint.rssi = -60;
    animateOutline(accessPoint, 0); // from no level at all
    // The way is linear in time: half of the three seconds leads from -60 to -45, and then from
    // -30 to -60.
    for (const auto& [heard, halfway] : {std::pair(-30.0f, -45.0f), {-90, -60}}) {
        accessPoint.rssi = heard;
        animateOutline(accessPoint, 1.5f);
        EXPECT_FLOAT_EQ(accessPoint.levelDisplayed, halfway);
        animateOutline(accessPoint, 2);
        // The level has arrived after 1.5 + 2 seconds, so this further step must not carry it past
        // the target.
        animateOutline(accessPoint, 2);
        EXPECT_EQ(accessPoint.levelDisplayed, heard);
    }
}

} // namespace
