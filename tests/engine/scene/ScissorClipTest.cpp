/*
 * Nests scissor clips and records the renderer's scissor between their commands. Clips and
 * callbacks are merely queued at first; renderer->render() runs them in order, so they must live
 * until then. An inner clip has to end before the outer one does.
 */
#include "engine/scene/ScissorClip.h"

#include "engine/renderer/Renderer.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

#include <optional>

using namespace engine;

namespace {

TEST(ScissorClipTest, NarrowsTheEnclosingClipAndGivesItBackToThePixel) {
    HeadlessDirector director;
    director->getOpenGLView()->setDesignResolutionSize(1371, 914, ResolutionPolicy::EXACT_FIT); // about 0.7
    Renderer* renderer = director->getRenderer();

    std::vector<std::optional<ScissorRect>> seen;
    CallbackCommand look;
    look.func = [&] {
        seen.push_back(renderer->getScissorTest() ? std::optional(renderer->getScissorRect()) : std::nullopt);
    };
    ScissorClip outer, overlapping, apart;
    outer.begin(renderer, {19, 19, 101, 101}, 0);
    overlapping.begin(renderer, {101, 0, 101, 51}, 0);
    renderer->addCommand(&look);
    overlapping.end(renderer);
    apart.begin(renderer, {201, 19, 51, 101}, 0);
    renderer->addCommand(&look);
    apart.end(renderer);
    renderer->addCommand(&look);
    outer.end(renderer);
    renderer->addCommand(&look);
    renderer->render();

    ASSERT_EQ(seen.size(), 4u);
    // At 0.7 the outer clip covers 13 to 83 both ways. The other starts at 101 * 0.7 = 70 and is
    // 35 high, which leaves 83 - 70 = 13 by 35 - 13 = 22.
    EXPECT_EQ(seen[0], (ScissorRect{70, 13, 13, 22}));
    // Clips that do not meet give an empty scissor, not a disabled one.
    EXPECT_EQ(seen[1].value().width, 0);
    EXPECT_EQ(seen[2], (ScissorRect{13, 13, 70, 70}));
    EXPECT_EQ(seen[3], std::nullopt);
}

} // namespace
