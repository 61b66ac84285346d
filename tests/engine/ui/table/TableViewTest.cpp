/*
 * A table view is scrolled, edited and tapped, and the cells it shows and the taps it reports are
 * compared with expected text. The fixture is both data source and delegate: a list of numbers
 * supplies the rows, each number becomes a cell's tag, and highlights and taps are noted with the
 * cell's index. Changing the list does not tell the table anything, so tests edit the list first
 * and then call the table. Rows are 30 points high in a view of 100, so three and a part of a
 * fourth show at the top.
 */
#include "engine/ui/table/TableView.h"

#include "tests/engine/ui/WidgetStage.h"

#include <cmath>
#include <map>
#include <numeric>

using namespace engine;
using namespace engine::extension;

namespace {

constexpr float ROW = 30;
constexpr Size VIEW(100, 100);

/// A table at the origin whose cells are tagged with the numbers of a list.
class TableViewTest : public ui::StageTest, public TableViewDataSource, public TableViewDelegate {
protected:
    // Replaces the earlier table with a new one and numbers the rows from 0. The count of cells
    // made goes on over several calls.
    void fill(int count, TableView::VerticalFillOrder order = TableView::VerticalFillOrder::TOP_DOWN) {
        rows.resize(count);
        std::iota(rows.begin(), rows.end(), 0);
        scene->removeAllChildren();
        table = TableView::create(this, VIEW);
        table->setVerticalFillOrder(order);
        table->setDelegate(this);
        scene->addChild(table);
    }
    /// Each cell as tag@place, from the top down or from the right to the left. The place is that of its
    /// lower left corner in the view.
    std::string shown() const {
        std::multimap<float, int, std::greater<>> cells;
        for (Node* cell : table->getContainer()->getChildren()) {
            const Vec2 corner = cell->convertToWorldSpace(Vec2::ZERO);
            // The sum serves both directions, as cells differ along one axis only and the other
            // coordinate is 0. Two cells at one place would both be listed.
            cells.emplace(corner.x + corner.y, cell->getTag());
        }
        std::string text;
        for (const auto& [place, tag] : cells)
            text += std::to_string(tag) + "@" + std::to_string(std::lround(place)) + " ";
        return text;
    }
    // A positive distance lifts the content and brings later rows into view.
    void scrollBy(float y) { table->setContentOffset(table->getContentOffset() + Vec2(0, y)); }

    Size cellSizeForTable(TableView*) override { return {40, ROW}; }
    std::int64_t numberOfCellsInTableView(TableView*) override { return std::ssize(rows); }
    TableViewCell* tableCellAtIndex(TableView* asking, std::int64_t index) override {
        TableViewCell* cell = asking->dequeueCell();
        if (!cell) {
            cell = TableViewCell::create();
            ++cellsMade;
        }
        // Reused cells must come back without an index, just like new ones.
        EXPECT_EQ(cell->getIdx(), TableViewCell::NO_INDEX);
        // The checked access throws if the table asks for a row that the list does not have.
        cell->setTag(rows.at(index));
        return cell;
    }
    void tableCellHighlight(TableView*, TableViewCell* cell) override {
        note("down" + std::to_string(cell->getIdx()));
    }
    void tableCellUnhighlight(TableView*, TableViewCell* cell) override {
        note("up" + std::to_string(cell->getIdx()));
    }
    void tableCellTouched(TableView*, TableViewCell* cell) override {
        note("touched" + std::to_string(cell->getIdx()));
        if (removesItself)
            table->removeFromParent();
    }

