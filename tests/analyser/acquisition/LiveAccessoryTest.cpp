/*
 * Leads a connection through its whole life against a simulated accessory: discovery, challenge,
 * settings, scans, streaming, pause and restart. In each pass the live accessory looks at the
 * stage of the connection and may send requests through the link, which notes them and hands them
 * to the simulation; the replies then go through the packet intake, which moves the stage on for
 * the next pass. Time advances by 100 ms a pass, so timeouts are tested by counting passes.
 * plugIn() has to come before the first pass, because it creates the accessory and sets the link.
 */
#include "analyser/acquisition/LiveAccessory.h"

#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/state/AccessPoint.h"
#include "tests/support/CleanState.h"
#include "tests/support/SimulatedAccessory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using Command = AccessoryProtocolCommand;
using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;
using Stage = Connection::Stage;

/// Leads a simulated accessory pass by pass, without a thread and without waiting.
class LiveAccessoryTest : public testing::Test {
protected:
    /// Hands every request to the accessory at once.
    class Link : public AccessoryCommunication {
    public:
        explicit Link(LiveAccessoryTest& test) : _test(test) {}

        // Takes over the buffer and releases it with std::free, so it must come from malloc. The
        // bytes are copied first, because the request outlives the buffer.
        bool addDataToSendQueue(void* data, unsigned length, int, bool) override {
            const auto* bytes = static_cast<unsigned char*>(data);
            const Packet request(bytes, bytes + length);
            // Byte 2 of a request is its command. It is noted even when the accessory does not
            // listen, so that tests can count the requests that stay without an answer.
            _test.requests.push_back(Command(request[2]));
            if (_test.isListening)
                _test.accessory->receive(request);
            std::free(data);
            return true;
        }

    private:
        LiveAccessoryTest& _test;
    };

    // Replaces an accessory from before together with the requests it has received, and begins
    // again with discovery. Settings and database stay as they were.
    void plugIn(std::uint8_t product) {
        accessory.emplace(product);
        connection.setStage(Stage::SendDiscover);
        connection.link = &link;
    }
    // The live accessory goes first, so replies to its requests can arrive in the same pass but
    // are acted on in the next one. At most six packets are taken per pass, which keeps a
    // streaming accessory from holding the loop.
    void pass(int count = 1) {
        for (; count > 0; --count) {
            now += 100;
            live.pass(now);
            for (int packets = 0; packets < 6; ++packets) {
                const Packet packet = accessory->send();
                intake.process(nullptr, packet.data(), static_cast<unsigned>(packet.size()));
            }
        }
    }
    /// The requests of so many passes.
    std::vector<Command> getRequests(int passes) {
        requests.clear();
        pass(passes);
        return requests;
    }

    const CleanState clean;
    AppState& state = clean.state;
    Connection connection{[] {}};
    PacketIntake intake{connection};
    LiveAccessory live{connection};
    Link link{*this};
    std::optional<SimulatedAccessory> accessory;
    // While false, requests are still recorded but do not reach the accessory, as if it had gone
    // silent.
    bool isListening = true;
    std::vector<Command> requests;
    // Starts at the clock of the connection rather than at a fixed number. The intake is given no
    // time with its packets, so a time it notes cannot come from this counter, and the two must
    // not lie far apart.
    std::int64_t now = Connection::getTime();
};

// Requests and replies share their command codes, so a request is named here by the reply it asks
// for.
constexpr auto DISCOVER = Command::DiscoverReply;
constexpr auto CHALLENGE = Command::ChallengeVerdict;
constexpr auto SETTINGS = Command::SettingsEcho;
constexpr auto STATUS = Command::Status;
constexpr auto SCAN = Command::AccessPointReport;
constexpr auto SWEEP = Command::Spectrum;
constexpr auto POWER = Command::Power;
constexpr auto STOP = Command::DataStopEcho;

