// The speed and the memory of the whole program, each figure beside its limit. It needs a display:
//
//   scripts/display build/fast/WholeSceneBenchmark [frame] [draw] [resize] [open] [start] [memory] [growth]

#include "analyser/menus/files/HistoryMenu.h"
#include "analyser/popovers/MenuController.h"
#include "benchmarks/analyser/WholeScene.h"
#include "engine/events/EventDispatcher.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/UseAsHome.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <malloc.h>
#include <numeric>
#include <optional>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono_literals;
using engine::Director;

namespace {

using Times = std::vector<double>; // milliseconds

constexpr auto SHORT = 5min;
constexpr auto LONG = 3h;

/// The standard output; the program's log, which would go there too, goes nowhere.
std::FILE* table = nullptr;

void report(const std::string& what, double figure, const char* unit, std::optional<double> limit = {}) {
    std::fprintf(table, "%-68s %8.2f %-5s", what.c_str(), figure, unit);
    if (limit)
        std::fprintf(table, "  limit %4g%s", *limit, figure <= *limit ? "" : "  MISSED");
    std::fprintf(table, "\n");
    std::fflush(table);
}

double median(Times times) {
    std::ranges::sort(times);
    return times[times.size() / 2];
}

double sum(const Times& times) {
    return std::accumulate(times.begin(), times.end(), 0.0);
}

double millisecondsSince(WholeScene::Clock::time_point began) {
    return WholeScene::Milliseconds(WholeScene::Clock::now() - began).count();
}

/// Returns whether the function came to its end.
bool runInOwnProcess(void (*function)()) {
    const pid_t process = fork();
    if (process == 0) {
        alarm(600); // against a wait for what never comes
        function();
        _exit(0);
    }
    int status = 0;
    return process > 0 && waitpid(process, &status, 0) == process && status == 0;
}

void openMenu(MenuController::Menu menu) {
    MenuController::getInstance()->showMenuOverBox(menu, {0, 0, 150, 75});
}

void closeMenu(WholeScene& program) {
    MenuController::getInstance()->hideAllMenus(false);
    while (MenuController::getInstance()->getTopMenu())
        program.frame();
}

// Frames

void measureFramesWithoutGpu() {
    engine::HeadlessDirector::Device device;
    const auto program = WholeScene::after(LONG);
    Times fiveMinutes;
    Times threeHours;
    const auto addFrames = [&](std::chrono::minutes onDisplay, Times& times) {
        program->show(onDisplay);
        for (int frame = 0; frame < 250; ++frame) {
            device.draws.clear();
            times.push_back(program->timeFrame());
        }
    };
    // In turns, so that whatever else the machine does weighs on both.
    while (threeHours.size() < 1000) {
        addFrames(SHORT, fiveMinutes);
        addFrames(LONG, threeHours);
    }
    report("a frame without the GPU's part, median", median(fiveMinutes), "ms", 1);
    report("  worst of 1,000", std::ranges::max(fiveMinutes), "ms", 8);
    report("  three hours against five minutes, median", median(threeHours) / median(fiveMinutes), "times",
           1.2);
    report("  three hours against five minutes, mean", sum(threeHours) / sum(fiveMinutes), "times", 1.2);
    report("  three hours, worst of 1,000", std::ranges::max(threeHours), "ms", 8);
}

void measureWholeFrames() {
    const auto program = WholeScene::after(SHORT);
    const auto measure = [&](const char* what) {
        program->pass();
        Times times(150);
        std::ranges::generate(times, [&, gray = 0.0f]() mutable {
            gray = 0.01f - gray; // a frame like the one before would not be drawn
            Director::getInstance()->setClearColor({gray, gray, gray, 1});
            return program->timeFrame();
        });
        report(what, median(times), "ms", 8);
    };
    measure("a whole frame at 960 x 640, median");
    openMenu(MenuController::SPECTRUM_MENU);
    measure("  with the spectrum menu open");
    closeMenu(*program);
    program->scene().showSSIDTable();
    measure("  with the table of access points open");
    program->scene().showSSIDUtilizationTable();
    measure("  with the table of grades open");
}

void measureResizing() {
    const auto program = WholeScene::after(LONG);
    GLFWwindow* window =
        static_cast<engine::GLViewImpl*>(Director::getInstance()->getOpenGLView())->getWindow();
    // The corner is dragged from a little less than the usual size to a little more.
    const auto measure = [&](const char* what) {
        Times times;
        for (int step = -25; step < 25; ++step) {
            const engine::Size before = program->scene().getContentSize();
            glfwSetWindowSize(window, 960 + 3 * step, 640 + 2 * step);
            // The window manager may take longer than a frame.
            double longest = 0;
            while (program->scene().getContentSize().equals(before))
                longest = std::max(longest, program->timeFrame());
            times.push_back(longest);
        }
        report(what, median(times), "ms", 16);
    };
    program->show(SHORT);
    measure("a frame while the window is being resized, median");
    program->show(LONG);
    measure("  with three hours on display");
    program->scene().showSSIDTable();
    measure("  and with the table of access points open");
}

// Three hours

/// The first generation is the fastest; all that the USB accepts are as fast as the newest.
std::string describeRate(DemoState::Hardware hardware) {
    return hardware == DemoState::DEMO_HDWR_SKARVO ? ", 10 sweeps a second" : ", 4 sweeps a second";
}

template <DemoState::Hardware HARDWARE>
void measureOpening() {
    const auto program = WholeScene::after(LONG, HARDWARE);
    MiscellaneousSettingsAndInfo& misc = program->state.misc;
    const std::string path = AppState::getWritablePath() + "three hours.db";
    const bool saved =
        program->state.liveDatabase->saveToDatabase(path, misc.dataStartTime, misc.dataEndTime);
    ENGINE_ASSERT(saved, "the recording cannot be saved");

    Times times(3);
    for (double& time : times) {
        HistoryMenu::changeToLiveMode();
        program->show(SHORT);
        program->rest(); // or the memory of the last time would lie ready
        const auto began = WholeScene::Clock::now();
        HistoryMenu::create()->openFileForPlayback(path);
        misc.displayEndTime = misc.dataEndTime.get(); // a replay begins at its start
        program->show(LONG);
        time = millisecondsSince(began);
    }
    report("three hours from opening to the whole waterfall" + describeRate(HARDWARE), median(times), "ms",
           1000);
}

double readMegabytes(const std::string& field) {
    std::ifstream status("/proc/self/status");
    std::string word;
    while (status && word != field)
        status >> word;
    double kibibytes = NAN;
    status >> kibibytes;
    return kibibytes * 1024 / 1e6;
}

template <DemoState::Hardware HARDWARE>
void measureMemory() {
    const auto program = WholeScene::after(LONG, HARDWARE);
    // As steps on the time line do, each of which reads the whole display again.
    for (int step = 0; step < 3; ++step)
        program->show(LONG);
    program->rest();
    report("resident memory with three hours on display" + describeRate(HARDWARE), readMegabytes("VmRSS:"),
           "MB", 300);
    report("  at its highest, while they are read again", readMegabytes("VmHWM:"), "MB");
}

// Start

constexpr const char* START_ONCE = "--start-once";

/// The program itself, which writes a byte when its first frame is on the screen, and ends.
class Start : public AppDelegate {
public:
    explicit Start(int drawn) : _drawn(drawn) {}

protected:
    bool applicationDidFinishLaunching() override {
        const bool launched = AppDelegate::applicationDidFinishLaunching();
        Director* director = Director::getInstance();
        director->getEventDispatcher()->addCustomEventListener(
            Director::EVENT_AFTER_DRAW, [director](engine::EventCustom*) { director->end(); });
        return launched;
    }

