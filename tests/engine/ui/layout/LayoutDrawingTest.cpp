/*
 * Draws layouts with clipping and backgrounds and compares the pixels that come out. Clips are
 * tested with a flood of colour far larger than the layout, so whatever is visible shows the shape
 * of the clip itself. Small pictures are written as rows of letters with the top row first, while
 * the test that moves a layout from frame to frame uses a window and looks for the rectangle
 * drawn. Most clip tests run with both the stencil and the scissor, which must give equal results.
 */
#include "engine/scene/LayerColor.h"
#include "engine/ui/layout/Layout.h"
#include "tests/engine/ui/Pictures.h"
#include "tests/support/PlotWindow.h"

using namespace engine;
using namespace engine::ui;

namespace {

using Clipping = Layout::ClippingType;

Layout* addLayout(Node* parent, const Rect& rect) {
    Layout* layout = Layout::create();
    layout->setPosition(rect.origin);
    layout->setContentSize(rect.size);
    parent->addChild(layout);
    return layout;
}

/// Clips a colour that would cover everything.
Layout* addClip(Node* parent, const Rect& rect, Clipping type, const Color4B& color) {
    Layout* layout = addLayout(parent, rect);
    layout->setClippingEnabled(true);
    layout->setClippingType(type);
    LayerColor* flood = LayerColor::create(color, 1000, 1000);
    // Starts far below and to the left, so that the colour reaches beyond the layout on every
    // side.
    flood->setPosition(-500, -500);
    layout->addChild(flood);
    return layout;
}

class LayoutDrawingTest : public PictureTest {};

TEST_F(LayoutDrawingTest, NestedClipsDrawOnlyWithinBothAndLeaveLaterSiblingsWhole) {
    for (Clipping outerType : {Clipping::STENCIL, Clipping::SCISSOR})
        for (Clipping innerType : {Clipping::STENCIL, Clipping::SCISSOR})
            for (bool direct : {true, false}) {
                SCOPED_TRACE(testing::Message() << int(outerType) << int(innerType) << direct);
                Node* root = Node::create();
                Node* parent = addClip(root, {1, 1, 3, 2}, outerType, Color4B::RED);
                // A plain node between the two layouts must not break the link from the inner clip
                // to the outer one.
                if (!direct) {
                    parent->addChild(Node::create());
                    parent = parent->getChildren().back();
                }
                // In the root this covers x from 3 and y from 2, while the outer clip ends at 4
                // and 3. One green pixel is left. The yellow one lies wholly outside and must not
                // appear.
                addClip(parent, {2, 1, 3, 3}, innerType, Color4B::GREEN);
                addClip(parent, {4, 0, 1, 1}, innerType, Color4B::YELLOW);
                parent->addChild(LayerColor::create(Color4B::WHITE, 9, 1));
                // Drawn after the clipped layouts at the full width of 6, so a clip left active
                // would cut it.
                root->addChild(LayerColor::create(Color4B::BLUE, 6, 1));
                EXPECT_EQ(paint(*root, 6, 4), (PixelArt{"......", ".RRG..", ".WWW..", "BBBBBB"}));
            }
}

TEST_F(LayoutDrawingTest, ClipsChildrenOfEveryGlobalOrder) {
    for (Clipping type : {Clipping::STENCIL, Clipping::SCISSOR})
        for (float order : {-1, 1}) {
            Node* root = Node::create();
            Layout* layout = addClip(root, {1, 0, 2, 1}, type, Color4B::RED);
            layout->getChildren().front()->setGlobalZOrder(order);
            EXPECT_EQ(paint(*root, 4, 1), (PixelArt{".RR."})) << "type " << int(type) << ", order " << order;
        }
}

TEST(LayoutClipTest, FollowsTheLayoutFromFrameToFrame) {
    PlotWindow window(100, 100);
    for (Clipping type : {Clipping::STENCIL, Clipping::SCISSOR}) {
        // Black does not count as drawn, so the rectangle found is that of the red layout inside.
        Layout* outer = addClip(window.scene, {0, 0, 60, 100}, Clipping::STENCIL, Color4B::BLACK);
        Layout* layout = addClip(outer, {10, 10, 20, 10}, type, Color4B::RED);
        // The steps build on each other. With the anchor at the middle of the top edge, (30, 40)
        // puts the corner at (20, 30). Doubling the scale about that anchor then gives (10, 20)
        // and 40 x 20.
        const struct {
            std::function<void()> change;
            Rect drawn;
        } steps[] = {
            {[] {}, {10, 10, 20, 10}},
            {[&] {
                 layout->setPosition({30, 40});
             },
             {30, 40, 20, 10}},
            {[&] {
                 layout->setAnchorPoint({0.5f, 1});
             },
             {20, 30, 20, 10}},
            {[&] { layout->setScale(2); }, {10, 20, 40, 20}},
            {[&] {
                 layout->setContentSize({10, 10});
             },
             {20, 20, 20, 20}},
            {[&] { outer->setPositionX(50); }, {70, 20, 20, 20}},
            {[&] { layout->setClippingEnabled(false); }, {50, 0, 50, 100}},
        };
        for (const auto& step : steps) {
            step.change();
            window.frame();
            EXPECT_TRUE(window.findDrawn({0, 0, 100, 100}).equals(step.drawn))
                << "type " << int(type) << ", step " << &step - steps;
        }
        // The next type starts with new layouts, free of the changes made above.
        outer->removeFromParent();
    }
}

TEST_F(LayoutDrawingTest, PaintsItsColourAndImageBehindTheChildren) {
    Layout* layout = addLayout(Node::create(), {0, 0, 1, 1});
    layout->setBackGroundColor(Color3B::BLUE);
    layout->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
    layout->setBackGroundImage(file(NINE));
    layout->setContentSize({5, 3});
    layout->addChild(LayerColor::create(Color4B::GREEN, 2, 1));
    // The image keeps its 3 x 3 pixels in the middle of the blue, and the green child covers the
    // first two pixels of the bottom row.
    EXPECT_EQ(look(layout), (PixelArt{"BRGBB", "BCWMB", "GGKRB"}));

    layout->removeAllChildren();
    layout->setContentSize({5, 4});
    layout->setBackGroundImageScale9Enabled(true);
    layout->setBackGroundImageCapInsets({1, 1, 1, 1});
    // Sliced, the image fills the whole layout and hides the colour.
    EXPECT_EQ(look(layout), NINE_STRETCHED);
    EXPECT_EQ(look(layout->clone()), NINE_STRETCHED);

    layout->removeBackGroundImage();
    layout->setContentSize({1, 2});
    // The colour was only covered and shows again once the image is gone.
    EXPECT_EQ(look(layout->clone()), (PixelArt{"B", "B"}));
    layout->setBackGroundColorType(Layout::BackGroundColorType::NONE);
    EXPECT_EQ(look(layout), (PixelArt{".", "."}));
}

TEST_F(LayoutDrawingTest, PaintsAGradientWithWhatItWasToldBefore) {
    Layout* layout = addLayout(Node::create(), {0, 0, 100, 1});
    layout->setBackGroundColor(Color3B::RED, Color3B::BLUE);
    layout->setBackGroundColorVector({1, 0});
    // The type comes last, so the gradient must be built from the colours and direction stored
    // before.
    layout->setBackGroundColorType(Layout::BackGroundColorType::GRADIENT);
    Canvas canvas(100, 1);
    canvas.draw(*layout);
    canvas.render();
    // The first pixel is sampled slightly inside the gradient, so it is not quite pure red. The
    // limits allow for that.
    EXPECT_GT(canvas.pixel(0, 0).r, 250);
    EXPECT_LT(canvas.pixel(0, 0).b, 5);
    EXPECT_GT(canvas.pixel(99, 0).b, 250);
}

} // namespace
