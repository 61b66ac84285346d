/*
 * Runs scene transitions frame by frame in a small window and checks sampled pictures, the life of
 * the scenes and the state that is left behind. prepare() makes three scenes and runs the outgoing
 * one, begin() goes on to start a transition, and a test then photographs, interrupts or finishes
 * it. Taking a photograph draws a frame too and has to be counted with those of frames(). In the
 * end expectOnlyRunning() makes sure that one scene has taken over and that no trace of the
 * transition is left on the three. Many tests repeat this for the whole table of transitions.
 */
#include "engine/actions/DelayTime.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/scene/Camera.h"
#include "engine/scene/LayerColor.h"
#include "engine/transitions/FadeTransitions.h"
#include "engine/transitions/FlipTransitions.h"
#include "engine/transitions/GridTransitions.h"
#include "engine/transitions/MoveTransitions.h"
#include "engine/transitions/ZoomTransitions.h"
#include "tests/support/Touches.h"
#include "tests/support/WindowedDirector.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// The sides are powers of two, so that a grid covers just the window.
constexpr int WIDTH = 256;
constexpr int HEIGHT = 128;
// Eight frames put a quarter and three quarters of the time exactly on frames 2 and 6 of the
// running actions.
constexpr float DURATION = 8 * WindowedDirector::FRAME;
// To enter, to start the actions, to run them, to hand over.
constexpr int FRAMES_TO_END = 1 + 1 + 8 + 1;

using Make = Scene* (*)(float duration, Scene* scene);

// Gives transitions with different create() parameters one signature, so that they fit into a
// table of plain function pointers. The extra parameters are fixed at compile time.
template <class Transition, auto... PARAMETERS>
Scene* make(float duration, Scene* scene) {
    return Transition::create(duration, scene, PARAMETERS...);
}

