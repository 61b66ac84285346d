/*
 * Takes apart the packets of an accessory and builds the requests of the host. The generation
 * fixed at construction gives the packet layouts; the discover reply then brings the calibration,
 * the abilities and the challenge that later calls work with, so it has to be processed first.
 * Reading methods begin with the same check of start, command and length, and only then use fixed
 * byte positions. Requests share one frame, which differs from that of the accessory's packets.
 */
#include "analyser/accessory/AccessoryProtocol.h"

#include "analyser/accessory/AccessPointRecords.h"
#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/AccessoryProtocolSkarvo.h"
#include "analyser/accessory/AccessoryProtocolSkarvo2.h"
#include "analyser/accessory/AccessoryProtocolSkarvo25.h"
#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"
#include "analyser/accessory/AccessoryProtocolSkarvo6E.h"
#include "analyser/accessory/AccessoryProtocolSkarvoS1G.h"
#include "analyser/accessory/DiscoverReply.h"
#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "engine/base/StringUtils.h"

#include <algorithm>

using Command = AccessoryProtocolCommand;
using Source = AccessoryProtocolRssiDataSource;

namespace {

// Holds both ways: a request is start byte, length and command, and a packet of the accessory has
// at least one byte after its command.
constexpr unsigned SHORTEST_PACKET = 3;
// Bounds how long a false length can keep the receiver waiting. Within it fit 120 access points: 8
// + 120 * 68 = 8168 bytes.
constexpr unsigned LONGEST_REPORT = 8192;
constexpr unsigned BAND_BYTE = 2;

} // namespace

// The product must be one that Generation::find knows, as its result is dereferenced. What
// setProduct fills in holds until a discover reply replaces it.
AccessoryProtocol::AccessoryProtocol(std::uint8_t productId) : _generation(*Generation::find(productId)) {
    _info.setProduct(productId);
}

// Null for a product without a class of its own, so callers have to test the result.
std::unique_ptr<AccessoryProtocol> AccessoryProtocol::create(std::uint8_t productId) {
    switch (productId) {
    case AccessoryInfo::FIRST_GENERATION:
        return std::make_unique<AccessoryProtocolSkarvo>();
    case AccessoryInfo::SECOND_GENERATION:
        return std::make_unique<AccessoryProtocolSkarvo2>();
    case AccessoryInfo::FIRST_DUAL_BAND:
        return std::make_unique<AccessoryProtocolSkarvo25>();
    case AccessoryInfo::SECOND_DUAL_BAND:
        return std::make_unique<AccessoryProtocolSkarvo25_v2>();
    case AccessoryInfo::SUB_GHZ:
        return std::make_unique<AccessoryProtocolSkarvoS1G>();
    case AccessoryInfo::TRI_BAND:
        return std::make_unique<AccessoryProtocolSkarvo6E>();
    default:
        return nullptr;
    }
}

// Looks at the first bytes only and doesn't tell whether the packet is complete. The command is in
// the upper three bits of the second byte: 0x62 gives 3. `command` may be null when only the check
// is wanted.
int AccessoryProtocol::getCommandFromPacket(const unsigned char* bytes, unsigned length, Command* command) {
    if (!bytes)
        return -3;
    if (length < SHORTEST_PACKET)
        return -2;
    if (bytes[0] != START_BYTE)
        return -1;
    if (command)
        *command = Command(bytes[1] >> 5);
    return 0;
}

// Needs no knowledge of the generation, so the number can be had before there is a protocol to
// match it.
int AccessoryProtocol::getProductIDFromDiscover(const unsigned char* bytes, unsigned length,
                                                unsigned char* productId) {
    Command command;
    if (const int error = getCommandFromPacket(bytes, length, &command))
        return error;
    if (command != Command::DiscoverReply)
        return WRONG_COMMAND;
    if (productId)
        *productId = bytes[2];
    return 0;
}

bool AccessoryProtocol::supportSSID() const {
    const auto& bands = _info.ssidCapabilityFlags;
    return std::find(bands.begin(), bands.end(), true) != bands.end();
}

// The source is ignored and the longest sequence of all bands returned: 4, 8 and 1 packets give 8
// for each source.
unsigned AccessoryProtocol::maxRssiPacketsSequenceLength(Source) const {
    return *std::max_element(_info.packetsPerSweep.begin(), _info.packetsPerSweep.end());
}

// Packets of the accessory

