/*
 * Checks how names for recordings and other user files are made, and that drafts stay out of the
 * list until they are removed. The last two tests create real, empty files in the writable folder,
 * and the numbering of free names depends on what lies there.
 */
#include "analyser/state/UserFiles.h"

#include "analyser/state/AppState.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <utility>

TEST(UserFiles, ALabelIsCleanedAndGetsTheExtensionOnce) {
    // Tabs and line breaks go even from within a label, and a label with nothing left gives an
    // empty name. The extension is compared without regard to case and only at the end, so
    // "scan.db.txt" still gets one.
    const std::pair<const char*, const char*> cases[] = {{"  Lab test \t", "Lab test.db"},
                                                         {"a\tb\r\n", "ab.db"},
                                                         {" \t ", ""},
                                                         {"", ""},
                                                         {"scan.DB", "scan.DB"},
                                                         {"scan.db.txt", "scan.db.txt.db"},
                                                         {"scan.", "scan..db"},
                                                         {"db", "db.db"},
                                                         {"..", "...db"}};
    for (const auto& [label, name] : cases)
        EXPECT_EQ(makeRecordingName(label), name);
}

TEST(UserFiles, ANewNameKeepsTheEnding) {
    // A recording must end in .db, so the dot in "2.4GHz" does not count as an ending. Other files
    // accept a typed ending and get the old one only if there is none.
    const std::array<const char*, 3> cases[] = {{"scan.db", "Lobby", "Lobby.db"},
                                                {"scan.db", "Lobby 2.4GHz", "Lobby 2.4GHz.db"},
                                                {"scan.db", "Lobby.DB", "Lobby.DB"},
                                                {"log.csv", "Lobby", "Lobby.csv"},
                                                {"log.csv", "Lobby.txt", "Lobby.txt"},
                                                {"log", "Lobby", "Lobby"},
                                                {"scan.db", "", ""}};
    for (const auto& [oldName, typed, name] : cases)
        EXPECT_EQ(keepEnding(oldName, typed), name) << typed;
}

TEST(UserFiles, DraftsAreNotListedAndGo) {
    const std::string draft = AppState::getWritablePath() + makeDraftName();
    for (const char* ending : {"", "-journal"})
        std::ofstream{draft + ending};
    // Draft names start with a dot, which is what keeps the journal out of the list as well.
    EXPECT_EQ(std::ranges::count_if(listUserFiles(), [](const std::string& name) { return name[0] == '.'; }),
              0);
    removeDrafts();
    EXPECT_FALSE(std::ifstream{draft} || std::ifstream{draft + "-journal"});
}

TEST(UserFiles, AFreeNameIsNumberedPastThoseThatAreTaken) {
    for (const char* name : {"shot.png", "shot_2.png", "shot_3.png"}) {
        // Each name is taken right after it was handed out, which forces the next number. The
        // numbers start at 2, and the folder must not hold these files beforehand.
        EXPECT_EQ(makeFreeName("shot", ".png"), name);
        std::ofstream{AppState::getWritablePath() + name};
    }
}
