/*
 * Texts of up to eight characters stay whole; longer ones keep two in front and three at the end,
 * counted in characters, not bytes.
 */
#include "analyser/state/MiddleEllipsis.h"

#include <gtest/gtest.h>

TEST(MiddleEllipsis, CutsOnlyWhatIsBeyondTheLimitAndCountsCharacters) {
    const MiddleEllipsis ellipsis{.limit = 8, .head = 2, .tail = 3};
    EXPECT_EQ(ellipsis.shorten("abcdefgh"), "abcdefgh");
    EXPECT_EQ(ellipsis.shorten("abcdefghi"), "ab...ghi");
    EXPECT_EQ(ellipsis.shorten("あいうえおかきく"), "あいうえおかきく");
    EXPECT_EQ(ellipsis.shorten("あいうえおかきくけ"), "あい...きくけ");
}
