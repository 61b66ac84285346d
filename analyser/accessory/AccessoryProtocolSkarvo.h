#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The first generation: a 2.4 GHz analyser and power meter that sends only what it is asked for.
class AccessoryProtocolSkarvo : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvo() : AccessoryProtocol(AccessoryInfo::FIRST_GENERATION) {}
};
