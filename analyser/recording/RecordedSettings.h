#pragma once

#include "analyser/recording/Database.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstdint>
#include <unordered_map>

class AppState;
class DatabaseController;

/// Finds the settings and the accessory under which events were recorded. Most events share them with others.
class RecordedSettings {
public:
    struct Entry {
        Database::AppStateRow appState;
        Database::HardwareInfoRow hardware;
    };

    explicit RecordedSettings(DatabaseController& database) : _database(database) {}

    /// What an event names, until the next call; null unless it was recorded in the spectrum application.
    const Entry* find(std::int64_t appStateId);

private:
    DatabaseController& _database;
    std::unordered_map<std::int64_t, Entry> _entries;
};

/// The calibration with which the sweeps of a band were recorded.
Database::HardwareInfoRow::Calibration getCalibration(const Database::HardwareInfoRow& hardware,
                                                      Database::SpectrumBand band);
/// Sweeps of all regions below 1 GHz share a history, whose axis is that of one region.
bool isOfOtherRegion(Database::SpectrumBand band, SpectrumSettings::DisplaySub1GHzBand region);
AccessoryInfo makeAccessoryInfo(const Database::HardwareInfoRow& hardware);
/// Shows the band as it was recorded, with the levels that were read then. Caller holds SPECTRUM_DATA and
/// ACCESS_POINT_DATA.
void applySettings(const RecordedSettings::Entry& settings, AppState& state);
