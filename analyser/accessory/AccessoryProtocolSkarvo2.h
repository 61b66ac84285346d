#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The second generation: a 2.4 GHz analyser and power meter that streams.
class AccessoryProtocolSkarvo2 : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{.productId = AccessoryInfo::SECOND_GENERATION,
                                           .name = "SKARVO PRO",
                                           .spectrum = {START_ACKNOWLEDGEMENT, SWEEP_256},
                                           .power = {1254, 4, 1000}};

    AccessoryProtocolSkarvo2() : AccessoryProtocol(GENERATION) {}
};
