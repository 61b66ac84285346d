/*
 * Checks that recorded packet files can stand in for a real accessory. A test writes its
 * recordings into a temporary folder and then moves a simulated clock forward; the demo accessory
 * works on the connection and the packet intake, and what it plays ends up in the database, where
 * the tests count it. The stage of the connection, the run mode and the demo and spectrum settings
 * decide which recording is heard, if any. The tests write their recordings before connect(),
 * which takes the connection through discovery and settings with the two files from the
 * constructor.
 */
#include "analyser/acquisition/DemoAccessory.h"

#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/state/AccessPoint.h"
#include "engine/files/FileUtils.h"
#include "tests/support/CleanState.h"
#include "tests/support/SimulatedAccessory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;
using Source = AccessoryProtocolRssiDataSource;
using Stage = Connection::Stage;

/// Plays packets of its own, in time that passes as the test likes.
class DemoAccessoryTest : public testing::Test {
protected:
    // The members are built before this body runs, so the search path can already point to the
    // temporary folder. Discover and settings replies belong to every connection; the tests add
    // only the data they want to hear.
    DemoAccessoryTest() {
        engine::FileUtils::getInstance()->setSearchPaths({resources.path()});
        write("SkarvoTarsel/SkarvoTarsel_discover", {makeDiscoverReply(7)});
        write("SkarvoTarsel/SkarvoTarsel_settings", {makeSettingsEcho()});
        state.demoState.hardware = DemoState::DEMO_HDWR_SKARVO_Tarsel;
    }

    static Packet makeDiscoverReply(std::uint8_t product) {
        SimulatedAccessory accessory(product);
        accessory.receive({START_BYTE, 3, 3});
        return accessory.send();
    }
    // All codes of the sweep are equal, so the first one, which play() returns, tells which
    // recording it came from.
    static Packet makeSweep(std::uint8_t code, Source source = Source::Band2p4GHz) {
        return makeSpectrumPacket(AccessoryProtocol::create(7)->getGeneration(), source, 0,
                                  Packet(512, code));
    }
    // Puts the packets end to end without any separator, so the reader has to find their borders
    // itself.
    void write(const std::string& name, const std::vector<Packet>& packets) {
        std::string bytes;
        for (const Packet& packet : packets)
            bytes.append(packet.begin(), packet.end());
        resources.write("packets/" + name + ".bin", bytes);
    }

    /// The first codes of the sweeps that are recorded in this time.
    std::vector<int> play(std::int64_t milliseconds) {
        const std::size_t before = clean.getEvents(Database::EVENT_RSSI_DATA).size();
        // One pass for every 50 ms of simulated time: play(250) makes five passes, the last of
        // them at 200 ms after the start.
        for (const std::int64_t end = now + milliseconds; now < end; now += 50)
            demo.pass(now);
        std::vector<int> codes;
        for (const Database::EventRow& sweep : clean.getEvents(Database::EVENT_RSSI_DATA))
            codes.push_back(sweep.data[0]);
        // If the database was emptied in the meantime it may hold fewer sweeps than before. The
        // minimum then gives an empty result instead of a range that begins past the end.
        return {codes.begin() + static_cast<std::ptrdiff_t>(std::min(before, codes.size())), codes.end()};
    }
    void connect() {
        // Relies on the order of the stages: whatever comes after SettingsAcknowledged counts as
        // connected.
        while (connection.getStage() <= Stage::SettingsAcknowledged)
            play(50);
    }

    // Comes first because the reference below is bound to its state, and because members are
    // destroyed in reverse, so it outlives the connection, the intake and the demo.
    const CleanState clean;
    AppState& state = clean.state;
    const TemporaryFolder resources;
    Connection connection{[] {}};
    PacketIntake intake{connection};
    DemoAccessory demo{connection, intake};
    std::int64_t now = 1000000;
};

TEST_F(DemoAccessoryTest, PlaysWholePacketsOverAndOver) {
    // The last three bytes only begin a packet. They must be dropped at the end of the file, so
    // that 50 follows 52 again.
    write("SkarvoTarsel/SkarvoTarsel_spectrumWifi",
          {makeSweep(50), makeSweep(51), makeSweep(52), {START_BYTE, 0xA0, 1}});
    connect();
    // A sweep comes every 250 ms, so 1250 ms give five: the three of the file and the first two
    // once more.
    EXPECT_THAT(play(1250), ElementsAre(50, 51, 52, 50, 51));
    state.misc.runMode = Misc::PAUSED;
    EXPECT_THAT(play(1000), IsEmpty());
    state.misc.runMode = Misc::RUN;
    // A paused run mode alone keeps the place in the file: 50 and 51 were played last, so 52 is
    // next.
    EXPECT_THAT(play(250), ElementsAre(52));
    state.misc.runMode = Misc::PAUSED;
    connection.pause();
    EXPECT_THAT(play(1000), IsEmpty());
    state.misc.runMode = Misc::RUN;
    connection.resume({});
    // After the connection itself was paused and resumed, the file begins anew with 50, not with
    // the sweep after 52.
    EXPECT_THAT(play(250), ElementsAre(50));
    state.demoState.internalSSID = true;
    EXPECT_THAT(play(1000), IsEmpty());
}

