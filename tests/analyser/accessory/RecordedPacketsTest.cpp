#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/state/AccessPoint.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>

namespace {

namespace fs = std::filesystem;

Packet readFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Whoever plays the files cuts them into pieces of a fixed size, so nothing may stand between the packets.
TEST(RecordedPackets, AreWholePacketsOfTheirAccessory) {
    std::size_t files = 0;
    for (const fs::directory_entry& discover : fs::recursive_directory_iterator("resources/packets")) {
        const std::string name = discover.path().filename();
        if (!name.ends_with("discover.bin"))
            continue;
        const Packet reply = readFile(discover);
        std::uint8_t product = 0;
        ASSERT_EQ(AccessoryProtocol::getProductIDFromDiscover(reply.data(), reply.size(), &product), 0);
        const auto protocol = AccessoryProtocol::create(product);
        AccessoryInfo info;
        ASSERT_EQ(protocol->processDiscoverPacket(reply.data(), reply.size(), &info), 0) << discover.path();

        for (const fs::directory_entry& entry : fs::directory_iterator(discover.path().parent_path())) {
            SCOPED_TRACE(entry.path());
            const Packet file = readFile(entry);
            std::set<int> lengths;
            std::size_t position = 0;
            while (position < file.size()) {
                const int length = protocol->getCompletePacket(&file[position], file.size() - position);
                ASSERT_GT(length, 0) << position;
                lengths.insert(length);
                position += static_cast<std::size_t>(length);
            }
            EXPECT_GT(position, 0u);
            EXPECT_TRUE(lengths.size() == 1 || entry.path().string().ends_with("ssid.bin"));
            ++files;
        }
    }
    EXPECT_EQ(files, 57u);
}

TEST(RecordedPackets, HoldAccessPointsInPlausiblePlaces) {
    const Packet file = readFile("resources/packets/Skarvo6E/Skarvo6E_ssid.bin");
    const auto protocol = AccessoryProtocol::create(12);
    bool first = true, last = true;
    std::vector<AccessPoint*>* list = nullptr;
    ASSERT_EQ(protocol->processSSIDDataPacket(file.data(), file.size(), &first, &last, &list), 0);
    EXPECT_FALSE(first || last); // either would restart the demo's stream
    ASSERT_TRUE(list);
    EXPECT_GT(list->size(), 20u);
    for (const AccessPoint* accessPoint : *list) {
        float low = 0, high = 0;
        EXPECT_TRUE(accessPoint->getAccessPointFrequencyBoundary(&low, &high)) << accessPoint->getSSID();
        delete accessPoint;
    }
    delete list;
}

} // namespace
