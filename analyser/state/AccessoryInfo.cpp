#include "analyser/state/AccessoryInfo.h"

#include "analyser/state/Generation.h"

#include <algorithm>
#include <type_traits>

static_assert(std::is_trivially_copyable_v<AccessoryInfo>);

namespace {

constexpr float POWER_TIME_SCALES[] = {1.0f,    0.4f,     0.2f,     0.1f,     0.04f,     0.02f,
                                       0.01f,   0.004f,   0.002f,   0.001f,   0.0004f,   0.0002f,
                                       0.0001f, 0.00004f, 0.00002f, 0.00001f, 0.000004f, 0.000002f};
constexpr float POWER_AMPLITUDE_SCALE = 1.0f;
constexpr int FIRST_TRIGGERED_TIME_SCALE = 4; // slower ones roll

} // namespace

void AccessoryInfo::setProduct(std::uint8_t product) {
    if (const Generation* generation = Generation::find(product))
        *this = generation->traits;
    productId = product;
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
