/*
 * Builds the packets of an accessory byte by byte. They all go through makePacket, which writes
 * the start byte and the command with its flags; short packets add their own length, and
 * measurements are fitted to the layout of a generation. AccessoryProtocol takes the same layouts
 * apart, so both sides have to change together.
 */
#include "analyser/accessory/AccessoryPackets.h"

#include "analyser/accessory/AccessPointRecords.h"
#include "analyser/state/Bytes.h"

using Command = AccessoryProtocolCommand;

namespace {

/// A short packet says its length.
Packet makeShortPacket(Command command, const Packet& content) {
    // The 3 stands for start byte, command and this length itself: a status with a float of four
    // bytes says 7.
    Packet packet = makePacket(command, 0, {static_cast<std::uint8_t>(content.size() + 3)});
    packet.insert(packet.end(), content.begin(), content.end());
    return packet;
}

Packet makeDataPacket(Command command, unsigned flags, const Generation::DataPacket& layout,
                      const Packet& header, Packet codes) {
    if (layout.length == 0)
        return {};
    Packet packet = makePacket(command, flags, header);
    // Cuts or pads to the place of the first code. Where that is byte 2, a band number in the
    // header is cut off again; where it is byte 3, the number stays.
    packet.resize(layout.first); // the first generation has no header
    codes.resize(layout.count);
    packet.insert(packet.end(), codes.begin(), codes.end());
    // Fills up with zeros whatever the layout has after the codes.
    packet.resize(layout.length);
    return packet;
}

} // namespace

// Flags must stay below 32, or they would run into the command. Command number 3 with flags 2
// gives 0x62.
Packet makePacket(Command command, unsigned flags, const Packet& content) {
    Packet packet = {START_BYTE, static_cast<std::uint8_t>(static_cast<unsigned>(command) << 5 | flags)};
    packet.insert(packet.end(), content.begin(), content.end());
    return packet;
}

Packet makeSettingsEcho() {
    return makeShortPacket(Command::SettingsEcho, {});
}

Packet makeDataStopEcho() {
    return makeShortPacket(Command::DataStopEcho, {});
}

Packet makeChallengeVerdict(bool accepted) {
    return makeShortPacket(Command::ChallengeVerdict, {accepted});
}

Packet makeStatus(float batteryLevel) {
    BigEndianWriter bytes;
    bytes.put(batteryLevel);
    return makeShortPacket(Command::Status, bytes.take());
}

Packet makeStartAcknowledgement() {
    return makePacket(Command::Spectrum, 0, {0, 0});
}

// The source is the index into the generation's bands, so it must be one of them.
Packet makeSpectrumPacket(const Generation& generation, AccessoryProtocolRssiDataSource source,
                          unsigned sequenceIndex, const Packet& codes) {
    const auto number = static_cast<std::uint8_t>(source);
    return makeDataPacket(Command::Spectrum, sequenceIndex, generation.spectrum[number], {number}, codes);
}

Packet makePowerPacket(const Generation& generation, bool triggered, unsigned sequenceIndex,
                       const Packet& codes) {
    return makeDataPacket(Command::Power, (triggered ? TRIGGERED : 0) | sequenceIndex, generation.power, {},
                          codes);
}

Packet makeAccessPointReport(bool first, bool last, const std::vector<AccessPoint*>& accessPoints) {
    const Packet report = accessPoints.empty() ? Packet() : encodeAccessPoints(accessPoints);
    BigEndianWriter bytes;
    // The length counts the whole packet with its own header. For two access points it is 4 + 4 +
    // 2 * 68 = 144, and for a bare answer 4.
    bytes.put(static_cast<std::uint16_t>(REPORT_HEADER + report.size()));
    for (const std::uint8_t byte : report)
        bytes.put(byte);
    return makePacket(Command::AccessPointReport, (first ? FIRST_REPORT : 0) | (last ? LAST_REPORT : 0),
                      bytes.take());
}
