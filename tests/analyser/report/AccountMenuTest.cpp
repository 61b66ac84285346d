/*
 * Works the account menu as a user would, by clicking its buttons and closing the menus that open
 * above it. What is typed or picked takes effect when the upper menu closes, so the helpers end
 * with closeTop(), and the tests then compare the button titles with the shared AppState. The
 * report button either shows an alert with a reason or a question, or sets
 * siteEvaluationRequested, which is as far as these tests follow it.
 */
#include "analyser/report/AccountMenu.h"

#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "tests/support/AccessPointStage.h"

namespace {

using namespace engine;
using enum AccessPointBand;
using enum SpectrumSettings::DisplayFrequencyBand;
using testing::ElementsAre;
using testing::HasSubstr;

struct AccountMenuTest : AccessPointStage {
    // Used as positions in what findAll() returns, so the order must be that of the buttons in the
    // menu.
    enum Row { NAME, ADDRESS, SSID, REPORT };

    AccountMenuTest() {
        menus.addMenu(menu, Rect(440, 0, 80, 75));
        settle();
    }

    ui::Button* button(Row row) { return findAll<ui::Button>(menu).at(row); }
    LabelInputMenu& input() { return dynamic_cast<LabelInputMenu&>(*menus.getTopMenu()); }
    void closeTop() {
        menus.hideTopMenu(false);
        settle();
    }
    void enter(Row row, const std::string& text) {
        click(button(row));
        input().setString(text);
        closeTop();
    }
    Texts readPicker() {
        Texts rows;
        // The loop includes the returned number itself. For the four rows expected below it is 3,
        // the index of the last one.
        for (unsigned row = 0; row <= menu->getNumberOfRowsPerColumn(0); ++row)
            rows.push_back(menu->getStringForElement(0, row));
        return rows;
    }

    AccountMenu* menu = AccountMenu::create();
    MiscellaneousSettingsAndInfo::SSIDMeasureState& measured = state.misc.ssidMeasureState;
};

TEST_F(AccountMenuTest, TakesAnyAddressButNoNameThatCouldBeAPath) {
    click(button(NAME));
    for (const char* name : {"a/b", "a\\b"}) {
        input().setString(name);
        closeTop();
        EXPECT_THAT(readAlert(), HasSubstr("Invalid name"));
        press("OK");
        EXPECT_EQ(input().getString(), name);
    }
    // Eighteen characters are too long for the title, which keeps the first and the last seven
    // around three dots: 7 + 3 + 7 = 17.
    input().setString("ABCDEFGHIJKLMNOPQR");
    closeTop();
    // Cancel drops the refused entry and closes the input, so the long name from before is still
    // the stored one at the end.
    enter(NAME, "a/b");
    press("Cancel");
    EXPECT_EQ(menus.getTopMenu(), menu);
    EXPECT_EQ(button(NAME)->getTitleText(), "ABCDEFG...LMNOPQR");
    enter(ADDRESS, "東京都千代田区丸の内1/2");
    EXPECT_EQ(button(ADDRESS)->getTitleText(), "東京都千代田区丸の内1/2");
    EXPECT_EQ(state.accountState.accountName, "ABCDEFGHIJKLMNOPQR");
    EXPECT_EQ(state.accountState.accountAddress, "東京都千代田区丸の内1/2");
}

TEST_F(AccountMenuTest, ThePickerOpensOnTheMeasuredAccessPointAndCutsNoCharacter) {
    hear("Lab");
    hear("Five", Band5GHz);
    hear(std::string(4, '\0'));
    const AccessPoint& japanese = hear("あいうえおかきくけc");
    measured.setAccessPoint(&japanese);

    click(button(SSID));
    // Five was heard in the other band and is left out, which is why the addresses go from 01 to
    // 03.
    EXPECT_THAT(readPicker(), ElementsAre("Lab [00:1a:2b:3c:4d:01]", "[HIDDEN] [00:1a:2b:3c:4d:03]",
                                          "あ...c [00:1a:2b:3c:4d:04]", "UNKNOWN"));
    // Closed without moving the selection: the choice can stay the same only if the picker had
    // opened on it.
    closeTop();
    EXPECT_EQ(measured.bssid, japanese.bssid);
    EXPECT_EQ(button(SSID)->getTitleText(), "あいう...きくけc");

    click(button(SSID));
    dynamic_cast<PickerViewMenu&>(*menus.getTopMenu()).centerSelection(0, 0, false);
    state.clearSpectrumSSIDData(); // the picker keeps what it shows
    closeTop();
    EXPECT_EQ(measured.getSSID(), "Lab");

    // With the access points cleared, closing the picker takes the choice back.
    click(button(SSID));
    closeTop();
    EXPECT_FALSE(measured.isSet());
    EXPECT_EQ(button(SSID)->getTitleText(), "SELECT");
}

TEST_F(AccountMenuTest, SaysTheFirstReasonAgainstAReport) {
    const AccessPoint none;
    AccessPoint gone;
    // Makes an address that counts as chosen although hear() has not entered it.
    gone.bssid[0] = 2;
    const AccessPoint& lab = hear("Lab");
    const AccessPoint& six = hear("Six", Band6GHz);
    // Several reasons can hold at once, and the table fixes which one is told. In the first row
    // the device, the access point and the band are all wrong, and the device wins; in the second
    // the missing choice comes before the band; in the third the band comes before the search for
    // the access point.
    const struct {
        bool internal;
        const AccessPoint& chosen;
        SpectrumSettings::DisplayFrequencyBand band;
        const char* reason;
    } cases[] = {{true, none, BAND_SUB1GHZ, "No device connected"},
                 {false, none, BAND_SUB1GHZ, "No access point selected"},
                 {false, gone, BAND_SUB1GHZ, "2.4 and 5 GHz bands only"},
                 {false, gone, BAND_2P4GHZ, "Access point not found"},
                 {false, lab, BAND_5GHZ, "not in the 5 GHz band"},
                 {false, lab, BAND_6GHZ, "not in the displayed band"},
                 {false, six, BAND_6GHZ, "2.4 and 5 GHz bands only"}};
    for (const auto& [internal, chosen, band, reason] : cases) {
        state.demoState.internalSSID = internal;
        measured.setAccessPoint(&chosen);
        state.spectrumSettings.frequencyBand = band;
        click(button(REPORT));
        EXPECT_THAT(readAlert(), HasSubstr(reason));
        press("OK");
    }
    EXPECT_FALSE(state.misc.siteEvaluationRequested);
}

TEST_F(AccountMenuTest, OffersToWaitForTheGrade) {
    measured.setAccessPoint(&hear("Lab"));
    AccessoryInfo accessory;
    accessory.sweepPeriod[AccessoryInfo::INDEX_2P4GHZ] = 0.24f;
    state.setAccessoryInfo(accessory);
    // With 40 sweeps the alert asks to wait. The 61 that are added later would take 61 * 0.24 s =
    // 14.64 s, which is the "about 15 s", and with 101 in all the report is requested without a
    // question.
    addSweeps(40);
    for (const auto& [answer, requested] : {std::pair("Cancel", false), {"Wait", true}}) {
        click(button(REPORT));
        EXPECT_THAT(readAlert(), HasSubstr("about 15 s"));
        press(answer);
        // exchange() reads the request and clears it at once, so that one answer does not show in
        // the next round or in the last check.
        EXPECT_EQ(state.misc.siteEvaluationRequested.exchange(false), requested);
    }

    addSweeps(61);
    click(button(REPORT));
    EXPECT_EQ(readAlert(), "");
    EXPECT_TRUE(state.misc.siteEvaluationRequested);
}

} // namespace
