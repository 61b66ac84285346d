/*
 * Points the program's shared state at a temporary folder with a fresh recording database, and on
 * destruction closes the databases and resets the state. Tests derive from it or hold one; as the
 * state is a single shared object, two at a time would disturb each other.
 */
#pragma once

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "engine/files/FileUtils.h"
#include "tests/support/TemporaryFolder.h"

#include <filesystem>
#include <vector>

/// The program's state with a recorder that runs and a folder for the user's files. All is as it was before
/// when this object is gone.
class CleanState {
public:
    CleanState() {
        engine::FileUtils* files = engine::FileUtils::getInstance();
        files->setSearchPaths({std::filesystem::absolute("resources")});
        files->setWritablePath(folder.path() + "/");
        state.liveDatabase->createDatabase(folder.path("history.db"));
    }
    ~CleanState() {
        engine::FileUtils::getInstance()->setWritablePath("");
        state.liveDatabase->closeDatabase();
        state.playbackDatabase->closeDatabase();
        state.beginLiveDisplay();
        {
            // The lock covers the clearing alone and is released before the resets below.
            AppState::DataLock lock;
            state.clearAllData(false);
        }
        state.misc = {};
        state.reset();
        state.setAccessoryInfo({});
        state.setChannelZoom({});
    }
    CleanState(const CleanState&) = delete;
    CleanState& operator=(const CleanState&) = delete;

    std::vector<Database::EventRow> getEvents(Database::EventType type) const {
        std::vector<Database::EventRow> events = state.liveDatabase->getAllEvents(true);
        std::erase_if(events, [type](const Database::EventRow& event) { return event.type != type; });
        return events;
    }

    AppState& state = *AppState::sharedInstance();
    // As a member it exists before the constructor's body asks for its path, and goes only after
    // the destructor's body has closed the databases.
    const TemporaryFolder folder;
};
