#pragma once

#include "analyser/accessory/Challenge.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstdint>
#include <optional>
#include <vector>

/// What an accessory says of itself when it is discovered.
struct DiscoverReply {
    static constexpr unsigned LENGTH = 128;

    /// The whole packet.
    std::vector<std::uint8_t> encode() const;
    /// Nothing when a band or meter that the product has lacks its calibration.
    static std::optional<DiscoverReply> decode(const std::uint8_t* packet);

    AccessoryInfo info;
    Challenge challenge{};
};