    std::vector<int> rows;
    TableView* table = nullptr;
    int cellsMade = 0;
    bool removesItself = false;
};

TEST_F(TableViewTest, ShowsTheCellsInSight) {
    fill(10);
    EXPECT_EQ(shown(), "0@70 1@40 2@10 3@-20 ");
    scrollBy(45);
    // Row 0 has gone from 70 to 115, above the view's 100, and is dropped. Row 4 has come up from
    // -50 to -5 and shows its upper part.
    EXPECT_EQ(shown(), "1@85 2@55 3@25 4@-5 ");
    EXPECT_EQ(table->cellAtIndex(4)->getTag(), 4);
    EXPECT_EQ(table->cellAtIndex(0), nullptr);
    table->reloadData();
    EXPECT_EQ(shown(), "0@70 1@40 2@10 3@-20 ");

    fill(10, TableView::VerticalFillOrder::BOTTOM_UP);
    EXPECT_EQ(shown(), "9@70 8@40 7@10 6@-20 ");
    table->setDirection(TableView::Direction::HORIZONTAL);
    table->reloadData();
    EXPECT_EQ(shown(), "2@80 1@40 0@0 ");

    fill(2);
    EXPECT_EQ(shown(), "0@70 1@40 ");
    fill(0);
    EXPECT_TRUE(table->getContentSize().equals(Size::ZERO));
    // Without a data source a reload has nobody to ask and must still return.
    TableView::create()->reloadData();
}

TEST_F(TableViewTest, MakesNoMoreCellsThanFitInTheView) {
    fill(10000);
    for (int step = 0; step < 200; ++step)
        scrollBy(step < 100 ? 17 : 2000);
    // Three whole rows take 90 points, and the other 10 can show parts of two more, so five cells
    // are enough if they are reused, for small steps and for leaps alike.
    EXPECT_LE(cellsMade, 5);
}

TEST_F(TableViewTest, UpdatesInsertsAndRemovesSingleCells) {
    fill(10);
    scrollBy(5);
    rows[1] = 11;
    // Row 1 is in sight and gets its new number. The indexes -1 and 10 lie just outside the list
    // and must change nothing.
    for (const int index : {1, -1, 10})
        table->updateCellAtIndex(index);
    EXPECT_EQ(shown(), "0@75 11@45 2@15 3@-15 ");

    rows.erase(rows.begin() + 1);
    table->removeCellAtIndex(1);
    EXPECT_EQ(shown(), "0@75 2@45 3@15 ");

    fill(10);
    rows.insert(rows.begin() + 2, 22);
    table->insertCellAtIndex(2);
    // The new row adds 30 points at the top while the offset stays, so row 0 is 30 too high. Going
    // back 30 and up 5 puts it at 75.
    scrollBy(-ROW + 5); // the offset counts from the bottom
    EXPECT_EQ(shown(), "0@75 1@45 22@15 2@-15 ");
}

TEST_F(TableViewTest, CopesWithAListThatChangesBeforeTheReload) {
    fill(5);
    rows.resize(1000);
    scrollBy(75);
    table->updateCellAtIndex(999);
    // Until the reload the table goes by the five rows it knows, so nothing appears below row 4
    // and index 999 is ignored.
    EXPECT_EQ(shown(), "2@85 3@55 4@25 ");

    rows.resize(1);
    // Rows 0 and 1 would come back into sight, but the list now has only one, and asking for the
    // second would throw.
    scrollBy(-75);
    EXPECT_EQ(table->cellAtIndex(0)->getTag(), 0);
}

TEST_F(TableViewTest, ReportsTheRowThatWasTapped) {
    // Row 1 lies between 40 and 70.
    const Vec2 onRow1(50, 55);
    const struct {
        // Runs between the press and the release. Where it ends the touch itself, the later
        // release must add no further notes.
        std::function<void()> meanwhile;
        const char* expected;
    } cases[] = {
        {[] {}, "down1 up1 touched1"},
        {[] {
             touches::move({50, 90});
         },
         "down1 up1"},
        {[] {
             touches::cancel({50, 55});
         },
         "down1 up1"},
        {[] {
             touches::release({150, 55});
         },
         "down1"},
        {[] {
             touches::press({50, 20}, 1), touches::release({50, 20}, 1);
         },
         "down1 up1"},
        {[&] { table->setVisible(false); }, "down1"},
        {[&] {
             // Row 8 is out of sight and row 0 is not the pressed one. Neither these updates nor
             // two reloads may lose the tap on row 1.
             table->updateCellAtIndex(8), table->updateCellAtIndex(0), table->reloadData(),
                 table->reloadData();
         },
         "down1 up1 touched1"},
        {[&] { rows.resize(1), table->reloadData(); }, "down1"},
        {[&] { director.frame(), removesItself = true; }, "down1 up1 touched1"},
    };
    // The case that makes the table remove itself while it reports the tap has to stay last, since
    // its flag is not reset.
    for (const auto& [meanwhile, expected] : cases) {
        fill(10);
        touches::press(onRow1);
        meanwhile();
        touches::release(onRow1);
        EXPECT_EQ(heard(), expected);
    }
}

} // namespace
