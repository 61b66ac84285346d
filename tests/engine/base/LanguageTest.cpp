/*
 * Checks that only the first two letters of a code choose the language, and that unlisted or
 * shorter codes give OTHER.
 */
#include "engine/base/Language.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(LanguageTest, IsToldByTheFirstTwoLetters) {
    EXPECT_EQ(utils::getLanguageTypeByISO2("ja_JP"), LanguageType::JAPANESE);
    EXPECT_EQ(utils::getLanguageTypeByISO2("be"), static_cast<LanguageType>(19));
    EXPECT_EQ(utils::getLanguageTypeByISO2("en"), LanguageType::OTHER);
    EXPECT_EQ(utils::getLanguageTypeByISO2("z"), LanguageType::OTHER);
}
