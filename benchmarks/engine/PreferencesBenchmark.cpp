// A preferences store of 1,000 settings records, and of ten times as many: the cost of one key stays the
// same.

#include "engine/files/UserDefault.h"
#include "tests/support/TemporaryFolder.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <string>
#include <vector>

using engine::Data;
using engine::UserDefault;

namespace {

constexpr int USUAL_KEYS = 1000;
constexpr int MANY_KEYS = 10000;

std::vector<std::string> makeKeys(std::int64_t count) {
    std::vector<std::string> keys;
    for (std::int64_t i = 0; i < count; ++i)
        keys.push_back("config0.settings_record_" + std::to_string(i));
    return keys;
}

// Stores the same 52 zero bytes under each key. Nothing is removed, so a second pass with the same
// keys overwrites records instead of adding them.
void store(const std::vector<std::string>& keys) {
    const unsigned char bytes[52] = {};
    Data record;
    record.copy(bytes, sizeof bytes);
    for (const std::string& key : keys)
        UserDefault::getInstance()->setDataForKey(key.c_str(), record);
}

void write(benchmark::State& state) {
    const auto keys = makeKeys(state.range(0));
    for (auto _ : state)
        store(keys);
    // One iteration handles every key, so the rate is per key and can be compared between the two
    // sizes.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void read(benchmark::State& state) {
    const auto keys = makeKeys(state.range(0));
    // The records are put in place before the timing starts, so reads find their keys.
    store(keys);
    for (auto _ : state) {
        for (const std::string& key : keys)
            benchmark::DoNotOptimize(UserDefault::getInstance()->getDataForKey(key.c_str()));
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

/// One changed key writes the whole file and waits for the disk.
void flush(benchmark::State& state) {
    store(makeKeys(state.range(0)));
    int value = 0;
    for (auto _ : state) {
        // The value differs from one iteration to the next, so each flush has a change to write.
        UserDefault::getInstance()->setIntegerForKey("counter", ++value);
        UserDefault::getInstance()->flush();
    }
}

// The store grows from one benchmark to the next.
BENCHMARK(write)->Arg(USUAL_KEYS)->Unit(benchmark::kMicrosecond);
BENCHMARK(read)->Arg(USUAL_KEYS)->Unit(benchmark::kMicrosecond);
BENCHMARK(flush)->Arg(USUAL_KEYS)->Unit(benchmark::kMicrosecond);
// The larger runs must come last: their first 1,000 keys are those of the smaller runs, and the
// other 9,000 stay in the store. The other way round, the smaller runs would work on 10,000
// records.
BENCHMARK(write)->Arg(MANY_KEYS)->Unit(benchmark::kMicrosecond);
BENCHMARK(read)->Arg(MANY_KEYS)->Unit(benchmark::kMicrosecond);
BENCHMARK(flush)->Arg(MANY_KEYS)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv) {
    const TemporaryFolder folder;
    // Both variables are set before anything asks for the store, so that a path derived from them
    // leads into the temporary folder.
    setenv("XDG_CONFIG_HOME", folder.path().c_str(), 1);
    setenv("XDG_CACHE_HOME", folder.path().c_str(), 1);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    // The store goes while its folder still exists, since the folder is a local that is destroyed
    // on return.
    UserDefault::destroyInstance();
}
