#pragma once

#include "analyser/state/Band.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Database_pimpl;

/// One recording: an SQLite file of accessory and settings rows and a time-stamped stream of events. Times
/// are milliseconds since 1970. Failures are logged here. A killed program loses the last second at most.
class Database {
public:
    using SpectrumBand = RecordedBand;
    enum EventType : std::uint8_t {
        EVENT_APP_STATE_CHANGED,
        EVENT_CLEAR_WAVEFORM,
        EVENT_RSSI_DATA,
        EVENT_POWER_DATA,
        EVENT_SSID_DATA,
        EVENT_UNKNOWN = 255
    };

    struct EventRow {
        std::int64_t id = -1; // -1: no such row, here and below
        std::int64_t timestamp = 0;
        std::int64_t appStateId = 0;
        EventType type = EVENT_UNKNOWN;
        std::vector<std::uint8_t> data;
    };

    struct AppStateRow {
        std::int64_t id = -1;
        std::int64_t hardwareId = -1;
        std::uint8_t internalAttenuation = 0;
        float externalAttenuation = 0.0f; // dB
        bool spectrumMode = false;
        SpectrumBand spectrumBand = SpectrumBand::Band2p4GHz;
        std::uint8_t powerTimeIndex = 0;
        std::uint8_t powerAmplitudeIndex = 0;
        float triggerPosition = 0.0f;
        bool triggerModeNormal = false;
        bool triggerTypeDigital = false;
        float analogTriggerLevel = 0.0f;
        bool analogTriggerRising = false;
        std::uint8_t digitalTriggerType = 0;
        std::array<std::uint8_t, 2> digitalSources{};
        std::array<bool, 2> digitalSlopesRising{};
    };

    struct HardwareInfoRow {
        struct Calibration {
            float multiplier = 0.0f;
            float offset = 0.0f;
            float noiseFloor = 0.0f;
        };

        std::int64_t id = -1;
        bool valid = false;
        std::uint8_t product = 0;
        std::uint8_t version = 0;
        std::uint8_t candidate = 0;
        std::uint8_t fpgaProtocol = 0;
        std::uint8_t fpgaVersion = 0;
        std::string siliconId;
        bool supports2p4GHz = false;
        bool supports5GHz = false;
        bool supports6E = false;
        bool supports900MHz = false;
        bool supports315MHz = false;
        bool supports433MHz = false;
        bool supportsSSID = false;
        bool supportPower = false;
        bool supportsRssiZoom = false;
        std::array<float, 8> attenuatorTable{}; // dB
        Calibration calibration2p4GHz;
        Calibration calibration5GHz; // of 6 GHz sweeps too
        Calibration calibration900MHz;
        Calibration calibration315MHz;
        Calibration calibration433MHz;
        Calibration calibrationPower; // without a noise floor
    };

    using RowChangedCallback = std::function<void(Database*, int, std::int64_t rowId)>;

    Database();
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// Makes a recording of the present accessory and settings.
    bool createNew(const std::string& path);
    /// Whether it was made for the accessory that is present now, or for the same one that the demo
    /// simulates.
    bool belongsToPresentAccessory();
    /// False for a file that is missing, damaged or no recording, and while another one is open.
    bool openDatabase(const std::string& path);
    void closeDatabase();
    /// Has all that was written in the file, for others to read. False when the disk refuses.
    bool flush();
    /// Why the file could last not be written or read; empty when nothing has failed since the last call.
    /// Only the first failure between two calls is logged, and none while the recording is quiet.
    std::string takeFailure();
    void setQuiet(bool quiet);
    void reinitializeDatabase();
    void clearAllTablesInDatabase();
    /// Writes the events of a time range, with the rows they need, into a recording of its own, which stays
    /// open; a negative bound means all events. It takes the place of a database of that name. False, and
    /// nothing changed, when anything fails.
    bool createNewFromOld(const std::string& sourcePath, const std::string& newPath, std::int64_t from,
                          std::int64_t to);
    /// The same with the events of this recording, whose file may have another name by now or none.
    bool saveTo(const std::string& newPath, std::int64_t from, std::int64_t to);

    void updateHardware();
    void updateAppState(bool withEvent);
    void addClearWaveFormsEvent();
    void addRssiDataEvent(const float* values, unsigned count, SpectrumBand band); // dBm
    void addPowerMeterDataEvent(const float* values, unsigned count, bool flag);
    void addAccessPointsReceivedEvent(const std::vector<AccessPoint*>& list);
    void removeEventsWithTimeRange(std::int64_t from, std::int64_t to);

    HardwareInfoRow getHardwareInfo(); // the last one
    HardwareInfoRow getHardwareInfoWithId(std::int64_t id);
    std::vector<AppStateRow> getAppStateList();
    AppStateRow getAppStateWithId(std::int64_t id);
    std::vector<EventRow> getAllEvents(bool withData);
    std::vector<EventRow> getEventsWithAppStateId(std::int64_t id, bool withData);
    /// Both ends included, as in all time ranges here.
    std::vector<EventRow> getEventsWithTimeRange(std::int64_t from, std::int64_t to, bool withData);
    std::vector<EventRow> getEventsWithAppStateIdAndTimeRange(std::int64_t id, std::int64_t from,
                                                              std::int64_t to, bool withData);
    std::vector<EventRow> getEventsWithEventType(int type, bool withData);
    /// What a display shows of a time range: the events with their data, in the order of their times. Where
    /// the clock was set back, what was recorded then takes the place of what already bore its times.
    std::vector<EventRow> getShownEvents(std::int64_t from, std::int64_t to);
    /// Grows when events may have taken the place of others.
    std::uint64_t getTakeCount();
    EventRow getEventWithId(std::int64_t id);
    std::int64_t getMaxTimestamp(); // -1 without events
    std::int64_t getMinTimestamp();
    /// Appends the report's access points, which the caller then owns.
    void loadAccessPointListsFromEventRow(std::vector<AccessPoint*>* list, const EventRow& row);

    void setRowChangedCallback(RowChangedCallback callback);
    RowChangedCallback getRowChangedCallback();
    /// An update hook for SQLite, whose context is the Database. No connection has it installed.
    static void row_changed(void* context, int operation, const char* databaseName, const char* tableName,
                            long long rowId);

private:
    std::unique_ptr<Database_pimpl> _pimpl;
};
