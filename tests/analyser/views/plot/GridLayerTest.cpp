/*
 * Reads pixels back from small rendered windows to check that the grid redraws after a change of
 * its settings, clips nothing but its own drawing and keeps its frame line when the plot begins on
 * half a point.
 */
#include "analyser/views/plot/GridLayer.h"

#include "engine/scene/LayerColor.h"
#include "tests/support/PlotWindow.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;

TEST(GridLayer, RedrawsOnAChangeAndClipsOnlyItsOwn) {
    constexpr Rect PLOT(20, 30, 202, 162);
    PlotWindow window(300, 200);
    auto* grid = window.add<GridLayer>(PLOT);
    window.scene->addChild(LayerColor::create(Color4B::RED, 10, 10));
    window.frame();
    EXPECT_TRUE(window.isBlack({PLOT.getMaxX(), 0, 78, 200})); // it is still drawn for the whole window
    EXPECT_EQ(window.pixel(5, 5), Color3B::RED);

    grid->setMinorGrid(false);
    grid->setStaticMode(false);
    grid->setYGridStartAndSpacing(50.5f, 400);
    window.frame();
    EXPECT_TRUE(window.findDrawn({30, 40, 5, 140}).equals({30, 80, 5, 1}));
}

TEST(GridLayer, KeepsItsFrameOnHalfAPoint) {
    PlotWindow window(300, 200);
    window.add<GridLayer>({0, 90.5f, 300, 90.5f})->renderGrid();
    window.frame();
    EXPECT_EQ(window.find({10, 178, 1, 4}, Color3B(127, 127, 127)).size.height, 1);
}

} // namespace
