#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

struct AccessPoint;

/// A report of access points, the same in packets and recordings: version 1, their count, and 68 bytes for
/// each, everything big-endian. What follows the 65535th is left out.
std::vector<std::uint8_t> encodeAccessPoints(const std::vector<AccessPoint*>& accessPoints);

/// Appends a new record for each access point of a band that exists; the caller then owns them. False, and
/// nothing appended, for another version or a report shorter than its count asks.
bool decodeAccessPoints(const std::uint8_t* bytes, std::size_t length, std::vector<AccessPoint*>* list);
