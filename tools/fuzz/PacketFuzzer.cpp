// Feeds damaged streams to the parsers of one accessory generation, which the variable PRODUCT names. With
// packets of that generation to start from in the folder "corpus":
//
//   PRODUCT=12 build/fuzz/PacketFuzzer -max_total_time=600 -max_len=9000 corpus

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/state/AccessPoint.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstdlib>

namespace {

using Command = AccessoryProtocolCommand;

// Unlike assert, this also works in builds with NDEBUG. The fuzzer reports the abort as a crash.
void require(bool condition) {
    if (!condition)
        std::abort();
}

/// In memory of its own, so that a step beyond the packet is noticed.
void process(AccessoryProtocol& protocol, const Packet& packet) {
    const unsigned char* bytes = packet.data();
    const auto length = static_cast<unsigned>(packet.size());
    std::vector<float> values(700);
    const auto capacity = static_cast<unsigned>(values.size());
    // Starts at 0, so that reordering and the check at the end also work when a parser refuses the
    // packet and sets nothing.
    unsigned count = 0;
    unsigned char index = 255;
    // The command is in the top three bits of the second byte, so a packet needs at least two
    // bytes. A byte of 0x60 gives command 3.
    switch (Command(packet[1] >> 5)) {
    case Command::DiscoverReply: {
        AccessoryInfo info;
        protocol.processDiscoverPacket(bytes, length, &info);
        break;
    }
    case Command::Power: {
        bool triggered = false;
        protocol.processPowerDataPacket(bytes, length, values.data(), capacity, &count, &index, &triggered);
        break;
    }
    case Command::Spectrum: {
        AccessoryProtocolRssiDataSource source{};
        protocol.processSpectrumRssiDataPacket(bytes, length, values.data(), capacity, &count, &source,
                                               &index);
        // The order comes partly from the packet, so reorderData() also meets repeated indices
        // such as 0, 0, 0.
        const unsigned char indices[] = {index, static_cast<unsigned char>(packet.back() % 4), 0};
        AccessoryProtocol::reorderData(values.data(), count, indices, 3);
        break;
    }
    case Command::AccessPointReport: {
        bool first = false, last = false;
        std::vector<AccessPoint*>* list = nullptr;
        // Past this point the access points and the list belong to this function, which deletes
        // both.
        if (protocol.processSSIDDataPacket(bytes, length, &first, &last, &list) != 0 || !list)
            break;
        for (const AccessPoint* accessPoint : *list) {
            float low = 0, high = 0;
            // The limits have to be in order only where the access point reports that it has them.
            require(!accessPoint->getAccessPointFrequencyBoundary(&low, &high) || low < high);
            // The 802.11 standard allows an SSID no more than 32 bytes.
            require(accessPoint->getSSID().size() <= 32);
            delete accessPoint;
        }
        delete list;
        break;
    }
    case Command::Status: {
        AccessoryStatus status;
        protocol.processStatusPacket(bytes, length, &status);
        break;
    }
    case Command::ChallengeVerdict: {
        bool accepted = false;
        protocol.processChallengeResponsePacket(bytes, length, &accepted);
        break;
    }
    default:
        break;
    }
    require(count <= capacity);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const char* product = std::getenv("PRODUCT");
    // A new protocol for each input keeps state from carrying over, so that a crash can be
    // repeated from its input alone.
    const auto protocol =
        AccessoryProtocol::create(static_cast<std::uint8_t>(product ? std::atoi(product) : 0));
    require(protocol != nullptr);
    const std::uint8_t* const end = data + size;
    while (data < end) {
        const int length = protocol->getCompletePacket(data, static_cast<unsigned>(end - data));
        require(length <= end - data);
        if (length > 0)
            process(*protocol, {data, data + length});
        // Where no complete packet starts, the search goes on one byte further, which also makes
        // sure that the loop ends. Lengths of 0, 0 and 4 lead to steps of 1, 1 and 4.
        data += std::max(length, 1);
    }
    return 0;
}