int AccessoryProtocol::getCompletePacket(const unsigned char* bytes, unsigned length) const {
    // There are three outcomes: the length of the packet at the front, INCOMPLETE if more bytes
    // have to come, and BAD_START if no packet begins here. A status packet of 7 bytes of which 5
    // have arrived is INCOMPLETE. Bytes beyond the packet don't matter.
    if (!bytes || length == 0)
        return INCOMPLETE;
    if (bytes[0] != START_BYTE)
        return BAD_START;
    if (length < SHORTEST_PACKET)
        return INCOMPLETE;
    const unsigned packetLength = getPacketLength(bytes, length);
    if (packetLength == 0)
        return BAD_START; // the byte stood there by chance
    return packetLength > length ? static_cast<int>(INCOMPLETE) : static_cast<int>(packetLength);
}

// Needs at least three bytes, which getCompletePacket makes sure of. The result is the length the
// packet should have, even if less has arrived, and 0 if it can't be a packet.
unsigned AccessoryProtocol::getPacketLength(const unsigned char* bytes, unsigned length) const {
    // A length byte other than the expected one gives 0, which exposes a start byte that is really
    // part of other data.
    const auto getShortLength = [bytes](unsigned expected) { return bytes[2] == expected ? expected : 0; };
    switch (Command(bytes[1] >> 5)) {
    case Command::SettingsEcho:
    case Command::DataStopEcho:
        return getShortLength(3);
    case Command::ChallengeVerdict:
        return getShortLength(4);
    case Command::Status:
        return getShortLength(7);
    case Command::DiscoverReply:
        return DiscoverReply::LENGTH;
    case Command::Power:
        return _generation.power.length;
    case Command::Spectrum: {
        // The band number comes straight from the packet, so it is compared with the size of the
        // table before it is used as an index.
        const auto source = static_cast<std::size_t>(getSource(bytes));
        return source < _generation.spectrum.size() ? _generation.spectrum[source].length : 0;
    }
    case Command::AccessPointReport: {
        // The two length bytes are not both there yet. Asking for 4 bytes makes the caller wait
        // for them.
        if (length < REPORT_HEADER)
            return REPORT_HEADER;
        // Big-endian: 0x01 and 0x2C make 300. A length below the header's own 4 bytes is refused.
        const unsigned reportLength = bytes[2] << 8 | bytes[3];
        return reportLength >= REPORT_HEADER && reportLength <= LONGEST_REPORT ? reportLength : 0;
    }
    }
    return 0;
}

Source AccessoryProtocol::getSource(const unsigned char* packet) const {
    // The first generation has one band, which its packets don't name.
    const bool isNamed = _generation.spectrum[static_cast<int>(Source::Band2p4GHz)].first != BAND_BYTE;
    return isNamed ? Source(packet[BAND_BYTE]) : Source::Band2p4GHz;
}

// A result of 0 promises that the packet is whole and of the expected kind, so callers may read
// its bytes without further tests. The error for a wrong start or command comes before INVALID,
// which covers the length.
int AccessoryProtocol::check(Command expected, const unsigned char* bytes, unsigned length) const {
    Command command;
    if (const int error = getCommandFromPacket(bytes, length, &command))
        return error;
    if (command != expected)
        return WRONG_COMMAND;
    return getCompletePacket(bytes, length) > 0 ? 0 : INVALID;
}

int AccessoryProtocol::processDiscoverPacket(const unsigned char* bytes, unsigned length,
                                             AccessoryInfo* info) {
    if (const int error = check(Command::DiscoverReply, bytes, length))
        return error;
    // A reply from another product is refused, because the generation chosen at construction would
    // give wrong packet lengths for it. Until this test is passed, neither _info nor the caller's
    // copy is changed.
    const std::optional<DiscoverReply> reply = DiscoverReply::decode(bytes);
    if (!reply || reply->info.productId != _generation.traits.productId)
        return INVALID;
    _info = *info = reply->info;
    // Kept for createChallengeResponsePacket, which works out the answer from it.
    _challenge = reply->challenge;
    return 0;
}

int AccessoryProtocol::processSettingsPacket(const unsigned char* bytes, unsigned length) const {
    return check(Command::SettingsEcho, bytes, length);
}

int AccessoryProtocol::processPowerDataPacket(const unsigned char* bytes, unsigned length, float* values,
                                              unsigned capacity, unsigned* count,
                                              unsigned char* sequenceIndex, bool* triggered) const {
    // On an error the output parameters stay as they were.
    if (const int error = check(Command::Power, bytes, length))
        return error;
    const unsigned char* codes = bytes + _generation.power.first;
    *count = std::min(_generation.power.count, capacity);
    *sequenceIndex = bytes[1] & SEQUENCE_INDEX;
    *triggered = bytes[1] & TRIGGERED;
    // `values` needs room for `capacity` numbers; codes beyond that are left out, and `count` says
    // how many were written.
    std::transform(codes, codes + *count, values, [calibration = _info.powerCalibration](unsigned char code) {
        return calibration.getLevel(code);
    });
    return 0;
}

