/*
 * Checks a table cell on its own: which setter calls rebuild its labels, and what dividers and
 * background leave on screen. The second test draws the cell in a window and measures the coloured
 * pixels, so leftovers of an earlier call would show up.
 */
#include "analyser/tables/SSIDTableViewCell.h"

#include "tests/support/AccessPointStage.h"

namespace {

using namespace engine;
using SSIDTableViewCellTest = AccessPointStage;

TEST_F(SSIDTableViewCellTest, OnlyAnotherFontReplacesTheElements) {
    SSIDTableViewCell* cell = SSIDTableViewCell::create();
    const auto children = cell->getChildrenCount();
    cell->getSSIDLabel()->setString("Lab");
    cell->setFontSize(10);
    // The label keeps "Lab", so a size of 10 and the regular font count as no change and the
    // labels stay the same objects.
    cell->setFontName(AppState::FONT_REGULAR);
    EXPECT_EQ(cell->getSSIDLabel()->getString(), "Lab");

    cell->setFontSize(13);
    cell->setFontName(AppState::FONT_BOLD);
    // An equal number of children shows that the old labels went when the new ones came.
    EXPECT_EQ(cell->getChildrenCount(), children);
    EXPECT_EQ(cell->getCountLabel()->getTTFConfig().fontSize, 13);
    EXPECT_EQ(cell->getCountLabel()->getTTFConfig().fontFilePath, AppState::FONT_BOLD);
}

TEST_F(SSIDTableViewCellTest, DividersAndBackgroundAreReplacedAndFollowTheSize) {
    SSIDTableViewCell* cell = SSIDTableViewCell::create();
    window.scene->addChild(cell);
    cell->setPosition(100, 200);
    cell->hideElements();
    cell->setVerticalDividers({10, 10, 10});
    cell->setVerticalDividers({50, 70});
    cell->setBackgroundColor(Color4B::RED);
    cell->setBackgroundColor(Color4B(0, 0, 255, 128));
    cell->setContentSize(Size(120, 30));
    window.frame();

    // The blue background has no red in it, so red marks a divider, or a red background that was
    // not replaced.
    const auto isLine = [](const Color3B& pixel) { return pixel.r > 0; };
    EXPECT_TRUE(window.findDrawn(Rect(100, 150, 300, 100)).equals(Rect(100, 200, 120, 30)));
    EXPECT_TRUE(window.find(Rect(102, 202, 300, 100), isLine).equals(Rect(149, 202, 2, 28)));
    EXPECT_TRUE(window.find(Rect(152, 150, 300, 100), isLine).equals(Rect(152, 200, 68, 2)));
}

} // namespace
