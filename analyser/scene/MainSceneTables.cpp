/*
 * Opens, closes and refreshes the two tables of access points and keeps the flags in the shared
 * state in step with them. Each show function first removes the other table, so at most one
 * exists, and a null pointer stands for a closed one. updateTables gathers the requests for a
 * refresh once a frame and drops old access points at intervals.
 */
#include "analyser/scene/MainScene.h"
#include "analyser/state/AppState.h"
#include "analyser/tables/SSIDTableLayer.h"
#include "analyser/tables/SSIDUtilizationTableLayer.h"

#include <algorithm>
#include <utility>

namespace {

template <class Table>
bool show(Table*& table, engine::Node& scene, int order) {
    if (!table && (table = Table::create()))
        scene.addChild(table, order);
    // False when the table could not be created, so that the flag in the state does not claim a
    // table that is not there.
    return table != nullptr;
}

template <class Table>
void remove(Table*& table, Shared<bool>& shown) {
    // The member is nulled first, so code that runs during the removal no longer finds the table
    // through it.
    if (table)
        std::exchange(table, nullptr)->removeFromParent();
    shown = false;
    // Left set, it would stop the loading and grading of access points with nothing on show to say why.
    AppState::sharedInstance()->misc.ssidUtilizationTableEditMode = false;
}

template <class Table>
void reload(Table* table, bool sort, SpectrumSettings::SSIDSortCriteria criteria,
            SpectrumSettings::SSIDSortOrder order) {
    if (!table)
        return;
    // One lock spans sorting and reloading, so the table reads the list in the order just made.
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    if (sort)
        AppState::sharedInstance()->sortAccessPointsUsingCriteria(criteria, order);
    table->reloadData();
}

} // namespace

void MainScene::showSSIDTable() {
    removeSSIDUtilizationTable();
    AppState::sharedInstance()->misc.ssidTableShown = show(_ssidTable, *this, ORDER_TABLE);
}

void MainScene::removeSSIDTable() {
    AppState& state = *AppState::sharedInstance();
    remove(_ssidTable, state.misc.ssidTableShown);
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    state.wifiChannelStatistics.clear();
}

void MainScene::reloadSSIDTable(bool sort) {
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    reload(_ssidTable, sort, settings.ssidSortCriteria, settings.ssidSortOrder);
}

void MainScene::showSSIDUtilizationTable() {
    removeSSIDTable();
    AppState::sharedInstance()->misc.ssidUtilizationTableShown =
        show(_ssidUtilizationTable, *this, ORDER_TABLE);
}

void MainScene::removeSSIDUtilizationTable() {
    remove(_ssidUtilizationTable, AppState::sharedInstance()->misc.ssidUtilizationTableShown);
}

void MainScene::reloadSSIDUtilizationTable(bool sort) {
    const SpectrumSettings& settings = AppState::sharedInstance()->spectrumSettings;
    reload(_ssidUtilizationTable, sort, settings.utilizationSortCriteria, settings.utilizationSortOrder);
}

void MainScene::updateTables(float dt) {
    constexpr float AGEING_PERIOD = 10; // seconds
    AppState& state = *AppState::sharedInstance();
    MiscellaneousSettingsAndInfo& misc = state.misc;

    // Both are taken before the reload, so that a request made meanwhile is served in the next frame.
    bool due = misc.ssidTableReloadRequested.exchange(false);
    // Unlike ||, this evaluates the right side even when due is already true, so both flags are
    // cleared in the same frame.
    due |= misc.ssidUtilizationTableReloadRequested.exchange(false);
    _tableRefreshTimer += dt;
    // The timer also runs while no table is open or one is being edited. Once past 10 s, the
    // ageing follows in the first frame that allows it.
    if ((_ssidTable || _ssidUtilizationTable) && !misc.ssidUtilizationTableEditMode &&
        _tableRefreshTimer >= AGEING_PERIOD) {
        _tableRefreshTimer = 0;
        due = true;
        // This lock ends with the block, before the reload functions take the same one.
        AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
        state.removeAccessPointsBefore(
            std::max<std::int64_t>(misc.displayEndTime - MainSceneDataHelper::ACCESS_POINT_LIFE, 0));
    }
    if (due) {
        reloadSSIDTable(true);
        reloadSSIDUtilizationTable(true);
    }
}
