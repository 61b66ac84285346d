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
    if (file.open(path, SQLITE_OPEN_READWRITE) && file.isMeasured())
        beginning = file.getNumber("SELECT timestamp FROM EVENTS WHERE event_type BETWEEN " +
                                   std::to_string(Database::EVENT_RSSI_DATA) + " AND " +
                                   std::to_string(Database::EVENT_SSID_DATA) + " LIMIT 1");
    if (beginning >= 0)
        return beginning;
    // What cannot be read now may yet be rescued.
    return file.failure.empty() ? std::nullopt : std::optional(AppState::getTimestamp());
}

} // namespace

bool putAside(const std::string& path) {
    const std::optional<std::int64_t> beginning = findBeginning(path);
    if (!beginning)
        return true;
    const std::string name = makeFreeName(
        "Skarvo_" + getLocalTime("%Y%m%d_%H%M%S", static_cast<std::time_t>(*beginning / 1000)), ".db");
    std::error_code error;
    std::filesystem::rename(path, AppState::getWritablePath() + name, error);
    if (error) {
        engine::log("The last recording cannot be put aside as %s: %s", name.c_str(),
                    error.message().c_str());
        return false;
    }
    engine::log("The last recording was put aside as %s", name.c_str());
    return true;
}
