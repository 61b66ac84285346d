/*
 * Feeds raw bytes to the packet intake and checks what becomes of them: stages of the connection,
 * settings in the shared state and recorded events in the database. No accessory is led here, so
 * the fixture moves the stages by hand to where a packet is expected; the same packet may count in
 * one stage and be ignored in another. The packets are built for the generation found by
 * discovery, which therefore has to come first. The power tests use the same fixture with spectrum
 * mode switched off.
 */
#include "analyser/acquisition/PacketIntake.h"

#include "analyser/acquisition/Connection.h"
#include "analyser/state/AccessPoint.h"
#include "tests/support/CleanState.h"
#include "tests/support/SimulatedAccessory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using Misc = MiscellaneousSettingsAndInfo;
using Source = AccessoryProtocolRssiDataSource;
using Stage = Connection::Stage;

// Lets a simulated accessory answer a discover request, so the reply fits the product without its
// bytes being spelled out here.
Packet makeDiscoverReply(std::uint8_t product) {
    SimulatedAccessory accessory(product);
    accessory.receive({START_BYTE, 3, 3});
    return accessory.send();
}

Packet join(std::initializer_list<Packet> packets) {
    Packet bytes;
    for (const Packet& packet : packets)
        bytes.insert(bytes.end(), packet.begin(), packet.end());
    return bytes;
}

class PacketIntakeTest : public testing::Test {
protected:
    void receive(const Packet& bytes, TornquilAccessoryDevice* device = nullptr) {
        intake.process(device, bytes.data(), static_cast<unsigned>(bytes.size()));
    }
    // The reply counts only while it is awaited, so the stage is first moved to WaitDiscover, as
    // if the request had been sent.
    void discover(std::uint8_t product, TornquilAccessoryDevice* device = nullptr) {
        connection.setStage(Stage::SendDiscover);
        connection.advance(Stage::SendDiscover, Stage::WaitDiscover);
        receive(makeDiscoverReply(product), device);
    }
    /// Until the accessory may send data.
    void connect(std::uint8_t product) {
        discover(product);
        // A failed ASSERT leaves only this function, not the test that called it.
        ASSERT_TRUE(connection.accept(Stage::DiscoverReceived));
        connection.advance(Stage::SendSettings, Stage::WaitSettingsAck);
        receive(makeSettingsEcho());
        connection.applySettings(0);
    }

    // Needs a protocol, so discover() or connect() must have run. The layout of the packet depends
    // on the generation.
    Packet makeSweep(unsigned index, const Packet& codes, Source source = Source::Band2p4GHz) const {
        return makeSpectrumPacket(connection.getProtocol()->getGeneration(), source, index, codes);
    }
    Packet makePower(bool isTriggered, unsigned index, const Packet& codes = Packet(1000, 40)) const {
        return makePowerPacket(connection.getProtocol()->getGeneration(), isTriggered, index, codes);
    }

    // Reads the whole database, including what earlier rounds of a loop have stored. Tests that
    // loop compare with the count from before or look at the last entry.
    std::vector<Packet> getRecorded(Database::EventType type) const {
        std::vector<Packet> recorded;
        for (const Database::EventRow& event : clean.getEvents(type))
            recorded.push_back(event.data);
        return recorded;
    }
    std::vector<Packet> getSweeps() const { return getRecorded(Database::EVENT_RSSI_DATA); }

    const CleanState clean;
    AppState& state = clean.state;
    Connection connection{[] {}};
    PacketIntake intake{connection};
};

