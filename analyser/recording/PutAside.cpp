/*
 * Moves the file of the last recording to the user's recordings under a name made from the time of
 * its first measurement. findBeginning() decides whether there is anything to keep; putAside()
 * then renames the database and after it the journals that SQLite keeps beside it.
 */
#include "analyser/recording/PutAside.h"

#include "analyser/recording/Database_pimpl.h"
#include "analyser/state/AppState.h"
#include "analyser/state/LocalTime.h"
#include "analyser/state/UserFiles.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <filesystem>
#include <optional>

namespace {

/// When the first measurement of an accessory was taken, in milliseconds since 1970; nothing without any.
std::optional<std::int64_t> findBeginning(const std::string& path) {
    std::error_code error;
    Database_pimpl file;
    if (!std::filesystem::exists(path, error))
        return {};
    std::int64_t beginning = -1;
    // Opened for writing because SQLite may have to roll back a journal left by a crash before it
    // can read. Without the create flag a missing file is not made.
    if (file.open(path, SQLITE_OPEN_READWRITE) && file.isMeasured())
        beginning = file.getNumber("SELECT timestamp FROM EVENTS WHERE event_type BETWEEN " +
                                   std::to_string(Database::EVENT_RSSI_DATA) + " AND " +
                                   std::to_string(Database::EVENT_SSID_DATA) + " LIMIT 1");
    if (beginning >= 0)
        return beginning;
    // What cannot be opened or read now may yet be rescued.
    const bool isRead = file.connection && file.failure.empty();
    // A file that was read without failure and has no measurement gives nothing. One that failed
    // gets the present time in place of its beginning, so it is still moved and kept.
    return isRead ? std::nullopt : std::optional(AppState::getTimestamp());
}

constexpr const char* JOURNALS[] = {"-journal", "-wal"};

} // namespace

bool putAside(const std::string& path) {
    const std::optional<std::int64_t> beginning = findBeginning(path);
    if (!beginning)
        return true;
    const std::string name = makeFreeName(
        "Skarvo_" + getLocalTime("%Y%m%d_%H%M%S", static_cast<std::time_t>(*beginning / 1000)), ".db");
    const std::string newPath = AppState::getWritablePath() + name;
    std::error_code error, ignored;
    std::filesystem::rename(path, newPath, error);
    if (error) {
        engine::log("The last recording cannot be put aside as %s: %s", name.c_str(),
                    error.message().c_str());
        return false;
    }
    // SQLite finds journals by the name of the database, and a write-ahead log can hold changes
    // that are not yet in the main file, so they must follow it. Errors are ignored, as often
    // there are none to move.
    for (const char* suffix : JOURNALS)
        std::filesystem::rename(path + suffix, newPath + suffix, ignored);
    engine::log("The last recording was put aside as %s", name.c_str());
    return true;
}

void removeJournals(const std::string& path) {
    std::error_code ignored;
    for (const char* suffix : JOURNALS)
        std::filesystem::remove(path + suffix, ignored);
}
