#pragma once

#include "analyser/recording/Database.h"
#include "analyser/recording/Statement.h"

#include <chrono>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

/// The connection of a Database: its transactions, and its rows as the file holds them.
class Database_pimpl {
public:
    static const std::string DELETE_ROWS;
    static const std::string INSERT_INFO;
    /// Condition of an event, on the bounds that findIds gives and those of its time.
    static const std::string IN_TIME_RANGE;

    ~Database_pimpl() { closeConnection(); }

    /// Flags are those of SQLite. False while a file is open.
    bool open(const std::string& path, int flags);
    void closeConnection();
    // Run what has no results. A failure is logged.
    bool execute(const std::string& statements);
    bool execute(Statement& statement, const char* failure);
    /// Creates the tables that are missing, and empties the others.
    bool createTables();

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

    /// Ids between which all events of a time range lie. Found without reading what lies outside, since
    /// there is no index on the time.
    struct IdRange {
        std::int64_t first = 0;
        std::int64_t last = -1;
    };
    IdRange findIds(std::int64_t from, std::int64_t to);

    sqlite3* connection = nullptr;
    std::int64_t appStateId = 0; // settings row of the events being written
    Database::RowChangedCallback rowChanged;

private:
    template <class Read>
    auto select(const std::string& query, std::initializer_list<std::int64_t> values, Read read);

    std::unique_ptr<Statement> _eventInsertion; // kept, for it runs with every sweep
    std::chrono::steady_clock::time_point _commitDue;
};
