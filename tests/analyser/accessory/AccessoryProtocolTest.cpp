#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/AccessoryProtocolSkarvo25_v2.h"
#include "analyser/accessory/DiscoverReply.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/state/AppState.h"
#include "analyser/state/Bytes.h"
#include "tests/support/SimulatedAccessory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

namespace {

using testing::ElementsAre;
using Source = AccessoryProtocolRssiDataSource;

/// What a builder of the protocol writes; empty when it refuses.
template <class Protocol, class Builder, class... Arguments>
Packet build(const Protocol& protocol, Builder builder, const Arguments&... arguments) {
    Packet packet(protocol.getMaxSSIDPacketSize());
    packet.resize(std::max(std::invoke(builder, protocol, packet.data(), packet.size(), arguments...), 0));
    return packet;
}

TEST(AccessoryProtocol, TellsCommands) {
    struct Case {
        Packet packet;
        int error, productError;
    };
    const Case cases[] = {
        {{0xAA, 0x60, 7}, 0, 0}, {{0xAA, 0xA0, 7}, 0, -4}, {{0xAB, 0x60, 7}, -1, -1}, {{0xAA, 0x60}, -2, -2}};
    for (const auto& [packet, error, productError] : cases) {
        AccessoryProtocolCommand command{};
        unsigned char product = 0;
        EXPECT_EQ(AccessoryProtocol::getCommandFromPacket(packet.data(), packet.size(), &command), error);
        EXPECT_EQ(AccessoryProtocol::getProductIDFromDiscover(packet.data(), packet.size(), &product),
                  productError);
        EXPECT_EQ(product, productError == 0 ? 7 : 0);
    }
    EXPECT_EQ(AccessoryProtocol::getCommandFromPacket(nullptr, 3, nullptr), -3);
    EXPECT_FALSE(AccessoryProtocol::create(9));
}

TEST(AccessoryProtocol, WritesRequests) {
    unsigned char discover[3];
    EXPECT_EQ(AccessoryProtocol::createDiscoverPacket(discover, 2), -1);
    EXPECT_EQ(AccessoryProtocol::createDiscoverPacket(nullptr, 3), -1);
    ASSERT_EQ(AccessoryProtocol::createDiscoverPacket(discover, 3), 3);
    EXPECT_THAT(discover, ElementsAre(0xAA, 3, 3));

    const auto given = AccessoryProtocolSSIDDataSource::GivenChannels;
    const auto first = AccessoryProtocol::create(7);
    EXPECT_THAT(build(*first, &AccessoryProtocol::createDataStopPacket), ElementsAre(0xAA, 3, 6));
    EXPECT_THAT(build(*first, &AccessoryProtocol::createSSIDDataPacket, given, Packet{36, 40}),
                ElementsAre(0xAA, 7, 7, 3, 2, 36, 40));
    EXPECT_TRUE(build(*first, &AccessoryProtocol::createSSIDDataPacket, given, Packet(251)).empty());

    using Second = AccessoryProtocolSkarvo25_v2;
    const Second second;
    EXPECT_THAT(build(second, &Second::createDataStopSSIDPacket), ElementsAre(0xAA, 4, 6, 2));
    EXPECT_THAT(build(second, &Second::createDataStopRSSIPacket), ElementsAre(0xAA, 4, 6, 1));
    EXPECT_EQ(build(second, &Second::createSSIDStopPacket).size(), 244u);
    EXPECT_EQ(build(second, &Second::createSSIDDataPacket, given, Packet{36}).size(), 244u);
}

TEST(AccessoryProtocol, SendsTheTriggerAsTheAccessoryMeasuresIt) {
    AppState& state = *AppState::sharedInstance();
    state.reset();
    state.commonSettings.externalAttenuation = 10.0f;
    state.powerSettings.analogTriggerLevel = -20.0f;
    state.powerSettings.timeScaleIndex = 99;
    const auto protocol = AccessoryProtocol::create(6);
    const Packet packet = build(*protocol, &AccessoryProtocol::createSettingsPacket, &state);
    state.reset();

    ASSERT_EQ(packet.size(), 36u);
    EXPECT_EQ(packet[15], 17); // the last of the time scales
    float level = 0;
    BigEndianReader(packet.data() + 24, 4).get(level);
    EXPECT_EQ(level, -30.0f);
}

class AccessoryProtocolOf : public testing::TestWithParam<int> {
protected:
    void SetUp() override {
        const Packet packet = DiscoverReply{.info = accessory.info}.encode();
        ASSERT_EQ(protocol->processDiscoverPacket(packet.data(), packet.size(), &info), 0);
    }

