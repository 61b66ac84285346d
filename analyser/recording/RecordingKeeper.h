#pragma once

#include "platform/foundation/FolderLock.h"

#include <chrono>
#include <string>

class DatabaseController;
class ScreenLog;

/// Looks after the file of the live recording: keeps other copies of the program from it, makes it as soon as
/// the disk allows, and tells the user for as long as nothing is stored.
class RecordingKeeper {
public:
    using Time = std::chrono::steady_clock::time_point;

    RecordingKeeper(DatabaseController& recording, std::string path);
    /// Closes the recording.
    ~RecordingKeeper();

    /// False while another copy of the program records there. It touches no file.
    bool claim();
    /// Makes a new recording in the place of the old one, if it can.
    void create();
    /// To be called several times a second, from one thread.
    void watch(ScreenLog& screenLog, Time now);

private:
    void tryAgain();

    DatabaseController& _recording;
    const std::string _path;
    platform::FolderLock _lock;
    bool _isFailing = false;
    Time _lastFailure;
    Time _lastTry;
};
