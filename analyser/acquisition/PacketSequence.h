#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Puts together a measurement that comes in several packets.
class PacketSequence {
public:
    void clear();
    /// Takes the values of a packet, which has an index among the packets of its measurement. Returns the
    /// whole measurement with its last packet, else nothing; one that lacks a packet is dropped. A packet
    /// whose index lies outside is ignored.
    std::vector<float> add(unsigned packetCount, std::uint8_t index, std::span<const float> values);

private:
    std::vector<float> _values;
    std::vector<std::uint8_t> _indices; // of the packets received
};
