/*
 * Lists the known accessory products as constants: how their measurement packets are laid out and
 * what each product can do. Generation::find picks an entry by product id and returns a pointer
 * into this table, so nothing is copied or freed. The two kinds of array in an entry are ordered
 * differently. In the sub-GHz entry, the packet stands at place 3 of spectrum, as its source code
 * demands, while its 256 bins stand at place 0 of the trait arrays.
 */
#include "analyser/state/Generation.h"

#include <algorithm>
#include <iterator>

namespace {

using enum AccessoryInfo::Product;
using DataPacket = Generation::DataPacket;

// As long as the offset of the first code, so it carries none.
constexpr DataPacket START_ACKNOWLEDGEMENT{4, 4, 0};
// The length is the offset plus one byte for each code: 4 + 256 = 260.
constexpr DataPacket SWEEP_256{260, 4, 256};
constexpr DataPacket SWEEP_512{516, 4, 512};

// Both dual-band products share these traits; isSecond switches on just the challenge and the RSSI
// zoom. Fields not named here keep the defaults of AccessoryInfo, and the named ones must follow
// the order of their declaration to compile.
constexpr AccessoryInfo describeDualBand(AccessoryInfo::Product product, bool isSecond) {
    return {.productId = product,
            .challengeRequired = isSecond,
            .supportsStatus = true,
            .supports2p4GHz = true,
            .supports5GHz = true,
            .ssidCapabilityFlags = {false, true, true},
            .supportsRssiZoom = isSecond,
            .concurrentSSIDAndSpectrum = false,
            .packetsPerSweep = {0, 1, 1, 1},
            .binsPerSweep = {0, 256, 512, 768},
            .usableBinCount = {0, 245, 512, 1000},
            .sweepPeriod = {0.25f, 0.25f, 1.25f, 0.1f},
            .ssidReportInterval = 4.0f};
}

// Packets and traits of an entry have to agree: the first product sends 50 codes in a packet and 2
// packets in a sweep, which makes its 100 bins, of which 96 are usable. Its spectrum needs the
// additional braces because a leading {} would otherwise initialise the whole inner array and
// leave the next packet without a place. Entries that start with a named packet do without them.
// Places left out at the end of spectrum get length 0.
constexpr Generation GENERATIONS[] = {
    {.name = "SKARVO",
     .spectrum = {{{}, {52, 2, 50}}},
     .power = {62, 2, 40},
     .traits = {.productId = FIRST_GENERATION,
                .supports2p4GHz = true,
                .ssidCapabilityFlags = {false, true, false},
                .supportPower = true,
                .polledData = true,
                .hasInternalAttenuator = true,
                .powerPacketsPerSweep = 6,
                .packetsPerSweep = {0, 2, 0, 1},
                .binsPerSweep = {0, 100, 0, 768},
                .usableBinCount = {0, 96, 0, 1000},
                .sweepPeriod = {0.25f, 0.1f, 0.1f, 0.1f},
                .ssidReportInterval = 20.0f}},
    {.name = "SKARVO PRO",
     .spectrum = {START_ACKNOWLEDGEMENT, SWEEP_256},
     .power = {1254, 4, 1000},
     .traits = {.productId = SECOND_GENERATION,
                .supports2p4GHz = true,
                .ssidCapabilityFlags = {false, true, false},
                .supportPower = true,
                .packetsPerSweep = {0, 1, 1, 1},
                .binsPerSweep = {0, 256, 0, 768},
                .usableBinCount = {0, 245, 0, 1000},
                .powerPointsPerSweep = 1000,
                .sweepPeriod = {0.25f, 0.2f, 0.2f, 0.1f},
                .ssidReportDelay = 110.0f,
                .ssidReportInterval = 20.0f}},
    {.name = "SKARVO TARSEL",
     .spectrum = {START_ACKNOWLEDGEMENT, SWEEP_256, SWEEP_512},
     .power = {},
     .traits = describeDualBand(FIRST_DUAL_BAND, false)},
    {.name = "SKARVO TARSEL V2",
     .spectrum = {START_ACKNOWLEDGEMENT, SWEEP_256, SWEEP_512},
     .power = {},
     .traits = describeDualBand(SECOND_DUAL_BAND, true)},
    {.name = "SKARVO S1G",
     .spectrum = {START_ACKNOWLEDGEMENT, {}, {}, SWEEP_256},
     .power = {},
     .traits = {.productId = SUB_GHZ,
                .supportsStatus = true,
                .supportsSub1GHz = true,
                .concurrentSSIDAndSpectrum = false,
                .packetsPerSweep = {1, 0, 0, 1},
                .binsPerSweep = {256, 0, 0, 768},
                .usableBinCount = {256, 0, 0, 1000},
                .sweepPeriod = {0.25f, 0.25f, 1.25f, 0.1f},
                .ssidReportInterval = 4.0f}},
    // Its packets are as long in every band as the widest needs.
    {.name = "SKARVO 6E",
     .spectrum = {START_ACKNOWLEDGEMENT, {772, 4, 256}, {772, 4, 512}, {}, {772, 4, 768}},
     .power = {},
     .traits = {.productId = TRI_BAND,
                .challengeRequired = true,
                .supportsStatus = true,
                .supports2p4GHz = true,
                .supports5GHz = true,
                .supports6E = true,
                .ssidCapabilityFlags = {false, true, true},
                .supportsRssiZoom = true,
                .concurrentSSIDAndSpectrum = false,
                .packetsPerSweep = {0, 1, 1, 1},
                .binsPerSweep = {0, 256, 512, 768},
                .usableBinCount = {0, 245, 512, 768},
                .sweepPeriod = {0.25f, 0.25f, 1.25f, 1.75f},
                .ssidReportInterval = 4.0f}}};

} // namespace

// The pointer stays valid until the program ends. Ids must be unique, since the first match wins.
const Generation* Generation::find(std::uint8_t productId) {
    const auto* const found = std::ranges::find(
        GENERATIONS, productId, [](const Generation& generation) { return generation.traits.productId; });
    return found == std::end(GENERATIONS) ? nullptr : found;
}