TEST_F(LiveAccessoryTest, LeadsEveryGenerationToItsStream) {
    struct Case {
        std::uint8_t product;
        Settings::DisplayFrequencyBand band;
        std::vector<Command> requests;
    };
    // The cases differ in what a generation needs on the way: product 6 goes straight from
    // discovery to settings, 11 has its status asked for but is not scanned, 7 is asked for its
    // status again after the settings and must stop the scan before sweeps begin, and 12 has to
    // pass the challenge first.
    for (const Case& expected :
         {Case{6, Settings::BAND_2P4GHZ, {DISCOVER, SETTINGS, SCAN, SWEEP}},
          Case{11, Settings::BAND_SUB1GHZ, {DISCOVER, STATUS, SETTINGS, SWEEP}},
          Case{7, Settings::BAND_5GHZ, {DISCOVER, STATUS, SETTINGS, STATUS, SCAN, STOP, SWEEP}},
          Case{
              12, Settings::BAND_6GHZ, {DISCOVER, CHALLENGE, STATUS, SETTINGS, STATUS, SCAN, STOP, SWEEP}}}) {
        SCOPED_TRACE(int{expected.product});
        state.spectrumSettings.frequencyBand = expected.band;
        plugIn(expected.product);
        state.misc.connecting = true;
        EXPECT_EQ(getRequests(25), expected.requests);
        EXPECT_EQ(connection.getStage(), Stage::Streaming);
        EXPECT_FALSE(state.misc.connecting);
        EXPECT_THAT(clean.getEvents(Database::EVENT_RSSI_DATA), Not(IsEmpty()));
    }
}

TEST_F(LiveAccessoryTest, AsksTheFirstGenerationForEachSweepAndBlock) {
    plugIn(2);
    pass(10);
    // Nothing streams by itself here: each pass has to ask for both a scan and a sweep.
    EXPECT_EQ(getRequests(2), (std::vector{SCAN, SWEEP, SCAN, SWEEP}));
    state.commonSettings.spectrumMode = false;
    connection.restart({.fromSettings = true});
    // One more sweep is asked for after the settings before the requests turn to power blocks.
    EXPECT_EQ(getRequests(7), (std::vector{SETTINGS, SWEEP, POWER, POWER, POWER}));
}

TEST_F(LiveAccessoryTest, AsksAgainWithoutAnAnswer) {
    plugIn(12);
    isListening = false;
    // Fifty passes are 5 seconds and hold a single request. The next 102 hold two more, so an
    // unanswered request is repeated after a little more than 5 seconds.
    EXPECT_EQ(getRequests(50), std::vector{DISCOVER});
    EXPECT_EQ(getRequests(102), (std::vector{DISCOVER, DISCOVER}));
    isListening = true;
    while (connection.getStage() != Stage::SendSettings)
        pass();
    isListening = false;
    // The settings do not wait for an answer to the status request. Only the settings are
    // repeated.
    EXPECT_EQ(getRequests(52), (std::vector{STATUS, SETTINGS, SETTINGS}));
}

TEST_F(LiveAccessoryTest, NeverStreamsFromAnAccessoryThatFailsTheChallenge) {
    plugIn(12);
    while (connection.getStage() != Stage::SendChallengeResponse)
        pass();
    // Keeps the simulated accessory from giving a good verdict of its own, so the failing one
    // below is the only answer.
    isListening = false;
    for (int i = 0; i < 100; ++i) {
        pass();
        const Packet verdict = makeChallengeVerdict(false);
        intake.process(nullptr, verdict.data(), static_cast<unsigned>(verdict.size()));
        ASSERT_LT(connection.getStage(), Stage::SendSettings);
    }
    // The list was not cleared since the accessory was plugged in, so this covers the whole
    // connection: no status, settings or data request at any time.
    EXPECT_THAT(requests, testing::Each(testing::AnyOf(DISCOVER, CHALLENGE)));
}