    /// Whether the packet is cut out whole, and not before its last byte is there.
    void expectWhole(const Packet& packet) {
        const int length = static_cast<int>(packet.size());
        ASSERT_GT(length, 0);
        EXPECT_EQ(protocol->getCompletePacket(packet.data(), packet.size()), length);
        EXPECT_EQ(protocol->getCompletePacket(packet.data(), packet.size() - 1), -1);
    }

    const SimulatedAccessory accessory{static_cast<std::uint8_t>(GetParam())};
    const std::unique_ptr<AccessoryProtocol> protocol = AccessoryProtocol::create(accessory.info.productId);
    AccessoryInfo info;
};
INSTANTIATE_TEST_SUITE_P(Product, AccessoryProtocolOf, testing::Values(2, 6, 7, 10, 11, 12),
                         testing::PrintToStringParamName());

TEST_P(AccessoryProtocolOf, ReadsDiscoverReplies) {
    EXPECT_EQ(info.productId, GetParam());
    EXPECT_EQ(info.supports900MHz, GetParam() == 11);
    EXPECT_EQ(info.attenuatorTable.size(), GetParam() == 2 ? 8u : 0u);
    EXPECT_EQ(info.powerMaxLevel == 3.75f, info.supportPower);
    EXPECT_EQ(info.bandMinLevel[AccessoryInfo::INDEX_5GHZ] == -100.0f, info.supports5GHz);
    EXPECT_THAT(protocol->getDeviceInfoString(), testing::HasSubstr("SKARVO"));

    // One without its calibration would make every level nonsense.
    DiscoverReply reply{.info = accessory.info};
    reply.info.bandCalibration = {};
    const Packet packet = reply.encode();
    EXPECT_NE(protocol->processDiscoverPacket(packet.data(), packet.size(), &info), 0);
    EXPECT_EQ(info.productId, GetParam());
}

TEST_P(AccessoryProtocolOf, ReadsSweepsOfEveryBand) {
    const std::tuple<bool, Source, AccessoryInfo::BandIndex> bands[] = {
        {info.supportsSub1GHz, Source::Sub1GHz, AccessoryInfo::INDEX_SUB1GHZ},
        {info.supports2p4GHz, Source::Band2p4GHz, AccessoryInfo::INDEX_2P4GHZ},
        {info.supports5GHz, Source::Band5GHz, AccessoryInfo::INDEX_5GHZ},
        {info.supports6E, Source::Band6GHz, AccessoryInfo::INDEX_6GHZ}};
    for (const auto& [supported, source, band] : bands) {
        if (!supported)
            continue;
        const unsigned packets = protocol->maxRssiPacketsSequenceLength(source);
        std::vector<float> sweep(info.binsPerSweep[band]);
        EXPECT_LE(sweep.size(), getBand(source).mostBins);
        Packet indices;
        for (unsigned index = 0; index < packets; ++index) {
            Packet codes;
            for (unsigned bin = index; bin < sweep.size(); bin += packets)
                codes.push_back(static_cast<std::uint8_t>(bin));
            const Packet packet = makeSpectrumPacket(protocol->getGeneration(), source, index, codes);
            expectWhole(packet);

            unsigned count = 0;
            Source heard{};
            indices.push_back(255);
            EXPECT_EQ(protocol->processSpectrumRssiDataPacket(packet.data(), packet.size(),
                                                              &sweep[index * codes.size()], codes.size(),
                                                              &count, &heard, &indices.back()),
                      0);
            EXPECT_EQ(count, codes.size());
            EXPECT_EQ(heard, source);
        }
        protocol->reorderData(sweep.data(), sweep.size(), indices.data(), indices.size());
        for (unsigned bin = 0; bin < sweep.size(); ++bin)
            ASSERT_EQ(sweep[bin], std::max(bin % 256 * 0.5f - 110.0f, -100.0f)) << bin;
    }
}

TEST_P(AccessoryProtocolOf, ReadsPower) {
    const Packet packet = makePowerPacket(protocol->getGeneration(), true, 0, {40, 80});
    ASSERT_EQ(packet.empty(), !info.supportPower);
    if (packet.empty())
        return;
    expectWhole(packet);
    std::vector<float> samples(1000);
    unsigned count = 0;
    unsigned char index = 255;
    bool triggered = false;
    EXPECT_EQ(protocol->processPowerDataPacket(packet.data(), packet.size(), samples.data(), samples.size(),
                                               &count, &index, &triggered),
              0);
    EXPECT_EQ(count * protocol->maxPowerPacketsSequenceLength(), info.powerPointsPerSweep);
    EXPECT_EQ(index, 0);
    EXPECT_TRUE(triggered);
    EXPECT_EQ(samples[0], -50.0f);
    EXPECT_EQ(samples[1], -40.0f);
}

TEST_P(AccessoryProtocolOf, ReadsAccessPoints) {
    bool first = false, last = false;
    std::vector<AccessPoint*>* list = nullptr;
    Packet packet = makeAccessPointReport(true, false, {});
    expectWhole(packet);
    EXPECT_EQ(protocol->processSSIDDataPacket(packet.data(), packet.size(), &first, &last, &list), 0);
    EXPECT_TRUE(first && !last && !list);

    AccessPoint accessPoint;
    accessPoint.channel = 11;
    packet = makeAccessPointReport(false, true, {&accessPoint});
    expectWhole(packet);
    ASSERT_EQ(protocol->processSSIDDataPacket(packet.data(), packet.size(), &first, &last, &list), 0);
    EXPECT_TRUE(!first && last);
    ASSERT_EQ(list->size(), 1u);
    EXPECT_EQ(list->front()->channel, 11);
    delete list->front();
    delete list;

    packet[7] = 2; // more access points than the packet has room for
    EXPECT_NE(protocol->processSSIDDataPacket(packet.data(), packet.size(), &first, &last, &list), 0);
    EXPECT_EQ(list, nullptr);
}

TEST_P(AccessoryProtocolOf, PassesOverWhatCannotBeAPacket) {
    const Packet cases[] = {{0x55, 0x40, 3},        // another start
                            {0xAA, 0x40, 9},        // another length than it has
                            {0xAA, 0xE0, 0xFF, 0}}; // longer than any report
    for (const Packet& packet : cases)
        EXPECT_EQ(protocol->getCompletePacket(packet.data(), packet.size()), -3);
    EXPECT_EQ(protocol->getCompletePacket(cases[0].data(), 0), -1);
}

TEST(AccessoryProtocol, LeavesValuesThatItCannotOrder) {
    float values[] = {0, 1, 2, 3, 4, 5};
    const unsigned char indices[] = {0, 7, 1};
    AccessoryProtocol::reorderData(values, 6, indices, 2);
    EXPECT_THAT(values, ElementsAre(0, 1, 2, 3, 4, 5));
    const unsigned char swapped[] = {2, 0, 1};
    AccessoryProtocol::reorderData(values, 6, swapped, 3);
    EXPECT_THAT(values, ElementsAre(2, 4, 0, 3, 5, 1));
}

} // namespace