TEST_F(PacketIntakeTest, FindsPacketsInAnyPiecesAndAfterGarbage) {
    // Holds start bytes with no packet behind them: one followed by 0xFF twice, and two at the
    // very end, directly before a real packet. The intake must give up a false start without
    // losing the true one after it.
    const Packet garbage = {1, START_BYTE, 0xFF, 0xFF, 9, START_BYTE, START_BYTE};
    // Pieces of one byte split every packet everywhere, those of 7 and 300 cut at changing places,
    // and 5000 brings all the bytes in one call.
    for (const std::size_t piece : {1u, 7u, 300u, 5000u}) {
        SCOPED_TRACE(piece);
        connect(7);
        const std::size_t before = getSweeps().size();
        Packet full(256, START_BYTE); // each could begin a packet
        full[0] = 60;
        // The single start byte at the end stays behind as the beginning of a packet that does not
        // come. In the next round the discover reply has to be found after it.
        const Packet bytes = join({garbage, makeSweep(0, full), garbage, makeSweep(0, full), {START_BYTE}});
        for (std::size_t begin = 0; begin < bytes.size(); begin += piece)
            receive({bytes.begin() + begin, bytes.begin() + std::min(begin + piece, bytes.size())});
        ASSERT_THAT(getSweeps(), SizeIs(before + 2));
        EXPECT_EQ(getSweeps().back(), full);
    }
}

TEST_F(PacketIntakeTest, WaitsForAnAccessoryItKnows) {
    connection.setStage(Stage::SendDiscover);
    // The stage is still SendDiscover, so a reply is not expected and must not select a protocol.
    receive(makeDiscoverReply(7)); // nobody asked
    EXPECT_FALSE(connection.getProtocol());
    connection.advance(Stage::SendDiscover, Stage::WaitDiscover);
    Packet unknown = makeDiscoverReply(7);
    // Turns the reply into one that the intake does not know. It still waits afterwards, since the
    // reply of product 12 is accepted next.
    unknown[2] = 9;
    receive(join({makeSettingsEcho(), unknown}));
    EXPECT_FALSE(connection.getProtocol());
    receive(makeDiscoverReply(12));
    EXPECT_EQ(connection.getStage(), Stage::DiscoverReceived);
    EXPECT_EQ(state.getAccessoryInfo().productId, 12);

    // Settings and sweeps of one that has not proven itself count for nothing.
    receive(join({makeSettingsEcho(), makeChallengeVerdict(true), makeSweep(0, Packet(256, 50))}));
    EXPECT_EQ(connection.getStage(), Stage::DiscoverReceived);
    EXPECT_THAT(getSweeps(), IsEmpty());
}

TEST_F(PacketIntakeTest, ShowsTheApplicationThatTheAccessoryServes) {
    state.commonSettings.spectrumMode = false;
    // Values that cannot be valid, so that the scales below are known to be set by discovery.
    state.powerSettings.timeScaleIndex = state.powerSettings.amplitudeScaleIndex = -1;
    discover(6);
    // Product 6 also measures power, so the mode that was chosen stays. Product 7 does not, so
    // discovery switches back to spectrum mode and has the menu bar updated.
    EXPECT_FALSE(state.commonSettings.spectrumMode);
    EXPECT_EQ(state.powerSettings.timeScaleIndex, 14);
    EXPECT_EQ(state.powerSettings.amplitudeScaleIndex, 0);
    discover(7);
    EXPECT_TRUE(state.commonSettings.spectrumMode);
    EXPECT_TRUE(state.misc.menuBarUpdateRequested);
    EXPECT_EQ(state.misc.rssiLimitLow, -100);
}

TEST_F(PacketIntakeTest, RecognisesThePartnersHardware) {
    // A device whose identity the test can change between discoveries. Its transfer functions do
    // nothing, because the bytes go straight to the intake.
    struct Device : TornquilAccessoryDevice {
        int getVendorID() const override { return vendor; }
        int getProductID() const override { return PARTNER_PRODUCT_ID; }
        bool isEAAccessoryObject() const override { return !protocols.empty(); }
        std::vector<std::string> getEAAccessoryProtocols() const override { return protocols; }
        int getAttachmentID() const override { return 0; }
        int open() override { return 0; }
        void close() override {}
        int write(const unsigned char*, unsigned) override { return 0; }
        int read(unsigned char*, unsigned, unsigned*) override { return 0; }

        int vendor = PARTNER_VENDOR_ID;
        std::vector<std::string> protocols;
    } device;
    const auto getInfo = [&] {
        discover(10, &device);
        return connection.getProtocol()->getDeviceInfoString();
    };
    EXPECT_THAT(getInfo(), HasSubstr("Halvorn"));
    // Vendor and product still match, but a device that lists protocols is judged by these alone.
    device.protocols = {"com.example.other"};
    EXPECT_THAT(getInfo(), Not(HasSubstr("Halvorn")));
    // One fitting protocol among several is enough.
    device.protocols.emplace_back("com.halvorn.Zqv");
    EXPECT_THAT(getInfo(), HasSubstr("Halvorn"));
    // Back to the defaults, without protocols, so that vendor and product count again. Now the
    // vendor is the one that differs.
    device = {};
    device.vendor = TornquilAccessoryDevice::VENDOR_ID;
    EXPECT_THAT(getInfo(), Not(HasSubstr("Halvorn")));
}

