#include "analyser/recording/Database.h"

#include "analyser/recording/Database_pimpl.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <filesystem>
#include <unistd.h>

namespace {

/// Copies the chosen events and the rows that they name. Ids start at 1 again; what is left out leaves gaps.
constexpr const char* COPY_CHOSEN = R"(
INSERT INTO APP_STATE SELECT * FROM source.APP_STATE WHERE id IN (SELECT appstate_index FROM chosen);
INSERT INTO HARDWARE_INFO SELECT * FROM source.HARDWARE_INFO WHERE id IN (SELECT hardware_id FROM APP_STATE);
INSERT INTO EVENTS SELECT id - (SELECT MIN(id) FROM chosen) + 1, timestamp, event_type,
    appstate_index - COALESCE((SELECT MIN(id) FROM APP_STATE), 1) + 1, data FROM chosen;
UPDATE APP_STATE SET id = id - (SELECT MIN(id) FROM APP_STATE) + 1,
    hardware_id = hardware_id - (SELECT MIN(hardware_id) FROM APP_STATE) + 1;
UPDATE HARDWARE_INFO SET id = id - (SELECT MIN(id) FROM HARDWARE_INFO) + 1;
UPDATE sqlite_sequence SET seq = (SELECT MAX(id) FROM APP_STATE) WHERE name = 'APP_STATE';
UPDATE sqlite_sequence SET seq = (SELECT MAX(id) FROM HARDWARE_INFO) WHERE name = 'HARDWARE_INFO';
)";

/// Only a database that may be written, and that nobody else is writing.
bool mayReplace(const std::string& path) {
    Database_pimpl old;
    return old.open(path, SQLITE_OPEN_READWRITE) && old.execute("BEGIN IMMEDIATE; ROLLBACK");
}

bool copyEvents(const std::string& sourcePath, const std::string& newPath, const std::string& condition) {
    Database_pimpl file;
    if (!file.open(newPath, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE))
        return false;
    Statement attachment(file.connection, "ATTACH ? AS source");
    attachment.put(sourcePath);
    if (file.execute(attachment, "Error writing the recording") &&
        file.execute("CREATE TEMP VIEW chosen AS SELECT * FROM source.EVENTS WHERE " + condition +
                     "; BEGIN") &&
        file.createTables() && file.execute(Database_pimpl::INSERT_INFO + COPY_CHOSEN + "COMMIT"))
        return true;
    file.rollBack();
    return false;
}

bool putInPlace(const std::string& draft, const std::string& path) {
    std::error_code error;
    // SQLite would apply what is left of an earlier file of that name to the new one.
    for (const char* suffix : {"-journal", "-wal"})
        std::filesystem::remove(path + suffix, error);
    std::filesystem::rename(draft, path, error);
    if (error)
        engine::log("Cannot write %s: %s", path.c_str(), error.message().c_str());
    return !error;
}

} // namespace

bool Database::createNewFromOld(const std::string& sourcePath, const std::string& newPath, std::int64_t from,
                                std::int64_t to) {
    std::error_code ignored;
    if (std::filesystem::equivalent(sourcePath, newPath, ignored)) {
        engine::log("A recording cannot be saved onto itself: %s", newPath.c_str());
        return false;
    }
    if (_pimpl->connection || !Database().openDatabase(sourcePath) ||
        (std::filesystem::exists(newPath, ignored) && !mayReplace(newPath)))
        return false;

    std::string condition = "true";
    if (from >= 0 && to >= 0) {
        condition = "timestamp between " + std::to_string(from) + " and " + std::to_string(to);
        engine::log("%s", condition.c_str());
    }
    // Written beside the old file, the new one inherits nothing of it, and a failure leaves that as it is.
    const std::string draft =
        std::filesystem::path(newPath).replace_filename(".saving-" + std::to_string(getpid()));
    std::filesystem::remove(draft, ignored);
    if (copyEvents(sourcePath, draft, condition) && putInPlace(draft, newPath))
        return openDatabase(newPath);
    std::filesystem::remove(draft, ignored);
    return false;
}