/// The outgoing scene is red with a yellow lower left quarter, the incoming one blue with a cyan one. The
/// pictures are the rows of PixelArt from the top; those that are missing have tests of their own.
const struct {
    const char* name;
    Make make;
    // Four rows of eight samples, with K where neither scene is. MoveInL has blue in 4 of 8
    // columns after a quarter of the time and in 7 after three quarters, so the pictures also pin
    // down how the movement slows. Null means that the picture isn't compared.
    const char* atQuarter = nullptr;
    const char* atThreeQuarters = nullptr;
} TRANSITIONS[] = {
    {"MoveInL", make<TransitionMoveInL>, "BBBBRRRR BBBBRRRR BBBBRRRR BBBBRRRR",
     "BBBBBBBR BBBBBBBR CCCBBBBR CCCBBBBR"},
    {"MoveInR", make<TransitionMoveInR>, "RRRRBBBB RRRRBBBB YYYYCCCC YYYYCCCC",
     "RBBBBBBB RBBBBBBB YCCCCBBB YCCCCBBB"},
    {"MoveInT", make<TransitionMoveInT>, "CCCCBBBB CCCCBBBB YYYYRRRR YYYYRRRR",
     "BBBBBBBB CCCCBBBB CCCCBBBB YYYYRRRR"},
    {"MoveInB", make<TransitionMoveInB>, "RRRRRRRR RRRRRRRR BBBBBBBB BBBBBBBB",
     "RRRRRRRR BBBBBBBB BBBBBBBB CCCCBBBB"},
    {"SlideInL", make<TransitionSlideInL>, "BBBBRRRR BBBBRRRR BBBBYYYY BBBBYYYY",
     "BBBBBBBR BBBBBBBR CCCBBBBY CCCBBBBY"},
    {"SlideInR", make<TransitionSlideInR>, "RRRRBBBB RRRRBBBB RRRRCCCC RRRRCCCC",
     "RBBBBBBB RBBBBBBB RCCCCBBB RCCCCBBB"},
    {"SlideInT", make<TransitionSlideInT>, "CCCCBBBB CCCCBBBB RRRRRRRR RRRRRRRR",
     "BBBBBBBB CCCCBBBB CCCCBBBB RRRRRRRR"},
    {"SlideInB", make<TransitionSlideInB>, "YYYYRRRR YYYYRRRR BBBBBBBB BBBBBBBB",
     "YYYYRRRR BBBBBBBB BBBBBBBB CCCCBBBB"},
    {"ShrinkGrow", make<TransitionShrinkGrow>, "KKKKKKKK KRRBBBBK KYYCCBBK KKKKKKKK",
     "KBBBBBBB KBBBBBBB KCCCBBBB KCCCBBBB"},
    {"RotoZoom", make<TransitionRotoZoom>, "KKKKKKKK KKRRRRKK KKYYRRKK KKKKKKKK",
     "KKKKKKKK KKBBBBKK KKCCBBKK KKKKKKKK"},
    {"JumpZoom", make<TransitionJumpZoom>, "KKKKKKKK KKRRRRKK KKYYRRKK KKKKKKKK",
     "KKKKKKKK KKBBBBKK KKCCBBKK KKKKKKKK"},
    {"FlipX", make<TransitionFlipX>, "KKKRRRRR KKKRRRRR KKKYRRRR KKKYRRRR",
     "BBBBBKKK BBBBBKKK CCCCBKKK CCCCBKKK"},
    {"FlipY", make<TransitionFlipY>, "RRRRRRRR RRRRRRRR KYYYRRRK KKKKKKKK",
     "KKKKKKKK KBBBBBBK CCCCBBBB CCCCBBBB"},
    {"FlipAngular", make<TransitionFlipAngular>, "KKRRRRRR KKYRRRRR KKKYRRRR KKKKRRRR",
     "BBBBBBKK BBBBBBKK BBBCBKKK CCCCKKKK"},
    {"ZoomFlipX", make<TransitionZoomFlipX>, "KKKKRRRR KKKRRRRR KKKYRRRR KKKKRRRR",
     "BBBBKKKK BBBBBKKK CCCCBKKK CCCCKKKK"},
    {"ZoomFlipY", make<TransitionZoomFlipY>, "RRRRRRRR KRRRRRRK KYYYRRRK KKKKKKKK",
     "KKKKKKKK KBBBBBBK KCCCBBBK CCCCBBBB"},
    {"ZoomFlipAngular", make<TransitionZoomFlipAngular>, "KKRRRRKK KKYRRRRR KKKYRRRR KKKKKRRR",
     "KKBBBBKK BBBBBBKK BBBCBKKK CCCKKKKK"},
    {"FlipX, the other way", make<TransitionFlipX, TransitionScene::FIRST_SIDE_OVER>,
     "RRRRRKKK RRRRRKKK YYYYRKKK YYYYRKKK", "KKKBBBBB KKKBBBBB KKKCBBBB KKKCBBBB"},
    {"FlipY, the other way", make<TransitionFlipY, TransitionScene::SECOND_SIDE_OVER>,
     "KKKKKKKK KRRRRRRK YYYYRRRR YYYYRRRR", "BBBBBBBB BBBBBBBB KCCCBBBK KKKKKKKK"},
    {"SplitCols", make<TransitionSplitCols>, "KKKRRKKK RRRRRRRR RRRYRRRR YYYYRRRR",
     "KKKBBKKK BBBBBBBB BBBCBBBB CCCCBBBB"},
    {"SplitRows", make<TransitionSplitRows>, "RRRRRRRK KRRRRRRR KYYYYRRR YYYRRRRK",
     "BBBBBBBK KBBBBBBB KCCCCBBB CCCBBBBK"},
    {"FadeTR", make<TransitionFadeTR>, "RRRRRRRR RRRRRRRR CYYYRRRR CCYYRRRR",
     "BBBRRRRR BBBBRRRR CCCCBRRR CCCCBBRR"},
    {"FadeBL", make<TransitionFadeBL>, "RRRRRRRR RRRRRRRR YYYYRRRR YYYYRRRR",
     "RBBBBBBB RRBBBBBB YYYCBBBB YYYYBBBB"},
    {"FadeUp", make<TransitionFadeUp>, "RRRRRRRR RRRRRRRR YYYYRRRR CCCCBBBB",
     "RRRRRRRR RRRRRRRR CCCCBBBB CCCCBBBB"},
    {"FadeDown", make<TransitionFadeDown>, "RRRRRRRR RRRRRRRR YYYYRRRR YYYYRRRR",
     "BBBBBBBB BBBBBBBB YYYYRRRR YYYYRRRR"},
    {"Fade", make<TransitionFade>},
    {"CrossFade", make<TransitionCrossFade>},
    {"TurnOffTiles", make<TransitionTurnOffTiles>},
};
constexpr const char* OUTGOING = "RRRRRRRR RRRRRRRR YYYYRRRR YYYYRRRR";
constexpr const char* INCOMING = "BBBBBBBB BBBBBBBB CCCCBBBB CCCCBBBB";

