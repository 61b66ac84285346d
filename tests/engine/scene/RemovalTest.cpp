/*
 * Checks that nodes survive being removed, moved or replaced by the very callbacks that they are
 * running, and that drawing already prepared for a frame still works after its node has gone.
 * Small cases come first, for entering, leaving, drawing and the notification node. Turmoil then
 * mixes such changes at random and checks after each frame that the nodes shown are running.
 * Clearing the autorelease pool early matters here: it leaves nodes to their real owners, so that
 * a removal can destroy them on the spot.
 */
#include "engine/grids/NodeGrid.h"
#include "engine/renderer/Texture2D.h"
#include "engine/scene/LayerColor.h"
#include "engine/scene/RenderTexture.h"
#include "engine/scene/Scene.h"
#include "engine/sprites/PolygonInfo.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteBatchNode.h"
#include "engine/text/Label.h"
#include "engine/transitions/MoveTransitions.h"
#include "engine/ui/layout/Layout.h"
#include "tests/engine/scene/Probe.h"

#include <array>
#include <random>

// Much of what these tests check is seen by the address sanitizer.

using namespace engine;

namespace {

class RemovalTest : public NodeFixture {
protected:
    /// Leaves what a test has made to those that hold it.
    static void clearPool() { PoolManager::getInstance()->getCurrentPool()->clear(); }
};

// Goes through the four callbacks, each removing either the child itself or its parent.
TEST_F(RemovalTest, OwnCallbacksMayRemoveANodeAndItsParent) {
    void (Node::*const callbacks[])(std::function<void()>) = {
        &Node::setOnEnterCallback, &Node::setOnEnterTransitionDidFinishCallback,
        &Node::setOnExitTransitionDidStartCallback, &Node::setOnExitCallback};
    for (const auto& setCallback : callbacks) {
        for (const bool withParent : {false, true}) {
            // The test holds the root and the child but not the parent. Once the pool is cleared,
            // removing the parent can destroy it in the middle of the call that it is passing on.
            const Held<Node> root(Node::create());
            Node* parent = Node::create();
            const Held<Node> child(Node::create());
            root->addChild(parent);
            parent->addChild(child);
            (child->*setCallback)([&] { (withParent ? parent : child.get())->removeFromParent(); });
            clearPool();

            root->onEnter();
            root->onEnterTransitionDidFinish();
            // Entering sets off the first two callbacks, and this removal the two for leaving.
            // Where the child has gone already, nothing is left to do.
            child->removeFromParent();
            EXPECT_EQ(child->getParent(), nullptr);
            EXPECT_EQ(root->getChildrenCount(), withParent ? 0 : 1);
            // Counts the root and, if it was spared, the parent. The child may not be counted in
            // either case.
            EXPECT_EQ(Node::getAttachedNodeCount(), withParent ? 1 : 2);
            root->onExit();
        }
    }
}

TEST_F(RemovalTest, OwnCallbacksMayReplaceThemselves) {
    // Long enough to need memory from the heap. The callback holds a copy and reads it after
    // clearing itself, so it would read freed memory if the node destroyed the function while it
    // still runs.
    const std::string words = "longer than a string without memory of its own";
    for (const auto& setCallback : {&Node::setOnEnterCallback, &Node::setOnEnterTransitionDidFinishCallback,
                                    &Node::setOnExitTransitionDidStartCallback, &Node::setOnExitCallback}) {
        const Held<Node> node(Node::create());
        std::string heard;
        (node->*setCallback)([&, words] {
            (node->*setCallback)(nullptr);
            heard += words;
        });
        // The callback would be called in both rounds if it were still set. Hearing the words once
        // shows that it was cleared the first time.
        for (int round = 0; round < 2; ++round) {
            node->onEnter();
            node->onEnterTransitionDidFinish();
            node->onExitTransitionDidStart();
            node->onExit();
        }
        EXPECT_EQ(heard, words);
    }
}

TEST_F(RemovalTest, ANodeMayMoveWhileItExits) {
    const Held<Node> from(Node::create());
    const Held<Node> to(Node::create());
    Probe* child = Probe::create("child", events);
    from->addChild(child);
    from->onEnter();
    to->onEnter();
    events.clear();
    // Moves the child to another running parent in the middle of its exit.
    child->setOnExitCallback([&] {
        child->removeFromParentAndCleanup(false);
        to->addChild(child);
    });
    from->removeChild(child);
    // "child enter" follows "child exit", so the two do not overlap. There is no cleanup, although
    // removeChild was called without false: the child belongs to "to" by then. There is no
    // "entered" either, as "to" has not been told so itself.
    EXPECT_EQ(events, (Events{"child exiting", "child exit", "child enter"}));
    EXPECT_EQ(child->getParent(), to);

    // Otherwise the exit of "to" would set off the move again.
    child->setOnExitCallback(nullptr);
    to->onExit();
    from->onExit();
}

// Each case makes something red and a way to take it away. The removal happens after the red node
// has been visited and before the frame is over, so what it has prepared for drawing has to
// outlive it.
TEST_F(RemovalTest, WhatIsDrawnAlreadyIsShownAllTheSame) {
    Node* red = nullptr;
    NodeGrid* grid = nullptr;
    RenderTexture* texture = nullptr;
    const struct {
        const char* what;
        std::function<Node*()> make;
        std::function<void()> takeAway;
    } cases[] = {
        {"a node", [&] { return red = LayerColor::create(Color4B::RED); }, [&] { red->removeFromParent(); }},
        {"the target of a grid",
         [&] {
             grid = NodeGrid::create();
             grid->setTarget(LayerColor::create(Color4B::RED));
             return grid;
         },
         [&] { grid->setTarget(nullptr); }},
        {"the sprite of a render texture",
         [&] {
             texture = RenderTexture::create(10, 10);
             texture->removeAllChildren(); // among them the sprite, which it also holds by itself
             return texture;
         },
         [&] { texture->setSprite(nullptr); }},
    };
    for (const auto& [what, make, takeAway] : cases) {
        SCOPED_TRACE(what);
        Scene* scene = Scene::create();
        scene->addChild(make());
        Probe* last = Probe::create("last", events);
        // Added after the other node with the same order, so it is visited later and its callback
        // finds the red one already handled.
        scene->addChild(last);
        director->replaceScene(scene);
        // This frame puts the new scene on show before the callback is set.
        director.frame();

        last->then = [&](const std::string& event) {
            // Goes away at the end of the callback and releases what was autoreleased in it, so
            // nothing lives on until the end of the frame by accident.
            const AutoreleasePool own; // as a callback may have
            if (event == "draw")
                takeAway();
        };
        // The frame of the removal still draws once, and the next one draws nothing.
        for (const std::size_t drawn : {1, 0}) {
            director.draws().clear();
            director.frame();
            EXPECT_EQ(director.draws().size(), drawn);
            last->then = nullptr;
        }
    }
}

TEST_F(RemovalTest, WhatIsDrawnAlreadyMayChange) {
    auto* texture = new Texture2D;
    texture->autorelease();
    // 160 x 16 pixels of 4 bytes. Cut into tiles of 16 x 16 they make ten characters, enough for
    // the digits from '0' on.
    const std::vector<std::uint8_t> pixels(160 * 16 * 4, 255);
    ASSERT_TRUE(texture->initWithData(pixels.data(), static_cast<std::int64_t>(pixels.size()),
                                      backend::PixelFormat::RGBA8888, 160, 16, Size(160, 16)));
    Label* text = Label::createWithSystemFont("a", "Arial", 12);
    Label* digits = Label::createWithCharMap(texture, 16, 16, '0');
    digits->setString("1");
    // Room for one sprite, which is taken at once, so the 50 that are added while drawing force it
    // to grow.
    auto* batch = SpriteBatchNode::createWithTexture(texture, 1);
    batch->addChild(Sprite::createWithTexture(texture));
    Sprite* sliced = Sprite::createWithTexture(texture);
    sliced->setCenterRect(Rect(4, 4, 8, 8));
    Sprite* polygon = Sprite::createWithTexture(texture);
    std::array<V3F_C4B_T2F_Quad, 4> quads{};
    PolygonInfo info;
    info.setQuads(quads.data(), static_cast<int>(quads.size()));
    polygon->setPolygonInfo(info);
    auto* layout = ui::Layout::create();
    layout->setContentSize(Size(50, 50));
    layout->setClippingEnabled(true);
    layout->addChild(LayerColor::create(Color4B::RED));

    Scene* scene = Scene::create();
    for (Node* node : std::initializer_list<Node*>{text, digits, batch, sliced, polygon, layout})
        scene->addChild(node);
    Probe* last = Probe::create("last", events);
    scene->addChild(last);
    director->runWithScene(scene);
    director.frame();
    // By now the other nodes have been visited in this frame. Each change below replaces or
    // enlarges something that they may have handed over for drawing.
    last->then = [&](const std::string& event) {
        if (event != "draw")
            return;
        text->setString("bb");
        text->getContentSize();
        // A hundred characters in place of one, so the old storage for them cannot suffice.
        digits->setString(std::string(100, '2'));
        digits->getContentSize();
        for (int i = 0; i < 50; ++i)
            batch->addChild(Sprite::createWithTexture(texture));
        sliced->setCenterRectNormalized(Rect(0, 0, 1, 1));
        polygon->setPolygonInfo(PolygonInfo());
        layout->setClippingEnabled(false);
        // Has to come last: it destroys this very function, whose captures the lines above use.
        last->then = nullptr;
    };
    director.frame();
    // An empty function is the proof that the callback ran. Without this check the test would pass
    // even if "last" had never been drawn.
    EXPECT_FALSE(last->then) << "it was drawn";
}

TEST_F(RemovalTest, TheNotificationNodeMayGoWhileItIsDrawn) {
    Probe* top = Probe::create("top", events);
    // Below zero, so the red layer is visited before the event "draw" of its parent, which takes
    // both away.
    top->addChild(LayerColor::create(Color4B::RED), -1);
    top->then = [this](const std::string& event) {
        if (event == "draw")
            director->setNotificationNode(nullptr);
    };
    director->setNotificationNode(top);
    // From here on the director alone holds the node, and setting null lets go of it during its
    // own draw.
    clearPool();
    director.frame();
    EXPECT_EQ(director.draws().size(), 1u);
    EXPECT_EQ(director->getNotificationNode(), nullptr);
}

TEST_F(RemovalTest, TheNotificationNodeMayGoWhileItEnters) {
    Probe* top = Probe::create("top", events);
    top->setOnEnterCallback([this] { director->setNotificationNode(nullptr); });
    director->setNotificationNode(top);
    // The callback asks for the removal while the node is still entering, yet the exit follows
    // only after "top enter". There is no "top entered", as the node has gone before that step.
    EXPECT_EQ(events, (Events{"top enter", "top exiting", "top exit", "top cleanup"}));
    EXPECT_EQ(director->getNotificationNode(), nullptr);
}

/// Scenes that come and go at random, with nodes that add, move and remove each other whenever they are
/// called.
class Turmoil {
public:
    // The seed decides all the choices, so a failing run can be repeated.
    explicit Turmoil(unsigned int seed) : _random(seed) {}

