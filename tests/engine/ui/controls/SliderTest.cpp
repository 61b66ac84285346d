/*
 * Checks sliders in two ways. The picture tests draw a bar, its filling and its ball from images a
 * few pixels wide and compare the letters. The touch tests put a slider on a stage, send it
 * presses and moves, and compare the order of the events noted by its listeners. Positions on the
 * bar become whole percentages, which the expected strings contain.
 */
#include "engine/ui/controls/Slider.h"

#include "engine/sprites/SpriteFrame.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/engine/ui/WidgetStage.h"

using namespace engine;
using namespace engine::ui;

namespace {

using SliderTest = PictureTest;

TEST_F(SliderTest, FillsUpToItsBallAndSoDoesACloneMadeAtZero) {
    Slider* model = Slider::create(file({"WWWWWWWW"}), file({"BB"}));
    model->loadProgressBarTexture(file({"RG"}));
    model->setMaxPercent(200);
    // The ball is centred on the value, so at 0 its left half lies outside the picture.
    EXPECT_EQ(look(model), PixelArt{"BWWWWWWW"});
    for (Slider* slider : {static_cast<Slider*>(model->clone()), model}) {
        slider->setPercent(150);
        // 150 of 200 is 6 of 8 pixels. RG stretched over the bar is RRRRGGGG, cut after six, and
        // the ball then covers the pixels at 5 and 6.
        EXPECT_EQ(look(slider), PixelArt{"RRRRGBBW"});
    }
}

TEST_F(SliderTest, SlicedItsEndsKeepTheirSize) {
    Slider* slider = Slider::create(file({"YWY"}), "");
    slider->setScale9Enabled(true);
    slider->setContentSize({10, 1});
    slider->loadProgressBarTexture(file({"RGB"}));
    EXPECT_EQ(look(slider), PixelArt{"YWWWWWWWWY"});
    slider->setPercent(60);
    // 60 percent of 10 is 6 pixels: R and B keep one each and G fills the four between.
    EXPECT_EQ(look(slider), PixelArt{"RGGGGBWWWY"});
    EXPECT_EQ(look(slider->clone()), PixelArt{"RGGGGBWWWY"});

    slider->setPercent(0);
    slider->setCapInsets({0, 0, 1, 1}); // while no filling shows
    slider->setPercent(60);
    // With these insets the first pixel stretches and the other two keep their size. The filling
    // becomes RRRR, G, B, and the bar behind it eight Y, then W and Y. The hidden filling must
    // have taken the insets too.
    EXPECT_EQ(look(slider), PixelArt{"RRRRGBYYWY"});

    slider->setPercent(0);
    slider->setScale9Enabled(false);
    EXPECT_EQ(look(slider), PixelArt{"YWY"});
}

TEST_F(SliderTest, TheBallShowsItsStateWithOrWithoutImagesForIt) {
    Slider* slider = Slider::create(file({"WWWW"}), "");
    slider->loadSlidBallTextures(file({"RR"}), file({"GG"}), file({"BB"}));
    slider->setHighlighted(true);
    EXPECT_EQ(look(slider), PixelArt{"GWWW"});
    slider->setEnabled(false);
    EXPECT_EQ(look(slider), PixelArt{"BWWW"});

    slider->setEnabled(true);
    slider->setHighlighted(false);
    slider->loadSlidBallTexturePressed("missing.png");
    slider->loadSlidBallTextureDisabled("");
    slider->loadSlidBallTextureNormal(static_cast<SpriteFrame*>(nullptr));
    slider->setZoomScale(1);
    slider->setHighlighted(true);
    // Without a pressed image the normal one is enlarged instead. A zoom of 1 doubles its two
    // pixels to four, of which the right half shows. The red also proves that the null frame left
    // the normal image in place.
    EXPECT_EQ(look(slider), PixelArt{"RRWW"});
    slider->setEnabled(false);
    EXPECT_EQ(look(slider), PixelArt{"?WWW"});
    EXPECT_TRUE(looksGrayedRed(slider));
}

/// A slider from x = 100 to 300 at the height of 100, with a ball that reaches beyond the bar.
class SliderTouchTest : public StageTest {
protected:
    SliderTouchTest() {
        Texture2D* white = Sprite::create()->getTexture();
        slider->loadBarTexture(SpriteFrame::createWithTexture(white, {0, 0, 12, 6}));
        slider->loadSlidBallTextureNormal(SpriteFrame::createWithTexture(white, {0, 0, 40, 40}));
        slider->setScale9Enabled(true);
        listenTo(place(slider, {100, 95, 200, 10}, scene));
        // The event type is the index into the names. Type 0, a change of value, is noted as the
        // value itself.
        slider->addEventListener([this](Ref*, Slider::EventType type) {
            const std::string names[] = {std::to_string(slider->getPercent()), "down", "up", "dropped"};
            note(names[static_cast<int>(type)]);
        });
    }

