#pragma once

#include <gtest/gtest.h>

#include <sqlite3.h>
#include <string>

/// A recording as SQLite sees it, to look at its rows and to write some that the program never would.
class RecordingFile {
public:
    explicit RecordingFile(const std::string& path) {
        if (sqlite3_open(path.c_str(), &_connection) != SQLITE_OK)
            ADD_FAILURE() << sqlite3_errmsg(_connection);
    }
    ~RecordingFile() { sqlite3_close(_connection); }
    RecordingFile(const RecordingFile&) = delete;
    RecordingFile& operator=(const RecordingFile&) = delete;

    /// Runs statements; the values of the rows they give, separated by blanks, with a line end behind each.
    std::string run(const std::string& statements) {
        std::string rows;
        const auto append = [](void* text, int count, char** values, char**) {
            for (int i = 0; i < count; ++i)
                *static_cast<std::string*>(text) +=
                    std::string(i > 0 ? " " : "") + (values[i] ? values[i] : "-");
            *static_cast<std::string*>(text) += "\n";
            return 0;
        };
        if (sqlite3_exec(_connection, statements.c_str(), append, &rows, nullptr) != SQLITE_OK)
            ADD_FAILURE() << sqlite3_errmsg(_connection);
        return rows;
    }

private:
    sqlite3* _connection = nullptr;
};