    void run() {
        _director->runWithScene(listenTo(Scene::create()));
        // Ten attempts to add a node are made for each change from outside, which keeps the tree
        // filled although changes can remove whole branches.
        for (int frame = 0; frame < 100; ++frame) {
            _director.frame();
            for (int i = 0; i < 10; ++i)
                addNode();
            changeSomething();
            expectTheRightNodesToRun();
        }
    }

private:
    // A layer that may cause a change whenever it is updated, cleaned up or drawn. It gives itself
    // to the pool, so the caller can create it with new and pass it straight to addChild.
    struct Member : LayerColor {
        explicit Member(Turmoil& turmoil) : turmoil(turmoil) {
            initWithColor(Color4B::RED);
            scheduleUpdate();
            autorelease();
        }
        void update(float) override { turmoil.hear(); }
        void cleanup() override {
            // The base class finishes first, so the random change meets a node whose own step is
            // complete.
            LayerColor::cleanup();
            turmoil.hear();
        }
        void draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) override {
            LayerColor::draw(renderer, transform, flags);
            turmoil.hear();
        }
        Turmoil& turmoil;
    };

    // Hooks a node up to all four callbacks for entering and leaving, and hands it back so that
    // the call fits inside an expression. It is a template to keep the type, since scenes pass
    // through here as well.
    template <class T>
    T* listenTo(T* node) {
        const auto hearIt = [this] { hear(); };
        node->setOnEnterCallback(hearIt);
        node->setOnEnterTransitionDidFinishCallback(hearIt);
        node->setOnExitTransitionDidStartCallback(hearIt);
        node->setOnExitCallback(hearIt);
        return node;
    }

