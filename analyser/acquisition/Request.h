#pragma once

#include "analyser/accessory/AccessoryPackets.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <type_traits>

/// Has a protocol write a packet for its accessory. Empty, and logged, when it cannot.
template <class Protocol, class... Arguments>
Packet buildRequest(const Protocol& protocol, const char* name, unsigned size,
                    int (Protocol::*create)(unsigned char*, unsigned, Arguments...) const,
                    std::type_identity_t<Arguments>... arguments) {
    Packet packet(size);
    const int length = (protocol.*create)(packet.data(), size, arguments...);
    if (length < 1)
        engine::log("Unable to create %s: %d", name, length);
    packet.resize(static_cast<std::size_t>(std::max(length, 0)));
    return packet;
}
