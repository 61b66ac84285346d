#pragma once

#include "analyser/recording/Database.h"
#include "analyser/recording/Statement.h"
#include "analyser/recording/TimeIndex.h"

#include <chrono>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// The connection of a Database: its transactions, and its rows as the file holds them.
class Database_pimpl {
public:
    static const std::string INSERT_INFO;

    ~Database_pimpl() { closeConnection(); }

    /// Flags are those of SQLite. False while a file is open.
    bool open(const std::string& path, int flags);
    void closeConnection();
    // Run what has no results. A failure is reported.
    bool execute(const std::string& statements);
    bool execute(Statement& statement, const char* complaint);
    /// Creates the tables that are missing, and empties the others.
    bool createTables();
    void deleteRows();
    /// Whether the four tables are there and hold plain rows, so that reading them runs nothing of the
    /// file's.
    bool hasOrdinaryTables();
    /// Whether reading all events comes to an end, which the pages of a file need not do.
    bool hasFiniteEvents();

    // What an accessory has measured is the user's; what the demo played is not kept
    void markAsMeasured(bool isMeasured);
    bool isMeasured();

    /// Logs a line unless the recording is quiet, or has a failure that nobody has taken yet.
    void log(const std::string& line) const;
    /// Logs what SQLite says behind the text, and keeps it as the failure.
    void fail(const std::string& text = "Error executing SQLite3 statement");

    /// What is written from here on waits for the commit, which each operation makes when it is due: a commit
    /// for each event would cost more than the event.
    void begin();
    bool commit();
    void commitWhenDue();
    void rollBack();

    bool insertHardwareInfoValuesFromAppState();
    bool insertAppStateValues();
    void insertEvent(Database::EventType type, const std::vector<std::uint8_t>& data);

    /// The one number that a query gives; -1 for NULL.
    std::int64_t getNumber(const std::string& query);
    /// Whole rows of a table that meet a condition with the values given, oldest first.
    std::vector<Database::HardwareInfoRow> getHardwareInfos(const std::string& condition,
                                                            std::initializer_list<std::int64_t> values);
    std::vector<Database::AppStateRow> getAppStates(const std::string& condition,
                                                    std::initializer_list<std::int64_t> values);
    std::vector<Database::EventRow> getEvents(const std::string& condition,
                                              std::initializer_list<std::int64_t> values, bool withData);
    /// The same within a time range.
    std::vector<Database::EventRow> getEvents(std::int64_t from, std::int64_t to,
                                              const std::string& condition, bool withData);
    std::vector<Database::EventRow> getShownEvents(std::int64_t from, std::int64_t to);
    void removeEvents(std::int64_t from, std::int64_t to);

    /// Reads all events once, and again when another connection has changed the file.
    const TimeIndex& getTimeIndex();

    sqlite3* connection = nullptr;
    std::int64_t appStateId = 0; // settings row of the events being written
    Database::RowChangedCallback rowChanged;
    std::string failure;
    bool isQuiet = false;

private:
    template <class Read>
    auto select(const std::string& query, std::initializer_list<std::int64_t> values, Read read);

    std::unique_ptr<Statement> _eventInsertion; // kept, for it runs with every sweep
    std::chrono::steady_clock::time_point _commitDue;
    TimeIndex _timeIndex;
    std::optional<std::int64_t> _indexedVersion; // of the file; none while the index must be made anew
};
