/*
 * Encodes and decodes through two small wrappers that turn the C-style buffers into strings, then
 * compares both directions and the handling of odd input. The functions allocate the result, and
 * the wrappers free it.
 */
#include "engine/base/Base64.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <optional>
#include <string>

using namespace engine;

static std::string encode(const std::string& bytes) {
    char* text = nullptr;
    const int length = base64Encode(reinterpret_cast<const unsigned char*>(bytes.data()),
                                    static_cast<std::uint32_t>(bytes.size()), &text);
    // Reading the result as a C string relies on its terminator; the returned length must not
    // count it.
    const std::string result = text;
    EXPECT_EQ(result.size(), static_cast<std::size_t>(length));
    std::free(text);
    return result;
}

static std::optional<std::string> decode(const std::string& text) {
    unsigned char* bytes = nullptr;
    const int length = base64Decode(reinterpret_cast<const unsigned char*>(text.data()),
                                    static_cast<std::uint32_t>(text.size()), &bytes);
    // A null buffer means the text was refused, which differs from an empty result.
    if (!bytes)
        return std::nullopt;
    const std::string result(bytes, bytes + length);
    std::free(bytes);
    return result;
}

TEST(Base64, encodesAndDecodesBytes) {
    // The last literal is split because a hex escape would swallow the following "a" as another
    // digit.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {std::string(1, '\0'), "AA=="},
        {"ab", "YWI="},
        {"abc", "YWJj"},
        {"\xFB\xFF\xFE"
         "a",
         "+//+YQ=="},
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(encode(bytes), text);
        EXPECT_EQ(decode(text), bytes);
    }
}

TEST(Base64, skipsStrangersAndRefusesTextThatBreaksOff) {
    EXPECT_EQ(decode("YW\r\n Jj"), "abc");
    // Padding ends the text, so the second group is not read.
    EXPECT_EQ(decode("YQ==YWJj"), "a");
    EXPECT_EQ(decode("Y="), std::nullopt);
    // The last group has two characters and lacks its padding.
    EXPECT_EQ(decode("YWJjZA"), std::nullopt);
}
