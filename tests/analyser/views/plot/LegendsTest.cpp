/*
 * Checks the plain functions that compute the texts of an axis with their positions, and the
 * number of divisions of a time axis, without opening a window.
 */
#include "analyser/views/plot/Legends.h"

#include "analyser/views/plot/TimeDivisions.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;

constexpr LegendLimits LIMITS{30, 390};

TEST(Legends, NameTheLevelsAndKeepClearOfTheEdges) {
    // Forty dB over 400 points make 10 points a dB, so -90 stands at 100. The top level would
    // stand at 400 and is pulled back to the limit of 390.
    EXPECT_THAT(getLevelLegends({-100, -60, 400}, 10, LIMITS, false),
                ElementsAre(FieldsAre("-90 dBm", 100), FieldsAre("-80", 200), FieldsAre("-70", 300),
                            FieldsAre("-60 dBm", 390)));
    EXPECT_THAT(
        getLevelLegends({-55, -25, 300}, 10, LIMITS, true),
        ElementsAre(FieldsAre("10.00 nW", 50), FieldsAre("100.00 nW", 150), FieldsAre("1.00 µW", 250)));
}

TEST(Legends, NameNoLevelsOfAnAxisThatMakesNoSense) {
    // Too narrow, without a multiple of ten, not a number, too wide, upside down or of no height:
    // such an axis yields an empty list.
    const LevelAxis axes[] = {{-50, -49.9f, 400}, {-47, -43, 400}, {NAN, 0, 400}, {-1e30f, 0, 400},
                              {-1001, 0, 400},    {0, -100, 400},  {-100, 0, 0}};
    for (const LevelAxis& axis : axes)
        EXPECT_THAT(getLevelLegends(axis, 10, LIMITS, false), IsEmpty()) << axis.bottom << " to " << axis.top;
}

TEST(Legends, NameTheAgesBetweenTheEdges) {
    // Five minutes over 400 points give 80 a minute; the ages at the two edges get no text.
    EXPECT_THAT(getAgeLegends(300000, 400, LIMITS), ElementsAre(FieldsAre("4m", 80), FieldsAre("3m", 160),
                                                                FieldsAre("2m", 240), FieldsAre("1m", 320)));
    EXPECT_THAT(getAgeLegends(1000, 400, LIMITS), IsEmpty());
}

TEST(TimeDivisions, AreThoseOfTheScaleThatIsReached) {
    // A negative time gets the same 6 divisions as 45 seconds, and 179 seconds still count by the
    // scale of 120.
    const std::pair<std::int64_t, unsigned> cases[] = {{-5, 6},  {45, 6},   {120, 4},  {179, 4},
                                                       {400, 5}, {7200, 8}, {20000, 6}};
    for (const auto& [seconds, divisions] : cases)
        EXPECT_EQ(getTimeDivisions(seconds * 1000), divisions) << seconds;
}

} // namespace
