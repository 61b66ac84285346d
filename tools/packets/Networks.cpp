/*
 * Describes a made-up neighbourhood of wireless networks as a table and turns it into access
 * points, each with its load. The first call of getNetworks() converts the rows in their order,
 * deriving band, BSSID, sideband and cipher from the other columns. Later calls return the same
 * list, so references to its entries stay valid while the program runs.
 */
#include "tools/packets/Networks.h"

#include <algorithm>
#include <cstring>

namespace {

using Security = AccessPointSecurity;
using Width = AccessPointBandWidth;

constexpr int B = AccessPoint::PHY_B;
// The flags add up within a band, as newer equipment also speaks the older standards: N holds the
// bits of B, G and N, and AX those of A, N, AC and AX.
constexpr int G = B | AccessPoint::PHY_G;
constexpr int N = G | AccessPoint::PHY_N;
constexpr int A = AccessPoint::PHY_A;
constexpr int AN = A | AccessPoint::PHY_N;
constexpr int AC = AN | AccessPoint::PHY_AC;
constexpr int AX = AC | AccessPoint::PHY_AX;

/// An office on one floor with three access points, and its neighbours. Their names stand apart on the plot.
constexpr struct {
    const char* ssid;
    // Rows with the same number are the radios of one device and share all of the BSSID but its
    // last byte. A number may appear only once per band, or two rows would get the same BSSID.
    int box;
    int flags;
    int channel;
    Width width;
    // The channel at the middle of a wide block: 42 for the 80 MHz from channel 36 on, 46 for the
    // 40 MHz from channel 44 on. It is 0 where a row gives none.
    int segment;
    Security security;
    int megabits;
    float level; // dBm
    float load;
} NETWORKS[] = {
    {"Nordlys Office", 1, N, 1, Width::Width20, 0, Security::Wpa2, 144, -50, 0.13f},
    {"Nordlys Office", 2, N, 6, Width::Width20, 0, Security::Wpa2, 144, -57, 0.20f},
    {"Print-7F31", 4, G, 6, Width::Width20, 0, Security::Open, 54, -64, 0.01f},
    {"Nordlys Office", 3, N, 11, Width::Width20, 0, Security::Wpa2, 144, -65, 0.06f},
    {"Nordlys Guest", 17, N, 6, Width::Width20, 0, Security::Open, 144, -71, 0.05f},
    {"Cafe Aurora", 6, N, 1, Width::Width20, 0, Security::Wpa2, 144, -70, 0.05f},
    {"Meeting Room TV", 5, N, 9, Width::Width20, 0, Security::Wpa2, 72, -72, 0.04f},
    {"", 8, N, 11, Width::Width20, 0, Security::Wpa2, 144, -72, 0.01f},
    {"Dentist Holm", 7, N, 11, Width::Width20, 0, Security::Wpa2, 144, -77, 0.03f},
    {"\u4F1A\u8B70\u5BA4", 10, N, 13, Width::Width20, 0, Security::Wpa2, 144, -77, 0.02f},
    {"Bakery Till", 11, G, 6, Width::Width20, 0, Security::Wpa, 54, -78, 0.02f},
    {"M\u00FCller & S\u00F6hne", 12, N, 1, Width::Width20, 0, Security::Wpa2, 144, -79, 0.02f},
    {"Warehouse Scales", 9, B, 8, Width::Unknown, 0, Security::Wep, 11, -84, 0.02f},
    {"Linden 4B", 13, N, 3, Width::Width40, 0, Security::Wpa2, 300, -84, 0.03f},
    {"Nordlys Office", 1, AX, 36, Width::Width80, 42, Security::Wpa2, 1201, -52, 0.22f},
    {"Nordlys Office", 2, AX, 52, Width::Width80, 58, Security::Wpa2, 1201, -60, 0.20f},
    {"Meeting Room TV", 5, AC, 157, Width::Width20, 0, Security::Wpa2, 173, -66, 0.30f},
    {"Nordlys Office", 3, AX, 100, Width::Width80, 106, Security::Wpa2, 1201, -68, 0.12f},
    {"Cafe Aurora", 6, AC, 149, Width::Width80, 155, Security::Wpa2, 866, -73, 0.10f},
    {"Nordlys Guest", 17, AC, 100, Width::Width80, 106, Security::Open, 866, -75, 0.04f},
    {"\u4F1A\u8B70\u5BA4", 10, AC, 140, Width::Width20, 0, Security::Wpa2, 173, -76, 0.08f},
    {"", 8, AN, 64, Width::Width20, 0, Security::Wpa2, 144, -77, 0.03f},
    {"Dentist Holm", 7, AN, 44, Width::Width40, 46, Security::Wpa2, 300, -78, 0.06f},
    {"Studio Berg", 15, AC, 116, Width::Width80, 122, Security::Wpa2, 866, -79, 0.22f},
    {"Linden 4B", 13, AC, 108, Width::Width40, 110, Security::Wpa2, 400, -84, 0.05f},
    {"Flat 12", 14, AC, 161, Width::Width20, 0, Security::Wps, 173, -85, 0.04f},
    {"Warehouse", 16, AN, 132, Width::Width20, 0, Security::Wpa2, 144, -86, 0.05f},
};

// The table has no column for the cipher, so it follows from the security. Wep and Wps rows end up
// with Unknown.
AccessPointCipher getCipher(Security security) {
    switch (security) {
    case Security::Open:
        return AccessPointCipher::None;
    case Security::Wpa:
        return AccessPointCipher::Tkip;
    case Security::Wpa2:
        return AccessPointCipher::Aes;
    default:
        return AccessPointCipher::Unknown;
    }
}

} // namespace