TEST_F(PacketIntakeTest, RecordsOnlyWholeSweeps) {
    connect(2);
    // Sends one packet for each index and returns how many sweeps were recorded. With product 2 a
    // sweep takes two packets, index 0 and 1, of 50 codes each.
    const auto receiveIndices = [this](std::initializer_list<unsigned> indices) {
        const std::size_t before = getSweeps().size();
        for (const unsigned index : indices)
            receive(makeSweep(index, Packet(50, static_cast<std::uint8_t>(50 + index))));
        return getSweeps().size() - before;
    };
    EXPECT_EQ(receiveIndices({0, 1}), 1u);
    const Packet sweep = getSweeps().back();
    ASSERT_THAT(sweep, SizeIs(100));
    for (std::size_t bin = 0; bin < sweep.size(); ++bin)
        EXPECT_EQ(sweep[bin], 50 + bin % 2);
    EXPECT_EQ(receiveIndices({0, 1, 0, 1}), 2u);
    EXPECT_EQ(receiveIndices({1}), 0u);
    // A second 0 begins the sweep again, the first 1 completes it, and the last 1 has no beginning
    // and is ignored.
    EXPECT_EQ(receiveIndices({0, 0, 1, 1}), 1u);
    // An index that does not exist is skipped and does not spoil the sweep around it.
    EXPECT_EQ(receiveIndices({0, 2, 1}), 1u);
    // New settings end what was begun.
    EXPECT_EQ(receiveIndices({0}), 0u);
    // The echo drops the half received just before, so the 1 that follows completes nothing.
    // Otherwise one sweep could mix two settings.
    receive(makeSettingsEcho());
    EXPECT_EQ(receiveIndices({1}), 0u);
    // While a recording is played back, even a whole sweep must not be added to the database.
    state.misc.isPlaybackMode = true;
    EXPECT_EQ(receiveIndices({0, 1}), 0u);
}

TEST_F(PacketIntakeTest, RecordsEveryBand) {
    connect(12);
    for (const auto& [source, bins] :
         {std::pair(Source::Band2p4GHz, 256u), {Source::Band5GHz, 512u}, {Source::Band6GHz, 768u}}) {
        // 768 codes are given for each band, but only as many are recorded as the band has bins:
        // 256, 512 or 768.
        receive(makeSweep(0, Packet(768, 77), source));
        EXPECT_EQ(getSweeps().back(), Packet(bins, 77));
    }
    connect(11);
    receive(makeSweep(0, Packet(256, 77), Source::Sub1GHz));
    EXPECT_EQ(getSweeps().back(), Packet(256, 77));
}

TEST_F(PacketIntakeTest, TakesInASingleSweep) {
    connect(7);
    state.misc.runMode = Misc::SINGLE_ARMED;
    receive(makeStartAcknowledgement());
    // The acknowledgement of the start is not data yet, so the single sweep is still to come.
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_ARMED);
    for (int i = 0; i < 3; ++i)
        receive(makeSweep(0, Packet(256, 60)));
    // Only the first of the three is recorded. The other two arrive before the accessory has
    // stopped and must not replace it.
    EXPECT_THAT(getSweeps(), SizeIs(1));
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_TAKEN);
    EXPECT_EQ(connection.getStage(), Stage::SendDataStop);
}

