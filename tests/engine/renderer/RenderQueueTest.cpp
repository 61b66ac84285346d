/*
 * Queues three commands against their order and checks that indexing runs from negative over zero
 * to positive orders.
 */
#include "engine/renderer/RenderQueue.h"

#include "engine/renderer/CallbackCommand.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(RenderQueueDeathTest, CountsThroughItsGroupsInTheOrderOfDrawing) {
    CallbackCommand above, level, below;
    above.init(1);
    below.init(-1);
    RenderQueue queue;
    for (CallbackCommand* command : {&above, &level, &below})
        queue.push_back(command);

    ASSERT_EQ(queue.size(), 3u);
    EXPECT_EQ(queue[0], &below);
    EXPECT_EQ(queue[1], &level);
    EXPECT_EQ(queue[2], &above);
    // One past the last command: the index is checked, not wrapped.
    EXPECT_DEATH(queue[3], "index");

    // Making room also empties the queue.
    queue.realloc(10);
    EXPECT_EQ(queue.size(), 0u);
}
