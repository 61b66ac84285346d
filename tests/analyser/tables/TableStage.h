/*
 * Puts one table at a time into the test window and reads it back as text. show() has to come
 * first, since it sets the pointers that the other methods use.
 */
#pragma once

#include "analyser/tables/SSIDTableViewCell.h"
#include "engine/ui/table/TableView.h"
#include "tests/support/AccessPointStage.h"

template <class Table>
class TableStage : public AccessPointStage {
protected:
    using AccessPointStage::AccessPointStage;

    /// In place of the one on show.
    void show() {
        if (table)
            table->removeFromParent();
        table = Table::create();
        window.scene->addChild(table);
        view = findAll<engine::extension::TableView>(table).at(0);
        window.frame();
    }

    void reload() {
        // The table reads the access points while it reloads, so their data is locked for the
        // whole call.
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        table->reloadData();
    }

    // Null for a row that is scrolled out of sight.
    SSIDTableViewCell* cell(int row) const { return static_cast<SSIDTableViewCell*>(view->cellAtIndex(row)); }

    /// Those in sight.
    Texts readRows() const {
        // Rows out of sight are skipped, so an index into the result equals the row number only
        // while no earlier row is hidden.
        Texts rows;
        for (int row = 0; row < table->numberOfCellsInTableView(view); ++row)
            if (cell(row))
                rows.push_back(readLabels(cell(row)));
        return rows;
    }

    Table* table = nullptr;
    engine::extension::TableView* view = nullptr;
};
