#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The sub-GHz generation.
class AccessoryProtocolSkarvoS1G : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{.productId = 11,
                                           .name = "SKARVO S1G",
                                           .spectrum = {START_ACKNOWLEDGEMENT, {}, {}, SWEEP_256},
                                           .power = {}};

    AccessoryProtocolSkarvoS1G() : AccessoryProtocol(GENERATION) {}
};
