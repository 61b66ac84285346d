#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The tri-band generation, whose packets are as long in every band as the widest needs.
class AccessoryProtocolSkarvo6E : public AccessoryProtocol {
public:
    static constexpr Generation GENERATION{
        .productId = AccessoryInfo::TRI_BAND,
        .name = "SKARVO 6E",
        .spectrum = {START_ACKNOWLEDGEMENT, {772, 4, 256}, {772, 4, 512}, {}, {772, 4, 768}},
        .power = {}};

    AccessoryProtocolSkarvo6E() : AccessoryProtocol(GENERATION) {}
};
