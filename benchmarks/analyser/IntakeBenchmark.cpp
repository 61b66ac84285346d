// How many sweeps the whole intake records, from the packets as they are read to the rows of the recording,
// beside bare inserts of the same rows in one transaction each second.

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/DiscoverReply.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/acquisition/PacketIntake.h"
#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "tests/support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <sqlite3.h>

namespace {

using Source = AccessoryProtocolRssiDataSource;
using Stage = Connection::Stage;

// The discover reply and the sweeps are both built for this product, since the intake decodes the
// one by what it learnt from the other.
constexpr std::uint8_t TRI_BAND = 12;

/// In the band that has so many.
Packet makeSweep(unsigned bins) {
    // Every count other than 256 and 512 ends up in the last band, so a new argument needs a case
    // of its own.
    const Source source = bins == 256   ? Source::Band2p4GHz
                          : bins == 512 ? Source::Band5GHz
                                        : Source::Band6GHz;
    Packet codes(bins);
    // Codes run from 40 to 139 and start over every 100 bins, which stays within a byte: bin 255
    // gets 40 + 55 = 95.
    for (unsigned bin = 0; bin < bins; ++bin)
        codes[bin] = static_cast<std::uint8_t>(40 + bin % 100);
    return makeSpectrumPacket(AccessoryProtocol::create(TRI_BAND)->getGeneration(), source, 0, codes);
}

// Hands the same encoded sweep to the intake in each iteration. The events are counted before and
// after, so that a sweep lost on the way makes the run an error and not a faster result.
void takeInSweep(benchmark::State& benchmark) {
    const TemporaryFolder folder;
    DatabaseController& recorder = *AppState::sharedInstance()->liveDatabase;
    recorder.createDatabase(folder.path("history.db"));

    DiscoverReply reply;
    reply.info.setProduct(TRI_BAND);
    reply.info.bandCalibration.fill({0.375f, -106.0f, 16});
    const Packet discover = reply.encode();
    const Packet sweep = makeSweep(static_cast<unsigned>(benchmark.range(0)));
    Connection connection([] {});
    PacketIntake intake(connection);
    // The discover reply goes in ahead of any sweep, because it names the product and carries the
    // calibration; the stages are then set by hand up to streaming.
    intake.process(nullptr, discover.data(), static_cast<unsigned>(discover.size()));
    connection.accept(Stage::DiscoverReceived);
    connection.setStage(Stage::Streaming);

    // Counted just before the loop, so that only the rows of the loop enter the comparison.
    const std::size_t before = recorder.getAllEvents(false).size();
    for (auto _ : benchmark)
        intake.process(nullptr, sweep.data(), static_cast<unsigned>(sweep.size()));
    if (recorder.getAllEvents(false).size() != before + static_cast<std::size_t>(benchmark.iterations()))
        benchmark.SkipWithError("not every sweep was recorded");
    benchmark.SetItemsProcessed(benchmark.iterations());
    // The recorder belongs to the shared state and outlives this function, while the folder goes
    // at its end, so the file is closed here.
    recorder.closeDatabase();
}
BENCHMARK(takeInSweep)->Arg(256)->Arg(512)->Arg(768);

/// Rows as the recorder writes them, without anything around them, in one transaction each second. The
/// argument is the number of bins.
void insertBareRows(benchmark::State& benchmark) {
    const TemporaryFolder folder;
    const std::string path = folder.path("history.db");
    // The temporary controller is gone at the end of this line and leaves the file with its tables
    // to the connection below.
    DatabaseController().createDatabase(path);
    sqlite3* connection = nullptr;
    sqlite3_stmt* row = nullptr;
    sqlite3_open(path.c_str(), &connection);
    sqlite3_exec(connection, "PRAGMA synchronous = OFF; BEGIN", nullptr, nullptr, nullptr);
    sqlite3_prepare_v2(connection, "INSERT INTO EVENTS VALUES (NULL, 0, 2, 1, ?)", -1, &row, nullptr);
    const std::vector<std::uint8_t> codes(static_cast<std::size_t>(benchmark.range(0)), 100);
    auto began = std::chrono::steady_clock::now();
    for (auto _ : benchmark) {
        sqlite3_bind_blob(row, 1, codes.data(), static_cast<int>(codes.size()), SQLITE_STATIC);
        sqlite3_step(row);
        // A statement that has been stepped must be reset before it can be bound again.
        sqlite3_reset(row);
        // Reading the clock and the commit are both within the timed loop, so their cost is spread
        // over the rows.
        if (std::chrono::steady_clock::now() - began >= std::chrono::seconds(1)) {
            sqlite3_exec(connection, "COMMIT; BEGIN", nullptr, nullptr, nullptr);
            began = std::chrono::steady_clock::now();
        }
    }
    benchmark.SetItemsProcessed(benchmark.iterations());
    sqlite3_finalize(row);
    sqlite3_close(connection);
}
BENCHMARK(insertBareRows)->Arg(256)->Arg(512)->Arg(768);

} // namespace

BENCHMARK_MAIN();
