/*
 * Puts a picker with one wheel per column on the stage and checks which rows it shows, rests on
 * and commits. The fixture is both data source and delegate: the picker asks it for counts, texts
 * and colours, and hands over its selection on leaving, which is collected in commits. push() has
 * to come first, because onWheel() and turn() work from the picker and the row counts that it
 * stores. The manual clock decides how fast a drag is, while pass() lets the animations run.
 */
#include "analyser/popovers/PickerViewMenu.h"
#include "tests/analyser/popovers/PopoverStage.h"
#include "tests/support/ManualClock.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace std::chrono_literals;

namespace {

using Rows = std::vector<unsigned int>;

class PickerViewMenuTest : public PopoverStage, public PickerViewDataSource, public PickerViewDelegate {
protected:
    // A picker that is still shown commits to this object when the scene goes. The base destructor
    // takes the scene away too, but by then commits and the overrides are gone.
    ~PickerViewMenuTest() override { menus.setMainScene(nullptr); }

    // The counts are stored before the picker gets its data source, as it may ask at once. No
    // frame is drawn here, so each test decides how long the picker is on show.
    void push(const Rows& counts, const Rows& selected) {
        rowCounts = counts;
        picker = PickerViewMenu::create();
        picker->setDataSource(this);
        picker->setDelegate(this);
        menus.addMenu(picker, BOX);
        picker->setSelectedRows(selected);
    }

    /// A point on a wheel, so many rows below the band.
    Vec2 onWheel(int column, float rowsBelow = 0) const {
        // The middle of column 1 of 3 is at 1.5 / 3 of the width. Rows below the band are
        // subtracted because y grows upwards.
        const Size size = picker->getContentSize();
        return picker->convertToWorldSpace(
            Vec2((column + 0.5f) * size.width / rowCounts.size(), size.height / 2 - rowsBelow * ROW_PITCH));
    }

    /// Drags a wheel upwards by up to four rows and lets go of it slowly, or throws it.
    void turn(int column, float rows, std::chrono::milliseconds duration = 1s) {
        // Press and release lie evenly about the band: 3.2 rows run from 1.6 below it to 1.6
        // above, or 89.6 points. Over one second that is a slow drag, over 200 ms a throw at 448
        // points a second. Negative rows turn the wheel the other way.
        touches::press(onWheel(column, rows / 2));
        clock.advance(duration);
        touches::move(onWheel(column, -rows / 2));
        touches::release(onWheel(column, -rows / 2));
        pass(3);
    }

    unsigned int getNumberOfColumns() override { return rowCounts.size(); }
    unsigned int getNumberOfRowsPerColumn(unsigned int column) override { return rowCounts.at(column); }
    std::string getStringForElement(unsigned int, unsigned int) override { return rowText; }
    unsigned int getRGBTextColorForElement(unsigned int, unsigned int row) override {
        return row == RED_ROW ? 0xFF0000 : 0x808080;
    }
    void pickerViewWillExit(PickerViewMenu* leaving) override {
        commits.push_back(leaving->getSelectedRows());
    }

