/*
 * Draws scenes with and without grids into a small window and compares photographs of them, in
 * full or by a few samples written as colour letters. through() makes a node that shows a target
 * through a grid, show() puts a node into a new scene and photographs it, and photograph() alone
 * draws the same scene again after a change. An undeformed grid must leave no trace in the
 * picture; deformed ones must move the colours in a predictable way.
 */
#include "engine/grids/Grid3D.h"
#include "engine/grids/NodeGrid.h"
#include "engine/grids/TiledGrid3D.h"
#include "engine/renderer/StencilStateManager.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/RenderTexture.h"
#include "engine/scene/Scene.h"
#include "engine/sprites/Sprite.h"
#include "tests/support/WindowedDirector.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr int WIDTH = 200;
constexpr int HEIGHT = 120;
// The first row is the upper one. The two rows and the four columns all differ, so a flipped or
// shifted picture cannot pass for the right one.
const PixelArt PATTERN = {"RGBW", "CMYR"};

Node* block(const Color4B& color, const Rect& rect) {
    Node* layer = LayerColor::create(color, rect.size.width, rect.size.height);
    layer->setPosition(rect.origin);
    return layer;
}

/// Fills the window.
Node* pattern() {
    Sprite* sprite = Sprite::createWithTexture(textureFrom(PATTERN));
    // Asked for anew each time, since a test may set a design size other than WIDTH by HEIGHT.
    const Size window = Director::getInstance()->getWinSize();
    sprite->setAnchorPoint(Vec2::ZERO);
    sprite->setScale(window.width / sprite->getContentSize().width,
                     window.height / sprite->getContentSize().height);
    return sprite;
}

NodeGrid* through(GridBase* grid, Node* target) {
    NodeGrid* node = NodeGrid::create();
    node->setTarget(target);
    node->setGrid(grid);
    // A grid that is not active leaves the picture plain. Without a grid, the node gives the
    // picture that the others are compared with.
    if (grid)
        grid->setActive(true);
    return node;
}

/// Draws its children in a way of its own.
struct Surrounding : Node {
    void visit(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override {
        before(renderer);
        Node::visit(renderer, transform, flags);
        after(renderer);
    }
    virtual void before(Renderer*) = 0;
    virtual void after(Renderer*) = 0;
};

/// Smaller than the window, and shown away from its corner.
struct InRenderTexture : Surrounding {
    InRenderTexture() { texture = RenderTexture::create(120, 80); }
    void before(Renderer*) override { texture->begin(); }
    void after(Renderer*) override {
        // The texture must be ended before it is shown, or it would be drawn into itself.
        texture->end();
        texture->setPosition(100, 60);
        texture->visit();
    }
    Held<RenderTexture> texture;
};

// Limits its children in two ways: the stencil leaves the lower 90 points, the scissor rectangle x
// from 30 to 30 + 140 = 170.
struct InClip : Surrounding {
    InClip() {
        stencil = block(Color4B::WHITE, {0, 0, WIDTH, 90});
        // This runs only when the renderer reaches the command, after the stencil has been drawn.
        // Done directly in before(), it would take effect while the drawing is still being queued.
        // It captures this, so the node must live until the frame is finished.
        begin.func = [this] {
            clip.onAfterDrawStencil();
            _director->getRenderer()->setScissorTest(true);
            _director->getRenderer()->setScissorRect(30, 0, 140, HEIGHT);
        };
        // Takes both limits back, or they would also hold for whatever is drawn later.
        end.func = [this] {
            clip.onAfterVisit();
            _director->getRenderer()->setScissorTest(false);
        };
    }
    void before(Renderer* renderer) override {
        // Order matters: prepare the stencil, queue its drawing, then queue the switch to drawing
        // through it.
        clip.onBeforeVisit(0);
        stencil->visit();
        renderer->addCommand(&begin);
    }
    void after(Renderer* renderer) override { renderer->addCommand(&end); }
    Held<Node> stencil;
    StencilStateManager clip;
    CallbackCommand begin;
    CallbackCommand end;
};

class GridDrawingTest : public testing::Test {
protected:
    WindowPicture show(Node* node) {
        Scene* scene = Scene::create();
        scene->addChild(node);
        director->replaceScene(scene);
        return director.photograph();
    }

