#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The first generation: a 2.4 GHz analyser and power meter that sends only what it is asked for.
class AccessoryProtocolSkarvo : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{.productId = AccessoryInfo::FIRST_GENERATION,
                                           .name = "SKARVO",
                                           .spectrum = {{{}, {52, 2, 50}}},
                                           .power = {62, 2, 40}};

    AccessoryProtocolSkarvo() : AccessoryProtocol(GENERATION) {}
};
