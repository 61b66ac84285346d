/*
 * Checks the text files in which measured values are logged. A log is started and stopped through
 * a stage in the shared state: the test requests it, and the next add() carries it out and sets
 * the stage in turn. The lines are read back from the writable folder and compared, with patterns
 * where the clock has a say. Besides the format, the tests cover what happens when a file cannot
 * be written.
 */
#include "analyser/acquisition/MeasurementLog.h"

#include "analyser/state/UserFiles.h"
#include "engine/files/FileUtils.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/support/CleanState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::MatchesRegex;
using testing::SizeIs;
using testing::StartsWith;
using Misc = MiscellaneousSettingsAndInfo;
using Settings = SpectrumSettings;

constexpr const char* SPECTRUM_SETTINGS = "Spectrum Mode :: Frequency: MHz :: Amplitude: dBm";
// The first member tells spectrum from power. With everything left at its default the kind is
// power, as below.
constexpr MeasurementLog::Kind AT_5GHZ{true, Settings::BAND_5GHZ, {}};
constexpr MeasurementLog::Kind POWER{};

class MeasurementLogTest : public testing::Test {
protected:
    /// Ends the log and reads what it wrote.
    std::vector<std::string> getLines() {
        // Ending the log first closes the file, so that the whole text can be read.
        log.endDataLogging();
        std::vector<std::string> lines;
        for (const auto& file : std::filesystem::directory_iterator(AppState::getWritablePath())) {
            if (file.path().extension() != ".csv")
                continue;
            EXPECT_THAT(file.path().filename().string(), MatchesRegex("Skarvo_[0-9]{8}_[0-9]{6}\\.csv"));
            std::ifstream text(file.path());
            for (std::string line; std::getline(text, line);)
                lines.push_back(line);
            // Names carry nothing finer than six digits of time, and one test makes several logs
            // in quick succession. Removing the file keeps the lines of one log out of the next.
            std::filesystem::remove(file);
        }
        return lines;
    }
    // Only asks for a log. The file is made by the next add(), which also sets the stage to
    // LOG_RUNNING.
    void start() { state.misc.dataLoggingStage = Misc::LOG_START_REQUESTED; }

    const CleanState clean;
    AppState& state = clean.state;
    MeasurementLog log;
};

TEST_F(MeasurementLogTest, SaysWhatFollowsWheneverThatChanges) {
    log.add(AT_5GHZ, std::vector{-1.0f}); // nobody wants it
    start();
    log.add(AT_5GHZ, std::vector{-85.5f, -90.25f});
    EXPECT_EQ(state.misc.dataLoggingStage, Misc::LOG_RUNNING);
    log.add(AT_5GHZ, std::vector{-80.0f, NAN});
    log.settingsChanged();
    log.add(AT_5GHZ, std::vector{-81.0f});
    log.add({true, Settings::BAND_2P4GHZ, {}}, std::vector{-82.0f});
    log.settingsChanged();
    log.add(POWER, std::vector{-1.0f, -2.0f});
    state.misc.dataLoggingStage = Misc::LOG_STOP_REQUESTED;
    // Carries out the stop instead of writing: -3 does not appear among the lines below.
    log.add(POWER, std::vector{-3.0f});
    EXPECT_EQ(state.misc.dataLoggingStage, Misc::LOG_OFF);

    const std::string date = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}\\.000,";
    const std::string seconds = "[0-9]+\\.[0-9]{3},";
    // The first row has the full date, later ones the seconds since then. New settings repeat only
    // the settings line, while another band brings a new title and new frequencies. The change
    // announced just before the power row adds nothing beyond the power title and its scales.
    EXPECT_THAT(getLines(),
                ElementsAre("Spectrum", SPECTRUM_SETTINGS, StartsWith("Freq (MHz):, 5145.0,5146.4,"),
                            MatchesRegex(date + "-85.5000,-90.2500"), MatchesRegex(seconds + "-80.0000,nan"),
                            SPECTRUM_SETTINGS, MatchesRegex(seconds + "-81.0000"), "Spectrum",
                            StartsWith("Freq (MHz):,2400.0,2400.4,"), MatchesRegex(seconds + "-82.0000"),
                            "Power", MatchesRegex("time:,.*,s/div, Power:,.*,dBm/div,"),
                            MatchesRegex(seconds + "-1.0000,-2.0000")));
}

