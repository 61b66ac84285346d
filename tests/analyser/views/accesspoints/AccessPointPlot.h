#pragma once

#include "analyser/state/AccessPoint.h"
#include "tests/analyser/views/ViewTest.h"

/// A spectrum plot of -100 to -20 dBm with 5 points to the dB, and 8 to the MHz of the 2.4 GHz band.
class AccessPointPlotTest : public ViewTest {
protected:
    AccessPointPlotTest() {
        state.misc.rssiLimitLow = -100;
        state.misc.rssiLimitHigh = -20;
    }

    /// A green 802.11n access point that has faded in.
    AccessPoint& hear(const std::string& ssid, std::uint16_t channel, float level) {
        AccessPoint& heard = *state.accessPoints.emplace_back(new AccessPoint);
        heard.bssid = {0x0a, 0, 0, 0, 0xf0, static_cast<std::uint8_t>(state.accessPoints.size())};
        heard.ssidLength = static_cast<std::uint8_t>(ssid.size());
        std::ranges::copy(ssid, heard.ssid.begin());
        heard.band = channel > 14 ? AccessPointBand::Band5GHz : AccessPointBand::Band2p4GHz;
        heard.phyFlags = AccessPoint::PHY_N;
        heard.channel = channel;
        heard.rssi = heard.levelDisplayed = heard.levelTarget = level;
        heard.color = engine::Color4B::GREEN;
        heard.fadeIn = 1;
        return heard;
    }

    MiscellaneousSettingsAndInfo::SSIDMeasureState& measured = state.misc.ssidMeasureState;
};
