#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// A prepared SQLite statement. Its parameters are put, and the columns of a row taken, one after the other.
class Statement {
public:
    Statement(sqlite3* connection, const std::string& text);
    ~Statement();
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    /// Texts and bytes are not copied: they must outlive the steps.
    template <class... Values>
    void put(const Values&... values) {
        (putValue(values), ...);
    }
    /// The result code; also that of the preparation, when it failed.
    int step();
    /// Makes it ready for other parameters.
    void reset();

    bool isNull(int column) const;
    std::int64_t takeInteger();
    float takeReal(); // NULL is 0
    std::string takeText();
    std::vector<std::uint8_t> takeBytes(std::size_t most = SIZE_MAX);

private:
    template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T>
    void putValue(T value) { putInteger(static_cast<std::int64_t>(value)); }
    void putInteger(std::int64_t value);
    void putValue(float value); // NaN is NULL
    void putValue(const std::string& text);
    void putValue(const std::vector<std::uint8_t>& bytes); // no bytes are NULL

    sqlite3_stmt* _statement = nullptr;
    const int _preparation;
    int _parameter = 0; // the last one put
    int _column = 0;    // the next one taken
};
