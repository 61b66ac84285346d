#include "analyser/recording/Database.h"

#include "analyser/recording/Database_pimpl.h"
#include "analyser/recording/PutAside.h"
#include "analyser/state/UserFiles.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <filesystem>

namespace {

/// Copies the chosen events, once the rows that they name are there. Ids start at 1 again; what is left out
/// leaves gaps.
constexpr const char* COPY_CHOSEN = R"(
INSERT INTO draft.EVENTS SELECT id - (SELECT MIN(id) FROM chosen) + 1, timestamp, event_type,
    appstate_index - COALESCE((SELECT MIN(id) FROM draft.APP_STATE), 1) + 1, data FROM chosen;
UPDATE draft.APP_STATE SET id = id - (SELECT MIN(id) FROM draft.APP_STATE) + 1,
    hardware_id = hardware_id - (SELECT MIN(hardware_id) FROM draft.APP_STATE) + 1;
UPDATE draft.HARDWARE_INFO SET id = id - (SELECT MIN(id) FROM draft.HARDWARE_INFO) + 1;
UPDATE draft.sqlite_sequence SET seq = (SELECT MAX(id) FROM draft.APP_STATE) WHERE name = 'APP_STATE';
UPDATE draft.sqlite_sequence SET seq = (SELECT MAX(id) FROM draft.HARDWARE_INFO)
    WHERE name = 'HARDWARE_INFO';
)";

/// Only a database that may be written, and that nobody else is writing.
bool mayReplace(const std::string& path) {
    Database_pimpl old;
    return old.open(path, SQLITE_OPEN_READWRITE) && old.execute("BEGIN IMMEDIATE; ROLLBACK");
}

bool createEmpty(const std::string& path) {
    Database_pimpl file;
    return file.open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE) && file.createTables() &&
           file.execute(Database_pimpl::INSERT_INFO);
}

/// The statement that copies whole rows, without the columns that somebody has added.
std::string copyRows(Database_pimpl& source, const std::string& table, const std::string& ids) {
    Statement columns(source.connection,
                      "SELECT GROUP_CONCAT(name) FROM pragma_table_info('" + table + "', 'draft')");
    columns.step();
    return "INSERT INTO draft." + table + " SELECT " + columns.takeText() + " FROM main." + table +
           " NOT INDEXED WHERE id IN (" + ids + ");";
}

/// Looks at nothing but these ids: recording waits until a part of it is saved.
std::string selectEvents(const std::vector<TimeIndex::IdRange>& ids) {
    std::string ranges = "(0, -1)"; // for a list that is never empty
    for (const auto& [first, last] : ids)
        ranges += ", (" + std::to_string(first) + ", " + std::to_string(last) + ")";
    return "WITH block(first, last) AS (VALUES " + ranges +
           ") SELECT EVENTS.* FROM block CROSS JOIN main.EVENTS NOT INDEXED"
           " ON EVENTS.rowid BETWEEN block.first AND block.last";
}

/// Copies the events that a query gives.
bool copyEvents(Database_pimpl& source, const std::string& draft, const std::string& query) {
    Statement attachment(source.connection, "ATTACH ? AS draft");
    attachment.put(draft);
    if (!source.execute(attachment, "Error writing the recording"))
        return false;
    // Rows of a crafted recording may share their data, of which each would get a copy.
    const std::int64_t mostPages = source.getNumber(
        "SELECT 100 + page_count * page_size / 1024 FROM pragma_page_count, pragma_page_size");
    const bool isCopied =
        source.execute("PRAGMA draft.max_page_count = " + std::to_string(mostPages)) &&
        source.execute("CREATE TEMP VIEW chosen AS " + query + "; BEGIN") &&
        source.execute(copyRows(source, "APP_STATE", "SELECT appstate_index FROM chosen") +
                       copyRows(source, "HARDWARE_INFO", "SELECT hardware_id FROM draft.APP_STATE") +
                       COPY_CHOSEN + "COMMIT");
    if (!isCopied)
        source.rollBack();
    source.execute("DROP VIEW IF EXISTS temp.chosen; DETACH draft");
    return isCopied;
}

bool putInPlace(const std::string& draft, const std::string& path) {
    std::error_code error;
    removeJournals(path);
    std::filesystem::rename(draft, path, error);
    if (error)
        engine::log("Cannot write %s: %s", path.c_str(), error.message().c_str());
    return !error;
}

} // namespace

bool Database::saveTo(const std::string& newPath, std::int64_t from, std::int64_t to) {
    std::error_code ignored;
    if (!_pimpl->connection || !flush() || !_pimpl->hasFiniteEvents())
        return false;
    if (std::filesystem::equivalent(sqlite3_db_filename(_pimpl->connection, "main"), newPath, ignored)) {
        engine::log("A recording cannot be saved onto itself: %s", newPath.c_str());
        return false;
    }
    if (std::filesystem::exists(newPath, ignored) && !mayReplace(newPath))
        return false;

    std::string query = "SELECT * FROM main.EVENTS NOT INDEXED";
    if (from >= 0 && to >= 0) {
        const std::string condition =
            "timestamp between " + std::to_string(from) + " and " + std::to_string(to);
        engine::log("%s", condition.c_str());
        query = selectEvents(_pimpl->getTimeIndex().findIds(from, to)) + " WHERE " + condition;
    }
    // Written beside the old file, the new one inherits nothing of it, and a failure leaves that as it is.
    const std::string draft = std::filesystem::path(newPath).replace_filename(makeDraftName());
    std::filesystem::remove(draft, ignored);
    const std::string ownFailure = _pimpl->failure; // that of the copy says nothing of this recording
    const bool isSaved =
        createEmpty(draft) && copyEvents(*_pimpl, draft, query) && putInPlace(draft, newPath);
    _pimpl->failure = ownFailure;
    if (!isSaved)
        std::filesystem::remove(draft, ignored);
    return isSaved;
}

bool Database::createNewFromOld(const std::string& sourcePath, const std::string& newPath, std::int64_t from,
                                std::int64_t to) {
    Database source;
    return !_pimpl->connection && source.openDatabase(sourcePath) && source.saveTo(newPath, from, to) &&
           openDatabase(newPath);
}
