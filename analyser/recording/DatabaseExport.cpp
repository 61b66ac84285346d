#include "analyser/recording/Database.h"

#include "analyser/recording/Database_pimpl.h"
#include "engine/base/Log.h"

#include <sqlite3.h>

#include <filesystem>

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

} // namespace

bool Database::createNewFromOld(const std::string& sourcePath, const std::string& newPath, std::int64_t from,
                                std::int64_t to) {
    std::error_code ignored;
    if (std::filesystem::equivalent(sourcePath, newPath, ignored)) {
        engine::log("A recording cannot be saved onto itself: %s", newPath.c_str());
        return false;
    }
    if (!Database().openDatabase(sourcePath))
        return false;

    std::string condition = "true";
    if (from >= 0 && to >= 0) {
        condition = "timestamp between " + std::to_string(from) + " and " + std::to_string(to);
        engine::log("%s", condition.c_str());
    }
    const bool isReplaced = std::filesystem::exists(newPath, ignored);
    if (!_pimpl->open(newPath, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE))
        return false;
    const auto attachSource = [&] {
        Statement attachment(_pimpl->connection, "ATTACH ? AS source");
        attachment.put(sourcePath);
        return _pimpl->execute(attachment, "Error writing the recording");
    };
    if (attachSource() &&
        _pimpl->execute("CREATE TEMP VIEW chosen AS SELECT * FROM source.EVENTS WHERE " + condition +
                        "; BEGIN") &&
        _pimpl->createTables() && _pimpl->execute(Database_pimpl::INSERT_INFO + COPY_CHOSEN + "COMMIT"))
        return true;

    _pimpl->rollBack();
    closeDatabase();
    if (!isReplaced)
        std::filesystem::remove(newPath, ignored);
    return false;
}
