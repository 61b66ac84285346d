/*
 * Gathers the values of packets that arrive in index order and returns them, reordered by the
 * protocol, once the last index is in. Index 0 starts afresh; a gap or a repeat drops what was
 * gathered.
 */
#include "analyser/acquisition/PacketSequence.h"

#include "analyser/accessory/AccessoryProtocol.h"

#include <utility>

void PacketSequence::clear() {
    _values.clear();
    _indices.clear();
}

std::vector<float> PacketSequence::add(unsigned packetCount, std::uint8_t index,
                                       std::span<const float> values) {
    if (packetCount < 2)
        return {values.begin(), values.end()};
    if (index >= packetCount)
        return {};
    if (index == 0 || index != _indices.size())
        clear();
    // After a gap only index 0 can match the emptied list: 0, 1, 3 loses all three.
    if (index != _indices.size())
        return {};
    _indices.push_back(index);
    _values.insert(_values.end(), values.begin(), values.end());
    if (_indices.size() < packetCount)
        return {};
    AccessoryProtocol::reorderData(_values.data(), static_cast<unsigned>(_values.size()), _indices.data(),
                                   static_cast<unsigned char>(packetCount));
    _indices.clear();
    return std::exchange(_values, {});
}