    void applicationWillTerminate() override {
        const bool told = write(_drawn, "", 1) == 1;
        ENGINE_ASSERT(told, "nobody waits for the start");
        AppDelegate::applicationWillTerminate();
    }

private:
    const int _drawn;
};

double timeStart() {
    int drawn[2];
    const bool piped = pipe(drawn) == 0;
    ENGINE_ASSERT(piped, "no pipe");
    const auto began = WholeScene::Clock::now();
    if (fork() == 0) {
        execl("/proc/self/exe", "WholeSceneBenchmark", START_ONCE, std::to_string(drawn[1]).c_str(), nullptr);
        _exit(1);
    }
    close(drawn[1]);
    char byte;
    const bool shown = read(drawn[0], &byte, 1) == 1;
    const double time = millisecondsSince(began);
    ENGINE_ASSERT(shown, "the program did not start");
    close(drawn[0]);
    wait(nullptr);
    return time;
}

void measureStart() {
    Times times(7);
    std::ranges::generate(times, timeStart);
    report("start to first frame, median", median(times), "ms", 600);
    report("  the first time, with an empty home folder", times.front(), "ms");
}

// Growth

/// Nodes, listeners, scheduled callbacks and the software renderer's textures all lie on the heap.
double getHeapBytes(WholeScene& program) {
    // The renderer holds on to what its last frames have used.
    for (int frame = 0; frame < 100; ++frame)
        program.frame();
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

void reportGrowth(WholeScene& program, const char* what, const std::function<void(int)>& round) {
    constexpr int ROUNDS = 1000;
    constexpr int ROUNDS_TO_FILL_CACHES = 100;
    // A round that leaves anything behind leaves so many bytes at least; less is the heap's own unrest.
    constexpr double SMALLEST_BLOCK = 32;
    for (int i = 0; i < ROUNDS_TO_FILL_CACHES; ++i)
        round(i);
    const double before = getHeapBytes(program);
    for (int i = 0; i < ROUNDS; ++i)
        round(i);
    report(what, (getHeapBytes(program) - before) / ROUNDS, "bytes", SMALLEST_BLOCK - 1);
}

void measureGrowth() {
    const auto program = WholeScene::after(SHORT);
    // New data would count as growth.
    program->state.misc.runMode = MiscellaneousSettingsAndInfo::PAUSED;
    program->state.misc.isTimelinePaused = 1;

    reportGrowth(*program, "growth of the heap over 1,000 menus opened and closed, for each", [&](int round) {
        using enum MenuController::Menu;
        constexpr std::array MENUS{SPECTRUM_MENU,         POWER_MENU,         SPECTRUM_CURSORS_MENU,
                                   SPECTRUM_MEASURE_MENU, POWER_MEASURE_MENU, SPECTRUM_COLOR_MENU,
                                   TRIGGER_MENU,          DEMO_MENU,          SETTINGS_MENU,
                                   HISTORY_MENU};
        openMenu(MENUS[round % MENUS.size()]);
        closeMenu(*program);
    });
    reportGrowth(*program, "  over 1,000 layouts, for each", [&](int round) {
        // The three display modes, then the power application
        program->state.spectrumSettings.displayMode = SpectrumSettings::DisplayMode(round % 4 % 3);
        program->state.commonSettings.spectrumMode = round % 4 < 3;
        program->frame();
    });
}

struct Measurement {
    const char* name;
    void (*measure)();
};

constexpr Measurement MEASUREMENTS[] = {
    {"frame", measureFramesWithoutGpu},
    {"draw", measureWholeFrames},
    {"resize", measureResizing},
    {"open", measureOpening<DemoState::DEMO_HDWR_SKARVO_6E>},
    {"open", measureOpening<DemoState::DEMO_HDWR_SKARVO>},
    {"start", measureStart},
    {"memory", measureMemory<DemoState::DEMO_HDWR_SKARVO_6E>},
    {"memory", measureMemory<DemoState::DEMO_HDWR_SKARVO>},
    {"growth", measureGrowth},
};

} // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> names(argv + 1, argv + argc);
    if (names.size() == 2 && names[0] == START_ONCE)
        return Start(std::stoi(names[1])).run();

    for (const std::string& name : names) {
        if (std::ranges::count(MEASUREMENTS, name, &Measurement::name) == 0) {
            std::fprintf(stderr, "There is no measurement \"%s\"\n", name.c_str());
            return 1;
        }
    }

    table = fdopen(dup(STDOUT_FILENO), "w");
    if (!table || !std::freopen("/dev/null", "w", stdout))
        return 1;
    std::filesystem::current_path(std::filesystem::read_symlink("/proc/self/exe").parent_path());
    int failures = 0;
    for (const auto& [name, measure] : MEASUREMENTS) {
        if (!names.empty() && std::ranges::count(names, name) == 0)
            continue;
        // None finds the memory, the caches or the files that another has left.
        const TemporaryFolder home;
        useAsHome(home.path());
        if (!runInOwnProcess(measure)) {
            std::fprintf(stderr, "\"%s\" could not be measured\n", name);
            ++failures;
        }
    }
    return failures;
}
