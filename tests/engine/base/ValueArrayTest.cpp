/*
 * Checks the array of plain pointers, which never owns what they point to. One array is edited
 * step by step, and its letters are read back as text.
 */
#include "engine/base/ValueArray.h"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

namespace {

char letters[] = "abc";

std::string textOf(const ValueArray* array) {
    std::string text;
    for (std::int64_t i = 0; i < array->num; ++i)
        text += *static_cast<char*>(array->arr[i]);
    return text;
}

} // namespace

TEST(ValueArray, keepsOneFreePlaceAndTheOrder) {
    // Names the four elements of letters, the last being the terminator.
    auto& [a, b, c, end] = letters;
    ValueArray* array = valueArrayNew(1);
    valueArrayAppendValue(array, &a);
    // One value fills the single place, and the array grows at once to keep one free.
    EXPECT_EQ(array->max, 2);
    valueArrayAppendValue(array, &c);
    valueArrayInsertValueAtIndex(array, &b, 1);
    valueArrayAppendArrayWithResize(array, array);
    EXPECT_EQ(textOf(array), "abcabc");
    EXPECT_GT(array->max, array->num);

    ValueArray* minus = valueArrayNew(0);
    valueArrayAppendValue(minus, &b);
    // Drops the first b only; the full removal then drops the other.
    valueArrayRemoveArray(array, minus);
    EXPECT_EQ(textOf(array), "acabc");
    valueArrayFullRemoveArray(array, minus);
    EXPECT_EQ(textOf(array), "acac");
    // The last c replaces the removed a, so "acac" becomes "cca".
    valueArrayFastRemoveValueAtIndex(array, 0);
    EXPECT_EQ(textOf(array), "cca");
    valueArrayRemoveValue(array, &a);
    // No a is left, so the second removal does nothing.
    valueArrayRemoveValue(array, &a);
    EXPECT_EQ(textOf(array), "cc");
    valueArrayFree(array);
    valueArrayFree(minus);
}
