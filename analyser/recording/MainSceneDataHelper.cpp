/*
 * Brings the views up to date with the recording, one pass at a time. A pass notes what is on
 * show, reads the events after the last position into a LoadedEvents, and then shows first the
 * sweeps and after them the reports, each under a lock of its own. Position, display number and
 * take count move on once both are shown, so a pass that is broken off leaves them alone and asks
 * for a full reload. Noise floor and channel utilization come last, as they are worked out from
 * what is then on show.
 */
#include "analyser/recording/MainSceneDataHelper.h"

#include "analyser/recording/ChannelUtilization.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/recording/LoadedEvents.h"
#include "analyser/state/AppState.h"
#include "engine/base/Log.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::int64_t SLICE = 60000; // ms read at once, since the recorder waits meanwhile

} // namespace

void MainSceneDataHelper::processData() {
    AppState& state = *AppState::sharedInstance();
    // What is asked for from here on is for the next pass.
    const bool isRequested = _reload.exchange(false);
    const Display display = getDisplay();
    DatabaseController& database = *(display.isReplay ? state.playbackDatabase : state.liveDatabase);
    if (!database.isOpen()) {
        // The request was taken off above, so it is put back for a pass that finds the database
        // open.
        if (isRequested)
            _reload = true;
        return;
    }

    // Fetched before the events are read, so that a count that changes during the pass differs
    // from the stored one in the next pass and brings a reload.
    const std::uint64_t takeCount = database.getTakeCount();
    const bool isOther = display.number != _displayNumber;
    // Reading only goes forward. When the window now ends before the last event read, what is on
    // show reaches too far and has to be built again.
    bool reload = isRequested || isOther || takeCount != _takeCount || display.end < _position.time;
    Position position = reload ? Position() : _position;
    LoadedEvents loaded;
    // Traces that hold their extremes must not go on with those of another recording.
    loaded.isClearDue = isOther;
    const bool isRead = read(database, display, position, loaded);
    if (loaded.hasRefused && std::exchange(_refusingDisplay, display.number) != display.number)
        engine::log("Sweeps are left out that are longer than their band can hold");
    const bool hasNewData = loaded.hasSweeps() || !loaded.reports.empty();
    reload |= loaded.isClearDue;
    // Sweeps may already be on show when showReports() gives up. The position has not moved, so
    // adding the same sweeps again would double them; the next pass has to replace everything
    // instead.
    if (!isRead || !showSweeps(display, reload, loaded) || !showReports(database, display, reload, loaded)) {
        _reload = true;
        return;
    }
    _position = position;
    _displayNumber = display.number;
    _takeCount = takeCount;

    if (hasNewData) {
        AppState::DataLock lock({AppState::SPECTRUM_DATA, AppState::ACCESS_POINT_DATA});
        calculateNoiseFloor();
        if (!state.misc.ssidUtilizationTableEditMode)
            calculateChannelUtilization(state);
    }
}

MainSceneDataHelper::Display MainSceneDataHelper::getDisplay() {
    const MiscellaneousSettingsAndInfo& misc = AppState::sharedInstance()->misc;
    AppState::DataLock lock({AppState::SPECTRUM_DATA}); // whoever puts something else on show holds them all
    const std::int64_t end = misc.displayEndTime;
    // With an end of 600000, a range of 180000 and data since 500000 the window starts at 500000,
    // not at 420000.
    return {misc.displayNumber, misc.isPlaybackMode,
            std::max(misc.dataStartTime.get(), end - misc.displayTimeRange.get()), end};
}

// read() asks without a lock, just to end early. The two show methods ask again under theirs,
// where the display number can no longer change.
bool MainSceneDataHelper::isOver(const Display& display) const {
    return _isStopped || AppState::sharedInstance()->misc.displayNumber != display.number;
}

bool MainSceneDataHelper::read(DatabaseController& database, const Display& display, Position& position,
                               LoadedEvents& loaded) const {
    RecordedSettings settings(database);
    const Position before = position;
    const auto take = [&](Database::EventRow& event) {
        // Compared with the position before the pass, since the current one moves with each event.
        // After {5000, 80} an event at 5000 with id 81 is new, while id 80 was seen.
        if (event.timestamp <= before.time && event.id <= before.id)
            return;
        // Moves on for events that are left out below as well, so that they are not looked at
        // again.
        position = {std::max(position.time, event.timestamp), std::max(position.id, event.id)};
        const RecordedSettings::Entry* recordedUnder = settings.find(event.appStateId);
        if (!recordedUnder)
            return;
        const bool isOnAxis = // a replay turns to the region instead
            display.isReplay || !isOfOtherRegion(recordedUnder->appState.spectrumBand,
                                                 AppState::sharedInstance()->spectrumSettings.sub1GHzBand);
        if (event.type == Database::EVENT_CLEAR_WAVEFORM)
            loaded.clear();
        else if (event.type == Database::EVENT_RSSI_DATA && !event.data.empty() && isOnAxis)
            loaded.addSweep(event, *recordedUnder);
        else if (event.type == Database::EVENT_SSID_DATA &&
                 event.timestamp >= display.end - ACCESS_POINT_LIFE)
            loaded.addReport(std::move(event));
        // Set by events that add nothing, too: a replay shows the settings of the last event.
        loaded.settings = *recordedUnder;
    };
    // Begins at the last time itself, not after it, since more events may carry the same one. Both
    // ends of a slice belong to it: from 0 the first is 0 to 59999 and the next starts at 60000.
    for (std::int64_t from = std::max(display.start, before.time); from <= display.end; from += SLICE) {
        for (Database::EventRow& event :
             database.getShownEvents(from, std::min(from + SLICE - 1, display.end))) {
            if (isOver(display))
                return false;
            take(event);
        }
    }
    return true;
}

// Returns true where there is nothing to do, because false makes processData() load the whole
// window again.
bool MainSceneDataHelper::showReports(DatabaseController& database, const Display& display, bool reload,
                                      const LoadedEvents& loaded) const {
    // A reload goes on even without reports, as the old list must still be emptied.
    if (!reload && loaded.reports.empty())
        return true;
    AppState& state = *AppState::sharedInstance();
    AppState::DataLock lock({AppState::ACCESS_POINT_DATA});
    if (isOver(display))
        return false;
    if (state.misc.ssidUtilizationTableEditMode)
        return true;
    if (reload)
        state.clearSpectrumSSIDData();
    std::vector<AccessPoint*> heard; // together, since each call looks through the whole list
    for (const Database::EventRow& report : loaded.reports) {
        std::vector<AccessPoint*> accessPoints;
        database.loadAccessPointListsFromEventRow(&accessPoints, report);
        heard.insert(heard.end(), accessPoints.begin(), accessPoints.end());
        state.misc.receivedScanCount++;
    }
    state.addAccessPointsToAppStateList(&heard, true);
    state.misc.ssidTableReloadRequested = state.misc.ssidUtilizationTableReloadRequested = true;
    return true;
}