// Joins the rows with single spaces, the form in which the table holds them. 8 by 4 samples make
// one for every 32 by 32 points of the window.
std::string sketch(const WindowPicture& picture) {
    std::string rows;
    for (const std::string& row : picture.sample(8, 4))
        rows += (rows.empty() ? "" : " ") + row;
    return rows;
}

/// Notes what happens to it.
struct Stage : Scene {
    Stage(const Color4B& color, const Color4B& quarter) {
        init();
        addChild(LayerColor::create(color));
        addChild(LayerColor::create(quarter, WIDTH / 2, HEIGHT / 2));
        auto* listener = EventListenerTouchOneByOne::create();
        // The listener counts the touch and claims it by returning true.
        listener->onTouchBegan = [this](Touch*, Event*) { return ++touches > 0; };
        _eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
        // The notes are added in the order of the calls, so one string comparison covers both what
        // happened and when. A test that sets a callback of its own replaces the one here, and its
        // note is missing unless the test adds it.
        setOnEnterCallback([this] { life += "enter "; });
        setOnEnterTransitionDidFinishCallback([this] { life += "arrived "; });
        setOnExitTransitionDidStartCallback([this] { life += "leaving "; });
        setOnExitCallback([this] { life += "exit "; });
        // Hands the first reference to the pool; the scene then lives through whoever retains it,
        // such as the Held members of the fixture.
        autorelease();
    }
    void cleanup() override {
        life += "cleanup ";
        Scene::cleanup();
        // Comes last because the hook may change the stack of scenes, and by then this scene has
        // finished its own cleanup.
        if (atCleanup)
            atCleanup();
    }

    std::function<void()> atCleanup;
    std::string life;
    int touches = 0;
};

class TransitionTest : public testing::Test {
protected:
    void makeScenes() {
        out = new Stage(Color4B::RED, Color4B::YELLOW);
        in = new Stage(Color4B::BLUE, Color4B(0, 255, 255, 255));
        third = new Stage(Color4B::GREEN, Color4B::GREEN);
    }
    /// With new scenes, of which the outgoing one runs.
    void prepare() {
        makeScenes();
        director->replaceScene(out);
        director.frames(1);
        // Forgets the entering of the outgoing scene, so that its life tells only what the
        // transition does to it.
        out->life.clear();
    }
    /// Starts a transition, whose next frame is that at a quarter of its time.
    void begin(Make make) {
        prepare();
        director->replaceScene(make(DURATION, in));
        // One frame to enter, one to start the actions and one that runs them for an eighth. The
        // next, often drawn by photograph(), is at two eighths.
        director.frames(3);
    }
    template <class Test>
    void forEachTransition(Test test) {
        for (const auto& transition : TRANSITIONS) {
            SCOPED_TRACE(transition.name);
            test(transition);
        }
    }

    void expectOnlyRunning(Stage* running) {
        EXPECT_EQ(director->getRunningScene(), running);
        // The running scene and its children are all that is attached, so neither the transition
        // nor a helper node has stayed behind.
        EXPECT_EQ(Node::getAttachedNodeCount(), running->getChildrenCount() + 1);
        touches::click(Vec2(10, 10));
        for (Stage* stage : {out.get(), in.get(), third.get()}) {
            EXPECT_EQ(stage->isRunning(), stage == running);
            // The click must reach the running scene exactly once: the count is compared with true
            // as 1 and with false as 0. A touch that was heard earlier, during the transition,
            // would make it 2 and fail as well. The count is reset for the next call.
            EXPECT_EQ(std::exchange(stage->touches, 0), stage == running);
            EXPECT_TRUE(stage->isVisible());
            // This holds for the scenes that don't run too: whatever a transition moved, scaled or
            // hid has to be put back, or a scene that is shown again would look wrong.
            EXPECT_TRUE(stage->getNodeToParentTransform().isIdentity());
            EXPECT_EQ(stage->getNumberOfRunningActions(), 0);
        }
    }

    // Declared before the scenes, so it is destroyed after they have been released.
    WindowedDirector director{WIDTH, HEIGHT};
    Held<Stage> out;
    Held<Stage> in;
    Held<Stage> third;
};

