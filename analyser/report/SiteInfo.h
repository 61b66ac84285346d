#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>

/// Everything that a site report shows: one access point as it was measured at one place.
struct SiteInfo {
    std::string pdfPath;
    std::string fileName; // one blank, then the name
    std::string creationDate;
    std::string accountName;
    std::string accountAddress;
    std::array<std::uint8_t, 6> bssid{};
    bool internalSSID = false; // heard by the host's own scanner, not by an accessory
    bool accessPointFound = false;
    std::string ssid; // raw bytes; empty: a hidden network
    float snr = NAN;  // dB; NaN: not known, as in the next two
    float sinr = NAN;
    float rssi = NAN; // dBm
    float gradePercent = 0.0f;
    bool graded = false;
    std::int32_t channel = -1;
    float frequency = NAN;            // MHz, the centre of its span
    std::int32_t coChannelCount = -1; // negative: not known, as in the next
    std::int32_t adjacentChannelCount = -1;
    std::uint32_t maxDataRate = std::numeric_limits<std::uint32_t>::max(); // kbit/s; 0: not known
};
