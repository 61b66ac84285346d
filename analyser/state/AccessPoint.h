#pragma once

#include "analyser/state/FixedList.h"
#include "engine/math/Color.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <string>

enum class AccessPointType : std::int32_t { AdHoc, Infrastructure, Any, Unknown };
enum class AccessPointBand : std::int32_t { Band2p4GHz, Band5GHz, Band6GHz };
/// MHz.
enum class AccessPointBandWidth : std::int32_t {
    Unknown = -1,
    Width10 = 10,
    Width20 = 20,
    Width40 = 40,
    Width80 = 80,
    Width160 = 160
};
/// Side of the primary channel in a 40 MHz pair: with Lower, the second 20 MHz channel lies above it.
enum class AccessPointSideband : std::int32_t { None, Lower, Upper };
enum class AccessPointSecurity : std::int32_t { Unknown = -1, Open, Wps, Wep, Wpa, Wpa2 };
enum class AccessPointCipher : std::int32_t { Unknown = -1, None, Tkip, Aes, Mixed };

/// One Wi-Fi access point as the accessory hears it. Its BSSID alone says who it is.
struct AccessPoint {
    enum PhyFlag : std::uint8_t {
        PHY_B = 0x01,
        PHY_G = 0x02,
        PHY_N = 0x04,
        PHY_A = 0x08,
        PHY_AC = 0x10,
        PHY_AX = 0x20
    };

    bool operator==(const AccessPoint& other) const { return bssid == other.bssid; }

    /// Span of its channel in MHz; false, and nothing written, when it has none.
    bool getAccessPointFrequencyBoundary(float* low, float* high) const;
    bool getChannelGeometry(float* centre, float* width) const; // MHz, the same span
    /// The channel recommended most often, of equals the latest; 0 when there is none.
    unsigned char getBestOptimizedChannelFromHistory() const;
    std::string getSSID() const { return {ssid.begin(), ssid.begin() + ssidLength}; } // raw bytes

    std::int64_t timestamp = 0;          // when last heard, milliseconds since 1970
    std::array<std::uint8_t, 6> bssid{}; // in transmission order
    std::uint8_t ssidLength = 0;         // 0 to 32; 0: a hidden network
    std::array<std::uint8_t, 32> ssid{}; // any bytes
    AccessPointType networkType = AccessPointType::Unknown;
    AccessPointBand band = AccessPointBand::Band2p4GHz;
    std::uint8_t phyFlags = 0;        // PhyFlag
    std::uint16_t channel = 0;        // primary
    std::int32_t spareChannel = 0;    // recorded, set by nothing
    std::int32_t channelSegment1 = 0; // centre channels; 0 or 255: absent
    std::int32_t channelSegment2 = 0;
    std::int32_t maxDataRate = 0; // kbit/s; 0: unknown
    AccessPointBandWidth bandwidth = AccessPointBandWidth::Unknown;
    AccessPointSideband sideband = AccessPointSideband::None;
    AccessPointSecurity security = AccessPointSecurity::Unknown;
    AccessPointCipher cipher = AccessPointCipher::Unknown;
    float rssi = NAN;          // dBm, last report
    float channelLevel = NAN;  // mean spectrum level over its span, dBm
    float gradePercent = 0.0f; // counts while isGraded
    bool isGraded = false;
    std::int32_t seenCount = 0; // reports merged

    engine::Color4B color = engine::Color4B(255, 255, 255, 255);
    float levelStart = NAN; // dBm, the moving outline on the plot
    float levelDisplayed = NAN;
    float levelTarget = NAN;
    float fadeIn = 0.0f;                                 // 0 to 1
    FixedList<std::uint8_t, 10> optimizedChannelHistory; // recommended channels, oldest first
};
