/*
 * Writes reports as PDF files and has independent command line tools read them back, so the checks
 * rest on what another reader sees. The fixture provides what a report needs: a language, a
 * screenshot on the disk and a filled SiteInfo. Most tests change one of these, call write() and
 * look at the text, the picture or the files left in the folder. The tools qpdf, pdftotext and
 * pdfimages have to be installed.
 */
#include "analyser/report/ReportPdf.h"

#include "analyser/report/PdfDocument.h"
#include "analyser/state/LanguageManager.h"
#include "tests/analyser/recording/FullDisk.h"
#include "tests/analyser/report/PdfReader.h"
#include "tests/analyser/report/SampleSite.h"
#include "tests/support/CleanState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

// Calls itself once for each repetition and ends at 0, so count must not be negative.
std::string repeat(const std::string& text, int count) {
    return count == 0 ? "" : text + repeat(text, count - 1);
}

struct ReportPdfTest : testing::Test, CleanState {
    ReportPdfTest() {
        LanguageManager::getInstance()->load("localization/en.json");
        // Without a screenshot on the disk no report is written, as the last test shows.
        writeScreenshot(960, 640);
    }

    bool write() { return writeReportPdf(site, site.pdfPath); }
    std::string writeAndRead() { return write() ? readPdfText(site.pdfPath) : "not written"; }

    // Members are initialised after the base classes, so CleanState is in place when
    // makeSampleSite() asks AppState for the writable path.
    SiteInfo site = makeSampleSite();
};

TEST_F(ReportPdfTest, OtherReadersGetItsFiguresBack) {
    // Shows the rounding and the units: 30.25 becomes 30.2, 84.4 becomes 84%, 2437 MHz becomes
    // 2.437 GHz and 144400 becomes 144.4 Mbps. pdftotext ends each page with a form feed, so the
    // single one at the end means one page.
    EXPECT_EQ(writeAndRead(), "Site evaluation\n"
                              "B\n"
                              "SSID: Lab BSSID: 00:1a:2b:3c:4d:5e\n"
                              "Signal strength: -61.5 dBm (strong) Channel: 6 (2.437 GHz)\n"
                              "SNR: 30.2 dB Band: 2.4 GHz\n"
                              "SINR: 12.0 dB Co-channel access points: 3\n"
                              "Utilization grade: B (84%) Adjacent-channel access points: 0\n"
                              "Maximum data rate: 144.4 Mbps\n"
                              "Screenshot:\n"
                              "Account: Müller\n"
                              "Address: 東京都\n"
                              "Created: 3/4/2026 1:02:03 PM\n\f");
}

TEST_F(ReportPdfTest, LongTextsStayWholeBetweenTheMarginsInJapaneseToo) {
    LanguageManager::getInstance()->load("localization/jp.json");
    site.ssid = repeat("W", 32);
    // The different last character reveals a text that was cut. The name is looked for in one
    // piece, so a line break inside it would fail the test too.
    site.accountName = repeat("株", 99) + "終";
    site.internalSSID = true;
    const std::string text = writeAndRead();
    EXPECT_THAT(text, HasSubstr("電波環境評価\n"));
    EXPECT_THAT(text, HasSubstr(site.ssid));
    EXPECT_THAT(text, HasSubstr("00:1a:2b:3c:4d:5e\n信号強度: -61.5 dBm (強い)"));
    EXPECT_THAT(text, HasSubstr("* 測定器の接続時のみ測定できます。\n"));
    EXPECT_THAT(text, HasSubstr(site.accountName));
}

TEST_F(ReportPdfTest, WrappingLosesNoCharacterAndAlwaysEnds) {
    PdfDocument pdf;
    pdf.setFont(12);
    EXPECT_THAT(pdf.wrap("one two three", 60), ElementsAre("one two ", "three"));
    // A full-width character at size 12 is 12 points wide: 100 / 12 gives 8 to a line, and 20 fall
    // into 8, 8 and 4.
    EXPECT_THAT(pdf.wrap(repeat("あ", 20), 100),
                ElementsAre(repeat("あ", 8), repeat("あ", 8), repeat("あ", 4)));
    // Not even one character fits these widths. Each line must still take one, or the wrapping
    // would not come to an end.
    for (const float width : {1.0f, -20.0f})
        EXPECT_THAT(pdf.wrap("aあé", width), ElementsAre("a", "あ", "é"));
}

TEST_F(ReportPdfTest, TheScreenshotShrinksToTheRoomThatIsLeft) {
    // Pixels of the picture, and how many of them come on an inch of the page.
    const std::tuple<int, int, const char*> cases[] = {
        {100, 50, "72"}, {936, 100, "144"}, {100, 1412, "288"}};
    // 100 pixels at 72 to the inch are drawn at their own size. 936 at 144 are 6.5 inches or 468
    // points, the width that is left, and 1412 at 288 are 353 points, the height that is left.
    // Equal figures in both directions mean that the picture is not distorted.
    for (const auto& [width, height, perInch] : cases) {
        writeScreenshot(width, height);
        ASSERT_TRUE(write());
        EXPECT_THAT(runOnPdf("pdfimages -list", site.pdfPath, "| tail -n 1"),
                    testing::ContainsRegex(std::string(" rgb .* ") + perInch + " +" + perInch + " "));
    }
}

TEST_F(ReportPdfTest, AFailureLeavesNoFile) {
    const auto countFiles = [this] { return std::distance(fs::directory_iterator(folder.path()), {}); };
    ASSERT_TRUE(write());
    const auto size = fs::file_size(site.pdfPath);
    fs::remove(site.pdfPath);
    const auto before = countFiles();

    EXPECT_FALSE(writeReportPdf(site, ""));
    EXPECT_FALSE(writeReportPdf(site, folder.path("missing/report.pdf")));
    {
        // 100 bytes less than the whole file needs, so the writing fails after it has begun.
        const FullDisk disk(size - 100);
        EXPECT_FALSE(write());
    }
    // Counts all files, so a partly written one under another name would show as well. It has to
    // come before the steps below, which remove and add files themselves.
    EXPECT_EQ(countFiles(), before);

    const std::string screenshot = page::getScreenshotPath();
    fs::resize_file(screenshot, fs::file_size(screenshot) / 2);
    EXPECT_FALSE(write());
    fs::remove(screenshot);
    EXPECT_FALSE(write());

    // The screenshot is back, so the empty logo is the one thing wrong. The folder comes first in
    // the search paths, and its logo hides the real one.
    writeScreenshot(10, 10);
    folder.write(page::LOGO_FILE, "");
    engine::FileUtils::getInstance()->setSearchPaths({folder.path(), fs::absolute("resources")});
    EXPECT_FALSE(write());
    engine::FileUtils::getInstance()->setSearchPaths({folder.path()}); // no fonts
    EXPECT_FALSE(write());
    EXPECT_FALSE(fs::exists(site.pdfPath));
}

} // namespace
