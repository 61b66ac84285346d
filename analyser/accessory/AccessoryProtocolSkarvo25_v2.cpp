#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"

#include <algorithm>

using Command = AccessoryProtocolCommand;

namespace {

enum AccessPointCommand : std::uint8_t { SCAN, CAPTURE, STREAM, STOP };
enum DataStop : std::uint8_t { STOP_SPECTRUM = 1, STOP_ACCESS_POINTS = 2, STOP_ALL = 3 };

constexpr std::size_t FRAME_CONTENT = 241;
constexpr std::size_t FRAME_HEADER = 3;

std::vector<std::uint8_t> makeFrame(AccessPointCommand command, AccessoryProtocolSSIDDataSource source,
                                    const std::vector<unsigned char>& channels) {
    std::vector<std::uint8_t> content(FRAME_CONTENT);
    content[0] = command;
    content[1] = static_cast<std::uint8_t>(source);
    content[2] = static_cast<std::uint8_t>(channels.size());
    std::copy(channels.begin(), channels.end(), content.begin() + FRAME_HEADER);
    return content;
}

std::vector<std::uint8_t> makeFrame(AccessPointCommand command) {
    return makeFrame(command, AccessoryProtocolSSIDDataSource::BothBands, {});
}

} // namespace

int AccessoryProtocolSkarvo25_v2::createSSIDDataPacket(unsigned char* buffer, unsigned size,
                                                       AccessoryProtocolSSIDDataSource source,
                                                       const std::vector<unsigned char>& channels) const {
    if (channels.size() > FRAME_CONTENT - FRAME_HEADER)
        return -1;
    return createRequest(buffer, size, Command::AccessPointReport, makeFrame(SCAN, source, channels));
}

int AccessoryProtocolSkarvo25_v2::createSSIDCapturePacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::AccessPointReport, makeFrame(CAPTURE));
}

int AccessoryProtocolSkarvo25_v2::createSSIDStreamingPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::AccessPointReport, makeFrame(STREAM));
}

int AccessoryProtocolSkarvo25_v2::createSSIDStopPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::AccessPointReport, makeFrame(STOP));
}

int AccessoryProtocolSkarvo25_v2::createDataStopPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::DataStopEcho, {STOP_ALL});
}

int AccessoryProtocolSkarvo25_v2::createDataStopSSIDPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::DataStopEcho, {STOP_ACCESS_POINTS});
}

int AccessoryProtocolSkarvo25_v2::createDataStopRSSIPacket(unsigned char* buffer, unsigned size) const {
    return createRequest(buffer, size, Command::DataStopEcho, {STOP_SPECTRUM});
}

std::string AccessoryProtocolSkarvo25_v2::getDeviceInfoString() const {
    return AccessoryProtocol::getDeviceInfoString() + (_isHalvornHardware ? "\nMade for Halvorn" : "");
}
