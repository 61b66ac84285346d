/*
 * Writes maps and vectors as XML property lists and reads them back. The tests pin down which
 * kinds change on the way, which values are dropped or make writing fail, and how malformed input
 * is handled: the result is empty, not partial.
 */
#include "engine/files/FileUtils.h"
#include "engine/files/FileUtilsApple.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <string>

using engine::Value;
using engine::ValueMap;
using engine::ValueMapIntKey;
using engine::ValueVector;

namespace {

struct FileUtilsPropertyLists : testing::Test {
    TemporaryFolder folder;
    engine::FileUtilsApple files;
    // Built from the folder, which therefore has to be declared before it.
    std::string path = folder.path("list.plist");
};

std::string listOf(const std::string& content) {
    return "<plist version=\"1.0\">" + content + "</plist>";
}

} // namespace

// The format knows fewer kinds than the values do, so some come back as a wider one. Keys and
// texts with markup characters and non-ASCII letters must return unchanged.
TEST_F(FileUtilsPropertyLists, keepKindsThroughAFile) {
    const ValueMap written = {
        {"byte", Value(static_cast<unsigned char>(200))},
        {"negative", Value(-7)},
        {"unsigned", Value(7u)},
        {"float", Value(0.1f)},
        {"double", Value(0.1)},
        {"boolean", Value(true)},
        {"text & <key>", Value("\u65E5\u672C <&> \"\"")},
        {"vector", Value(ValueVector{Value(1), Value("two"), Value(ValueMap{{"three", Value(3.0)}})})},
    };
    ASSERT_TRUE(files.writeToFile(written, path));
    const ValueMap read = files.getValueMapFromFile(path);

    ValueMap expected = written;
    // The byte and the unsigned number return as plain integers. The float returns as a double
    // with the float's rounding, about 0.100000001, and so isn't equal to the double 0.1.
    expected["byte"] = 200;
    expected["unsigned"] = 7;
    expected["float"] = static_cast<double>(0.1f);
    EXPECT_EQ(read.size(), expected.size());
    EXPECT_EQ(Value(read), Value(expected));
}

// Nulls are removed at every depth, also from the vector inside the map. The nested map stays
// although it ends up empty. Writing strips the caller's own map, which is why that is compared as
// well.
TEST_F(FileUtilsPropertyLists, leaveNullValuesOutOfMaps) {
    ValueMap map = {{"kept", Value(1)},
                    {"null", Value()},
                    {"vector", Value(ValueVector{Value(), Value(ValueMap{{"null", Value()}})})}};
    ASSERT_TRUE(files.writeValueMapToFile(map, path));
    const ValueMap expected = {{"kept", Value(1)}, {"vector", Value(ValueVector{Value(ValueMap())})}};
    EXPECT_EQ(map, expected);
    EXPECT_EQ(files.getValueMapFromFile(path), expected);
}

TEST_F(FileUtilsPropertyLists, keepTheOldFileWhenTheNewOneCannotBe) {
    ASSERT_TRUE(files.writeValueVectorToFile({Value("old")}, path));
    // A null directly in the written vector, a map with integer keys, and a byte that can't occur
    // in UTF-8 each make the whole write fail.
    const ValueVector impossible[] = {
        {Value()},
        {Value(ValueMap{{"key", Value(ValueMapIntKey())}})},
        {Value("ill-formed \xFF text")},
    };
    for (const ValueVector& vector : impossible)
        EXPECT_FALSE(files.writeValueVectorToFile(vector, path));
    // A failed write must not have touched the existing file.
    EXPECT_EQ(files.getValueVectorFromFile(path), ValueVector{Value("old")});
    EXPECT_FALSE(files.writeValueVectorToFile({Value("text")}, folder.path("missing/list.plist")));
}

TEST_F(FileUtilsPropertyLists, refuseWhatIsNone) {
    const std::string array = listOf("<array><integer>1</integer></array>");
    EXPECT_TRUE(files.getValueMapFromData(array.data(), static_cast<int>(array.size())).empty());
    // Dates and binary data are read as null values, but their keys are kept.
    const std::string map = listOf("<dict><key>a</key><date>2020-01-01T00:00:00Z</date>"
                                   "<key>b</key><data>AAEC</data></dict>");
    EXPECT_EQ(files.getValueMapFromData(map.data(), static_cast<int>(map.size())),
              (ValueMap{{"a", Value()}, {"b", Value()}}));
    EXPECT_TRUE(files.getValueVectorFromFile(folder.write("map.plist", map)).empty());

    // Cuts the text at every length up to two characters short of the whole. The results aren't
    // compared; the point is that the parser returns from each of them.
    for (std::size_t length = 0; length < map.size() - 1; ++length) {
        const std::string cut = map.substr(0, length);
        files.getValueMapFromData(cut.data(), static_cast<int>(length));
    }
    std::string withoutKey = map;
    // Overwrites the key's single letter with a zero byte. That spoils the whole document, so the
    // intact second entry is lost too.
    withoutKey[map.find("a</key>")] = '\0';
    EXPECT_TRUE(files.getValueMapFromData(withoutKey.data(), static_cast<int>(withoutKey.size())).empty());
}
