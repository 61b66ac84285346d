/*
 * Checks how file names become full paths: through search paths, resolution folders, a cache and a
 * lookup dictionary. The bundle is pointed at a temporary folder, so relative search paths lead
 * into files the test wrote itself. Results are remembered per name, so the tests also show which
 * calls make a name be looked up afresh.
 */
#include "engine/files/FileUtils.h"

#include "engine/files/FileUtilsApple.h"
#include "platform/foundation/Bundle.h"
#include "tests/support/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Value;
using engine::ValueMap;
using testing::ElementsAre;

namespace {

/// Finds names in a folder of the test's own.
struct FileUtils : testing::Test {
    // The body runs after the members exist, so the folder's path can be given to the bundle.
    FileUtils() {
        files.init();
        files.setBundle(platform::Bundle(folder.path()));
    }

    TemporaryFolder folder;
    engine::FileUtilsApple files;
};

} // namespace

// Search paths are tried in order. A resolution folder goes between the folder in the name and the
// file, so ui/button.png is looked for as res/ui/hd/button.png, and it wins over the file without
// it.
TEST_F(FileUtils, looksThroughSearchPathsAndResolutions) {
    folder.write("res/ui/button.png", "");
    folder.write("res/hd/title.png", "");
    folder.write("res/title.png", "");
    folder.write("res/ui/hd/button.png", "");
    folder.write("first/ui/other.png", "");
    files.setSearchPaths({"first", "res"});

    EXPECT_EQ(files.fullPathForFilename("ui/button.png"), folder.path("res/ui/button.png"));
    EXPECT_EQ(files.fullPathForFilename("ui/other.png"), folder.path("first/ui/other.png"));
    // Setting the resolutions also discards the remembered answer for the button, which would
    // otherwise come back.
    files.setSearchResolutionsOrder({"hd"});
    EXPECT_EQ(files.fullPathForFilename("ui/button.png"), folder.path("res/ui/hd/button.png"));
    EXPECT_EQ(files.fullPathForFilename("title.png"), folder.path("res/hd/title.png"));

    EXPECT_EQ(files.fullPathForFilename("missing.png"), "");
    EXPECT_EQ(files.fullPathForFilename(""), "");
    // An absolute path is returned unchecked; only isFileExist tells that nothing is there.
    EXPECT_EQ(files.fullPathForFilename("/no/such.png"), "/no/such.png");
    EXPECT_TRUE(files.isFileExist("title.png"));
    EXPECT_FALSE(files.isFileExist("/no/such.png"));
    // Works on the text alone: the name is put into the folder of the other file, and neither
    // needs to exist.
    EXPECT_EQ(files.fullPathFromRelativeFile("t.png", "fonts/x.fnt"), "fonts/t.png");
    EXPECT_EQ(files.fullPathFromRelativeFile("t.png", "x.fnt"), "t.png");
}

TEST_F(FileUtils, remembersWhereANameLedUntilThePathsChange) {
    const std::string path = folder.write("a.txt", "");
    EXPECT_EQ(files.fullPathForFilename("a.txt"), path);
    files.removeFile(path);
    // The remembered path is returned without looking at the disk, so it outlives the file until
    // the cache is purged.
    EXPECT_EQ(files.fullPathForFilename("a.txt"), path);
    files.purgeCachedEntries();
    EXPECT_EQ(files.fullPathForFilename("a.txt"), "");
}

TEST_F(FileUtils, keepsPathsWithTheirSlashAndRoot) {
    files.setSearchPaths({"res/desktop/sd", "res", ""});
    EXPECT_THAT(files.getSearchPaths(), ElementsAre("res/desktop/sd/", "res/", ""));
    // The root is put before the relative paths already set and also added at the end. The empty
    // path becomes the root itself, hence /data/ twice.
    files.setDefaultResourceRootPath("/data");
    EXPECT_THAT(files.getSearchPaths(),
                ElementsAre("/data/res/desktop/sd/", "/data/res/", "/data/", "/data/"));
    // Absolute paths keep their own root. The original list stays as it was passed in, without
    // root or slashes.
    files.setSearchPaths({"a", "/abs"});
    files.addSearchPath("front", true);
    EXPECT_THAT(files.getSearchPaths(), ElementsAre("/data/front/", "/data/a/", "/abs/", "/data/"));
    EXPECT_THAT(files.getOriginalSearchPaths(), ElementsAre("front", "a", "/abs"));

    files.setSearchResolutionsOrder({"", "hd"});
    EXPECT_THAT(files.getSearchResolutionsOrder(), ElementsAre("", "hd/"));
    // When the list has no empty entry, one is added after it, so that files outside resolution
    // folders are still found. What is added later goes behind it.
    files.setSearchResolutionsOrder({"hd"});
    files.addSearchResolutionsOrder("sd");
    EXPECT_THAT(files.getSearchResolutionsOrder(), ElementsAre("hd/", "", "sd/"));
}

TEST_F(FileUtils, translatesNamesByTheLookupDictionary) {
    const std::string path = folder.write("b.png", "");
    // Builds the layout the loader reads: a version under metadata, and the map from old to new
    // names.
    const auto dictionary = [](int version, ValueMap names) {
        return ValueMap{{"metadata", Value(ValueMap{{"version", Value(version)}})},
                        {"filenames", Value(names)}};
    };
    files.writeToFile(dictionary(1, {{"a.png", Value("b.png")}, {"c.png", Value(ValueMap())}}),
                      folder.path("names.plist"));
    files.writeToFile(dictionary(2, {{"a.png", Value("d.png")}}), folder.path("newer.plist"));
    folder.write("damaged.plist", "<plist><dict><key>metadata");
    // Only the first file takes effect. The one with version 2 is ignored, and the damaged and
    // missing ones leave the loaded names in place, so a.png still leads to b.png and not to
    // d.png.
    for (const char* name : {"names.plist", "newer.plist", "damaged.plist", "missing.plist"})
        files.loadFilenameLookupDictionaryFromFile(name);

    EXPECT_EQ(files.fullPathForFilename("a.png"), path);
    // The entry for this name holds a map and not a text, so the name stays as it is.
    EXPECT_EQ(files.getNewFilename("c.png"), "c.png");
}

TEST_F(FileUtils, writesWhereToldElseToTheDocuments) {
    const std::string documents = files.getWritablePath();
    EXPECT_TRUE(documents.ends_with("/"));
    EXPECT_TRUE(files.isDirectoryExist(documents));
    // A path set by hand is returned exactly as given, without a closing slash.
    files.setWritablePath("/elsewhere");
    EXPECT_EQ(files.getWritablePath(), "/elsewhere");
}
