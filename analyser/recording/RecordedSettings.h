#pragma once

#include "analyser/recording/Database.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstdint>

class AppState;
class DatabaseController;

/// Finds the settings and the accessory under which events were recorded. Events in a row mostly share them.
class RecordedSettings {
public:
    explicit RecordedSettings(DatabaseController& database) : _database(database) {}

    /// Reads the rows that an event names; false unless it was recorded in the spectrum application.
    bool find(std::int64_t appStateId);

    const Database::AppStateRow& getAppState() const { return _appState; }
    const Database::HardwareInfoRow& getHardware() const { return _hardware; }

private:
    DatabaseController& _database;
    std::int64_t _appStateId = -1;
    Database::AppStateRow _appState;
    Database::HardwareInfoRow _hardware;
};

/// The calibration with which the sweeps of a band were recorded.
Database::HardwareInfoRow::Calibration getCalibration(const Database::HardwareInfoRow& hardware,
                                                      Database::SpectrumBand band);
AccessoryInfo makeAccessoryInfo(const Database::HardwareInfoRow& hardware);
void applySettings(const Database::AppStateRow& row, AppState& state);
