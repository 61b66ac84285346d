/*
 * Checks folders and language against environments that are set up for each case. Environment
 * changes variables of the whole process and its destructor puts them back, so nested ones must
 * end in reverse order, as locals do. HOME points into a temporary folder, which keeps the user's
 * own files out of the test.
 */
#include "platform/foundation/UserFolders.h"

#include "platform/foundation/Language.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <map>

namespace {

/// Gives the variables other values while it lives; an empty one is as good as none.
class Environment {
public:
    explicit Environment(const std::map<std::string, std::string>& variables) {
        for (const auto& [name, value] : variables) {
            const char* old = std::getenv(name.c_str());
            // Copied before setenv, which may overwrite or free the text that getenv points to.
            _old[name] = old ? old : "";
            setenv(name.c_str(), value.c_str(), 1);
        }
    }
    ~Environment() {
        for (const auto& [name, value] : _old)
            setenv(name.c_str(), value.c_str(), 1);
    }

private:
    std::map<std::string, std::string> _old;
};

} // namespace

TEST(UserFolders, followTheDesktop) {
    const TemporaryFolder home;
    const Environment none({{"HOME", home.path()},
                            {"XDG_DOCUMENTS_DIR", ""},
                            {"XDG_CONFIG_HOME", ""},
                            {"XDG_CACHE_HOME", "relative/does/not/count"}});
    EXPECT_EQ(platform::documentsFolder(), home.path("Documents"));
    EXPECT_TRUE(std::filesystem::is_directory(home.path("Documents")));
    EXPECT_TRUE(platform::cachesFolder().starts_with(home.path(".cache/")));
    EXPECT_TRUE(platform::configurationFolder().starts_with(home.path(".config/")));

    home.write(".config/user-dirs.dirs", "# comment\nXDG_MUSIC_DIR=\"$HOME/Music\"\n"
                                         "XDG_DOCUMENTS_DIR=\"$HOME/My Papers/\"\n");
    EXPECT_EQ(platform::documentsFolder(), home.path("My Papers"));
    home.write(".config/user-dirs.dirs", R"(XDG_DOCUMENTS_DIR="$HOME/\"50\$\" \\ more")");
    EXPECT_EQ(platform::documentsFolder(), home.path(R"("50$" \ more)"));
    // The variable wins over the file, which still names another folder.
    const Environment chosen({{"XDG_DOCUMENTS_DIR", home.path("chosen")}});
    EXPECT_EQ(platform::documentsFolder(), home.path("chosen"));
}

TEST(Language, isTheFirstThatTheUserPrefers) {
    // LANGUAGE comes before LC_ALL and that before LANG: C.UTF-8 in LC_ALL gives en although LANG
    // asks for ja, and of the list de:en the first entry counts.
    const struct {
        const char* language;
        const char* all;
        const char* lang;
        const char* expected;
    } cases[] = {
        {"", "", "", "en"},
        {"", "", "ja_JP.UTF-8", "ja"},
        {"", "C.UTF-8", "ja_JP.UTF-8", "en"},
        {"de:en", "ja_JP", "", "de"},
    };
    for (const auto& [language, all, lang, expected] : cases) {
        const Environment environment(
            {{"LANGUAGE", language}, {"LC_ALL", all}, {"LC_MESSAGES", ""}, {"LANG", lang}});
        EXPECT_EQ(platform::preferredLanguage(), expected);
    }
}