int AccessoryProtocol::processSpectrumRssiDataPacket(const unsigned char* bytes, unsigned length,
                                                     float* values, unsigned capacity, unsigned* count,
                                                     Source* source, unsigned char* sequenceIndex) const {
    if (const int error = check(Command::Spectrum, bytes, length))
        return error;
    *source = getSource(bytes);
    // The index is in range: check has found a length for this packet, and getPacketLength gives
    // none for a band outside the table.
    const Generation::DataPacket& packet = _generation.spectrum[static_cast<std::size_t>(*source)];
    const AccessoryInfo::BandIndex band = getBand(*source).index;
    const unsigned char* codes = bytes + packet.first;
    *count = std::min(packet.count, capacity);
    *sequenceIndex = bytes[1] & SEQUENCE_INDEX;
    // Levels below the lowest one of the band are raised to it: with a lowest level of -110, a
    // calibrated -120 is returned as -110.
    std::transform(codes, codes + *count, values,
                   [calibration = _info.bandCalibration[band], lowest = _info.bandMinLevel[band]](
                       unsigned char code) { return std::max(calibration.getLevel(code), lowest); });
    return 0;
}

// The caller owns the list and the access points in it. The list is null after a bare answer or an
// unreadable report; in both cases `first` and `last` are set nevertheless.
int AccessoryProtocol::processSSIDDataPacket(const unsigned char* bytes, unsigned length, bool* first,
                                             bool* last, std::vector<AccessPoint*>** list) const {
    if (const int error = check(Command::AccessPointReport, bytes, length))
        return error;
    *first = bytes[1] & FIRST_REPORT;
    *last = bytes[1] & LAST_REPORT;
    *list = nullptr;
    // Taken from the packet and not from `length`, since the buffer may hold more bytes after it.
    const auto packetLength = static_cast<unsigned>(getCompletePacket(bytes, length));
    if (packetLength == REPORT_HEADER)
        return 0;
    auto accessPoints = std::make_unique<std::vector<AccessPoint*>>();
    // A failed decoding appends nothing, so dropping the vector here loses no access points.
    if (!decodeAccessPoints(bytes + REPORT_HEADER, packetLength - REPORT_HEADER, accessPoints.get()))
        return INVALID;
    *list = accessPoints.release();
    return 0;
}

int AccessoryProtocol::processDataStopPacket(const unsigned char* bytes, unsigned length) const {
    return check(Command::DataStopEcho, bytes, length);
}

int AccessoryProtocol::processChallengeResponsePacket(const unsigned char* bytes, unsigned length,
                                                      bool* accepted) const {
    // The verdict is the one byte after the length, and anything but 1 counts as a refusal.
    if (const int error = check(Command::ChallengeVerdict, bytes, length))
        return error;
    *accepted = bytes[3] == 1;
    return 0;
}

int AccessoryProtocol::processStatusPacket(const unsigned char* bytes, unsigned length,
                                           AccessoryStatus* status) const {
    if (const int error = check(Command::Status, bytes, length))
        return error;
    // check has made sure of 7 bytes, so the four of the float after the 3 of the header are
    // there.
    BigEndianReader(bytes + 3, sizeof(float)).get(status->batteryLevel);
    return 0;
}

// Spreads the packets of a sweep over it, each taking every indexCount-th place from its own index
// on. Six values a b c d e f with the indices 1, 0 become d a e b f c: the first packet fills
// places 1, 3 and 5, the second 0, 2 and 4.
void AccessoryProtocol::reorderData(float* values, unsigned count, const unsigned char* indices,
                                    unsigned char indexCount) {
    const unsigned char* end = indices + indexCount;
    // A single packet needs no reordering, and an index out of range leaves all values as they
    // are, since it would write outside its share.
    if (indexCount < 2 || std::any_of(indices, end, [=](unsigned char index) { return index >= indexCount; }))
        return;
    // A copy is needed because places are overwritten before their old values have been moved.
    const std::vector<float> received(values, values + count);
    // Rounded down: of 7 values in 2 packets, the last stays where it is. The indices should
    // differ, or one packet overwrites another.
    const unsigned share = count / indexCount;
    for (unsigned packet = 0; packet < indexCount; ++packet) {
        for (unsigned i = 0; i < share; ++i)
            values[indices[packet] + i * indexCount] = received[packet * share + i];
    }
}

// Requests of the host

int AccessoryProtocol::createRequest(unsigned char* buffer, unsigned size, Command command,
                                     const std::vector<std::uint8_t>& content) {
    // The second byte is the whole length and the third the command alone, unlike in the
    // accessory's packets. If the buffer is missing or too small, or the request too long, the
    // result is -1 and nothing is written; otherwise it is the length, 3 for a request without
    // content.
    const std::size_t length = SHORTEST_PACKET + content.size();
    if (!buffer || size < length || length > LONGEST_REQUEST)
        return -1;
    buffer[0] = START_BYTE;
    buffer[1] = static_cast<unsigned char>(length);
    buffer[2] = static_cast<unsigned char>(command);
    std::copy(content.begin(), content.end(), buffer + SHORTEST_PACKET);
    return static_cast<int>(length);
}

