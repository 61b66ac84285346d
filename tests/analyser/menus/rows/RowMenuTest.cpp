/*
 * Tests what the menus share through their rows: fitting texts, unchanged settings after a look,
 * choices and the handling of presses. `forEveryMenu` brings the program into the states in which
 * the menus have many rows and runs a check for each menu, which has to open the menu itself. Some
 * tests use the cursors menu or a small menu of their own instead. Square brackets in a row's text
 * mark the selected button.
 */
#include "analyser/menus/rows/RowMenu.h"

#include "analyser/state/LanguageManager.h"
#include "tests/support/MenuTest.h"

using namespace engine;

namespace {

/// What all menus have from their rows, tried on the real ones.
class RowMenuTest : public MenuTest {
protected:
    /// Each time in a state in which the menu has many rows.
    void forEveryMenu(const std::function<void(MenuController::Menu)>& check) {
        using enum MenuController::Menu;
        // The trace names the menu in failures, as one check runs for many of them.
        const auto visit = [&](std::initializer_list<MenuController::Menu> menus) {
            for (const MenuController::Menu menu : menus) {
                SCOPED_TRACE(menu);
                check(menu);
            }
        };
        visit({SPECTRUM_MENU, SPECTRUM_MEASURE_MENU, SPECTRUM_COLOR_MENU, SPECTRUM_CURSORS_MENU, DEMO_MENU,
               HISTORY_MENU});
        // From here on a power meter is connected, which the menus before must not have. The
        // cursors menu is visited in both states, and the trigger menu again at the end with its
        // digital rows.
        ASSERT_TRUE(plugInPowerMeter(2));
        visit({POWER_MENU, POWER_MEASURE_MENU, SPECTRUM_CURSORS_MENU, SETTINGS_MENU, TRIGGER_MENU});
        state.powerSettings.analogTriggerMode = false;
        visit({TRIGGER_MENU});
    }

    void expectRowsToFit() {
        for (const Node* row : top()->getLayouts()) {
            // A row that consists of one text may be narrower than the menu. The others have to
            // fill the available width to a hundredth of a point.
            const bool isHeading =
                row->getChildrenCount() == 1 && dynamic_cast<ui::Text*>(row->getChildren().front());
            if (!isHeading) {
                EXPECT_NEAR(row->getContentSize().width, top()->getAvailableWidth(), 0.01f);
            }
        }
        for (const ui::Button* button : program->findAll<ui::Button>(top())) {
            EXPECT_LE(button->getTitleRenderer()->getContentSize().width, button->getContentSize().width)
                << button->getTitleText();
            EXPECT_THAT(button->getTitleText(), testing::Not(testing::HasSubstr("_"))) << "a key shows";
        }
        // Each text is built anew, with the same size of type and no limits set here, to learn how
        // much room it needs. A smaller box would cut it off.
        for (const ui::Text* text : program->findAll<ui::Text>(top())) {
            const Size needed =
                MenuLayer::createUIText(text->getString(), top()->getFontSize())->getContentSize();
            EXPECT_LE(needed.width, text->getContentSize().width) << text->getString();
            EXPECT_LE(needed.height, text->getContentSize().height) << text->getString();
            EXPECT_THAT(text->getString(), testing::Not(testing::HasSubstr("_"))) << "a key shows";
        }
    }
};

} // namespace

TEST_F(RowMenuTest, RowsFillTheMenuAndCutNoTextOffInEitherLanguage) {
    forEveryMenu([this](MenuController::Menu menu) {
        for (const char* texts : {"localization/jp.json", "localization/en.json"}) {
            // Loaded before the menu is opened, so that its rows are made from these texts.
            // English comes last and stays for the next menu, and for the connecting in between.
            LanguageManager::getInstance()->load(texts);
            open(menu);
            expectRowsToFit();
        }
    });
}

