/*
 * Searches the program's sources for quoted words that name images and reports those for which no
 * file exists in the resources. Mentions sorts the words of one source into whole names, stems and
 * button states, and then tries the names that stems and states make together. The last test pools
 * this by folder, since a stem and its states may be written in different files.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>

namespace {

namespace fs = std::filesystem;
using Names = std::set<std::string>;

// The second place serves names that bring their own path, such as "res/pdf/tornquil_logo.png".
bool isMade(const std::string& image) {
    const fs::path resources = RESOURCE_FOLDER;
    return fs::exists(resources / "res/desktop/sd" / image) || fs::exists(resources / image);
}

Names quotedWords(std::istream& source) {
    // Spaces and commas are not in the set, so sentences are passed over, and so is the ", "
    // between two quoted words.
    static const std::regex quoted(R"re("([\w/.-]+)")re");
    Names words;
    for (std::string line; std::getline(source, line);)
        for (std::sregex_iterator match(line.begin(), line.end(), quoted), end; match != end; ++match)
            words.insert((*match)[1]);
    return words;
}

/// What one source file says about images: whole names, and the pieces that it may put names together from.
struct Mentions {
    Names images;
    Names stems;
    Names states;

    explicit Mentions(std::istream& source) {
        // "IconSelected.png" gives the state "Selected" and also the stem "Icon", which can then
        // be the second piece of a name.
        static const std::regex state(R"((Icon)?(Unselected|Selected|Disabled)(\.png)?)");
        static const std::regex stem("[A-Z][a-z][A-Za-z]*");
        // A name that begins with "_" belongs to a file that the program writes itself.
        static const std::regex image(R"([A-Za-z].*\.png)");
        // States must be tried first: "Selected" would also pass as a stem, and "Unselected.png"
        // as a whole image that has no file.
        for (const std::string& word : quotedWords(source)) {
            if (std::smatch parts; std::regex_match(word, parts, state)) {
                states.insert(parts[2]);
                if (parts[1].matched)
                    stems.insert(parts[1]);
            } else if (std::regex_match(word, stem)) {
                stems.insert(word);
            } else if (std::regex_match(word, image)) {
                images.insert(word);
            }
        }
    }

    // Without states this is true for any stem, so in such a source only the whole names are
    // checked. That is why "Title" is not missing in the first case below.
    bool isMadeInEveryState(const std::string& stem) const {
        return std::ranges::all_of(states, [&](const auto& state) { return isMade(stem + state + ".png"); });
    }

    /// A stem may itself be in two pieces, as "SegmentedControl" and "Start".
    bool leadsToImages(const std::string& stem) const {
        return isMadeInEveryState(stem) || std::ranges::any_of(stems, [&](const auto& other) {
                   return isMadeInEveryState(stem + other) || isMadeInEveryState(other + stem);
               });
    }

    Names missing() const {
        Names result;
        // What satisfies the predicate is left out of the copy, so the result keeps the names
        // without a file.
        std::ranges::remove_copy_if(images, std::inserter(result, result.end()), isMade);
        std::ranges::remove_copy_if(stems, std::inserter(result, result.end()),
                                    [&](const auto& stem) { return leadsToImages(stem); });
        return result;
    }
};

TEST(Images, MissingOnesAreFoundInSourceText) {
    // The cases look into the real resources, so adding a file can change them: "AlertButton" is
    // expected only while there is no AlertButtonDisabled.png.
    const std::pair<const char*, Names> cases[] = {
        {R"(f("PeakIcon.png", "res/pdf/tornquil_logo.png", "Nothing.png", "Title"))", {"Nothing.png"}},
        {R"({"DemoIcon", "NoIcon"}; stem + "Unselected.png")", {"NoIcon"}},
        {R"("SegmentedControl" + {"Start", "Top"} + {"Selected", "Disabled"} + ".png")", {"Top"}},
        {R"({"Button", "AlertButton"}; stem + "Disabled.png")", {"AlertButton"}},
    };
    for (const auto& [text, missing] : cases) {
        std::istringstream source(text);
        EXPECT_EQ(Mentions(source).missing(), missing) << text;
    }
}

TEST(Images, EveryOneThatTheProgramNamesIsMade) {
    std::map<fs::path, Mentions> files;
    std::set<fs::path> composingRooms;
    for (const fs::path& file : fs::recursive_directory_iterator(PROGRAM_SOURCES)) {
        if (file.extension() != ".cpp" && file.extension() != ".h")
            continue;
        std::ifstream source(file);
        if (!files.emplace(file, Mentions(source)).first->second.states.empty())
            composingRooms.insert(file.parent_path());
    }
    // Had no source named a state, the stems would all pass unchecked and the test would prove
    // little.
    ASSERT_FALSE(composingRooms.empty());

    for (auto& [file, mentions] : files) {
        // A stem may stand in another file of the room than the states that every button has.
        if (composingRooms.contains(file.parent_path()))
            mentions.states.insert({"Unselected", "Selected"});
        EXPECT_THAT(mentions.missing(), testing::IsEmpty()) << file;
    }
}

} // namespace
