#include "analyser/state/AccessoryInfo.h"

#include <algorithm>
#include <iterator>
#include <type_traits>

static_assert(std::is_trivially_copyable_v<AccessoryInfo>);

namespace {

/// What the accessories of a product share. Lists run sub-GHz, 2.4, 5, 6 GHz; what is not given is the
/// default.
struct Generation {
    std::uint8_t productId;
    std::array<bool, 4> bands;
    std::array<bool, 3> ssidBands;
    bool supportPower = false;
    bool supportsStatus = false;
    bool concurrent = false;
    std::uint8_t powerPackets = 1;
    std::uint32_t powerPoints = 240;
    std::array<std::uint8_t, 4> packets;
    std::array<std::uint32_t, 4> bins;
    std::array<std::uint32_t, 4> usableBins;
    std::array<float, 4> sweepPeriod;
    float ssidReportDelay = 0.0f;
    float ssidReportInterval = 4.0f;
};

using enum AccessoryInfo::Product;

constexpr Generation GENERATIONS[] = {
    {.productId = FIRST_GENERATION,
     .bands = {false, true, false, false},
     .ssidBands = {false, true, false},
     .supportPower = true,
     .concurrent = true,
     .powerPackets = 6,
     .packets = {0, 2, 0, 1},
     .bins = {0, 100, 0, 768},
     .usableBins = {0, 96, 0, 1000},
     .sweepPeriod = {0.25f, 0.1f, 0.1f, 0.1f},
     .ssidReportInterval = 20.0f},
    {.productId = SECOND_GENERATION,
     .bands = {false, true, false, false},
     .ssidBands = {false, true, false},
     .supportPower = true,
     .concurrent = true,
     .powerPoints = 1000,
     .packets = {0, 1, 1, 1},
     .bins = {0, 256, 0, 768},
     .usableBins = {0, 245, 0, 1000},
     .sweepPeriod = {0.25f, 0.2f, 0.2f, 0.1f},
     .ssidReportDelay = 110.0f,
     .ssidReportInterval = 20.0f},
    {.productId = FIRST_DUAL_BAND,
     .bands = {false, true, true, false},
     .ssidBands = {false, true, true},
     .supportsStatus = true,
     .packets = {0, 1, 1, 1},
     .bins = {0, 256, 512, 768},
     .usableBins = {0, 245, 512, 1000},
     .sweepPeriod = {0.25f, 0.25f, 1.25f, 0.1f}},
    {.productId = SUB_GHZ,
     .bands = {true, false, false, false},
     .ssidBands = {},
     .supportsStatus = true,
     .packets = {1, 0, 0, 1},
     .bins = {256, 0, 0, 768},
     .usableBins = {256, 0, 0, 1000},
     .sweepPeriod = {0.25f, 0.25f, 1.25f, 0.1f}},
    {.productId = TRI_BAND,
     .bands = {false, true, true, true},
     .ssidBands = {false, true, true},
     .supportsStatus = true,
     .packets = {0, 1, 1, 1},
     .bins = {0, 256, 512, 768},
     .usableBins = {0, 245, 512, 768},
     .sweepPeriod = {0.25f, 0.25f, 1.25f, 1.75f}},
};

constexpr float POWER_TIME_SCALES[] = {1.0f,    0.4f,     0.2f,     0.1f,     0.04f,     0.02f,
                                       0.01f,   0.004f,   0.002f,   0.001f,   0.0004f,   0.0002f,
                                       0.0001f, 0.00004f, 0.00002f, 0.00001f, 0.000004f, 0.000002f};
constexpr float POWER_AMPLITUDE_SCALE = 1.0f;
constexpr int FIRST_TRIGGERED_TIME_SCALE = 4; // slower ones roll

} // namespace

void AccessoryInfo::setProduct(std::uint8_t product) {
    productId = product;
    const std::uint8_t described = product == SECOND_DUAL_BAND ? FIRST_DUAL_BAND : Product(product);
    const auto generation =
        std::find_if(std::begin(GENERATIONS), std::end(GENERATIONS),
                     [described](const Generation& entry) { return entry.productId == described; });
    if (generation == std::end(GENERATIONS))
        return;

    supportsSub1GHz = generation->bands[INDEX_SUB1GHZ];
    supports2p4GHz = generation->bands[INDEX_2P4GHZ];
    supports5GHz = generation->bands[INDEX_5GHZ];
    supports6E = generation->bands[INDEX_6GHZ];
    ssidCapabilityFlags = generation->ssidBands;
    supportPower = generation->supportPower;
    supportsStatus = generation->supportsStatus;
    challengeRequired = supportsRssiZoom = product == SECOND_DUAL_BAND || product == TRI_BAND;
    concurrentSSIDAndSpectrum = generation->concurrent;
    polledData = hasInternalAttenuator = product == FIRST_GENERATION;

    powerPacketsPerSweep = generation->powerPackets;
    powerPointsPerSweep = generation->powerPoints;
    packetsPerSweep = generation->packets;
    binsPerSweep = generation->bins;
    usableBinCount = generation->usableBins;
    sweepPeriod = generation->sweepPeriod;
    ssidReportDelay = generation->ssidReportDelay;
    ssidReportInterval = generation->ssidReportInterval;

    if (supportPower) {
        for (const float scale : POWER_TIME_SCALES)
            powerTimeScales.push_back(scale);
        powerAmplitudeScales.push_back(POWER_AMPLITUDE_SCALE);
        decimationReferenceIndex = rollingTimeScaleLimit = FIRST_TRIGGERED_TIME_SCALE;
    }
    for (const BandIndex band : {INDEX_SUB1GHZ, INDEX_2P4GHZ, INDEX_5GHZ, INDEX_6GHZ})
        setBandCalibration(band, {});
    setPowerCalibration({});
}

bool AccessoryInfo::supportsBand(SpectrumSettings::DisplayFrequencyBand band,
                                 SpectrumSettings::DisplaySub1GHzBand region) const {
    switch (band) {
    case SpectrumSettings::BAND_2P4GHZ:
        return supports2p4GHz;
    case SpectrumSettings::BAND_5GHZ:
        return supports5GHz;
    case SpectrumSettings::BAND_6GHZ:
        return supports6E;
    default:
        return supportsSub1GHz && (region == SpectrumSettings::REGION_315MHZ   ? supports315MHz
                                   : region == SpectrumSettings::REGION_433MHZ ? supports433MHz
                                                                               : supports900MHz);
    }
}

void AccessoryInfo::setBandCalibration(BandIndex band, const Calibration& calibration) {
    const float first = calibration.getLevel(0);
    const float last = calibration.getLevel(255);
    bandCalibration[band] = calibration;
    bandMinLevel[band] = std::max(std::min(first, last), calibration.getLevel(calibration.noiseFloor));
    bandMaxLevel[band] = std::max(first, last);
    heatMapRows[band] = static_cast<std::uint32_t>(std::clamp(256 - calibration.noiseFloor, 1, 256));
}

void AccessoryInfo::setPowerCalibration(const Calibration& calibration) {
    const float first = calibration.getLevel(0);
    const float last = calibration.getLevel(255);
    powerCalibration = calibration;
    powerMinLevel = std::min(first, last);
    powerMaxLevel = std::max(first, last);
}
