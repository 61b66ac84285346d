#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The second generation: a 2.4 GHz analyser and power meter that streams.
class AccessoryProtocolSkarvo2 : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvo2() : AccessoryProtocol(AccessoryInfo::SECOND_GENERATION) {}
};
