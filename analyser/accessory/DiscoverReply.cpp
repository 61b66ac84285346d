#include "analyser/accessory/DiscoverReply.h"

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/state/Bytes.h"

#include <cmath>

namespace {

using Calibration = AccessoryInfo::Calibration;

constexpr std::size_t SILICON_ID_LENGTH = 16;
constexpr std::size_t ATTENUATOR_STEPS = 8;
constexpr AccessoryInfo::BandIndex BANDS[] = {AccessoryInfo::INDEX_SUB1GHZ, AccessoryInfo::INDEX_2P4GHZ,
                                              AccessoryInfo::INDEX_5GHZ, AccessoryInfo::INDEX_6GHZ};

/// Sub-GHz models, as bits.
enum Model : std::uint8_t { MODEL_900MHZ = 1, MODEL_433MHZ = 2, MODEL_315MHZ = 4 };

void put(BigEndianWriter& bytes, const Calibration& calibration) {
    bytes.put(calibration.multiplier);
    bytes.put(calibration.offset);
    bytes.put(calibration.noiseFloor);
    bytes.putZeros(3);
}

Calibration getCalibration(BigEndianReader& bytes) {
    Calibration calibration;
    bytes.get(calibration.multiplier);
    bytes.get(calibration.offset);
    bytes.get(calibration.noiseFloor);
    bytes.skip(3);
    return calibration;
}

bool isUsable(const Calibration& calibration) {
    return calibration.multiplier != 0 && std::isfinite(calibration.getLevel(0)) &&
           std::isfinite(calibration.getLevel(255));
}

} // namespace

std::vector<std::uint8_t> DiscoverReply::encode() const {
    BigEndianWriter bytes;
    bytes.put(info.productId);
    bytes.put(info.version);
    bytes.put(info.candidate);
    for (const std::uint8_t byte : info.identity)
        bytes.put(byte);
    bytes.put(info.fpgaProtocol);
    bytes.put(info.fpgaVersion);
    bytes.put(static_cast<std::uint8_t>((info.supports900MHz ? MODEL_900MHZ : 0) |
                                        (info.supports433MHz ? MODEL_433MHZ : 0) |
                                        (info.supports315MHz ? MODEL_315MHZ : 0)));
    bytes.putZeros(1);
    for (std::size_t i = 0; i < SILICON_ID_LENGTH; ++i)
        bytes.put(info.siliconId[i]);
    put(bytes, info.powerCalibration);
    for (const Calibration& calibration : info.bandCalibration)
        put(bytes, calibration);
    for (std::size_t i = 0; i < ATTENUATOR_STEPS; ++i)
        bytes.put(i < info.attenuatorTable.size() ? info.attenuatorTable[i] : 0.0f);
    for (const std::uint8_t byte : challenge)
        bytes.put(byte);
    return makePacket(AccessoryProtocolCommand::DiscoverReply, 0, bytes.take());
}

std::optional<DiscoverReply> DiscoverReply::decode(const std::uint8_t* packet) {
    DiscoverReply reply;
    AccessoryInfo& info = reply.info;
    BigEndianReader bytes(packet, LENGTH);
    bytes.skip(2);
    std::uint8_t product = 0;
    bytes.get(product);
    info.setProduct(product);

    bytes.get(info.version);
    bytes.get(info.candidate);
    for (std::uint8_t& byte : info.identity)
        bytes.get(byte);
    bytes.get(info.fpgaProtocol);
    bytes.get(info.fpgaVersion);
    std::uint8_t models = 0;
    bytes.get(models);
    if (info.supportsSub1GHz) {
        info.supports900MHz = models & MODEL_900MHZ;
        info.supports433MHz = models & MODEL_433MHZ;
        info.supports315MHz = models & MODEL_315MHZ;
        info.supportsSub1GHz = info.supports900MHz || info.supports433MHz || info.supports315MHz;
    }
    bytes.skip(1);
    for (std::size_t i = 0; i < SILICON_ID_LENGTH; ++i)
        bytes.get(info.siliconId[i]);

    const Calibration power = getCalibration(bytes);
    if (info.supportPower) {
        if (!isUsable(power))
            return {};
        info.setPowerCalibration(power);
    }
    const bool supported[] = {info.supportsSub1GHz, info.supports2p4GHz, info.supports5GHz, info.supports6E};
    for (const AccessoryInfo::BandIndex band : BANDS) {
        const Calibration calibration = getCalibration(bytes);
        if (!supported[band])
            continue;
        if (!isUsable(calibration))
            return {};
        info.setBandCalibration(band, calibration);
    }

    for (std::size_t i = 0; i < ATTENUATOR_STEPS; ++i) {
        float attenuation = 0.0f;
        bytes.get(attenuation);
        if (!info.hasInternalAttenuator)
            continue;
        if (!std::isfinite(attenuation))
            return {};
        info.attenuatorTable.push_back(attenuation);
    }
    for (std::uint8_t& byte : reply.challenge)
        bytes.get(byte);
    return reply;
}