TEST_F(LiveAccessoryTest, SendsTheLatestSettingsWheneverTheyChange) {
    plugIn(7);
    pass(25);
    // In every pass of a restart, when the answer to the settings before may still be on its way.
    for (int passes = 0; passes < 8; ++passes) {
        SCOPED_TRACE(passes);
        state.spectrumSettings.frequencyBand = Settings::BAND_2P4GHZ;
        // Sends the old band on its way. The passes that follow let it get a different distance in
        // each round, from not sent at all to well acknowledged.
        connection.restart({.fromSettings = true, .clearData = true});
        pass(passes);
        state.spectrumSettings.frequencyBand = Settings::BAND_5GHZ;
        connection.restart({.fromSettings = true});
        // This echo belongs to the settings with the old band. It must not count as the answer to
        // the newer ones.
        const Packet lateAnswer = makeSettingsEcho();
        intake.process(nullptr, lateAnswer.data(), static_cast<unsigned>(lateAnswer.size()));
        // A restart that asks for nothing must not drop the settings that are still waiting to be
        // sent.
        connection.restart({});
        pass(20);
        EXPECT_EQ(connection.getStage(), Stage::Streaming);
        const std::vector<Packet>& received = accessory->requests;
        // Searches from the end, because only the last settings count; those with the old band may
        // well have been sent before. Byte 4 of a settings request holds the band.
        const auto settings = std::find_if(received.rbegin(), received.rend(), [](const Packet& request) {
            return Command(request[2]) == SETTINGS;
        });
        EXPECT_EQ((*settings)[4], static_cast<int>(AccessoryProtocolRssiDataSource::Band5GHz));
    }
}

TEST_F(LiveAccessoryTest, PausesUntilItIsResumed) {
    plugIn(7);
    pass(25);
    state.misc.runMode = Misc::PAUSED;
    connection.pause();
    EXPECT_EQ(getRequests(5), std::vector{STOP});
    EXPECT_EQ(connection.getStage(), Stage::Stopped);
    // What was changed meanwhile is sent, but nothing comes.
    connection.restart({.fromSettings = true});
    // The changed settings go out between two stops, and no sweep is asked for because the run
    // mode is still paused.
    EXPECT_EQ(getRequests(10), (std::vector{STOP, SETTINGS, STOP}));
    state.misc.runMode = Misc::RUN;
    connection.resume({});
    // The settings were already sent during the pause, so resuming needs nothing but the request
    // for sweeps.
    EXPECT_EQ(getRequests(10), std::vector{SWEEP});
}

TEST_F(LiveAccessoryTest, ForgetsNoRequestOverANewerOne) {
    plugIn(7);
    pass(25);
    const auto clears = [this] { return clean.getEvents(Database::EVENT_CLEAR_WAVEFORM).size(); };

    const std::size_t before = clears();
    connection.restart({.fromSettings = true, .clearData = true});
    isListening = false;
    while (connection.getStage() != Stage::WaitSettingsAck) {
        pass();
        // The silent accessory does not confirm the stop, so the test takes this step in its
        // place. Otherwise the loop would not get to the settings.
        if (connection.getStage() == Stage::WaitDataStopAck)
            connection.advance(Stage::WaitDataStopAck, Stage::Stopped);
    }
    isListening = true;
    connection.restart({.scanFirst = true}); // another display mode, while the settings travel
    // The first settings request went unheard. The new restart asks only for a scan, yet the
    // settings must be sent again along with it.
    EXPECT_THAT(getRequests(20), testing::IsSupersetOf({SETTINGS, SCAN}));
    // The clearing asked for by the first restart must survive the second, and must happen exactly
    // once.
    EXPECT_EQ(clears(), before + 1);

    state.misc.runMode = Misc::PAUSED;
    connection.restart({.fromSettings = true});
    state.misc.runMode = Misc::RUN;
    connection.resume({}); // before the stop is through
    EXPECT_THAT(getRequests(20), testing::Contains(SETTINGS));
    EXPECT_EQ(connection.getStage(), Stage::Streaming);
}

TEST_F(LiveAccessoryTest, EndsAScanThatNobodyWantsAnyMore) {
    plugIn(7);
    pass(25);
    // Pretends that a scan is running. The waterfall display does not show access points, so the
    // scan must be stopped and sweeps asked for.
    connection.ssidMode = true;
    state.spectrumSettings.displayMode = Settings::MODE_WATERFALL;
    EXPECT_EQ(getRequests(5), (std::vector{STOP, SWEEP}));
}

