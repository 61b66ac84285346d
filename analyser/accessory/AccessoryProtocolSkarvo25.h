#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The first dual-band generation.
class AccessoryProtocolSkarvo25 : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvo25() : AccessoryProtocol(AccessoryInfo::FIRST_DUAL_BAND) {}
};
