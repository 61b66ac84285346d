/*
 * Checks the path of a text from its language file to the screen: LanguageManager looks up a
 * format by its key, and formatText() fills in typed arguments as printf would. Neither throws on
 * bad input: a missing text comes back as its key, and a format that does not fit its arguments
 * comes back unchanged. The tests of the language files build on both of these answers.
 */
#include "analyser/state/FormatText.h"
#include "analyser/state/LanguageManager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

TEST(FormatText, PrintsLikePrintf) {
    EXPECT_EQ(formatText("%d%% of %s", {5, std::string("all")}), "5% of all");
    // The conversion decides how an argument is read: -1 becomes 2^32 - 1 under %u, and the byte
    // 10 prints as a number, not as a character.
    EXPECT_EQ(formatText("%02x:%u|%-4i|%+.1e", {std::uint8_t{10}, -1, 7, 0.5f}),
              "0a:4294967295|7   |+5.0e-01");
    // Each star takes an argument of its own: 4 is the width for 2, and 1 the precision for 2.25.
    EXPECT_EQ(formatText("%lld %*d %.*f", {-5000000000ll, 4, 2, 1, 2.25}), "-5000000000    2 2.2");
    // Long enough to overrun a buffer of some fixed size.
    EXPECT_EQ(formatText("%s", {std::string(5000, 'x')}), std::string(5000, 'x'));
}

TEST(FormatText, LeavesAFormatAloneThatDoesNotFit) {
    EXPECT_EQ(formatText("%s", {5}), "%s");
    EXPECT_EQ(formatText("%d", {"5"}), "%d");
    // One argument is missing, so not even the first %d is filled in.
    EXPECT_EQ(formatText("%d %d", {5}), "%d %d");
    EXPECT_EQ(formatText("none", {5}), "none");
    // In printf %n would write through a pointer, so it is never passed on.
    EXPECT_EQ(formatText("%n", {5}), "%n");
    EXPECT_EQ(formatText("100%", {}), "100%");
}

class LanguageTest : public testing::TestWithParam<const char*> {
protected:
    // The path is relative, so the tests have to run in the directory that holds resources.
    LanguageTest() { texts.load(std::filesystem::absolute("resources/localization") / GetParam()); }

    LanguageManager texts;
};

// Every text that the program prints with, and what it prints.
TEST_P(LanguageTest, FormatsFitTheirArguments) {
    struct Case {
        const char* key;
        // Only refers to its elements, which live as long as the array below. A Case copied out of
        // this test would point to nothing.
        std::initializer_list<FormatArgument> arguments;
    };
    const Case formats[] = {
        {"ACCOUNT_MENU_WAIT_FOR_UTILIZATION_ALERT_MSG", {"12"}},
        {"CAPTURE_MENU_FILE_EXISTS_ALERT_MSG", {"name"}},
        {"CHANNEL_GUIDE_POPOVER_2_4GHZ_20MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_2_4GHZ_40MHZ_ABOVE", {1}},
        {"CHANNEL_GUIDE_POPOVER_2_4GHZ_40MHZ_BELOW", {1}},
        {"CHANNEL_GUIDE_POPOVER_5GHZ_20MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_5GHZ_40MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_5GHZ_80MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_5GHZ_160MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_6E_80MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_6E_160MHZ", {1}},
        {"CHANNEL_GUIDE_POPOVER_B", {1}},
        {"CHANNEL_GUIDE_POPOVER_G", {1}},
        {"CHANNEL_GUIDE_POPOVER_SES_CUSTOM", {1}},
        {"CHANNEL_GUIDE_POPOVER_ZIGBEE", {1}},
        {"DATALOG_RENAME_CONFIRM_ALERT_MSG", {"old", "new"}},
        {"SITE_EVALUATION_RSSI_TEXT_BAD", {"-90 dBm"}},
        {"SITE_EVALUATION_RSSI_TEXT_FAIR", {"-90 dBm"}},
        {"SITE_EVALUATION_RSSI_TEXT_GOOD", {"-80 dBm"}},
        {"SITE_EVALUATION_RSSI_TEXT_STRONG", {"-60 dBm"}},
        {"SITE_EVALUATION_SSID", {"name", 1, 2, 3, 4, 5, 6}},
        {"SITE_EVALUATION_SUCCESS_ALERT_MSG", {"file"}},
        {"SPECTRUM_SSID_MEASURE_GRADE_LINE_2_2", {"-60"}},
        {"SPECTRUM_SSID_MEASURE_GRADE_LINE_3", {"30", "20"}},
        {"SSID_LAYER_SELECT_AP_CONFIRM_ALERT_MSG", {"name"}},
        {"SSID_TABLE_INFO_LABEL", {3, 4}},
        {"SSID_UTILIZATION_TABLE_ADD_SSID_CONFIRM_MSG", {"name"}},
        {"SSID_UTILIZATION_TABLE_REMOVE_SSID_CONFIRM_MSG", {"name"}},
    };
    for (const auto& [key, arguments] : formats) {
        const std::string format = texts.getStringForKey(key);
        // A missing key would come back as itself.
        EXPECT_NE(format, key);
        // An unchanged format means that the arguments did not fit. A text without any placeholder
        // fails here too.
        EXPECT_NE(formatText(format, arguments), format) << key;
    }
}

// Both languages get the same arguments, so a translation may not change their number, order or
// type.
INSTANTIATE_TEST_SUITE_P(Languages, LanguageTest, testing::Values("en.json", "jp.json"));

TEST(LanguageManager, ShowsTheKeyOfAMissingText) {
    const auto file = std::filesystem::temp_directory_path() / "texts.json";
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before it is loaded.
    std::ofstream(file) << R"({"GREETING": "Good day", "NUMBER": 5})";
    LanguageManager texts;
    texts.load(file);
    EXPECT_EQ(texts.getStringForKey("GREETING"), "Good day");
    // A value that is not a string counts as missing.
    EXPECT_EQ(texts.getStringForKey("NUMBER"), "NUMBER");
    EXPECT_EQ(texts.getStringForKey("FAREWELL"), "FAREWELL");

    // Broken off in the middle of a string. Neither this file nor an absent one may make load()
    // throw.
    std::ofstream(file) << "{\"GREETING\": \"Good";
    LanguageManager none;
    none.load(file);
    none.load(file.string() + ".missing");
    EXPECT_EQ(none.getStringForKey("GREETING"), "GREETING");
    std::filesystem::remove(file);
}

} // namespace
