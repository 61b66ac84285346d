#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The sub-GHz generation.
class AccessoryProtocolSkarvoS1G : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvoS1G() : AccessoryProtocol(AccessoryInfo::SUB_GHZ) {}
};
