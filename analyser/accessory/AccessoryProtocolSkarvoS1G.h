#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The sub-GHz generation.
class AccessoryProtocolSkarvoS1G : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{.productId = AccessoryInfo::SUB_GHZ,
                                           .name = "SKARVO S1G",
                                           .spectrum = {START_ACKNOWLEDGEMENT, {}, {}, SWEEP_256},
                                           .power = {}};

    AccessoryProtocolSkarvoS1G() : AccessoryProtocol(GENERATION) {}
};
