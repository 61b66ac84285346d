#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The first dual-band generation.
class AccessoryProtocolSkarvo25 : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{.productId = AccessoryInfo::FIRST_DUAL_BAND,
                                           .name = "SKARVO TARSEL",
                                           .spectrum = {START_ACKNOWLEDGEMENT, SWEEP_256, SWEEP_512},
                                           .power = {}};

    AccessoryProtocolSkarvo25() : AccessoryProtocol(GENERATION) {}
};