const std::vector<Network>& getNetworks() {
    // Initialized once, even if several threads make the first call together.
    static const std::vector<Network> networks = [] {
        std::vector<Network> made;
        for (const auto& row : NETWORKS) {
            AccessPoint accessPoint;
            // Channels up to 14 belong to the 2.4 GHz band, so 13 stays there and 36 goes to 5
            // GHz.
            accessPoint.band = row.channel > 14 ? AccessPointBand::Band5GHz : AccessPointBand::Band2p4GHz;
            const auto radio = static_cast<std::uint8_t>(row.channel > 14 ? 0x10 : 0);
            const auto box = static_cast<std::uint8_t>(row.box);
            // The first byte marks the address as locally administered, not assigned to a
            // manufacturer. The product wraps at 256, so box 7 gives 259 - 256 = 3, but the plain
            // box number further on still keeps devices apart.
            accessPoint.bssid = {0x02, 0x5A, static_cast<std::uint8_t>(box * 37), 0x1C, box, radio};
            // Counts bytes, not characters: in UTF-8 the name of three Chinese characters takes 9.
            // An empty name gets length 0, and no terminator is copied, so readers have to go by
            // this length.
            accessPoint.ssidLength = static_cast<std::uint8_t>(std::strlen(row.ssid));
            std::copy_n(row.ssid, accessPoint.ssidLength, accessPoint.ssid.begin());
            accessPoint.networkType = AccessPointType::Infrastructure;
            accessPoint.phyFlags = static_cast<std::uint8_t>(row.flags);
            accessPoint.channel = static_cast<std::uint16_t>(row.channel);
            accessPoint.channelSegment1 = row.segment;
            // The table has megabits per second, the access point kilobits: 144 becomes 144000.
            accessPoint.maxDataRate = row.megabits * 1000;
            accessPoint.bandwidth = row.width;
            accessPoint.sideband =
                row.width == Width::Width40 ? AccessPointSideband::Lower : AccessPointSideband::None;
            accessPoint.security = row.security;
            accessPoint.cipher = getCipher(row.security);
            accessPoint.rssi = row.level;
            made.push_back({accessPoint, row.load});
        }
        return made;
    }();
    return networks;
}
