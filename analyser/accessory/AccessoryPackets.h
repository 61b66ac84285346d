#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

#include <cstdint>
#include <vector>

/// Packets as an accessory sends them. Recorded packets are made with these, and simulated accessories answer
/// with them.
using Packet = std::vector<std::uint8_t>;

constexpr std::uint8_t START_BYTE = 0xAA;
constexpr unsigned REPORT_HEADER = 4; // bytes before the access points

/// What stands beside the command, in the low five bits of its byte.
enum PacketFlag : std::uint8_t {
    SEQUENCE_INDEX = 0x0F, // of measurements
    TRIGGERED = 0x10,      // of power
    FIRST_REPORT = 0x01,
    LAST_REPORT = 0x02
};

/// Start byte, command with its flags, and what follows.
Packet makePacket(AccessoryProtocolCommand command, unsigned flags, const Packet& content);

Packet makeSettingsEcho();
Packet makeDataStopEcho();
Packet makeChallengeVerdict(bool accepted);
Packet makeStatus(float batteryLevel);
Packet makeStartAcknowledgement();

/// The codes are those of one packet; missing ones are 0, surplus ones left out. Empty for a band that the
/// generation does not have.
Packet makeSpectrumPacket(const Generation& generation, AccessoryProtocolRssiDataSource source,
                          unsigned sequenceIndex, const Packet& codes);
Packet makePowerPacket(const Generation& generation, bool triggered, unsigned sequenceIndex,
                       const Packet& codes);

/// `first` answers the request, `last` ends the scan. Without access points the report is a bare answer.
Packet makeAccessPointReport(bool first, bool last, const std::vector<AccessPoint*>& accessPoints);
