#include "analyser/recording/RecordingKeeper.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "analyser/state/ScreenLog.h"
#include "engine/base/Log.h"

#include <filesystem>
#include <utility>

using namespace std::chrono_literals;

namespace {

constexpr auto RETRY_PERIOD = 1s;
// A disk that is nearly full takes a small write now and then, so one success proves nothing.
constexpr auto PROBATION = 3s;

} // namespace

RecordingKeeper::RecordingKeeper(DatabaseController& recording, std::string path)
    : _recording(recording), _path(std::move(path)) {}

RecordingKeeper::~RecordingKeeper() {
    _recording.setQuiet(false);
    if (_recording.isOpen())
        _recording.closeDatabase();
}

bool RecordingKeeper::claim() {
    const std::filesystem::path folder = std::filesystem::path(_path).parent_path();
    std::error_code ignored; // shows when the recording is made
    std::filesystem::create_directories(folder, ignored);
    return _lock.take(folder) != platform::FolderLock::Result::HELD_BY_ANOTHER;
}

void RecordingKeeper::create() {
    _recording.createDatabase(_path);
}

void RecordingKeeper::watch(ScreenLog& screenLog, Time now) {
    // A replay records nothing by which to see whether it could go on, and the state describes its accessory.
    if (_isFailing && AppState::sharedInstance()->misc.isPlaybackMode)
        return;
    if (_isFailing && now >= _lastTry + RETRY_PERIOD) {
        tryAgain();
        _lastTry = now;
    }
    const std::string failure = _recording.takeFailure();
    if (!failure.empty() || !_recording.isOpen()) {
        _lastFailure = now;
        if (std::exchange(_isFailing, true))
            return;
        engine::log("Nothing is being recorded: %s cannot be written (%s)", _path.c_str(), failure.c_str());
        screenLog.setNotice(AppState::getLocalizedString("RECORDING_FAILED_NOTICE"));
        _recording.setQuiet(true);
    } else if (_isFailing && now >= _lastFailure + PROBATION) {
        _isFailing = false;
        engine::log("Recording goes on: %s can be written again", _path.c_str());
        screenLog.setNotice("");
        _recording.setQuiet(false);
    }
}

void RecordingKeeper::tryAgain() {
    std::error_code unknown;
    if (_recording.isOpen() && !std::filesystem::exists(_path, unknown) && !unknown)
        _recording.closeDatabase(); // SQLite writes no more to a file that was removed
    if (_recording.isOpen()) {
        // Sweeps are read by the accessory and the settings before them, whose rows may have been lost.
        _recording.updateHardware();
        _recording.updateAppState(true);
    } else if (claim()) { // the folder may be a new one
        create();
    }
}