TEST_F(DemoAccessoryTest, PlaysWhatTheSettingsAskFor) {
    write("SkarvoTarsel/SkarvoTarsel_spectrumWifi", {makeSweep(50)});
    write("SkarvoTarsel/SkarvoTarsel_spectrumNone", {makeSweep(60)});
    write("SkarvoTarsel/SkarvoTarsel_spectrum5GHzNone", {makeSweep(70, Source::Band5GHz)});
    // This file exists although product 7 lacks the band, so the silence at the end of the test
    // cannot come from a missing file.
    write("SkarvoTarsel/SkarvoTarsel_spectrum6EWifi", {makeSweep(80)});
    connect();
    EXPECT_THAT(play(250), ElementsAre(50));
    const auto restart = [this] {
        connection.restart({.fromSettings = true});
        // Long enough for the new settings to go through and for one sweep, but too short for a
        // second.
        return play(450);
    };
    state.demoState.signalType = DemoState::SIGNAL_NONE;
    EXPECT_THAT(restart(), ElementsAre(60));
    state.spectrumSettings.frequencyBand = Settings::BAND_5GHZ;
    EXPECT_THAT(restart(), ElementsAre(70));
    state.demoState.signalType = DemoState::SIGNAL_DECT;
    EXPECT_THAT(restart(), IsEmpty()); // there is no such file
    state.demoState.signalType = DemoState::SIGNAL_WIFI;
    state.spectrumSettings.frequencyBand = Settings::BAND_6GHZ;
    EXPECT_THAT(restart(), IsEmpty()); // the accessory does not have the band
}

TEST_F(DemoAccessoryTest, PlaysNothingFromAFileTooShortForAPacket) {
    Packet piece = makeSweep(50);
    piece.resize(259);
    write("SkarvoTarsel/SkarvoTarsel_spectrumWifi", {piece});
    connect();
    EXPECT_THAT(play(1000), IsEmpty());
}

TEST_F(DemoAccessoryTest, HearsAccessPointsBesideWifi) {
    AccessPoint accessPoint;
    write("SkarvoTarsel/SkarvoTarsel_ssid", {makeAccessPointReport(false, false, {&accessPoint})});
    connect();
    const auto getReports = [this] {
        const std::size_t before = clean.getEvents(Database::EVENT_SSID_DATA).size();
        // Two reports are expected in these 8 seconds. No spectrum file is written, so access
        // points are heard even without sweeps to play.
        play(8000);
        return clean.getEvents(Database::EVENT_SSID_DATA).size() - before;
    };
    EXPECT_EQ(getReports(), 2u);
    state.demoState.signalType = DemoState::SIGNAL_NONE;
    EXPECT_EQ(getReports(), 0u);
    state.demoState.signalType = DemoState::SIGNAL_WIFI;
    state.spectrumSettings.enableSSID = false;
    EXPECT_EQ(getReports(), 0u);
}

TEST_F(DemoAccessoryTest, ScansAsOftenAsTheUserWants) {
    write("SkarvoTarsel/SkarvoTarsel_ssid", {makeAccessPointReport(false, true, {})});
    connect();
    int restarts = 0;
    for (int i = 0; i < 2400; ++i) { // two minutes
        play(50);
        // Counts the passes that end in Stopped. Each scan passes through it twice, once on the
        // way there and once on the way back, so four scans in two minutes give 8; the bounds
        // leave room for one more or less.
        restarts += connection.getStage() == Stage::Stopped;
    }
    EXPECT_GE(restarts, 7); // to each scan and back
    EXPECT_LE(restarts, 9);
}

TEST_F(DemoAccessoryTest, TunesToTheSignalOfASub1GHzModel) {
    struct Case {
        bool is900MHz;
        DemoState::SignalType signal;
        Settings::DisplaySub1GHzBand region;
    };
    // A signal that the model cannot receive falls back to a default region: USA for a 900 MHz
    // model, as with the 433 MHz signal, and 433 MHz for the other, as with Wi-Fi.
    for (const Case& expected : {Case{true, DemoState::SIGNAL_900MHZ_JAPAN, Settings::REGION_JAPAN},
                                 Case{true, DemoState::SIGNAL_433MHZ, Settings::REGION_USA},
                                 Case{true, DemoState::SIGNAL_WIFI, Settings::REGION_USA},
                                 Case{false, DemoState::SIGNAL_315MHZ, Settings::REGION_315MHZ},
                                 Case{false, DemoState::SIGNAL_WIFI, Settings::REGION_433MHZ}}) {
        AccessoryInfo info;
        info.setProduct(11);
        info.supports900MHz = expected.is900MHz;
        state.setAccessoryInfo(info);
        state.demoState.signalType = expected.signal;
        // Skips the discover recording, since the accessory info is set by hand. A single pass
        // must then choose band and region and move on to SendSettings.
        connection.setStage(Stage::DiscoverReceived);
        play(50);
        EXPECT_EQ(state.spectrumSettings.frequencyBand, Settings::BAND_SUB1GHZ);
        EXPECT_EQ(state.spectrumSettings.sub1GHzBand, expected.region);
        EXPECT_EQ(connection.getStage(), Stage::SendSettings);
    }
    EXPECT_EQ(state.powerSettings.timeScaleIndex, 15);
}

} // namespace