int AccessoryProtocol::createDiscoverPacket(unsigned char* buffer, unsigned size) {
    return createRequest(buffer, size, Command::DiscoverReply);
}

int AccessoryProtocol::createSettingsPacket(unsigned char* buffer, unsigned size, AppState* state) const {
    const CommonSettings& common = state->commonSettings;
    const SpectrumSettings& spectrum = state->spectrumSettings;
    const PowerSettings& power = state->powerSettings;
    // The fields have no tags, so their order and widths are the format. Each one is written for
    // every generation to keep those after it in place.
    BigEndianWriter bytes;

    // What a generation lacks stays 0.
    bytes.put(common.spectrumMode.get());
    bytes.put(static_cast<std::uint8_t>(getBand(spectrum.frequencyBand).source));
    bytes.put(spectrum.sub1GHzBand.get());
    bytes.put(_info.hasInternalAttenuator ? common.internalAttenuation.get()
                                          : CommonSettings::ATTENUATION_0DB);
    const ChannelZoom zoom = state->getChannelZoom();
    // Both limits are sent as 0 unless the accessory can zoom and a zoom is active.
    const bool isZoomed = _info.supportsRssiZoom && zoom.channelZoomActive;
    bytes.put(isZoomed ? zoom.lowMHz : 0.0f);
    bytes.put(isZoomed ? zoom.highMHz : 0.0f);
    // The index of the time scale is limited to those the accessory has: with 5 scales, 7 is sent
    // as 4. The trigger level is sent as it arrives at the accessory: -10 behind an attenuation of
    // 20 becomes -30.
    if (_info.supportPower) {
        const auto lastScale = static_cast<std::int32_t>(_info.powerTimeScales.size()) - 1;
        bytes.put(static_cast<std::uint8_t>(std::clamp(power.timeScaleIndex.get(), 0, lastScale)));
        bytes.put(power.autoMode.get());
        bytes.put(power.analogTriggerMode.get());
        bytes.put(power.analogTriggerRising.get());
        bytes.put(power.digitalTriggerType.get());
        bytes.put(power.digitalSourceA.get());
        bytes.put(power.digitalSourceASlopeRising.get());
        bytes.put(power.digitalSourceB.get());
        bytes.put(power.digitalSourceBSlopeRising.get());
        // The accessory knows nothing of what weakens the signal before it.
        bytes.put(power.analogTriggerLevel - state->getAttenuation());
        bytes.put(power.triggerDelay.get());
        bytes.put(power.triggerHoldoff.get());
    } else {
        // As many bytes as the power fields above take, so the request is equally long without
        // them. A field added there changes this number too.
        bytes.putZeros(21);
    }
    return createRequest(buffer, size, Command::SettingsEcho, bytes.take());
}

int AccessoryProtocol::createPowerDataPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::Power);
}

int AccessoryProtocol::createSpectrumRssiDataPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::Spectrum);
}

int AccessoryProtocol::createSSIDDataPacket(unsigned char* buffer, unsigned size,
                                            AccessoryProtocolSSIDDataSource source,
                                            const std::vector<unsigned char>& channels) const {
    // The number of channels goes before them: channels 1, 6 and 11 make a content of 5 bytes and
    // a request of 8.
    std::vector<std::uint8_t> content = {static_cast<std::uint8_t>(source),
                                         static_cast<std::uint8_t>(channels.size())};
    content.insert(content.end(), channels.begin(), channels.end());
    return createRequest(buffer, size, Command::AccessPointReport, content);
}

int AccessoryProtocol::createDataStopPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::DataStopEcho);
}

int AccessoryProtocol::createChallengeResponsePacket(unsigned char* buffer, unsigned size) const {
    // Uses the challenge of the last accepted discover reply, so that reply has to be processed
    // before.
    const ChallengeAnswer answer = answerChallenge(_challenge);
    return createRequest(buffer, size, Command::ChallengeVerdict, {answer.begin(), answer.end()});
}

int AccessoryProtocol::createStatusPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::Status);
}

// Version numbers and silicon ID are those of the last accepted discover reply; the model name
// comes from the generation and is known from the start.
std::string AccessoryProtocol::getDeviceInfoString() const {
    return AppState::string_format("Model: %s\nHardware Version: %d\nFPGA Version: %d\nSilicon ID: %s",
                                   _generation.name, _info.version, _info.fpgaVersion,
                                   engine::StringUtils::getValidUTF8(_info.siliconId.data()));
}