TEST_F(TransitionTest, EachGoesItsWayAndHandsOver) {
    forEachTransition([this](const auto& transition) {
        prepare();
        director->replaceScene(transition.make(DURATION, in));
        EXPECT_EQ(sketch(director.photograph()), OUTGOING);
        // The photograph above was frame 1. Waiting 2 makes the next photograph frame 4, at 2/8 of
        // the time, and waiting 3 more makes the one after it frame 8, at 6/8.
        for (const auto& [wait, expected] :
             {std::pair{2, transition.atQuarter}, {3, transition.atThreeQuarters}}) {
            director.frames(wait);
            const std::string seen = sketch(director.photograph());
            if (expected) {
                EXPECT_EQ(seen, expected);
            }
        }
        touches::click(Vec2(10, 10)); // nobody hears it
        director.frames(1);
        // Frame 10, the last of the actions: the incoming scene already fills the window but
        // hasn't been told of its arrival.
        EXPECT_EQ(sketch(director.photograph()), INCOMING);
        EXPECT_EQ(in->life, "enter ");

        // Frame 11 hands over, and the picture must not change while it does.
        EXPECT_EQ(sketch(director.photograph()), INCOMING);
        expectOnlyRunning(in);
        EXPECT_EQ(out->life, "leaving exit cleanup ");
        EXPECT_EQ(in->life, "enter arrived ");
        // Only the fixture still holds the outgoing scene.
        EXPECT_EQ(out->getReferenceCount(), 1);
    });
}

TEST_F(TransitionTest, FadesMixTheColours) {
    // A fade passes through its colour at half time, so after a quarter red is half gone: 255 / 2
    // is about 128. With green, half of the red and half of the green are seen. The cross-fade
    // mixes the scenes directly: 255 * 3/4 is about 191 and 255 / 4 about 64.
    const struct {
        Make make;
        Color3B atQuarter;
        Color3B atThreeQuarters;
    } cases[] = {
        {make<TransitionFade>, {128, 0, 0}, {0, 0, 128}},
        {[](float duration, Scene* scene) -> Scene* {
             return TransitionFade::create(duration, scene, Color3B::GREEN);
         },
         {128, 128, 0},
         {0, 128, 128}},
        {make<TransitionCrossFade>, {191, 0, 64}, {64, 0, 191}},
    };
    for (const auto& [make, atQuarter, atThreeQuarters] : cases) {
        begin(make);
        for (const Color3B& expected : {atQuarter, atThreeQuarters}) {
            // x = 200 is in the right half, away from the quarter in the other colour. The
            // tolerance of 2 below leaves room for rounding.
            const Color4B seen = director.photograph().pixel(200, 100);
            EXPECT_NEAR(seen.r, expected.r, 2);
            EXPECT_NEAR(seen.g, expected.g, 2);
            EXPECT_NEAR(seen.b, expected.b, 2);
            director.frames(3);
        }
    }
}

TEST_F(TransitionTest, TilesThatTurnOffUncoverTheirShareOfTheIncomingScene) {
    begin(make<TransitionTurnOffTiles>);
    for (int quarters : {1, 3}) {
        int uncovered = 0;
        for (const std::string& row : director.photograph().sample(24, 12))
            uncovered += std::ranges::count(row, 'B') + std::ranges::count(row, 'C');
        // Counts the samples without asking where they are, as the order of the tiles isn't what
        // matters here: 72 of 288 after a quarter, 216 after three.
        EXPECT_EQ(uncovered, 24 * 12 * quarters / 4);
        director.frames(3);
    }
}

TEST_F(TransitionTest, WithoutADurationEachStillHandsOver) {
    forEachTransition([this](const auto& transition) {
        prepare();
        director->replaceScene(transition.make(0, in));
        // Without a duration the second frame already shows the incoming scene in full and the
        // third hands over, instead of the eleventh.
        director.frames(1);
        EXPECT_EQ(sketch(director.photograph()), INCOMING);
        director.frames(1);
        expectOnlyRunning(in);
    });
}

TEST_F(TransitionTest, APushedOneKeepsTheOutgoingSceneForItsReturn) {
    forEachTransition([this](const auto& transition) {
        prepare();
        // With an action of its own it is stepped before the incoming scene.
        Action* own = out->runAction(DelayTime::create(100));
        director->pushScene(transition.make(DURATION, in));
        // Nine frames and the photograph make ten, so the frame after it is the one that hands
        // over.
        director.frames(FRAMES_TO_END - 2);
        EXPECT_EQ(sketch(director.photograph()), INCOMING);
        director.frames(1);
        // The transition may end its own actions on the outgoing scene but not this one. It is
        // stopped by hand afterwards, as expectOnlyRunning() wants no actions at all.
        EXPECT_EQ(out->getNumberOfRunningActions(), 1);
        out->stopAction(own);
        expectOnlyRunning(in);

        director->popScene();
        EXPECT_EQ(sketch(director.photograph()), OUTGOING);
        expectOnlyRunning(out);
        // No "cleanup" in between: a scene that is still on the stack will be used again.
        EXPECT_EQ(out->life, "leaving exit enter arrived ");
    });
}

