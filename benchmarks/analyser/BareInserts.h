/*
 * Times how fast SQLite by itself takes rows that each carry one blob, as a bare measure of the
 * insert. DatabaseController only lays out the file; a connection of its own then binds, steps and
 * resets one prepared statement per iteration, inside a transaction that is renewed once a second
 * has passed.
 */
#pragma once

#include "analyser/recording/DatabaseController.h"
#include "tests/support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <sqlite3.h>
#include <vector>

/// Rows as the recorder writes them, without anything around them, in one transaction each second. The
/// argument is the number of bins.
inline void insertBareRows(benchmark::State& benchmark) {
    const TemporaryFolder folder;
    const std::string path = folder.path("history.db");
    DatabaseController().createDatabase(path);
    sqlite3* connection = nullptr;
    sqlite3_stmt* row = nullptr;
    sqlite3_open(path.c_str(), &connection);
    sqlite3_exec(connection, "PRAGMA synchronous = OFF; BEGIN", nullptr, nullptr, nullptr);
    sqlite3_prepare_v2(connection, "INSERT INTO EVENTS VALUES (NULL, 0, 2, 1, ?)", -1, &row, nullptr);
    const std::vector<std::uint8_t> codes(static_cast<std::size_t>(benchmark.range(0)), 100);
    auto began = std::chrono::steady_clock::now();
    for (auto _ : benchmark) {
        // SQLITE_STATIC makes SQLite keep the pointer instead of copying the bytes, so codes has
        // to stay unchanged until the statement is finalized.
        sqlite3_bind_blob(row, 1, codes.data(), static_cast<int>(codes.size()), SQLITE_STATIC);
        sqlite3_step(row);
        sqlite3_reset(row);
        if (std::chrono::steady_clock::now() - began >= std::chrono::seconds(1)) {
            sqlite3_exec(connection, "COMMIT; BEGIN", nullptr, nullptr, nullptr);
            began = std::chrono::steady_clock::now();
        }
    }
    benchmark.SetItemsProcessed(benchmark.iterations());
    // The statement goes first: sqlite3_close refuses a connection that still has one.
    sqlite3_finalize(row);
    sqlite3_close(connection);
}