    // Gives a number from 0 to choices - 1. The caller must not pass 0, as that would divide by
    // zero.
    int pick(std::int64_t choices) { return static_cast<int>(_random() % choices); }

    // One call in eight leads to a change. Changes call back into here, so they nest, and the
    // depth ends this at four levels.
    void hear() {
        constexpr int DEEPEST = 4;
        if (_depth == DEEPEST || pick(8) > 0)
            return;
        ++_depth;
        changeSomething();
        --_depth;
    }

    static void collect(Node* node, std::vector<Node*>& nodes) {
        nodes.push_back(node);
        for (Node* child : node->getChildren())
            collect(child, nodes);
    }
    // A snapshot of the running scene and all that lies below it, with the scene first. It is
    // never empty, but there has to be a running scene. The pointers own nothing, so they hold
    // good just until the next change.
    std::vector<Node*> shownNodes() const {
        std::vector<Node*> nodes;
        collect(_director->getRunningScene(), nodes);
        return nodes;
    }

    void addNode() {
        const std::vector<Node*> nodes = shownNodes();
        // Adds nothing once 60 nodes are shown. The local order is -1, 0 or 1, so new nodes land
        // on both sides of their parent.
        if (nodes.size() < 60)
            nodes[pick(nodes.size())]->addChild(listenTo(new Member(*this)), pick(3) - 1);
    }