TEST_F(LiveAccessoryTest, LeavesAReplayAlone) {
    plugIn(7);
    while (connection.getStage() != Stage::SettingsAcknowledged)
        pass();
    // Leaves a clearing of the data pending, to be carried out when the settings are used. The
    // replay begins right before that pass.
    connection.restart({.fromSettings = true, .clearData = true});
    while (connection.getStage() != Stage::SettingsAcknowledged)
        pass();
    state.beginReplay(1000, 9000); // just before the settings are used
    state.spectrum2p4GHz.history.addData({}, 1000);
    pass();
    // The pending clearing would have removed the sweep at 1000 and moved these times. During a
    // replay the data belongs to the recording and has to stay.
    EXPECT_EQ(state.misc.dataStartTime, 1000);
    EXPECT_EQ(state.misc.displayEndTime, 1000);
    EXPECT_EQ(state.spectrum2p4GHz.history.sweepCount, 1u);
}

TEST_F(LiveAccessoryTest, ClearsWhatWasMeasuredUnderOldSettings) {
    plugIn(7);
    pass(25);
    const auto isCleared = [this] {
        std::size_t before = clean.getEvents(Database::EVENT_CLEAR_WAVEFORM).size();
        // Fifteen passes leave time for the stop, the settings and their answer, after which the
        // clearing is due.
        pass(15);
        return clean.getEvents(Database::EVENT_CLEAR_WAVEFORM).size() > before;
    };
    connection.restart({.fromSettings = true, .clearData = true});
    connection.restart({.fromSettings = true}); // must not forget it
    EXPECT_TRUE(isCleared());
    connection.restart({.fromSettings = true});
    EXPECT_FALSE(isCleared());

    auto* accessPoint = new AccessPoint;
    accessPoint->rssi = -20;
    state.accessPoints = {accessPoint};
    connection.restart({.fromSettings = true, .clearData = true, .keepAccessPoints = true});
    EXPECT_TRUE(isCleared());
    EXPECT_THAT(state.accessPoints, ElementsAre(accessPoint));
    // The limit follows from the access point that was kept: its level of -20 plus 2 gives -18.
    EXPECT_EQ(state.misc.rssiLimitHigh, -18);
}

// Scans

TEST_F(LiveAccessoryTest, RepeatsTheFirstScanRequestOfTheFirstDualBandGeneration) {
    plugIn(7);
    while (connection.getStage() != Stage::SendDataRequests)
        pass();
    isListening = false;
    // Ten passes are one second. The accessory is deaf, so one request in each of the two seconds
    // shows that the scan is asked for again, but not in every pass.
    EXPECT_EQ(getRequests(10), std::vector{SCAN});
    EXPECT_EQ(getRequests(10), std::vector{SCAN});
}

struct ScanCase {
    const char* name;
    std::uint8_t product;
    // Zero stands for scanning all the time.
    float refreshRate; // seconds
    bool isScanning;
    bool hasReports;
    int sinceStart; // ms, as the next
    // Has a meaning only if hasReports is set.
    int sinceReport;
    bool isSwitched;
};

// Inherits the whole fixture, so each case starts with a fresh connection and an accessory of its
// own.
class LiveAccessoryScanTest : public LiveAccessoryTest, public testing::WithParamInterface<ScanCase> {};

TEST_P(LiveAccessoryScanTest, SwitchesInTime) {
    const ScanCase& scan = GetParam();
    state.spectrumSettings.frequencyBand = Settings::BAND_5GHZ;
    plugIn(scan.product);
    pass(25);
    ASSERT_EQ(connection.getStage(), Stage::Streaming);
    state.spectrumSettings.ssidRefreshRate = scan.refreshRate;
    // Scan mode and times are set by hand after streaming has begun, so a case can stand at any
    // moment of a scan without playing the minutes before it.
    connection.ssidMode = scan.isScanning;
    // The pass comes 100 ms later.
    connection.scanStartTime = now + 100 - scan.sinceStart;
    // Zero means that the scan has brought no report yet.
    connection.lastSSIDPacketTime = scan.hasReports ? now + 100 - scan.sinceReport : 0;
    pass();
    EXPECT_EQ(connection.getStage() == Stage::SendDataStop, scan.isSwitched);
    // A switch turns scan mode over, with one exception: a scan that runs all the time is only
    // started anew, so it is stopped but the mode remains.
    EXPECT_EQ(connection.ssidMode == scan.isScanning,
              !scan.isSwitched || (scan.isScanning && scan.refreshRate == 0));
}