    static constexpr float ROW_PITCH = 28;
    static constexpr unsigned int RED_ROW = 3;
    ManualClock clock;
    PickerViewMenu* picker = nullptr;
    Rows rowCounts;
    std::string rowText = "HHH";
    std::vector<Rows> commits;
};

TEST_F(PickerViewMenuTest, UntouchedItCommitsTheRowsThatWereSetWithinTheirColumns) {
    for (const float secondsShown : {0.0f, 1.0f}) {
        commits.clear();
        push({9, 5, 0, 3}, {4, 7, 2});
        pass(secondsShown);
        // Losing the scene makes the picker leave and commit; the scene is then put back for the
        // next round.
        menus.setMainScene(nullptr);
        menus.setMainScene(window.scene);
        // Row 4 of 9 stays, 7 becomes 4 as the last of 5 rows, the empty column gives 0, and so
        // does the column for which no row was set.
        EXPECT_EQ(commits, (std::vector<Rows>{{4, 4, 0, 0}}));
    }
}

TEST_F(PickerViewMenuTest, TheSelectedRowShowsUnderTheBandInItsColour) {
    push({9}, {RED_ROW});
    pass();
    const Rect box = picker->getBoundingBox();
    const Rect red = window.find(box, [](Color3B pixel) { return pixel.r > 180 && pixel.g < 80; });
    const Rect band = window.find(box, [](Color3B pixel) { return pixel.b > pixel.r + 70; });
    EXPECT_NEAR(band.size.height, 24, 1);
    EXPECT_NEAR(band.getMidY(), box.getMidY(), 1);
    EXPECT_NEAR(red.getMidY(), box.getMidY(), 2);
    EXPECT_NEAR(red.getMidX(), box.getMidX(), 2);
}

TEST_F(PickerViewMenuTest, ARowWiderThanItsWheelShowsBothEnds) {
    // Red at both edges, with only spaces between, is found only if neither end of the text is cut
    // off.
    rowText = "HH" + std::string(60, ' ') + "HH";
    push({9}, {RED_ROW});
    pass();
    const Rect box = picker->getBoundingBox();
    const Rect red = window.find(box, [](Color3B pixel) { return pixel.r > 180 && pixel.g < 80; });
    EXPECT_GT(red.size.width, 0.9f * box.size.width);
}

TEST_F(PickerViewMenuTest, ADragAThrowOrATapChoosesARow) {
    push({20, 99, 20}, {5, 5, 5});
    pass();
    turn(0, 3.2f);
    turn(1, 3.2f, 200ms);
    touches::click(onWheel(2, -2));
    pass();
    EXPECT_TRUE(commits.empty());
    tapBackground();
    ASSERT_EQ(commits.size(), 1u);
    // The slow drag goes from 5 to 8.2 and settles on 8, the throw over the same distance runs on
    // beyond 8, and the tap two rows above the band takes 5 - 2 = 3.
    EXPECT_THAT(commits[0], testing::ElementsAre(8, testing::Gt(8), 3));
}

TEST_F(PickerViewMenuTest, TheFirstAndTheLastRowComeToRestUnderTheBand) {
    for (const unsigned int count : {2, 4, 8}) {
        push({count}, {0});
        pass();
        for (const float rows : {4, -4}) {
            turn(0, rows, 50ms);
            const unsigned int end = rows > 0 ? count - 1 : 0;
            EXPECT_EQ(picker->getCurrentlyCenteredRows(), Rows{end}) << count;
            // A wheel that rests beyond its end would still name that row, but not the next one.
            touches::click(onWheel(0, rows > 0 ? -1 : 1));
            pass();
            EXPECT_EQ(picker->getCurrentlyCenteredRows(), Rows{rows > 0 ? end - 1 : 1}) << count;
        }
        tapBackground();
    }
}

TEST_F(PickerViewMenuTest, APickerOnShowTurnsToValidRowsAndReloadsAtTheFirst) {
    push({5, 5}, {1, 1});
    pass();
    picker->setSelectedRows({7, 3});
    pass();
    // Row 7 does not exist among five, so the first wheel stays at 1. Before the picker was shown,
    // such a row would have become the last one.
    EXPECT_EQ(picker->getCurrentlyCenteredRows(), (Rows{1, 3}));

    rowCounts = {2};
    picker->reloadData();
    window.frame();
    EXPECT_EQ(picker->getCurrentlyCenteredRows(), Rows{0});
}

TEST_F(PickerViewMenuTest, ACoveredPickerCommitsAndComesBackAsItWas) {
    push({9}, {2});
    pass();
    turn(0, 2);
    open(new ButtonMenu);
    tapBackground();
    turn(0, 1);
    tapBackground();
    // The first commit, 2 + 2 = 4, comes when the other menu covers the picker. It returns at 4,
    // is turned to 5 and commits again when it is closed.
    EXPECT_EQ(commits, (std::vector<Rows>{{4}, {5}}));
}

} // namespace