TEST_F(MeasurementLogTest, NamesTheFrequencyOfEachBin) {
    struct Case {
        std::uint8_t product;
        Settings::DisplayFrequencyBand band;
        Settings::DisplaySub1GHzBand region;
        std::ptrdiff_t count;
        const char* first;
        const char* last;
    };
    // The count is that of the commas, one before each frequency. First and last bin lie on the
    // ends of the range: 768 bins from 5925 to 7125 are 767 steps of 1200 / 767 = 1.564537, which
    // gives the second value, 5926.564537.
    for (const Case& expected :
         {Case{2, Settings::BAND_2P4GHZ, {}, 96, ", 2400,2401,", ",2495"},
          Case{7, Settings::BAND_2P4GHZ, {}, 245, ",2400.0,2400.4,", ",2495.7"},
          Case{7, Settings::BAND_5GHZ, {}, 512, ", 5145.0,", ",5860.0"},
          Case{11, Settings::BAND_SUB1GHZ, Settings::REGION_EUROPE, 256, ",862.00,862.03,", ",869.00"},
          Case{11, Settings::BAND_SUB1GHZ, Settings::REGION_SINGAPORE, 256, ",866.00,", ",927.00"},
          Case{11, Settings::BAND_SUB1GHZ, Settings::REGION_433MHZ, 256, ",387.00,", ",464.00"},
          Case{12, Settings::BAND_6GHZ, {}, 768, ", 5925,5926.564537,", ",7125"}}) {
        AccessoryInfo info;
        info.setProduct(expected.product);
        state.setAccessoryInfo(info);
        start();
        // One value is enough, because the frequencies come from the product, band and region and
        // not from the length of the row.
        log.add({true, expected.band, expected.region}, std::vector{-1.0f});
        const std::vector<std::string> lines = getLines();
        // Title, settings, frequencies and the single row.
        ASSERT_THAT(lines, SizeIs(4));
        EXPECT_THAT(lines[2], StartsWith(std::string("Freq (MHz):") + expected.first));
        EXPECT_THAT(lines[2], EndsWith(expected.last));
        EXPECT_EQ(std::ranges::count(lines[2], ','), expected.count);
    }
}

TEST_F(MeasurementLogTest, GivesSamplesThatRollATimeEach) {
    start();
    // The samples lie 60000 ms apart, so they are written at 0, 60 and 120 seconds, each on a line
    // of its own. The patterns allow for a few seconds more.
    log.add(POWER, std::vector{-1.0f, -2.0f, -3.0f}, 60000);
    const std::vector<std::string> lines = getLines();
    ASSERT_THAT(lines, SizeIs(5));
    EXPECT_THAT(lines[2], EndsWith(".000,-1.0000"));
    EXPECT_THAT(lines[3], MatchesRegex("6[0-9]\\.[0-9]{3},-2.0000"));
    EXPECT_THAT(lines[4], MatchesRegex("12[0-9]\\.[0-9]{3},-3.0000"));
}

TEST_F(MeasurementLogTest, IsCompleteAtAnyTime) {
    start();
    log.add(POWER, std::vector{-1.0f});
    const std::filesystem::directory_entry file(AppState::getWritablePath() + listUserFiles().at(0));
    // Taken while the log is still open. The same size after the end shows that add() leaves
    // nothing in a buffer, so a log that is cut off keeps its rows.
    const std::uintmax_t size = file.file_size();
    log.endDataLogging();
    EXPECT_EQ(std::filesystem::file_size(file), size);
}

TEST_F(MeasurementLogTest, EndsWhenItCannotBeWritten) {
    start();
    {
        const FullDisk disk(20000);
        // A row of 100 values takes about 800 characters, so 1000 rows go far beyond the limit.
        // The count only makes sure that the loop ends if the log does not.
        for (int row = 0; row < 1000 && state.misc.dataLoggingStage != Misc::LOG_OFF; ++row)
            log.add(POWER, std::vector(100, -1.0f));
        EXPECT_EQ(state.misc.dataLoggingStage, Misc::LOG_OFF);
    }
    // The log switches itself off, but the rows written before the disk was full remain readable.
    EXPECT_GT(getLines().size(), 10u);

    // Where no file can be made
    engine::FileUtils::getInstance()->setWritablePath("/proc/");
    start();
    log.add(POWER, std::vector{-1.0f});
    EXPECT_EQ(state.misc.dataLoggingStage, Misc::LOG_OFF);
}

} // namespace
