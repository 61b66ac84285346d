/*
 * Checks the parsing of points, sizes and rectangles written in braces, where malformed text
 * yields zeros instead of an error.
 */
#include "engine/math/GeometryFromString.h"

#include "engine/math/Rect.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(GeometryFromString, readsPairs) {
    // Text around the braces and blanks inside are accepted. Exactly two numbers are required, and
    // nested braces do not count as a pair.
    const std::pair<const char*, Vec2> cases[] = {
        {"{1,2}", {1, 2}}, {"at { 3.5 , -2 } or so", {3.5f, -2}},
        {"", {}},          {"1,2", {}},
        {"{1}", {}},       {"{1,2,3}", {}},
        {"{,2}", {}},      {"{1,}", {}},
        {"}1,2{", {}},     {"{{1,2}}", {}},
    };
    for (const auto& [text, point] : cases) {
        EXPECT_EQ(PointFromString(text), point) << text;
        EXPECT_EQ(Vec2(SizeFromString(text)), point) << text;
    }
}

TEST(GeometryFromString, readsRectangles) {
    // Text may follow a complete rectangle, even with a stray brace. A missing brace, comma or
    // number makes all four values zero, as do closing braces that come first.
    const std::pair<const char*, Rect> cases[] = {
        {"{{0, 0}, {100, 50}}", {0, 0, 100, 50}},
        {"frame {{1,2},{3,4}} end}", {1, 2, 3, 4}},
        {"", {}},
        {"{{0,0},{100,50}", {}},
        {"{{0,0}{100,50}}", {}},
        {"{{0},{100,50}}", {}},
        {"}}}{", {}},
        {"}}}", {}},
    };
    for (const auto& [text, rect] : cases)
        EXPECT_TRUE(RectFromString(text).equals(rect)) << text;
}
