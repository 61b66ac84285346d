/*
 * Compares the picture of a loading bar with the share of its image that its percentage should
 * show. Plain bars cut the image off, while sliced ones stretch it over the filled length. Clones
 * are looked at as well, because they must rebuild the same filling from copied state.
 */
#include "engine/ui/controls/LoadingBar.h"

#include "tests/engine/ui/Pictures.h"

using namespace engine;
using namespace engine::ui;

namespace {

using LoadingBarTest = PictureTest;

TEST_F(LoadingBarTest, ShowsTheFirstPartOfItsImageFromEitherEdge) {
    using enum LoadingBar::Direction;
    const struct {
        float percent;
        LoadingBar::Direction direction;
        const char* picture;
    } cases[] = {
        {50, LEFT, "RG.."}, {-5, LEFT, "...."}, {150, LEFT, "RGBY"}, {75, RIGHT, ".BGR"}, {25, LEFT, "R..."}};
    LoadingBar* bar = LoadingBar::create(file({"RGBY"}), 100);
    for (const auto& [percent, direction, picture] : cases) {
        // Percentages are held within 0 to 100, so -5 draws nothing and 150 the whole image. From
        // the right the image is mirrored: 75 of RGBY gives .BGR.
        bar->setPercent(percent);
        bar->setDirection(direction);
        EXPECT_EQ(look(bar), PixelArt{picture});
        EXPECT_EQ(look(bar->clone()), PixelArt{picture});
    }
}

TEST_F(LoadingBarTest, SlicedItStretchesToTheFilledLength) {
    LoadingBar* bar = LoadingBar::create(file({"RGB"}), 50);
    bar->setScale9Enabled(true);
    bar->setContentSize({10, 1});
    // Half of 10 is 5 pixels: the ends keep one each and the middle takes three.
    EXPECT_EQ(look(bar), PixelArt{"RGGGB....."});
    bar->setPercent(80);
    EXPECT_EQ(look(bar), PixelArt{"RGGGGGGB.."});
    EXPECT_EQ(look(bar->clone()), PixelArt{"RGGGGGGB.."});

    bar->setPercent(100);
    bar->setScale9Enabled(false);
    EXPECT_EQ(look(bar), PixelArt{"RGB"});
}

TEST_F(LoadingBarTest, APercentSetBeforeItHasALengthShows) {
    LoadingBar* bar = LoadingBar::create();
    bar->ignoreContentAdaptWithSize(false);
    bar->loadTexture(file({"RG"}));
    bar->setPercent(50);
    // The size arrives last and must apply the 50 percent again, giving two of four pixels.
    bar->setContentSize({4, 1});
    EXPECT_EQ(look(bar), PixelArt{"RR.."});
}

TEST_F(LoadingBarTest, ACloneOfAnEmptyBarFills) {
    // The source shows nothing at 0, so the clone must not take its full length from the visible
    // part.
    auto* clone = static_cast<LoadingBar*>(LoadingBar::create(file({"RGBY"}), 0)->clone());
    clone->setPercent(100);
    EXPECT_EQ(look(clone), PixelArt{"RGBY"});
}

} // namespace
