/*
 * Takes a report through the running program: the request, the screenshot, the preview and the
 * saved PDF. Some tests go through the menu, others set the request flag or start the sequence
 * directly. The sequence spreads over several frames, so the tests let time pass before they look
 * for the preview or the table. The screenshot file exists while the preview is open and is gone
 * after either of its buttons.
 */
#include "analyser/report/ReportPage.h"
#include "analyser/report/SiteEvaluationPreview.h"
#include "analyser/state/AccessPoint.h"
#include "analyser/tables/SSIDTableLayer.h"
#include "tests/analyser/report/PdfReader.h"
#include "tests/support/HurriedDemo.h"
#include "tests/support/MenuTest.h"

#include <filesystem>

namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

/// From the menu to the file in the whole program, with the demo.
struct RunningReportTest : MenuTest {
    // Returns null if the preview does not come in time, so callers have to check it before they
    // press its buttons.
    SiteEvaluationPreview* waitForPreview() {
        settle(); // the pauses around the screenshot
        if (program->waitUntil([this] { return program->find<SiteEvaluationPreview>() != nullptr; }))
            settle();
        return program->find<SiteEvaluationPreview>();
    }

    static std::vector<fs::path> findPdfs() {
        std::vector<fs::path> found;
        for (const fs::directory_entry& entry : fs::directory_iterator(AppState::getWritablePath()))
            if (entry.path().extension() == ".pdf")
                found.push_back(entry.path());
        return found;
    }
};

TEST_F(RunningReportTest, ReportsOnTheChosenAccessPoint) {
    ASSERT_TRUE(hurryToGrading(*program));
    ASSERT_TRUE(program->waitUntil([this] {
        // The lock is taken anew for each look and released in between, so that the program can go
        // on changing the list while the test waits.
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        // Waits for the grade too, because without it the menu would offer to wait instead of
        // making the report.
        return std::ranges::any_of(state.accessPoints, [](const AccessPoint* heard) {
            return heard->isGraded && heard->getSSID() == "会議室";
        });
    }));
    open(MenuController::SPECTRUM_MEASURE_MENU);
    press("EVALUATE");
    press("ACCOUNT NAME", "");
    enter("Nordlys");
    press("SELECT");
    pick({"会議室 [02:5a:72:1c:0a:00]"});

    press("CREATE REPORT");
    ASSERT_NE(waitForPreview(), nullptr);
    EXPECT_TRUE(fs::exists(page::getScreenshotPath()));
    ASSERT_TRUE(program->press("CANCEL"));
    EXPECT_FALSE(fs::exists(page::getScreenshotPath()));

    press("CREATE REPORT");
    ASSERT_NE(waitForPreview(), nullptr);
    // The preview is open during the resize and has to be laid out again: SAVE must be found above
    // 640 in a height of 700.
    program->resize(800, 700);
    settle();
    EXPECT_GT(engine::touches::centerOf(program->findButton("SAVE")).y, 640);
    ASSERT_TRUE(program->press("SAVE"));
    acknowledge("Nordlys_会議室_2p4GHz_");
    EXPECT_EQ(program->find<SiteEvaluationPreview>(), nullptr);
    EXPECT_FALSE(fs::exists(page::getScreenshotPath()));
    const std::vector<fs::path> pdfs = findPdfs();
    ASSERT_EQ(pdfs.size(), 1u);
    EXPECT_THAT(readPdfText(pdfs[0]), HasSubstr("SSID: 会議室 BSSID: 02:5a:72:1c:0a:00\n"));
}

TEST_F(RunningReportTest, OfReportsThatOverlapTheLastIsMade) {
    program->scene().performSiteEvaluationSequence();
    ASSERT_NE(waitForPreview(), nullptr);
    // Each start comes while a preview is open or a sequence is still on its way. After 1.5 s
    // there is no preview, neither the old one nor one of an overtaken sequence, and after the
    // last start one appears.
    for (int report = 0; report < 3; ++report) {
        program->scene().performSiteEvaluationSequence();
        program->pass(1.5f);
        EXPECT_EQ(program->find<SiteEvaluationPreview>(), nullptr);
    }
    ASSERT_NE(waitForPreview(), nullptr);
    ASSERT_TRUE(program->press("SAVE"));
    acknowledge("Report saved");
}

TEST_F(RunningReportTest, IsGivenUpWithTheAccessoryThatHeardTheAccessPoint) {
    // Two stages at which the accessory can go: while the request still waits, and when the
    // sequence has begun. Both must end with the same message, no preview and no request left
    // over.
    const std::function<void()> beginnings[] = {
        [this] { state.misc.siteEvaluationRequested = true; },
        [this] { program->scene().performSiteEvaluationSequence(); },
    };
    for (const auto& begin : beginnings) {
        begin();
        state.misc.connectionChanged = true;
        program->pass(3);
        acknowledge("Access point not found");
        EXPECT_EQ(program->find<SiteEvaluationPreview>(), nullptr);
        EXPECT_FALSE(state.misc.siteEvaluationRequested);
    }
    state.misc.siteEvaluationRequested = true; // the answer to an alert that was open meanwhile
    program->pass();
    acknowledge("Access point not found");
}

TEST_F(RunningReportTest, TheTableStepsAsideForThePicture) {
    program->scene().showSSIDTable();
    program->scene().performSiteEvaluationSequence();
    // The table is away while the picture is taken and is back by the time the preview stands.
    program->pass(1.5f); // after the picture
    EXPECT_EQ(program->find<SSIDTableLayer>(), nullptr);
    ASSERT_NE(waitForPreview(), nullptr);
    EXPECT_NE(program->find<SSIDTableLayer>(), nullptr);
}

TEST_F(RunningReportTest, AnySsidGivesOneSoundFileInTheUsersFolder) {
    // A change of connection that is still pending would give up the report, as the test above
    // shows, so the program has to deal with it first.
    ASSERT_TRUE(program->waitUntil([this] { return !state.misc.connectionChanged; }));
    // A name that looks like a path and a format, one of zero bytes, and one of 32 bytes that are
    // not valid UTF-8. findPdfs() looks in the writable folder itself, so a file that followed the
    // "../" would be missed and the count would be 0.
    for (const std::string& ssid :
         {std::string("../a/%s%n"), std::string(32, '\0'), std::string(32, '\xE3')}) {
        state.misc.ssidMeasureState.bssid = {2, 0, 0, 0, 0, 1};
        state.misc.ssidMeasureState.setSSID(ssid);
        program->scene().performSiteEvaluationSequence();
        ASSERT_NE(waitForPreview(), nullptr);
        ASSERT_TRUE(program->press("SAVE"));
        acknowledge("Report saved");
        const std::vector<fs::path> pdfs = findPdfs();
        ASSERT_EQ(pdfs.size(), 1u) << ssid;
        EXPECT_THAT(readPdfText(pdfs[0]), HasSubstr("02:00:00:00:00:01\n"));
        // Leaves the folder empty for the next name, which expects exactly one file again.
        fs::remove(pdfs[0]);
    }
}

} // namespace
