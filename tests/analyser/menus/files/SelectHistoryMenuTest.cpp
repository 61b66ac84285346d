/*
 * Opens the history selection over a button of the bar and checks the size of its overlay and
 * where the five symbols lie.
 */
#include "analyser/menus/files/SelectHistoryMenu.h"

#include "analyser/menus/files/SelectHistoryMenuOverlay.h"
#include "tests/support/MenuTest.h"

using namespace engine;
using SelectHistoryMenuTest = MenuTest;

TEST_F(SelectHistoryMenuTest, FillsTheWindowAboveTheBarWithItsSymbolsInTheCorners) {
    MenuController::getInstance()->addMenu(SelectHistoryMenu::create(1000, 2000), Rect(440, 0, 80, 75));
    settle();
    auto* overlay = program->find<SelectHistoryMenuOverlay>();
    ASSERT_NE(overlay, nullptr);
    EXPECT_EQ(top()->getContentSize().width, 950);
    EXPECT_TRUE(overlay->getContentSize().equals(Size(940, 545)));

    // Three symbols stand 35 points apart at the top left. The other two end 10 points from the
    // right edge, centred 10 points from the bottom and the top.
    const Vec2 origins[] = {{10, 510}, {45, 510}, {80, 510}, {905, -2.5f}, {905, 522.5f}};
    ASSERT_EQ(overlay->getChildren().size(), std::size(origins));
    for (std::size_t i = 0; i < std::size(origins); ++i)
        EXPECT_TRUE(overlay->getChildren().at(i)->getBoundingBox().equals(Rect(origins[i], Size(25, 25))))
            << i;
}
