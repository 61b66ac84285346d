#include "analyser/recording/MainSceneDataHelper.h"

#include "analyser/accessory/ChannelUtilization.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/recording/RecordedSettings.h"
#include "analyser/state/AppState.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::int64_t SLICE = 60000; // ms read at once, since the recorder waits meanwhile

} // namespace

void MainSceneDataHelper::processData() {
    AppState& state = *AppState::sharedInstance();
    const MiscellaneousSettingsAndInfo& misc = state.misc;
    const bool playback = misc.isPlaybackMode;
    DatabaseController* database = playback ? state.playbackDatabase.load() : state.liveDatabase;
    if (!database || !database->isOpen())
        return;

    const std::string path = database->getPath();
    const bool isOtherRecording = std::exchange(_path, path) != path;
    const std::int64_t windowEnd = misc.displayEndTime;
    const std::int64_t windowStart =
        std::max(misc.dataStartTime.get(), windowEnd - misc.displayTimeRange.get());
    const bool isRequested = _reload.exchange(false);
    // The window ends before what was read when the clock was set back.
    const bool reload = isRequested || isOtherRecording || windowEnd < _newestTime;
    if (reload)
        _newestTime = _newestId = -1;

    const Events events = _readEvents(*database, windowStart, windowEnd);

    if (playback && events.settingsId > 0) {
        RecordedSettings settings(*database);
        settings.find(events.settingsId);
        if (reload && settings.getHardware().valid)
            state.setAccessoryInfo(makeAccessoryInfo(settings.getHardware()));
        if (settings.getAppState().id >= 0)
            applySettings(settings.getAppState(), state);
    }

    // Traces that hold their extremes must not go on with those of another recording.
    if (events.isClearDue || isOtherRecording)
        _clearAllData();
    _pruneOldData(windowStart);
    if (reload)
        state.resetRssiLimits();
    if (reload || !events.sweeps.empty())
        _loadRssiData(*database, events.sweeps, reload);
    if (reload || !events.reports.empty())
        _loadSSIDData(*database, events.reports, reload);
    if (!events.sweeps.empty() || !events.reports.empty()) {
        AppState::DataLock lock({1, 0});
        calculateNoiseFloor();
        if (!misc.ssidUtilizationTableEditMode)
            calculateChannelUtilization(state);
    }
}

MainSceneDataHelper::Events MainSceneDataHelper::_readEvents(DatabaseController& database,
                                                             std::int64_t windowStart,
                                                             std::int64_t windowEnd) {
    Events events;
    const auto take = [&](Database::EventRow& event) {
        // More can have come in the millisecond that was read last.
        if (event.timestamp <= _newestTime && event.id <= _newestId)
            return;
        _newestTime = std::max(_newestTime, event.timestamp);
        _newestId = event.id;
        events.settingsId = event.appStateId;
        if (event.type == Database::EVENT_CLEAR_WAVEFORM) {
            events.isClearDue = true;
            events.sweeps.clear();
            events.reports.clear();
        } else if (event.type == Database::EVENT_RSSI_DATA) {
            events.sweeps.push_back(std::move(event));
        } else if (event.type == Database::EVENT_SSID_DATA &&
                   event.timestamp >= windowEnd - ACCESS_POINT_LIFE) {
            events.reports.push_back(std::move(event));
        }
    };
    for (std::int64_t from = std::max(windowStart, _newestTime); from <= windowEnd; from += SLICE) {
        for (Database::EventRow& event :
             database.getEvents(from, std::min(from + SLICE - 1, windowEnd), true))
            take(event);
    }
    return events;
}

void MainSceneDataHelper::_clearAllData() {
    AppState& state = *AppState::sharedInstance();
    AppState::DataLock lock({1, 0, 2});
    state.clearAllData(false);
    state.resetRssiLimits();
}

void MainSceneDataHelper::_pruneOldData(std::int64_t oldestTimestamp) {
    AppState& state = *AppState::sharedInstance();
    AppState::DataLock lock({1});
    const auto oldest = static_cast<unsigned long long>(oldestTimestamp);
    state.forEachSpectrumGroup([oldest](auto& group) { group.history.removeBefore(oldest); });
}

void MainSceneDataHelper::_loadSSIDData(DatabaseController& database,
                                        const std::vector<Database::EventRow>& reports, bool reload) {
    AppState& state = *AppState::sharedInstance();
    AppState::DataLock lock({0});
    if (state.misc.ssidUtilizationTableEditMode)
        return;
    if (reload)
        state.clearSpectrumSSIDData();
    RecordedSettings settings(database);
    for (const Database::EventRow& report : reports) {
        if (!settings.find(report.appStateId))
            continue;
        std::vector<AccessPoint*> accessPoints;
        database.loadAccessPointListsFromEventRow(&accessPoints, report);
        state.addAccessPointsToAppStateList(&accessPoints, true);
    }
    state.misc.ssidTableReloadRequested = state.misc.ssidUtilizationTableReloadRequested = true;
}