    Slider* slider = Slider::create();
};

TEST_F(SliderTouchTest, JumpsToAPressAndFollowsTheDragWhereverItGoes) {
    // A frame must pass before the press, since a touch before the first one leaves the value
    // alone.
    director.frame();
    touches::press({199.8f, 100});
    // 99.8 of 200 is 49.9 percent, which is cut to 49 and not rounded.
    EXPECT_EQ(heard(), "began 49 down");
    touches::move({251, 400});
    // 151.5 of 200 is again 75 percent once cut, so this move adds no event.
    touches::move({251.5f, 400});
    touches::move({900, 400});
    touches::move({0, 400});
    touches::release({0, 400});
    EXPECT_EQ(heard(), "75 100 0 ended click up");
}

TEST_F(SliderTouchTest, APressOnItsMiddleIsHalfOfItWhereverItStands) {
    slider->setContentSize({100, 10});
    // The odd step puts the slider at fractional positions, where a rounding error could turn 50
    // into 49.
    for (float x = 0; x < 800; x += 1.3f) {
        slider->setPosition({x, 95});
        director.frame();
        touches::click({x + 50, 100});
        EXPECT_EQ(slider->getPercent(), 50) << x;
        slider->setPercent(0);
    }
}

TEST_F(SliderTouchTest, IsHitOnItsBallToo) {
    director.frame();
    // This point is above the bar, which ends at 105, and far from the ball. The ball at 0 covers
    // 80 to 120 both ways, so the next press hits it beside the bar.
    touches::click({200, 115});
    EXPECT_EQ(heard(), "");
    touches::press({90, 115});
    touches::cancel({90, 115});
    EXPECT_EQ(heard(), "began down cancelled dropped");
}

TEST_F(SliderTouchTest, ATouchBeforeItsFirstFrameLeavesTheValue) {
    slider->setPercent(30);
    touches::click({101, 96});
    EXPECT_EQ(heard(), "30 began down ended click up");
}

TEST_F(SliderTouchTest, ReportsEveryChangeThatIsSetWithinItsRange) {
    slider->addGenericEventListener([this](Ref*, int event) { note("generic" + std::to_string(event)); });
    // 150 is stored as 100, so the 100 that follows changes nothing and is not reported.
    for (const int percent : {150, 100, -5})
        slider->setPercent(percent);
    EXPECT_EQ(heard(), "100 generic0 0 generic0");
}

TEST_F(SliderTouchTest, MayBeRemovedByItsListener) {
    slider->addEventListener([this](Ref*, Slider::EventType) {
        slider->removeFromParent();
        note("event");
    });
    director.frame();
    // The press causes a value event and a down event. The first removes the slider, the second
    // must still arrive, and the drag must add no more.
    touches::drag({200, 100}, {250, 100});
    EXPECT_EQ(heard(), "began event event");
}

} // namespace