TEST_F(RowMenuTest, OpeningAndClosingAMenuChangesNoSetting) {
    // None of these stands on a step of its slider.
    state.spectrumSettings.decayHold = 2.0f;
    // If a slider wrote its nearest step back on opening or closing, the comparison below would
    // find it here.
    state.spectrumSettings.decayRate = 1.234f;
    state.spectrumSettings.averageTimePeriod = 0.77f;
    state.spectrumSettings.ssidRefreshRate = 45.0f;
    forEveryMenu([this](MenuController::Menu menu) {
        // Taken anew for each menu, since connecting the meter between them may change settings.
        const auto before = getSettings();
        open(menu);
        tapBeside();
        EXPECT_EQ(top(), nullptr);
        EXPECT_EQ(getSettings(), before);
    });
}

TEST_F(RowMenuTest, EveryOptionOfAChoiceCanBeChosen) {
    int chosen = 0;
    forEveryMenu([&](MenuController::Menu menu) {
        if (menu == MenuController::HISTORY_MENU) // a replay needs a file
            return;
        open(menu);
        // From the bottom, since a choice can replace the rows below it.
        for (std::size_t row = rows().size(); row-- > 0;) {
            const std::string before = rows()[row];
            // A choice has a selected button, though not a row that starts with an arrow, where
            // the name in square brackets is a source. The colour menu is tried in all its rows,
            // even those without a selection.
            const bool isChoice = before.find('[') != std::string::npos && !before.starts_with("<");
            if (!isChoice && menu != MenuController::SPECTRUM_COLOR_MENU)
                continue;
            for (const ui::Button* button : program->findAll<ui::Button>(top()->getLayouts().at(row))) {
                const std::string title = button->getTitleText();
                if (title == "TABLE")
                    continue;
                press(row, title);
                EXPECT_THAT(rows()[row], testing::HasSubstr("[" + title + "]"));
                ++chosen;
            }
        }
    });
    // Guards against a loop that passes because it skipped nearly everything.
    EXPECT_GT(chosen, 40);
}

TEST_F(RowMenuTest, ItsRowsAreRefreshedOnceWhenItOpensAndOnceForAPress) {
    struct CountingMenu : RowMenu {
        CountingMenu() {
            init();
            autorelease();
            // The title counts how often it is asked for, so the button itself shows the number of
            // refreshes.
            addRow().button({[this] { return "PRESS " + std::to_string(++refreshes); }, [] {}});
            // Building the row may already have asked for the title; only what follows the opening
            // is to count.
            refreshes = 0;
        }
        int refreshes = 0;
    };
    auto* menu = new CountingMenu;
    MenuController::getInstance()->addMenu(menu, Rect(440, 0, 80, 75));
    settle();
    EXPECT_EQ(menu->refreshes, 1);
    press("PRESS 1");
    EXPECT_EQ(rows()[0], "PRESS 2");
}

TEST_F(RowMenuTest, APressCountsWhenItEndsOnTheButton) {
    open(MenuController::SPECTRUM_CURSORS_MENU);
    const int pressesBefore = state.analyticsState.uiActionCount;

    // The finger goes down on ON and up on OFF: neither button is pressed and no action is
    // counted.
    touches::drag(touches::centerOf(program->findButton("ON")),
                  touches::centerOf(program->findButton("OFF")));
    settle();
    EXPECT_EQ(rows()[0], "[OFF] | ON");
    EXPECT_EQ(state.analyticsState.uiActionCount, pressesBefore);

    press("ON");
    // Pressing the selected option again leaves it selected, but still counts as an action, so two
    // are added.
    press("ON");
    EXPECT_EQ(rows()[0], "OFF | [ON]");
    EXPECT_EQ(state.analyticsState.uiActionCount, pressesBefore + 2);
}

TEST_F(RowMenuTest, ASelectedButtonStaysSoAfterAPressThatWasGivenUp) {
    open(MenuController::SPECTRUM_CURSORS_MENU);
    // This time the finger starts on the selected button. Giving up the press must restore its
    // selected look and not the plain one.
    touches::drag(touches::centerOf(program->findButton("OFF")),
                  touches::centerOf(program->findButton("ON")));
    settle();
    EXPECT_EQ(rows()[0], "[OFF] | ON");
}
