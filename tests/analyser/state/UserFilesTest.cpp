#include "analyser/state/UserFiles.h"

#include "analyser/state/AppState.h"

#include <gtest/gtest.h>

#include <fstream>
#include <utility>

TEST(UserFiles, ALabelIsCleanedAndGetsTheExtensionOnce) {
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

TEST(UserFiles, AFreeNameIsNumberedPastThoseThatAreTaken) {
    for (const char* name : {"shot.png", "shot_2.png", "shot_3.png"}) {
        EXPECT_EQ(makeFreeName("shot", ".png"), name);
        std::ofstream{AppState::getWritablePath() + name};
    }
}