TEST_F(TransitionTest, AThirdSceneBreaksEachOff) {
    forEachTransition([this](const auto& transition) {
        begin(transition.make);
        director->replaceScene(third);
        director.frames(FRAMES_TO_END);
        expectOnlyRunning(third);
        EXPECT_EQ(out->life, "leaving exit cleanup ");
        // The incoming scene leaves without ever having "arrived", yet gets its exit and its
        // cleanup like a scene that had.
        EXPECT_EQ(in->life, "enter leaving exit cleanup ");
        EXPECT_EQ(third->life, "enter arrived ");
    });
}

TEST_F(TransitionTest, ASecondTransitionBreaksEachOff) {
    forEachTransition([this](const auto& transition) {
        begin(transition.make);
        director->replaceScene(transition.make(DURATION, third));
        // Breaking off the first transition counts as having reached its goal, so its incoming
        // scene is the outgoing one of the second and fills the window at once, although only a
        // quarter of the time was near.
        EXPECT_EQ(sketch(director.photograph()), INCOMING) << "it starts from where the first one led";
        director.frames(FRAMES_TO_END);
        expectOnlyRunning(third);
        EXPECT_EQ(in->life, "enter leaving exit cleanup ");
    });
}

TEST_F(TransitionTest, OneSceneRunsWhateverTheDirectorIsToldMeanwhile) {
    const Make slide = make<TransitionSlideInL>;
    const struct {
        const char* name;
        std::function<void()> interrupt;
        // A reference, and the lambdas capture by reference as well, because the table is built
        // before begin() makes the scenes. Copies taken here would hold no scene.
        Held<Stage>& running;
    } cases[] = {
        {"cut short", [&] { director->replaceScene(in); }, in},
        {"taken back", [&] { director->replaceScene(out); }, out},
        {"begun again", [&] { director->replaceScene(slide(DURATION, in)); }, in},
        {"turned round", [&] { director->replaceScene(slide(DURATION, out)); }, out},
        {"started anew", [&] { director->replaceScene(director->getRunningScene()); }, in},
        {"covered for a while",
         [&] {
             director->pushScene(third);
             director.frames(2);
             director->popScene();
         },
         in},
        {"replaced in its last frame",
         [&] {
             // With the 3 frames of begin() this makes 10, so the replacement meets the transition
             // just before it would hand over by itself.
             director.frames(FRAMES_TO_END - 4);
             director->replaceScene(third);
         },
         third},
        {"sent on by the scene that arrives",
         [&] { in->setOnEnterTransitionDidFinishCallback([&] { director->replaceScene(slide(0, third)); }); },
         third},
    };
    for (const auto& [name, interrupt, running] : cases) {
        SCOPED_TRACE(name);
        begin(slide);
        interrupt();
        // Twice the usual number, enough for the rest of the first transition and a whole second
        // one.
        director.frames(2 * FRAMES_TO_END);
        expectOnlyRunning(running);
        // Whatever the detour, the scene that runs in the end must not have been cleaned up on the
        // way, since that is meant for scenes that leave for good.
        EXPECT_EQ(running->life.find("cleanup"), std::string::npos);
    }
}

TEST_F(TransitionTest, PoppingAPushedOneReturnsToTheOutgoingScene) {
    prepare();
    director->pushScene(TransitionFlipX::create(DURATION, in));
    director.frames(4);
    director->popScene();
    director.frames(1);
    expectOnlyRunning(out);
    // The outgoing scene had already left and exited when the transition began to flip, so it has
    // to enter again in full.
    EXPECT_EQ(out->life, "leaving exit enter arrived ");
    EXPECT_EQ(in->life, "enter leaving exit cleanup ");
}

TEST_F(TransitionTest, TheOutgoingSceneMayChangeTheStackWhenItExits) {
    for (const bool returns : {false, true}) {
        prepare();
        Scene* transition = TransitionFlipX::create(DURATION, in);
        // Pushed, the outgoing scene waits below and exits while popScene() breaks the transition
        // off; replaced, it exits in the course of the transition.
        returns ? director->pushScene(transition) : director->replaceScene(transition);
        director.frames(4);
        // Replaces the callback that Stage has set, so the note has to be added here for the life
        // to be complete.
        out->setOnExitCallback([&] {
            out->life += "exit ";
            director->replaceScene(third); // in the place of the scene that is about to take over
        });
        if (returns)
            director->popScene();
        director.frames(FRAMES_TO_END);
        expectOnlyRunning(third);
        EXPECT_EQ(out->life, "leaving exit cleanup ");
        EXPECT_EQ(in->life, "enter leaving exit cleanup ");
    }
}

