/*
 * Tests the table of access points on a stage of its own, without the program's threads. A test
 * adds access points to the state with hear and calls reload to have the table take them over;
 * until then it goes on showing what it loaded before. Results are read as row texts, cell
 * positions or pixels.
 */
#include "analyser/tables/SSIDTableLayer.h"

#include "engine/ui/controls/ImageView.h"
#include "engine/ui/controls/LoadingBar.h"
#include "tests/analyser/tables/TableStage.h"

namespace {

using namespace engine;
using enum AccessPointBand;
using testing::ElementsAre;
using testing::HasSubstr;

struct SSIDTableLayerTest : TableStage<SSIDTableLayer> {
    using TableStage::TableStage;

    void hearMany(int count, AccessPointBand band = Band2p4GHz) {
        // Numbers go on from the size of the list, so a second call continues the names, while
        // after clearing they start again at 1.
        while (count-- > 0)
            hear("Net " + std::to_string(state.accessPoints.size() + 1), band);
    }
    // The smallest offset shows the top of the list, and each row is 26 points high. The extra
    // point moves just inside the row, so that it, and not the one above, is the first in view.
    void scrollTo(int row) { view->setContentOffset(view->minContainerOffset() + Vec2(0, 26.0f * row + 1)); }
};

TEST_F(SSIDTableLayerTest, ListsTwoBandsWithTheDisplayedOneFirst) {
    show();
    EXPECT_THAT(readRows(),
                ElementsAre("2.4 GHz", "No access points found", "5 GHz", "No access points found"));

    AccessPoint& lab = hear("Lab");
    lab.security = AccessPointSecurity::Wpa2;
    // The flags are set out of order, yet the row must read "a/b/n".
    lab.phyFlags = AccessPoint::PHY_N | AccessPoint::PHY_B | AccessPoint::PHY_A;
    lab.rssi = -67.5f;
    lab.seenCount = 12;
    // Neither of the two listed bands is 6 GHz, so this one gets no row but still counts among the
    // three in the footer.
    hear("Six", Band6GHz);
    hear("", Band5GHz).security = AccessPointSecurity::Open;
    state.misc.receivedScanCount = 7;
    state.spectrumSettings.frequencyBand = SpectrumSettings::BAND_5GHZ;
    reload();
    EXPECT_THAT(readRows(), ElementsAre("5 GHz", "OPEN|||-60 dBm|[00:1a:2b:3c:4d:03]|36|5.180|0", "2.4 GHz",
                                        "WPA2|a/b/n|Lab|-68 dBm|[00:1a:2b:3c:4d:01]|6|2.437|12"));
    // The lock of an open network is made transparent, while its image view stays in the cell.
    EXPECT_EQ(cell(1)->getSecurityImageView()->getOpacity(), 0);
    EXPECT_EQ(cell(3)->getSecurityImageView()->getOpacity(), 255);
    EXPECT_EQ(cell(1)->getRSSIBar()->getColor(), Color3B::YELLOW);
    EXPECT_THAT(readLabels(table), HasSubstr("Access points: 3   Total scans: 7"));
}

TEST_F(SSIDTableLayerTest, HeadersChooseAndFlipTheOrder) {
    show();
    // The first press on a column picks its own starting order, upwards for names and channels but
    // downwards for the signal. Pressing it again flips the order, and the button has to be found
    // by its title with the sign.
    for (const auto& [pressed, shown] : {std::pair("SSID", "SSID+"),
                                         {"RSSI", "RSSI-"},
                                         {"RSSI-", "RSSI+"},
                                         {"CH.", "CH.+"},
                                         {"CH.+", "CH.-"}}) {
        press(pressed);
        // Taking the request back here makes sure that the next press has to raise it anew.
        EXPECT_TRUE(state.misc.ssidTableReloadRequested.exchange(false));
        reload();
        EXPECT_NE(findButton(shown), nullptr) << shown;
    }
    EXPECT_EQ(state.spectrumSettings.ssidSortCriteria, SpectrumSettings::SORT_CHANNEL);
    EXPECT_EQ(state.spectrumSettings.ssidSortOrder, SpectrumSettings::SORT_DESCENDING);
    // The utilization table has its own order, which these presses must leave alone.
    EXPECT_EQ(state.spectrumSettings.utilizationSortCriteria, SpectrumSettings::SORT_GRADE);
}

TEST_F(SSIDTableLayerTest, AReloadKeepsTheTopRowAndScrollingSeesOnlyWhatWasLoaded) {
    hearMany(60);
    show();
    scrollTo(30);
    hearMany(5);
    reload();
    // The title is row 0, so row 30 is the 30th network. Rows added at the end make the list
    // longer but must not shift the one at the top.
    EXPECT_THAT(readRows().front(), HasSubstr("|Net 30|"));

    press("CLEAR");
    EXPECT_TRUE(state.accessPoints.empty());
    // The state is already empty, but no reload has followed. Cells created by scrolling must come
    // from the loaded copy, not from the state.
    scrollTo(45);
    EXPECT_THAT(readRows().front(), HasSubstr("|Net 45|"));

    // The list shrinks to 25 networks while the view stands at row 45, so the reload has to bring
    // it back to the end.
    hearMany(25);
    reload();
    EXPECT_EQ(view->getContentOffset().y, 0); // the last rows
    view->setContentOffset(Vec2(0, 15));      // pulled beyond them
    reload();
    EXPECT_EQ(view->getContentOffset().y, 0);
    press("CLEAR");
    reload();
    // An emptied list is shorter than the view and has to stand at its top.
    EXPECT_EQ(view->getContentOffset(), view->minContainerOffset());
}

TEST_F(SSIDTableLayerTest, RecycledCellsKeepNothingOfTheirLastRow) {
    // A name this wide needs a smaller font, which would show if a recycled cell kept it.
    hear(std::string(32, 'W'));
    hearMany(29);
    hearMany(30, Band5GHz);
    show();
    const std::vector<Color4B> fresh = window.pixels();

    // Going row by row makes cells pass from networks to titles. Row 31 is the second title, after
    // one title and 30 networks.
    for (int row = 0; row <= 25; ++row)
        scrollTo(row);
    window.frame();
    const Rect title(cell(31)->convertToWorldSpace(Vec2(0, 3)), Size(930, 22));
    // The box around all pixels that are not white gives the title's place and width, which reveal
    // a font size or position left over from a network.
    const Rect ink = window.find(title, [](const Color3B& pixel) { return pixel != Color3B::WHITE; });
    EXPECT_NEAR(ink.getMinX(), title.getMinX() + 5, 2);
    EXPECT_NEAR(ink.size.width, 36, 4); // "5 GHz"

    for (int row = 25; row >= 0; --row)
        scrollTo(row);
    // The picture must match the first one exactly, so the view goes back to the very offset it
    // had then, without the extra point of scrollTo.
    view->setContentOffset(view->minContainerOffset());
    window.frame();
    EXPECT_TRUE(window.pixels() == fresh);
}

TEST_F(SSIDTableLayerTest, NoNameLeavesItsPlaceInTheRow) {
    // Control characters turn into spaces, percent signs stay as they are and a zero byte ends the
    // name. A broken UTF-8 sequence gives one replacement character, so the stray byte and the cut
    // sequence make two.
    const std::pair<std::string, std::string> cases[] = {
        {std::string(32, 'W'), std::string(32, 'W')},
        {"WWWWWWW WWWWWWW WWWWWWW WWWWWWW", "WWWWWWW WWWWWWW WWWWWWW WWWWWWW"},
        {"one\ntwo\r\x7F%s%n", "one two  %s%n"},
        {std::string("ab\0cd", 5), "ab"},
        {"a\xFF\xE3\x81", "a\uFFFD\uFFFD"}};
    for (const auto& [ssid, text] : cases)
        hear(ssid);
    show();
    for (int row = 1; const auto& [ssid, text] : cases) {
        SSIDTableViewCell* shown = cell(row++);
        Label* label = shown->getSSIDLabel();
        EXPECT_EQ(label->getString(), text);
        EXPECT_EQ(label->getStringNumLines(), 1) << text;
        // A fresh label at the font size finally used measures the text by itself, free of any
        // size set on the label in the cell.
        const float width = Label::createWithTTF(text, AppState::FONT_REGULAR, label->getRenderingFontSize())
                                ->getContentSize()
                                .width;
        EXPECT_LE(label->getPositionX() + width, shown->getRSSIBar()->getPositionX()) << text;
    }
}

TEST_F(SSIDTableLayerTest, TheSmallestScreenHasTwoLinesInARow) {
    state.misc.screenType = MiscellaneousSettingsAndInfo::SCREEN_0;
    hear("Lab");
    show();
    EXPECT_EQ(findButton("BSSID"), nullptr);
    // The two lines stand 26 points apart, name above and address below, which is why the address
    // needs no header of its own.
    EXPECT_EQ(cell(1)->getSSIDLabel()->getPositionY(), 39);
    EXPECT_EQ(cell(1)->getBSSIDLabel()->getPositionY(), 13);
    EXPECT_EQ(readRows()[1], "?||Lab|-60 dBm|[00:1a:2b:3c:4d:01]|6|2.437|0");
}

struct NarrowSSIDTableLayerTest : SSIDTableLayerTest {
    // At a width of 600 the fixed columns leave no room for the name.
    NarrowSSIDTableLayerTest() : SSIDTableLayerTest(600) {}
};

TEST_F(NarrowSSIDTableLayerTest, ANameWithoutRoomDoesNotCoverTheSignal) {
    hear("Lab");
    show();
    EXPECT_THAT(readRows()[1], testing::Not(HasSubstr("Lab")));
    // The name is left out altogether, and the signal bar must still begin to the right of the
    // mode.
    EXPECT_GT(cell(1)->getRSSIBar()->getPositionX(), cell(1)->getModeLabel()->getBoundingBox().getMaxX());
}

} // namespace
