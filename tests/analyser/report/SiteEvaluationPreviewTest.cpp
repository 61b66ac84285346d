/*
 * Puts the preview of a site report into a scene and checks it from outside: the labels it shows,
 * the pixels it draws, and what its buttons do to the alert, the saved file and the preview
 * itself. A test first changes the site or writes a screenshot and then calls show(), because the
 * preview is given its site before it enters the scene.
 */
#include "analyser/report/SiteEvaluationPreview.h"

#include "analyser/popovers/SwallowTouches.h"
#include "engine/ui/scrolling/ScrollView.h"
#include "tests/analyser/report/SampleSite.h"
#include "tests/support/AccessPointStage.h"

#include <filesystem>

namespace {

using namespace engine;
using testing::HasSubstr;

struct SiteEvaluationPreviewTest : AccessPointStage {
    SiteEvaluationPreview* show() {
        SiteEvaluationPreview* preview = SiteEvaluationPreview::create();
        preview->setSiteInfo(site);
        window.scene->addChild(preview, 98);
        window.frame();
        return preview;
    }
    bool isShown() const { return !findAll<SiteEvaluationPreview>().empty(); }
    void scrollToFoot(Node* preview) {
        findAll<ui::ScrollView>(preview).at(0)->jumpToBottom();
        window.frame();
    }

    const Rect WINDOW{0, 0, 960, 640};
    SiteInfo site = makeSampleSite();
};

TEST_F(SiteEvaluationPreviewTest, DrawsThePageWithTheNewestScreenshot) {
    site.accountName = std::string(100, 'W');
    const struct {
        int width;
        Color4B color;
    } screenshots[] = {{960, Color4B::BLUE}, {5120, Color4B::RED}};
    // The second round writes a wider picture in another colour, so a preview that kept the first
    // screenshot would fail.
    for (const auto& [width, color] : screenshots) {
        writeScreenshot(width, width / 3, color);
        SiteEvaluationPreview* preview = show();
        EXPECT_THAT(readLabels(preview),
                    HasSubstr("|Signal strength: -61.5 dBm (strong)|Channel: 6 (2.437 GHz)|"));
        EXPECT_NEAR(window.find(WINDOW, Color3B(25, 176, 0)).getMidX(), 480, 5);

        // The page is 800 wide, so its text is 612.
        scrollToFoot(preview);
        const Rect picture = window.find(WINDOW, Color3B(color));
        // Centred in a window of 960, a picture of 612 starts at (960 - 612) / 2 = 174.
        EXPECT_NEAR(picture.getMinX(), 174, 1);
        EXPECT_NEAR(picture.size.width, 612, 1);
        const auto isInk = [](const Color3B& pixel) { return pixel != Color3B::WHITE; };
        const Rect account = window.find(Rect(130, 160, 700, 20), isInk);
        // A hundred wide letters must fill much of the line and still end within the picture's
        // right edge.
        EXPECT_GT(account.size.width, 500);
        EXPECT_LE(account.getMaxX(), picture.getMaxX());
        press("CANCEL");
        EXPECT_FALSE(isShown());
    }
}

TEST_F(SiteEvaluationPreviewTest, StaysUntilTheReportIsSaved) {
    int touchesBelow = 0;
    swallowTouches(window.scene, [&](Touch*, Event*) { return ++touchesBelow > 0; });
    const std::uint16_t presses = state.analyticsState.uiActionCount;
    show();
    // x = 5 lies beside the page, yet the layer beneath must not get the touch.
    touches::click(Vec2(5, 300));
    EXPECT_EQ(touchesBelow, 0);

    press("SAVE"); // without a screenshot
    EXPECT_THAT(readAlert(), HasSubstr("Report not saved"));
    press("OK");
    writeScreenshot(96, 64);
    press("EMAIL");
    EXPECT_TRUE(isShown());
    EXPECT_FALSE(std::filesystem::exists(site.pdfPath));

    press("SAVE");
    EXPECT_EQ(readAlert(), "Report saved|The report was saved as report.pdf");
    EXPECT_FALSE(isShown());
    EXPECT_TRUE(std::filesystem::exists(site.pdfPath));
    // Four buttons were pressed since the count was taken, but only two of the presses count as
    // actions.
    EXPECT_EQ(state.analyticsState.uiActionCount, presses + 2);
}

} // namespace
