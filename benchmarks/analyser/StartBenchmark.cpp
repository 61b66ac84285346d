/*
 * Measures how long the application takes from the fork of a process to its first drawn frame. The
 * program plays two parts: started plainly, it runs the benchmark, and started with START and the
 * number of a descriptor, it is the application itself. The two are joined by a pipe, in which one
 * byte reports the frame.
 */
#include "analyser/AppDelegate.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

// The time from starting the process to its first drawn frame. Each start is a process of its own: this
// program again, which writes a byte when the frame is drawn and ends.

namespace {

constexpr const char* START = "--start-once";

class Start : public AppDelegate {
public:
    explicit Start(int drawn) : _drawn(drawn) {}

protected:
    bool applicationDidFinishLaunching() override {
        const bool launched = AppDelegate::applicationDidFinishLaunching();
        engine::Director* director = engine::Director::getInstance();
        director->getEventDispatcher()->addCustomEventListener(
            engine::Director::EVENT_AFTER_DRAW, [this, director](engine::EventCustom*) {
                // The value of the byte does not matter, only that it arrives. While a purge is
                // pending, further draws neither write nor end again.
                if (!director->isPurgePending() && write(_drawn, "", 1) == 1)
                    director->end();
            });
        return launched;
    }

private:
    const int _drawn;
};

void startToFirstFrame(benchmark::State& state) {
    for (auto _ : state) {
        int drawn[2];
        if (pipe(drawn) != 0)
            return state.SkipWithError("no pipe");
        const auto began = std::chrono::steady_clock::now();
        const pid_t process = fork();
        if (process == 0) {
            // The descriptors of the pipe stay open across execl, so their numbers still hold in
            // the new program.
            execl("/proc/self/exe", "StartBenchmark", START, std::to_string(drawn[1]).c_str(), nullptr);
            // Reached only if execl fails. _exit skips the exit handlers and buffers copied from
            // the parent.
            _exit(1);
        }
        // With its own writing end open, the parent would wait forever for a child that dies
        // early; closed, read returns 0.
        close(drawn[1]);
        char byte;
        const bool shown = read(drawn[0], &byte, 1) == 1;
        // Taken before waitpid, so that shutting down is not part of the time.
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - began;
        close(drawn[0]);
        int status = 0;
        waitpid(process, &status, 0);
        if (!shown || status != 0)
            return state.SkipWithError("the program did not start and end; is there a display?");
        state.SetIterationTime(time.count());
    }
}
BENCHMARK(startToFirstFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

} // namespace

int main(int argc, char** argv) {
    // Comes before the folders are made: the child inherits those of the parent through the
    // environment.
    if (argc == 3 && std::string(argv[1]) == START)
        return Start(std::atoi(argv[2])).run();

    // mkdtemp replaces the six X in place, so the string has to be writable.
    std::string home = (std::filesystem::temp_directory_path() / "start-XXXXXX").string();
    if (!mkdtemp(home.data()))
        return 1;
    for (const char* folder : {"HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_DOCUMENTS_DIR"})
        setenv(folder, home.c_str(), 1);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    std::filesystem::remove_all(home);
}
