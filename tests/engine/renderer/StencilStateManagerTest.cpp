/*
 * Queues stencils and contents as a clipping node would, renders them, and reads pixels to see
 * what was let through. Each clip has its own manager, whose steps frame the draws: before the
 * stencil, after the stencil, after the contents. Clips nest when the contents queue further
 * clips.
 */
#include "engine/renderer/StencilStateManager.h"

#include "engine/renderer/CallbackCommand.h"
#include "engine/renderer/Renderer.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

#include <deque>
#include <functional>

using namespace engine;

namespace {

const Color4B RED = Color4B::RED;
const Color4B GREEN = Color4B::GREEN;
const Color4B NOTHING;

/// Queues clips as a clipping node does.
class StencilStateManagerTest : public testing::Test {
protected:
    void clip(const Rect& stencil, bool inverted, const std::function<void()>& queueContents) {
        // The callbacks below refer to this manager until rendering is done. Nested clips add more
        // managers meanwhile, which in a deque leaves the reference valid.
        StencilStateManager& manager = _managers.emplace_back();
        manager.setInverted(inverted);
        // Called while queueing, so it must come before the stencil is queued. The other two steps
        // wait in callbacks until the draws before them have been executed.
        manager.onBeforeVisit(0);
        canvas.fill(stencil, Color4B::WHITE);
        queueCallback([&manager] { manager.onAfterDrawStencil(); });
        queueContents();
        queueCallback([&manager] { manager.onAfterVisit(); });
    }
    void clip(const Rect& stencil, const std::function<void()>& queueContents) {
        clip(stencil, false, queueContents);
    }

    Canvas canvas{24, 24};

private:
    void queueCallback(const std::function<void()>& function) {
        CallbackCommand& command = _callbacks.emplace_back();
        command.func = function;
        canvas.renderer().addCommand(&command);
    }

    std::deque<StencilStateManager> _managers;
    std::deque<CallbackCommand> _callbacks;
};

TEST_F(StencilStateManagerTest, ClipsStandSideBySide) {
    // More than the stencil buffer has bits.
    for (int frame = 0; frame < 2; ++frame) {
        // Clips take the even columns and leave the odd ones empty. Each has its own red, from 100
        // to 111, so a clip showing its neighbour's contents is noticed. The second frame shows
        // that stencil bits are free again.
        for (int i = 0; i < 12; ++i)
            clip(Rect(2 * i, 0, 1, 24), [&] { canvas.fill(Color4B(100 + i, 0, 0, 255)); });
        canvas.render();
        for (int i = 0; i < 12; ++i) {
            EXPECT_EQ(canvas.pixel(2 * i, 12), Color4B(100 + i, 0, 0, 255)) << i;
            EXPECT_EQ(canvas.pixel(2 * i + 1, 12), NOTHING) << i;
        }
    }
}

TEST_F(StencilStateManagerTest, NestedClipsShowWhatIsInsideOfAll) {
    // The outer clip spans x from 0 to 12 and the inner one 6 to 18, so red may appear only from 6
    // to 12.
    clip(Rect(0, 0, 12, 24), [&] {
        clip(Rect(6, 0, 12, 24), [&] { canvas.fill(RED); });
        canvas.fill(Rect(0, 0, 24, 12), GREEN);
    });
    canvas.fill(Rect(20, 0, 4, 24), RED);
    canvas.render();
    EXPECT_EQ(canvas.pixel(3, 18), NOTHING);
    EXPECT_EQ(canvas.pixel(9, 18), RED);
    EXPECT_EQ(canvas.pixel(15, 18), NOTHING);
    EXPECT_EQ(canvas.pixel(3, 6), GREEN) << "the outer clip is in force again";
    EXPECT_EQ(canvas.pixel(15, 6), NOTHING);
    EXPECT_EQ(canvas.pixel(22, 18), RED) << "nothing is clipped afterwards";
    EXPECT_FALSE(canvas.renderer().getStencilTest());
}

TEST_F(StencilStateManagerTest, ClipsNestedTooDeepKeepTheOuterOnes) {
    // Clip number depth starts at x = depth. Ten in force would leave red from x = 9 on; it starts
    // at 7 because the eight clips 0 to 7 hold and the last two are passed over.
    std::function<void(int)> nest = [&](int depth) {
        if (depth == 10)
            canvas.fill(RED);
        else
            clip(Rect(depth, 0, 24, 24), [&] { nest(depth + 1); });
    };
    nest(0);
    canvas.render();
    EXPECT_EQ(canvas.pixel(6, 12), NOTHING);
    EXPECT_EQ(canvas.pixel(7, 12), RED);
    EXPECT_EQ(canvas.pixel(9, 12), RED);
}

TEST_F(StencilStateManagerTest, InvertedClipsShowWhatIsOutside) {
    clip(Rect(0, 0, 12, 24), true, [&] { canvas.fill(RED); });
    canvas.render();
    EXPECT_EQ(canvas.pixel(6, 12), NOTHING);
    EXPECT_EQ(canvas.pixel(18, 12), RED);
}

} // namespace
