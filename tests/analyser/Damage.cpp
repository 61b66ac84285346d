#include "tests/analyser/Damage.h"

#include "analyser/state/StoredState.h"
#include "engine/files/UserDefault.h"
#include "tests/analyser/Dice.h"

#include <sqlite3.h>

#include <bit>
#include <filesystem>
#include <fstream>
#include <vector>

namespace {

constexpr const char* RECORD_KEYS[] = {
    "common_settings",    "spectrum_settings", "power_setting", "power_channel0",
    "reference_channel0", "cursors",           "demo"};

constexpr const char* TABLES[] = {"HARDWARE_INFO", "APP_STATE", "EVENTS"};
constexpr const char* ABSURD_VALUES[] = {"NULL",
                                         "0",
                                         "1",
                                         "2",
                                         "3",
                                         "-1",
                                         "255",
                                         "2147483647",
                                         "9223372036854775807",
                                         "-9223372036854775808",
                                         "1e38",
                                         "-9e999",
                                         "'text'",
                                         "x''",
                                         "x'ff'",
                                         "zeroblob(40000)"};

std::string makeRandomText(Dice& dice) {
    std::string text(dice.below(300), ' ');
    for (char& byte : text)
        byte = static_cast<char>(dice.bits());
    return text;
}

std::vector<float> makeRandomFloats(Dice& dice) {
    std::vector<float> floats(dice.oneIn(2) ? dice.below(4) : dice.below(2000));
    for (float& value : floats)
        value = std::bit_cast<float>(dice.bits());
    return floats;
}

/// Small numbers as often as large ones, since they are the ones that pass for sound.
std::int32_t makeRandomNumber(Dice& dice) {
    return dice.oneIn(2) ? dice.between(-1, 30) : static_cast<std::int32_t>(dice.bits());
}

StoredState makeRandomState(Dice& dice) {
    StoredState state;
    state.graticule = dice.bits();
    state.alerts = dice.bits();
    state.accountState = {makeRandomText(dice), makeRandomText(dice)};
    auto& reference = state.referencePowerHistory;
    for (auto* sweeps : {&reference.history, &reference.processedHistory}) {
        sweeps->resize(dice.below(3));
        for (std::vector<float>& sweep : *sweeps)
            sweep = makeRandomFloats(dice);
    }
    for (auto* floats : {&reference.alpha, &reference.rollingHistory, &reference.processedRollingHistory})
        *floats = makeRandomFloats(dice);
    reference.maxRollPointsNeeded = makeRandomNumber(dice);
    reference.timeScaleIndex = makeRandomNumber(dice);
    reference.amplitudeScaleIndex = makeRandomNumber(dice);
    reference.isValid = true;
    return state;
}

void overwriteBytes(const std::string& path, Dice& dice) {
    const std::size_t size = std::filesystem::file_size(path);
    std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
    for (int count = dice.between(1, 300); count > 0; --count)
        file.seekp(static_cast<std::streamoff>(dice.below(size))).put(static_cast<char>(dice.bits()));
}

std::vector<std::string> listColumns(sqlite3* database, const std::string& table) {
    std::vector<std::string> columns;
    const auto addName = [](void* list, int, char** row, char**) {
        static_cast<std::vector<std::string>*>(list)->emplace_back(row[0]);
        return 0;
    };
    const std::string query = "SELECT name FROM pragma_table_info('" + table + "')";
    sqlite3_exec(database, query.c_str(), addName, &columns, nullptr);
    return columns;
}

/// What the tables' constraints refuse stays as it is.
void writeAbsurdValues(const std::string& path, Dice& dice) {
    sqlite3* database = nullptr;
    sqlite3_open(path.c_str(), &database);
    for (int count = dice.between(1, 8); count > 0; --count) {
        const std::string table = dice.pick(TABLES);
        const std::string column = dice.pick(listColumns(database, table));
        const std::string value = dice.pick(ABSURD_VALUES);
        const std::string update = "UPDATE " + table + " SET " + column + " = " + value +
                                   " WHERE (id - 1) % " + std::to_string(dice.between(1, 3)) + " = 0";
        sqlite3_exec(database, update.c_str(), nullptr, nullptr, nullptr);
    }
    sqlite3_close(database);
}

} // namespace

void damageStoredSettings(Dice& dice) {
    engine::UserDefault* store = engine::UserDefault::getInstance();
    for (int slot = 0; slot < StoredState::SLOT_COUNT; ++slot) {
        makeRandomState(dice).save(slot);
        const int rarity = dice.between(1, 4);
        for (const char* name : RECORD_KEYS) {
            const std::string key = "config" + std::to_string(slot) + "." + name;
            engine::Data record = store->getDataForKey(key.c_str());
            for (std::int64_t i = 0; i < record.getSize(); ++i)
                if (dice.oneIn(rarity))
                    record.getBytes()[i] = static_cast<std::uint8_t>(makeRandomNumber(dice));
            store->setDataForKey(key.c_str(), record);
        }
    }
}

void damageRecording(const std::string& path, Dice& dice) {
    if (dice.oneIn(8))
        std::filesystem::resize_file(path, dice.below(std::filesystem::file_size(path)));
    else if (dice.oneIn(3))
        overwriteBytes(path, dice);
    else
        writeAbsurdValues(path, dice);
}