TEST_F(PacketIntakeTest, ReturnsToSweepsWhenAScanIsOver) {
    AccessPoint accessPoint;
    accessPoint.bssid = {1, 2, 3, 4, 5, 6};
    struct Case {
        const char* name;
        SpectrumSettings::DisplayMode displayMode;
        float refreshRate;
        bool isLast;
        Stage stage;
    };
    // The end of a scan leads back to sweeps unless the refresh rate is 0, which means scanning on
    // and on. Where access points are not shown, the scan ends even then.
    for (const Case& expected :
         {Case{"over", SpectrumSettings::MODE_BOTH, 30, true, Stage::SendDataStop},
          Case{"not over", SpectrumSettings::MODE_BOTH, 30, false, Stage::Streaming},
          Case{"on and on", SpectrumSettings::MODE_BOTH, 0, true, Stage::Streaming},
          Case{"not shown", SpectrumSettings::MODE_WATERFALL, 0, true, Stage::SendDataStop}}) {
        SCOPED_TRACE(expected.name);
        // Empties the database in each round, so that exactly one recorded report can be expected
        // at the end.
        state.liveDatabase->clearAndResetDatabase();
        connect(7);
        connection.setStage(Stage::WaitFirstData);
        connection.ssidMode = true;
        // A mark that is neither 0 nor a real time. The first report must reset it to 0, the
        // second must replace it with the current time.
        connection.lastSSIDPacketTime = 5;
        state.spectrumSettings.displayMode = expected.displayMode;
        state.spectrumSettings.ssidRefreshRate = expected.refreshRate;
        receive(makeAccessPointReport(true, false, {}));
        EXPECT_EQ(connection.getStage(), Stage::Streaming);
        EXPECT_EQ(connection.lastSSIDPacketTime, 0);
        receive(makeAccessPointReport(false, expected.isLast, {&accessPoint}));
        EXPECT_GT(connection.lastSSIDPacketTime, 5);
        EXPECT_EQ(connection.getStage(), expected.stage);
        // Stopping the scan also ends scan mode, so the next data asked for are sweeps.
        EXPECT_EQ(connection.ssidMode, expected.stage == Stage::Streaming);
        EXPECT_THAT(getRecorded(Database::EVENT_SSID_DATA), SizeIs(1));
    }
}

TEST_F(PacketIntakeTest, TellsTheBatteryLevel) {
    connect(7);
    connection.setStage(Stage::Streaming);
    receive(makeStatus(4.75f));
    EXPECT_EQ(state.misc.batteryLevel, 4.75f);
    // A status that comes unasked updates the battery but leaves the stage alone. Only in
    // WaitStatus does it move the connection on.
    EXPECT_EQ(connection.getStage(), Stage::Streaming);
    connection.setStage(Stage::WaitStatus);
    receive(makeStatus(4.5f));
    EXPECT_EQ(connection.getStage(), Stage::StatusReceived);
}

// Power

class PacketIntakePowerTest : public PacketIntakeTest {
protected:
    // Set before discovery, which keeps power mode for a product that can measure power.
    PacketIntakePowerTest() { state.commonSettings.spectrumMode = false; }

    // A whole block for product 2: six packets of 40 codes, where packet 0 carries 100 and packet
    // 5 carries 105, so that each sample tells which packet it came from.
    void receiveBlock(bool isTriggered) {
        for (unsigned index = 0; index < 6; ++index)
            receive(makePower(isTriggered, index, Packet(40, static_cast<std::uint8_t>(100 + index))));
    }
};

