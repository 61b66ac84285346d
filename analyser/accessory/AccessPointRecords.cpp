/*
 * Turns access points into the bytes of a report and back. Encoding writes a version and a count,
 * then the fields of each record in a fixed order; decoding checks this header and the length
 * before it reads a record. Numbers that the enumerations don't know are replaced on reading, and
 * a record is dropped only for its band.
 */
#include "analyser/accessory/AccessPointRecords.h"

#include "analyser/state/AccessPoint.h"
#include "analyser/state/Bytes.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <memory>

namespace {

constexpr std::uint16_t VERSION = 1;
// Must equal the bytes that encode writes and decode reads for one access point, since the length
// check in decodeAccessPoints relies on it.
constexpr std::size_t RECORD_SIZE = 68;
// Lies outside WIDTHS, so decode turns it back into the unknown width.
constexpr std::uint8_t UNKNOWN = 255;

// The position in this table is the number stored in a record, for example 2 for Width40.
// Reordering it would change the meaning of stored reports.
constexpr AccessPointBandWidth WIDTHS[] = {AccessPointBandWidth::Width10, AccessPointBandWidth::Width20,
                                           AccessPointBandWidth::Width40, AccessPointBandWidth::Width80,
                                           AccessPointBandWidth::Width160};

std::uint8_t encodeWidth(AccessPointBandWidth width) {
    const auto found = std::find(std::begin(WIDTHS), std::end(WIDTHS), width);
    return found == std::end(WIDTHS) ? UNKNOWN : static_cast<std::uint8_t>(found - WIDTHS);
}

// Expects enumerators numbered from 0 to `last` without gaps. If `last` is 2, then 2 is kept and 3
// becomes `otherwise`.
template <class T>
T toKnown(std::uint8_t number, T last, T otherwise) {
    return number > static_cast<int>(last) ? otherwise : T(number);
}

void encode(BigEndianWriter& bytes, const AccessPoint& accessPoint) {
    for (const std::uint8_t byte : accessPoint.bssid)
        bytes.put(byte);
    bytes.put(static_cast<std::uint8_t>(accessPoint.networkType));
    bytes.put(accessPoint.ssidLength);
    for (const std::uint8_t byte : accessPoint.ssid)
        bytes.put(byte);
    bytes.put(static_cast<std::uint8_t>(accessPoint.band));
    bytes.put(accessPoint.phyFlags);
    bytes.put(encodeWidth(accessPoint.bandwidth));
    bytes.put(static_cast<std::uint8_t>(accessPoint.sideband));
    bytes.put(static_cast<std::uint8_t>(accessPoint.security));
    bytes.put(static_cast<std::uint8_t>(accessPoint.cipher));
    bytes.put(accessPoint.channel);
    bytes.put(accessPoint.spareChannel);
    bytes.put(accessPoint.channelSegment1);
    bytes.put(accessPoint.channelSegment2);
    bytes.put(accessPoint.maxDataRate);
    bytes.put(accessPoint.rssi);
}

/// False for an access point of a band that does not exist.
bool decode(BigEndianReader& bytes, AccessPoint& accessPoint) {
    const auto getByte = [&bytes] {
        std::uint8_t byte = 0;
        bytes.get(byte);
        return byte;
    };
    std::generate(accessPoint.bssid.begin(), accessPoint.bssid.end(), getByte);
    accessPoint.networkType = toKnown(getByte(), AccessPointType::Unknown, AccessPointType::Unknown);
    // Limited to the size of the array, so that the length never points past the name. The whole
    // array is read in any case, which keeps the next field in place.
    accessPoint.ssidLength = std::min<std::uint8_t>(getByte(), accessPoint.ssid.size());
    std::generate(accessPoint.ssid.begin(), accessPoint.ssid.end(), getByte);
    // Kept as a raw number because toKnown turns an unknown band into a valid one; the result at
    // the end needs the number as it was sent.
    const std::uint8_t band = getByte();
    accessPoint.band = toKnown(band, AccessPointBand::Band6GHz, AccessPointBand::Band2p4GHz);
    accessPoint.phyFlags = getByte();
    const std::uint8_t width = getByte();
    accessPoint.bandwidth = width < std::size(WIDTHS) ? WIDTHS[width] : AccessPointBandWidth::Unknown;
    accessPoint.sideband = toKnown(getByte(), AccessPointSideband::Upper, AccessPointSideband::None);
    accessPoint.security = toKnown(getByte(), AccessPointSecurity::Wpa2, AccessPointSecurity::Unknown);
    accessPoint.cipher = toKnown(getByte(), AccessPointCipher::Mixed, AccessPointCipher::Unknown);
    bytes.get(accessPoint.channel);
    bytes.get(accessPoint.spareChannel);
    bytes.get(accessPoint.channelSegment1);
    bytes.get(accessPoint.channelSegment2);
    bytes.get(accessPoint.maxDataRate);
    bytes.get(accessPoint.rssi);
    // Infinities become NAN as well, which leaves one value to test for.
    if (!std::isfinite(accessPoint.rssi))
        accessPoint.rssi = NAN;
    // Decided after the last field is read, so the reader stands at the next record even when this
    // one is dropped.
    return band <= static_cast<int>(AccessPointBand::Band6GHz);
}

} // namespace

// The pointers must not be null. Of 70000 access points the first 65535 are written, and the count
// says the same.
std::vector<std::uint8_t> encodeAccessPoints(const std::vector<AccessPoint*>& accessPoints) {
    const auto count = static_cast<std::uint16_t>(std::min<std::size_t>(accessPoints.size(), UINT16_MAX));
    BigEndianWriter bytes;
    bytes.put(VERSION);
    bytes.put(count);
    for (std::size_t i = 0; i < count; ++i)
        encode(bytes, *accessPoints[i]);
    return bytes.take();
}

bool decodeAccessPoints(const std::uint8_t* bytes, std::size_t length, std::vector<AccessPoint*>* list) {
    BigEndianReader reader(bytes, length);
    // A count of 3 asks for 204 bytes after the header; more are accepted and ignored. The check
    // comes before the first append, so a failure leaves the list as it was.
    std::uint16_t version = 0, count = 0;
    if (!reader.get(version) || !reader.get(count) || version != VERSION ||
        reader.getBytesLeft() < count * RECORD_SIZE)
        return false;
    for (std::size_t i = 0; i < count; ++i) {
        auto accessPoint = std::make_unique<AccessPoint>();
        if (decode(reader, *accessPoint))
            list->push_back(accessPoint.release());
    }
    return true;
}