TEST_F(TransitionTest, TheOutgoingSceneMayChangeTheStackWhenItIsCleanedUp) {
    begin(make<TransitionFlipX>);
    out->atCleanup = [&] { director->replaceScene(third); };
    director.frames(FRAMES_TO_END);
    expectOnlyRunning(third);
    // The incoming scene arrives before the outgoing one is cleaned up, and so has its full life
    // although it is replaced right away.
    EXPECT_EQ(in->life, "enter arrived leaving exit cleanup ");
}

TEST_F(TransitionTest, OneThatIsDroppedBeforeItRunsCleansUpItsIncomingScene) {
    prepare();
    director->pushScene(TransitionFade::create(DURATION, in));
    director->popScene();
    // It never entered, so there is no "exit", but it still has to be cleaned up because nobody
    // else will do that.
    EXPECT_EQ(in->life, "cleanup ");

    // Unless that comes all the same.
    in->life.clear();
    director->pushScene(TransitionFade::create(DURATION, in));
    director->replaceScene(TransitionFade::create(DURATION, in));
    // Two transitions to the same scene are dropped before the scene itself is shown. None of them
    // may clean it up, or a scene that is about to run would have lost its actions.
    director->replaceScene(in);
    director.frames(1);
    EXPECT_EQ(in->life, "enter arrived ");
}

TEST_F(TransitionTest, ARestartLeavesBothScenes) {
    begin(make<TransitionFadeUp>);
    director->restart();
    director.frames(1);
    EXPECT_EQ(Node::getAttachedNodeCount(), 0);
    // The restart comes in the middle of the transition, and the incoming scene is still taken
    // down in the usual order.
    EXPECT_EQ(in->life, "enter leaving exit cleanup ");
}

TEST_F(TransitionTest, CanBeTheFirstScene) {
    // prepare() is left out on purpose: no scene runs yet, so the transition has to do without an
    // outgoing one.
    makeScenes();
    TransitionFade::create(DURATION, third); // one that never runs does no harm
    director->runWithScene(TransitionSlideInT::create(DURATION, in));
    director.frames(FRAMES_TO_END);
    expectOnlyRunning(in);
}

TEST_F(TransitionTest, TheIncomingSceneJumpsAlsoWhenItIsSteppedFirst) {
    prepare();
    // An action that is older than the transition puts the incoming scene ahead of it when actions
    // are stepped.
    in->runAction(DelayTime::create(100));
    director->replaceScene(TransitionJumpZoom::create(DURATION, in));
    // Two frames to enter and start, then five eighths of the time. The table shows the scene in
    // the middle at six eighths; here it is still half a window to the side.
    director.frames(2 + 5);
    EXPECT_FLOAT_EQ(in->getPositionX(), WIDTH / 2);
}

TEST_F(TransitionTest, TheIncomingSceneLearnsOfAResize) {
    begin(make<TransitionMoveInL>);
    director.view()->setDesignResolutionSize(2 * WIDTH, 2 * HEIGHT, ResolutionPolicy::EXACT_FIT);
    director.frames(FRAMES_TO_END);
    // The window now shows twice as much each way, so the scene's layers, which keep their size,
    // fill 4 of 8 columns and 2 of 4 rows from the lower left corner. They would be elsewhere if
    // the old size had decided where the scene ends up.
    EXPECT_EQ(sketch(director.photograph()), "KKKKKKKK KKKKKKKK BBBBKKKK CCBBKKKK");
}

TEST_F(TransitionTest, HandsOverWhereNoTextureIsToBeHad) {
    // A scene a million points high is too large for a texture, which these three transitions
    // would draw a scene into. They have to do without the effect and still end with the incoming
    // scene.
    director.view()->setDesignResolutionSize(10, 1e6f, ResolutionPolicy::EXACT_FIT);
    for (Make make : {make<TransitionCrossFade>, make<TransitionFadeTR>, make<TransitionSplitCols>}) {
        begin(make);
        director.frames(FRAMES_TO_END);
        EXPECT_EQ(director->getRunningScene(), in);
    }
}

} // namespace