    void changeSomething() {
        // Callbacks can arrive when no scene is running, and shownNodes would have nothing to
        // start from.
        if (!_director->getRunningScene())
            return;
        const std::vector<Node*> nodes = shownNodes();
        // The two may be the same node, related to each other or the scene itself. The functions
        // called below have to cope with each of these.
        Node* node = nodes[pick(nodes.size())];
        Node* other = nodes[pick(nodes.size())];
        const std::function<void()> changes[] = {
            [&] { addNode(); },
            [&] { node->removeFromParent(); },
            [&] { node->removeAllChildren(); },
            [&] { move(node, other); },
            [&] { changeScene(); },
        };
        changes[pick(std::size(changes))]();
    }

    static void move(Node* node, Node* to) {
        node->removeFromParentAndCleanup(false);
        // If the target is the node or lies below it, adding would close a cycle. The node then
        // stays without a parent.
        for (const Node* above = to; above; above = above->getParent())
            if (above == node)
                return;
        // Removing the node ran callbacks, and one of them may have given it a new parent already,
        // so this is asked afresh. A scene is never put below another node.
        if (!node->getParent() && !dynamic_cast<Scene*>(node))
            to->addChild(node);
    }

    // One time in three this goes back to the root scene. Otherwise a new scene comes, half of the
    // time inside a transition, and either replaces the current one or is pushed on top of it.
    void changeScene() {
        if (pick(3) == 0)
            return _director->popToRootScene();
        Scene* scene = listenTo(Scene::create());
        if (pick(2))
            scene = TransitionMoveInL::create(0.3f, scene);
        pick(2) ? _director->replaceScene(scene) : _director->pushScene(scene);
    }

    void expectTheRightNodesToRun() const {
        const std::vector<Node*> nodes = shownNodes();
        for (const Node* node : nodes)
            EXPECT_TRUE(node->isRunning());
        // shownNodes follows the children of the running scene, so the totals are compared only
        // when no transition is under way. Equal totals mean that neither removed nodes nor scenes
        // further down the stack are still running.
        if (!dynamic_cast<TransitionScene*>(_director->getRunningScene())) {
            EXPECT_EQ(Node::getAttachedNodeCount(), nodes.size());
        }
    }

    std::mt19937 _random;
    int _depth = 0;
    // Declared last so that it is destroyed first. Nodes that are cleaned up on the way still call
    // hear, which needs the generator and the depth.
    HeadlessDirector _director;
};

TEST(TurmoilTest, OnlyWhatIsShownRunsWhateverHappens) {
    for (unsigned int seed = 0; seed < 20; ++seed) {
        SCOPED_TRACE(seed);
        // The object is a temporary, so its director and scenes are gone by the next line, where
        // no node at all may be left running.
        Turmoil(seed).run();
        EXPECT_EQ(Node::getAttachedNodeCount(), 0);
    }
}

} // namespace
