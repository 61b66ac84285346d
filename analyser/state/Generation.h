#pragma once

#include "analyser/state/Band.h"

#include <array>
#include <cstdint>

/// What the accessories of a product have in common.
struct Generation {
    /// A packet of measurements: its length, and where in it the codes are, one byte each.
    struct DataPacket {
        unsigned length = 0; // 0: never sent
        unsigned first = 0;
        unsigned count = 0;
    };

    /// Null for a product that nobody makes.
    static const Generation* find(std::uint8_t productId);

    const char* name;
    /// By AccessoryProtocolRssiDataSource. That of the unknown source holds nothing: the stream begins.
    std::array<DataPacket, 5> spectrum;
    DataPacket power;
    AccessoryInfo traits;
};
