#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The tri-band generation.
class AccessoryProtocolSkarvo6E : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvo6E() : AccessoryProtocol(AccessoryInfo::TRI_BAND) {}
};