// Most cases stand on the two sides of a limit. A refresh rate of 2.9 counts as 2 whole seconds,
// so 1999 ms is too early and 2000 ms is due. A scan is over 400 ms after its last report, or
// after 10 s without any, 15 s for product 10. A constant scan is renewed when reports have been
// missing for 30 s or when none came within 120 s. Product 11 does not scan at all.
INSTANTIATE_TEST_SUITE_P(
    , LiveAccessoryScanTest,
    testing::Values(ScanCase{"AlwaysFromSweeps", 7, 0, false, false, 0, 0, true},
                    ScanCase{"AlwaysStays", 7, 0, true, true, 119000, 29000, false},
                    ScanCase{"AlwaysTellsItsStatus", 7, 0, true, false, 120000, 0, true},
                    ScanCase{"AlwaysHearsNothingMore", 7, 0, true, true, 40000, 30000, true},
                    ScanCase{"NotDue", 7, 2.9f, false, false, 1999, 0, false},
                    ScanCase{"DueInWholeSeconds", 7, 2.9f, false, false, 2000, 0, true},
                    ScanCase{"ReportsGoOn", 7, 30, true, true, 9000, 399, false},
                    ScanCase{"ReportsEnd", 7, 30, true, true, 9000, 400, true},
                    ScanCase{"NoReportYet", 7, 30, true, false, 9999, 100000, false},
                    ScanCase{"NoReport", 7, 30, true, false, 10000, 100000, true},
                    ScanCase{"NoReportYetFromASlowOne", 10, 30, true, false, 14999, 100000, false},
                    ScanCase{"NoReportFromASlowOne", 10, 30, true, false, 15000, 100000, true},
                    ScanCase{"DeafToAccessPoints", 11, 1, false, false, 5000, 0, false}),
    [](const auto& info) { return info.param.name; });

TEST_F(LiveAccessoryTest, ScansTheChannelsOnShow) {
    struct Case {
        Settings::DisplayFrequencyBand band;
        bool isTableShown;
        std::vector<std::uint16_t> zoomChannels;
        Packet content; // source, count, channels
    };
    plugIn(7);
    // The first byte changes with the view: 1 and 2 for a whole band, 3 for a list of channels, 0
    // when the table is shown. The table wins over the zoom, so the last case sends no channels
    // although two are zoomed.
    for (const Case& expected :
         {Case{Settings::BAND_2P4GHZ, false, {}, {1, 0}}, Case{Settings::BAND_5GHZ, false, {}, {2, 0}},
          Case{Settings::BAND_5GHZ, false, {36, 40}, {3, 2, 36, 40}},
          Case{Settings::BAND_5GHZ, true, {36, 40}, {0, 0}}}) {
        state.spectrumSettings.frequencyBand = expected.band;
        state.misc.ssidTableShown = expected.isTableShown;
        ChannelZoom zoom;
        zoom.channelZoomActive = !expected.zoomChannels.empty();
        for (const std::uint16_t channel : expected.zoomChannels)
            zoom.zoomChannels.push_back(channel);
        state.setChannelZoom(zoom);
        pass(25);
        // Removes the scans made while connecting, so that the first one found below comes from
        // this restart.
        accessory->requests.clear();
        connection.restart({.scanFirst = true});
        pass(10);
        const auto scan = std::ranges::find(accessory->requests, SCAN,
                                            [](const Packet& request) { return Command(request[2]); });
        ASSERT_NE(scan, accessory->requests.end());
        EXPECT_EQ(Packet(scan->begin() + 3, scan->end()), expected.content);
    }
}

} // namespace