TEST_F(PacketIntakePowerTest, ShowsTriggeredBlocks) {
    connect(2);
    state.misc.powerViewFrozen = true;
    // Five of six packets do not make a block, so the view stays frozen. The next block starts
    // again at index 0.
    for (unsigned index = 0; index < 5; ++index)
        receive(makePower(true, index));
    EXPECT_TRUE(state.misc.powerViewFrozen);
    receiveBlock(true);
    ASSERT_THAT(state.powerHistory.history, SizeIs(1));
    const std::vector<float>& block = state.powerHistory.history[0];
    ASSERT_THAT(block, SizeIs(240));
    // The samples of the six packets are interleaved, hence i % 6. A code counts quarters of a dB
    // above -60: packet 5 gives -60 + 0.25 * 105 = -33.75, which is the maximum checked below.
    for (std::size_t i = 0; i < block.size(); ++i)
        EXPECT_EQ(block[i], -60 + 0.25f * static_cast<float>(100 + i % 6));
    EXPECT_EQ(state.powerMeasureData.values[PowerSettings::MEASURE_MAX], -33.75f);
    EXPECT_FALSE(state.misc.powerViewFrozen);
    EXPECT_EQ(state.misc.acquisitionStatus, 0);

    receiveBlock(false);
    EXPECT_THAT(state.powerHistory.history, SizeIs(2)); // auto mode takes what there is
    state.powerSettings.autoMode = false;
    // Without auto mode a block that was not triggered is left out, so the history stays at two.
    receiveBlock(false);
    EXPECT_THAT(state.powerHistory.history, SizeIs(2));
    state.misc.runMode = Misc::SINGLE_ARMED;
    // The first triggered block takes the single shot and makes three in the history. The second
    // arrives too late and is ignored.
    receiveBlock(true);
    receiveBlock(true);
    EXPECT_THAT(state.powerHistory.history, SizeIs(3));
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_TAKEN);
    // Blocks are only shown. What rolls is recorded as well, as the next test expects.
    EXPECT_THAT(getRecorded(Database::EVENT_POWER_DATA), IsEmpty());
}

TEST_F(PacketIntakePowerTest, ThinsOutWhatRolls) {
    struct Case {
        std::uint8_t product;
        int timeScale;
        std::size_t samples; // of 6 packets of 40, or of 3 of 1000
    };
    // The slower the scale, the fewer samples are kept. Product 2 delivers 240: one in 24 leaves
    // 10, one in 5 leaves 48. Product 6 delivers 3000: one in 3 leaves 1000 and one in 26 leaves
    // 116. The counting goes on from packet to packet; starting anew in each would give 117.
    for (const Case& expected :
         {Case{2, 0, 10}, Case{2, 2, 40}, Case{2, 3, 48}, Case{6, 0, 116}, Case{6, 3, 1000}}) {
        SCOPED_TRACE(testing::Message() << int{expected.product} << ", " << expected.timeScale);
        state.powerHistory.clear();
        connect(expected.product);
        state.powerSettings.timeScaleIndex = expected.timeScale;
        if (expected.product == 2) {
            receiveBlock(false);
        } else {
            for (int i = 0; i < 3; ++i)
                receive(makePower(false, 0));
        }
        EXPECT_THAT(state.powerHistory.rollingHistory, SizeIs(expected.samples));
        EXPECT_THAT(getRecorded(Database::EVENT_POWER_DATA), Not(IsEmpty()));
    }
}

TEST_F(PacketIntakePowerTest, TakesASingleTraceOnceTheRollingOneIsFull) {
    connect(6);
    state.powerSettings.timeScaleIndex = 3;
    state.misc.runMode = Misc::SINGLE_ARMED;
    // On this scale one sample in 3 is kept. Five packets of 1000 leave about 1667 of the 2000
    // that fill the trace, so the shot is still armed.
    for (int i = 0; i < 5; ++i)
        receive(makePower(false, 0));
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_ARMED);
    // The first of these packets fills the trace, as 6000 / 3 = 2000. Its code of 100 stands for
    // -60 + 25 = -35, the value expected at the end; the packets with 101 and more must leave no
    // sample.
    for (int i = 0; i < 5; ++i)
        receive(makePower(false, 0, Packet(1000, static_cast<std::uint8_t>(100 + i))));
    EXPECT_EQ(state.misc.runMode, Misc::SINGLE_TAKEN);
    EXPECT_THAT(state.powerHistory.rollingHistory, SizeIs(2000));
    EXPECT_EQ(state.powerHistory.rollingHistory.back(), -35); // none came after
}

} // namespace
