/*
 * Runs one SQLite statement with running counters in place of parameter and column numbers.
 * Parameters are put, step() fetches a row, and its columns are taken from left to right; reset()
 * comes before the next round of parameters.
 */
#include "analyser/recording/Statement.h"

#include <sqlite3.h>

#include <algorithm>

// _statement is declared before _preparation. The other way round, its initial nullptr would
// overwrite the handle that is stored here.
Statement::Statement(sqlite3* connection, const std::string& text)
    : _preparation(sqlite3_prepare_v2(connection, text.c_str(), -1, &_statement, nullptr)) {}

Statement::~Statement() {
    sqlite3_finalize(_statement);
}

int Statement::step() {
    _column = 0;
    return _preparation == SQLITE_OK ? sqlite3_step(_statement) : _preparation;
}

// SQLite keeps bound values across a reset, so a parameter that is not put again retains its old
// one.
void Statement::reset() {
    sqlite3_reset(_statement);
    _parameter = 0;
}

// SQLite counts parameters from 1 but columns from 0, hence the increment before use here and
// after use when taking.
void Statement::putInteger(std::int64_t value) {
    sqlite3_bind_int64(_statement, ++_parameter, value);
}

void Statement::putValue(float value) {
    sqlite3_bind_double(_statement, ++_parameter, value);
}

void Statement::putValue(const std::string& text) {
    sqlite3_bind_text(_statement, ++_parameter, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
}

void Statement::putValue(const std::vector<std::uint8_t>& bytes) {
    const void* data = bytes.empty() ? nullptr : bytes.data();
    sqlite3_bind_blob(_statement, ++_parameter, data, static_cast<int>(bytes.size()), SQLITE_STATIC);
}

bool Statement::isNull(int column) const {
    return sqlite3_column_type(_statement, column) == SQLITE_NULL;
}

std::int64_t Statement::takeInteger() {
    return sqlite3_column_int64(_statement, _column++);
}

float Statement::takeReal() {
    return static_cast<float>(sqlite3_column_double(_statement, _column++));
}

std::string Statement::takeText() {
    // The text is fetched before its size, since fetching may convert the value and change its
    // length.
    const unsigned char* text = sqlite3_column_text(_statement, _column);
    const int size = sqlite3_column_bytes(_statement, _column++);
    return text ? std::string(text, text + size) : std::string();
}

std::vector<std::uint8_t> Statement::takeBytes(std::size_t most) {
    const auto* bytes = static_cast<const std::uint8_t*>(sqlite3_column_blob(_statement, _column));
    // A longer value is cut: 1000 bytes with a limit of 256 give the first 256.
    const auto size = std::min(static_cast<std::size_t>(sqlite3_column_bytes(_statement, _column++)), most);
    return bytes ? std::vector<std::uint8_t>(bytes, bytes + size) : std::vector<std::uint8_t>();
}
