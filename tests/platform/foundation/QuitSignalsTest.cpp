/*
 * Checks that SIGPIPE is survived without counting as a request to quit, while SIGTERM counts.
 */
#include "platform/foundation/QuitSignals.h"

#include <gtest/gtest.h>

TEST(QuitSignals, AreNotedAndAReaderThatHasGoneIsNoReasonToQuit) {
    const platform::QuitSignals quitSignals;
    raise(SIGPIPE);
    EXPECT_FALSE(quitSignals.hasArrived());
    raise(SIGTERM);
    EXPECT_TRUE(quitSignals.hasArrived());
}