    /// Also for what is drawn after the grid.
    void expectNoDifference(const std::function<Node*()>& makeParent) {
        // Builds the whole scene anew for each grid, so the grid is the only difference. The green
        // block comes after it and shows whether the grid left the renderer's state as it was.
        const auto showThrough = [&](GridBase* grid) {
            Node* parent = makeParent();
            parent->addChild(through(grid, pattern()));
            parent->addChild(block(Color4B::GREEN, {20, 10, 20, 100}));
            return show(parent).pixels;
        };
        const std::vector<Color4B> plain = showThrough(nullptr);
        // Makes sure that the pattern is visible at all, since empty pictures would be equal too.
        EXPECT_GT(std::count(plain.begin(), plain.end(), Color4B::MAGENTA), 0);
        // Compared within EXPECT_TRUE, so a failure does not print the pixels of two pictures.
        EXPECT_TRUE(showThrough(Grid3D::create({5, 3})) == plain) << "a mesh";
        EXPECT_TRUE(showThrough(TiledGrid3D::create({5, 3})) == plain) << "tiles";
    }

    WindowedDirector director{WIDTH, HEIGHT};
};

TEST_F(GridDrawingTest, AnUndeformedGridEqualsThePlainScene) {
    const std::pair<const char*, std::function<Node*()>> places[] = {
        {"in the scene", Node::create},
        {"in a render texture", [] { return finishCreate(new InRenderTexture, true); }},
        {"in a clip", [] { return finishCreate(new InClip, true); }},
        {"in another grid",
         [] {
             // The outer grid has no target and shows the inner one as its child.
             return through(Grid3D::create({2, 2}), nullptr);
         }},
    };
    for (auto projection : {Director::Projection::PERSPECTIVE_3D, Director::Projection::ORTHO_2D}) {
        director->setProjection(projection);
        for (const auto& [name, makeParent] : places) {
            SCOPED_TRACE(name);
            expectNoDifference(makeParent);
        }
    }
}

TEST_F(GridDrawingTest, KeepsToTheViewportOfAWindowWithBorders) {
    // The design of 160 by 120 fits the window of 200 by 120 at scale 1 and leaves borders of (200
    // - 160) / 2 = 20 on the left and right.
    director.view()->setDesignResolutionSize(160, HEIGHT, ResolutionPolicy::SHOW_ALL);
    expectNoDifference(Node::create);
    expectNoDifference([] { return through(Grid3D::create({2, 2}), nullptr); });
}

TEST_F(GridDrawingTest, ShowsTheRightPartAtTwoPixelsToThePoint) {
    director->setContentScaleFactor(2);
    EXPECT_EQ(show(through(TiledGrid3D::create({3, 3}), pattern())).sample(4, 2), PATTERN);
}

TEST_F(GridDrawingTest, ThePictureFollowsTilesAndVertices) {
    const Rect window(0, 0, WIDTH, HEIGHT);
    TiledGrid3D* tiles = TiledGrid3D::create({4, 2}, window);
    // The lower left tile, which shows C, moves to the upper right, where W was. The tile from
    // there shrinks to nothing, and the empty place at the lower left is black, K.
    tiles->setTile({0, 0}, tiles->getOriginalTile({3, 1}));
    tiles->setTile({3, 1}, Quad3());
    EXPECT_EQ(show(through(tiles, pattern())).sample(4, 2), PixelArt({"RGBC", "KMYR"}));

    Grid3D* mesh = Grid3D::create({2, 1}, window);
    // The middle vertices go to the right edge, so the left cell covers the window and the right
    // one has no width. Of the pattern only RG over CM is left, at twice its width.
    mesh->setVertex({1, 0}, {WIDTH, 0, 0});
    mesh->setVertex({1, 1}, {WIDTH, HEIGHT, 0});
    EXPECT_EQ(show(through(mesh, pattern())).sample(4, 2), PixelArt({"RRGG", "CCMM"}));

    mesh->setTextureFlipped(false); // builds the mesh anew
    EXPECT_EQ(director.photograph().sample(4, 2), PixelArt({"CMYR", "RGBW"}));
    // The plain pattern is the right way up again, because an inactive grid takes no part in
    // drawing.
    mesh->setActive(false);
    EXPECT_EQ(director.photograph().sample(4, 2), PATTERN);
}

TEST_F(GridDrawingTest, AMeshBlendsWithWhatIsUnderItAndTilesDoNot) {
    const auto overBlue = [this](GridBase* grid) {
        Node* background = LayerColor::create(Color4B::BLUE);
        // Red fills just the left half, so the right half of the grid's picture is empty. There
        // the mesh lets the blue through, while the tiles cover it with black.
        background->addChild(through(grid, block(Color4B::RED, {0, 0, WIDTH / 2, HEIGHT})));
        return show(background).sample(2, 1).front();
    };
    EXPECT_EQ(overBlue(Grid3D::create({1, 1})), "RB");
    EXPECT_EQ(overBlue(TiledGrid3D::create({1, 1})), "RK");
}

TEST_F(GridDrawingTest, TheNodeDrawsItsTargetUnderItsChildrenAndMovesBoth) {
    // The strips are 150, 100 and 50 wide, so each shows beside the one above it. Blue hides part
    // of the red target despite its order of -1, so that order only counts among the children.
    NodeGrid* node = through(Grid3D::create({1, 1}), block(Color4B::RED, {0, 0, 150, HEIGHT}));
    node->addChild(block(Color4B::GREEN, {0, 0, 50, HEIGHT}), 0);
    node->addChild(block(Color4B::BLUE, {0, 0, 100, HEIGHT}), -1);
    EXPECT_EQ(show(node).sample(4, 1).front(), "GBRK");
    node->setPosition(50, 0);
    EXPECT_EQ(director.photograph().sample(4, 1).front(), "KGBR");
    // Hides the target as well, although it is not a child.
    node->setVisible(false);
    EXPECT_EQ(director.photograph().sample(4, 1).front(), "KKKK");
}

TEST_F(GridDrawingTest, ShowsNodesOfEveryGlobalOrder) {
    Grid3D* grid = Grid3D::create({1, 1});
    // Squeezes the picture into the left half: red from 0 to 100 shows up to 50, blue up to 100,
    // and the rest is black. A node that escaped the grid because of its global order would keep
    // its full width.
    grid->setVertex({1, 0}, {WIDTH / 2, 0, 0});
    grid->setVertex({1, 1}, {WIDTH / 2, HEIGHT, 0});
    Node* above = block(Color4B::RED, {0, 0, WIDTH / 2, HEIGHT});
    above->setGlobalZOrder(1);
    Node* below = block(Color4B::BLUE, {0, 0, WIDTH, HEIGHT});
    below->setGlobalZOrder(-1);
    Node* node = through(grid, above);
    node->addChild(below);
    EXPECT_EQ(show(node).sample(4, 1).front(), "RBKK");
}

TEST_F(GridDrawingTest, WhatItShowsMayTakeItAway) {
    struct Rebel : Node {
        explicit Rebel(NodeGrid* grid) : grid(grid) {}
        // Takes the grid away in the middle of the frame that is being drawn through it.
        void draw(Renderer*, const Mat4&, std::uint32_t) override { grid->setGrid(nullptr); }
        NodeGrid* grid;
    };
    NodeGrid* node = through(Grid3D::create({1, 1}), pattern());
    node->addChild(finishCreate(new Rebel(node), true));
    // Both the frame in which the grid goes and the next one without it have to show the pattern.
    EXPECT_EQ(show(node).sample(4, 2), PATTERN);
    EXPECT_EQ(director.photograph().sample(4, 2), PATTERN);
}

} // namespace
