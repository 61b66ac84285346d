/*
 * Draws single nodes, small trees and a scene onto a 40 by 40 canvas and compares chosen pixels
 * with colours worked out by hand. The fixture's projection makes one unit one pixel with the
 * origin at the lower left, so coordinates in the tests are pixel positions. show() queues a
 * node's commands and renders them at once, after which expect() reads the result. The camera test
 * sets a window size and viewport and renders through the scene instead. Pixels just inside and
 * just outside an edge are checked in pairs to pin down where a shape ends.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/director/Director.h"
#include "engine/renderer/Types.h"
#include "engine/scene/Camera.h"
#include "engine/scene/DrawNode.h"
#include "engine/scene/LayerGradient.h"
#include "engine/scene/LayerRadialGradient.h"
#include "engine/scene/Scene.h"
#include "tests/engine/scene/WindowSize.h"
#include "tests/support/Canvas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int SIZE = 40;
const Color4F RED = Color4F::RED;
const Color4F BLUE = Color4F::BLUE;
const Color4B NOTHING(0, 0, 0, 0);

/// The picture of one node and what hangs on it.
class SceneDrawingTest : public testing::Test {
protected:
    SceneDrawingTest() {
        Mat4 projection;
        Mat4::createOrthographicOffCenter(0, SIZE, 0, SIZE, -1, 1, &projection);
        Director::getInstance()->loadMatrix(PROJECTION_STACK, projection);
    }
    // Runs before the canvas member is destroyed, so the autoreleased nodes are released first.
    ~SceneDrawingTest() override { PoolManager::getInstance()->getCurrentPool()->clear(); }

    // The node is visited as a root under the identity transform. Each picture starts empty:
    // ShapesStayUntilCleared finds nothing at (7, 5) where the picture before had blue.
    void show(Node* node) {
        node->visit(&canvas.renderer(), Mat4::IDENTITY, Node::FLAGS_TRANSFORM_DIRTY);
        canvas.render();
    }
    void expect(int x, int y, const Color4B& color, const char* what = "") {
        const Color4B pixel = canvas.pixel(x, y);
        // Two steps of tolerance per channel absorb rounding in blending.
        const auto near = [](int a, int b) { return std::abs(a - b) <= 2; };
        EXPECT_TRUE(near(pixel.r, color.r) && near(pixel.g, color.g) && near(pixel.b, color.b) &&
                    near(pixel.a, color.a))
            << what << " at " << x << ", " << y << ": " << int{pixel.r} << ' ' << int{pixel.g} << ' '
            << int{pixel.b} << ' ' << int{pixel.a};
    }

    Canvas canvas{SIZE, SIZE};
};

TEST_F(SceneDrawingTest, Shapes) {
    // The border of 2 reaches that far to both sides of the outline, so blue covers 8 to 11 and 28
    // to 31, and red is left from 12 to 27.
    const Vec2 square[] = {{10, 10}, {30, 10}, {30, 30}, {10, 30}};
    struct Place {
        int x;
        int y;
    };
    const struct {
        const char* shape;
        std::function<void(DrawNode*)> draw;
        std::vector<Place> red;
        std::vector<Place> blue;
        std::vector<Place> nothing;
    } cases[] = {
        {"rectangle",
         [](DrawNode* n) {
             // Fills columns 10 to 29 and rows 20 to 34; the far edges at 30 and 35 are outside.
             n->drawSolidRect({10, 20}, {30, 35}, RED);
         },
         {{10, 20}, {29, 34}},
         {},
         {{9, 20}, {10, 19}, {30, 34}, {29, 35}}},
        {"polygon with border",
         [&](DrawNode* n) { n->drawPolygon(square, 4, RED, 2, BLUE); },
         {{13, 13}, {26, 26}},
         {{8, 8}, {11, 20}, {31, 31}, {20, 28}},
         {{7, 20}, {32, 20}}},
        {"dot",
         [](DrawNode* n) {
             // The dot is round: the middle of pixel (14, 14) is 7.8 from the centre and inside,
             // that of (11, 11) is 12 away and outside.
             n->drawDot({20, 20}, 10, RED);
         },
         {{20, 20}, {11, 20}, {20, 28}, {14, 14}},
         {},
         {{11, 11}, {28, 28}, {9, 20}}},
        {"segment",
         [](DrawNode* n) {
             // The 5 is a radius, so rows 15 to 24 are filled and the ends are rounded. Pixel (6,
             // 20) is 3.5 beyond the end and red, while (6, 24) is about 5.7 from it and empty.
             n->drawSegment({10, 20}, {30, 20}, 5, RED);
         },
         {{20, 24}, {20, 15}, {6, 20}, {33, 20}},
         {},
         {{20, 26}, {6, 24}, {34, 16}, {36, 20}}},
        {"disc",
         [](DrawNode* n) {
             // The last two factors scale the circle to a half height of 5, so row 24 is inside
             // above the centre and row 26 is not.
             n->drawSolidCircle({20, 20}, 10, 0, 60, 1, 0.5f, RED);
         },
         {{11, 20}, {28, 20}, {20, 24}},
         {},
         {{20, 26}, {13, 24}}},
        {"line",
         [](DrawNode* n) {
             // A height of 10.5 runs through the middle of pixel row 10, which keeps the line from
             // falling between two rows.
             n->drawLine({5, 10.5f}, {35, 10.5f}, RED);
         },
         {{6, 10}, {34, 10}},
         {},
         {{20, 12}}},
        {"points",
         [](DrawNode* n) {
             const Vec2 places[] = {{10, 10}, {30, 30}};
             // The 6 is the full width of a point, 3 to either side: the one at 10 covers 7 to 12.
             n->drawPoints(places, 2, 6, RED);
         },
         {{8, 8}, {12, 12}, {30, 30}},
         {},
         {{14, 14}, {20, 20}}},
    };
    for (const auto& test : cases) {
        DrawNode* node = DrawNode::create(2);
        test.draw(node);
        show(node);
        for (const auto& [x, y] : test.red)
            expect(x, y, Color4B::RED, test.shape);
        for (const auto& [x, y] : test.blue)
            expect(x, y, Color4B::BLUE, test.shape);
        for (const auto& [x, y] : test.nothing)
            expect(x, y, NOTHING, test.shape);
    }
}

TEST_F(SceneDrawingTest, ShapesStayUntilCleared) {
    DrawNode* node = DrawNode::create(2);
    node->drawSolidRect({0, 0}, {10, 10}, RED);
    show(node);
    // The node has been drawn once already, so growing must keep the old red rectangle as well as
    // take the new ones.
    for (int i = 0; i < 200; ++i) // more than there was room for
        node->drawSolidRect({5, 0}, {20, 10}, BLUE);
    show(node);
    expect(2, 5, Color4B::RED);
    expect(7, 5, Color4B::BLUE);

    node->clear();
    node->drawSolidRect({0, 0}, {5, 5}, BLUE);
    show(node);
    expect(2, 2, Color4B::BLUE);
    expect(7, 5, NOTHING);
}

TEST_F(SceneDrawingTest, ShapesAreAsTransparentWithEitherAlphaBlending) {
    for (const BlendFunc& blendFunc : {BlendFunc::ALPHA_PREMULTIPLIED, BlendFunc::ALPHA_NON_PREMULTIPLIED}) {
        DrawNode* node = DrawNode::create(2);
        node->drawSolidRect({0, 0}, {10, 10}, Color4F(0, 0, 1, 0.5f));
        node->setBlendFunc(blendFunc);
        show(node);
        // Half blue over an empty canvas gives 255 * 0.5 = 127 in both blue and alpha, whichever
        // function is set.
        expect(5, 5, {0, 0, 127, 127});
    }
}

TEST_F(SceneDrawingTest, FollowTheTree) {
    Node* root = Node::create();
    root->setPosition(10, 0);
    root->setOpacity(128);
    root->setCascadeOpacityEnabled(true);
    DrawNode* child = DrawNode::create(2);
    child->drawSolidRect({0, 0}, {10, 10}, RED);
    child->setOpacity(128);
    root->addChild(child);
    DrawNode* isolated = DrawNode::create(2);
    isolated->drawSolidRect({0, 20}, {10, 30}, BLUE);
    // An isolated node ignores its parent's position and stays at columns 0 to 9, yet still takes
    // on the parent's opacity.
    isolated->setIsolated(true);
    root->addChild(isolated);
    DrawNode* behind = DrawNode::create(2);
    behind->drawSolidRect({5, 0}, {15, 10}, BLUE);
    // Added last, but the negative local order puts it beneath its siblings.
    root->addChild(behind, -1);

    show(root);
    // Opacities multiply down the tree: 128 * 128 / 255 = 64.
    expect(12, 5, {64, 0, 0, 64});
    expect(22, 5, {0, 0, 128, 128});
    // Child over behind: red stays 64, blue keeps 128 * (1 - 64 / 255) = 96, and alpha is 64 + 96
    // = 160.
    expect(17, 5, {64, 0, 96, 160});
    expect(5, 25, {0, 0, 128, 128});
    expect(15, 25, NOTHING);
}

TEST_F(SceneDrawingTest, FlatLayer) {
    LayerColor* layer = LayerColor::create(Color4B(255, 0, 0, 255), 20, 10);
    layer->setPosition(10, 20);
    layer->setScale(0.5f);
    // The middle moves with the new height, although the scale was set before. The 20 by 20 layer
    // is centred on (20, 30), and half its size spans 15 to 25 and 25 to 35.
    layer->changeHeight(20);
    show(layer);
    // It shrinks towards its middle.
    expect(15, 25, Color4B::RED);
    expect(24, 34, Color4B::RED);
    expect(14, 25, NOTHING);
    expect(24, 35, NOTHING);

    layer->setColor({0, 255, 0});
    layer->setOpacity(128);
    show(layer);
    // Alpha is weighted by itself in this blending: green is 255 * 128 / 255 = 128, but alpha is
    // 128 * 128 / 255 = 64.
    expect(20, 30, {0, 128, 0, 64});
}

TEST_F(SceneDrawingTest, Gradient) {
    constexpr int LAST = SIZE - 1;
    const struct {
        // Points from the first colour to the second; a zero vector leaves the whole layer in the
        // first.
        Vec2 vector;
        // When set, the colours run their full range from edge to edge. Otherwise the ramp along
        // an axis is about 1.41 times as long, so the edges show 216 and 39 instead of 252 and 3.
        // Along the diagonal both give the same.
        bool compressed;
        int lowerLeft; ///< red, which runs from 255 to 0
        int lowerRight;
        int upperLeft;
    } cases[] = {
        {{0, -1}, true, 3, 3, 252},    {{1, 0}, true, 252, 3, 252},    {{1, 0}, false, 216, 39, 216},
        {{2, 2}, true, 252, 127, 127}, {{2, 2}, false, 252, 127, 127}, {{0, 0}, true, 255, 255, 255},
    };
    for (const auto& test : cases) {
        LayerGradient* layer = LayerGradient::create(Color4B::RED, Color4B::BLUE, test.vector);
        layer->setContentSize({SIZE, SIZE});
        layer->setCompressedInterpolation(test.compressed);
        show(layer);
        const auto expectRed = [&](int x, int y, int red) {
            EXPECT_NEAR(canvas.pixel(x, y).r, red, 4) << test.vector.x << ' ' << test.vector.y;
        };
        expectRed(0, 0, test.lowerLeft);
        expectRed(LAST, 0, test.lowerRight);
        expectRed(0, LAST, test.upperLeft);
    }
}

TEST_F(SceneDrawingTest, RadialGradient) {
    LayerRadialGradient* layer = LayerRadialGradient::create(Color4B::RED, Color4B::BLUE, 16, {20, 20}, 0.5f);
    layer->setContentSize({SIZE, SIZE});
    show(layer);
    expect(20, 20, Color4B::RED);
    expect(26, 20, Color4B::RED);
    // The factor 0.5 keeps the inner 8 of the radius 16 solid red. This pixel is 12.5 out, (12.5 -
    // 8) / 8 = 0.56 of the way to blue, which leaves red at 255 * 0.44 = 111.
    expect(32, 20, {111, 0, 143, 255});
    expect(20, 37, NOTHING);
}

TEST_F(SceneDrawingTest, SecondCamera) {
    setWindowSize(SIZE, SIZE);
    Camera::setDefaultViewport({0, 0, SIZE, SIZE});
    Scene* scene = Scene::create();
    DrawNode* node = DrawNode::create(2);
    node->drawSolidRect({0, 0}, {10, 10}, RED);
    scene->addChild(node);
    Camera* camera = Camera::createOrthographic(SIZE, SIZE, -10, 10);
    // This camera looks from 20 further left, so the node at columns 0 to 9 appears a second time
    // at 20 to 29.
    camera->setPosition(-20, 0);
    camera->setDepth(1);
    scene->addChild(camera);

    scene->onEnter();
    canvas.render([&] { scene->render(&canvas.renderer(), Mat4::IDENTITY, nullptr); });
    expect(5, 5, Color4B::RED);
    expect(25, 5, Color4B::RED);
    expect(15, 5, NOTHING);

    // With the default camera hidden, just the shifted copy may remain, now 20 higher with the
    // node.
    scene->getDefaultCamera()->setVisible(false);
    node->setPosition(0, 20);
    canvas.render([&] { scene->render(&canvas.renderer(), Mat4::IDENTITY, nullptr); });
    expect(5, 25, NOTHING);
    expect(25, 25, Color4B::RED);
    scene->onExit();
}

} // namespace
