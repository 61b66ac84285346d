/*
 * Checks the director frame by frame, without a window. Scenes append their callbacks to a shared
 * list, and the fixture's frame function runs one frame and hands over what was collected, so a
 * test reads as a change to the scene stack followed by the calls it must cause. Changes to the
 * stack show their effect when the next frame runs. Further tests cover the clock, the events of a
 * frame, coordinates, matrix stacks, restarting, and the director's lifetime across threads.
 */
#include "engine/director/Director.h"

#include "engine/actions/Action.h"
#include "engine/base/Log.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/renderer/TextureCache.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

#include <string>
#include <thread>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Writes down what the director does with it.
class TestScene : public Scene {
public:
    TestScene(const std::string& name, std::vector<std::string>& calls) : _name(name), _calls(calls) {
        init();
        // The scene gives up its creator's reference here, so a test has to hand it to the
        // director before relying on it in later frames.
        autorelease();
    }
    void onEnter() override {
        Scene::onEnter();
        _calls.push_back(_name + " enters");
    }
    void onExit() override {
        Scene::onExit();
        _calls.push_back(_name + " exits");
    }
    void cleanup() override {
        Scene::cleanup();
        _calls.push_back(_name + " cleaned up");
        // Called after the entry is written, so whatever the action causes comes later in the
        // list.
        if (atCleanup)
            atCleanup();
    }

    std::function<void()> atCleanup;

private:
    std::string _name;
    std::vector<std::string>& _calls;
};

class DirectorTest : public testing::Test {
protected:
    TestScene* scene(const std::string& name) { return new TestScene(name, calls); }

    /// What one frame does with the scenes, after what was done since the last one.
    std::vector<std::string> frame() {
        director.frame();
        // The list is emptied as it is returned, so each result covers the time since the previous
        // call, including calls made between frames.
        return std::exchange(calls, {});
    }

    // Declared before the director and therefore destroyed after it: scenes that exit while the
    // director shuts down still write into this list.
    std::vector<std::string> calls;
    HeadlessDirector director;
};

TEST_F(DirectorTest, ShowsTheTopOfTheStackFromTheNextFrameOn) {
    Scene* a = scene("a");
    director->runWithScene(a);
    EXPECT_EQ(director->getRunningScene(), nullptr);
    EXPECT_THAT(frame(), ElementsAre("a enters"));
    EXPECT_EQ(director->getRunningScene(), a);

    // A pushed scene covers the old one, which exits but is not cleaned up because it stays on the
    // stack. Replacing or popping takes a scene off the stack, so cleanup follows its exit.
    director->pushScene(scene("b"));
    EXPECT_THAT(frame(), ElementsAre("a exits", "b enters"));
    director->replaceScene(scene("c"));
    EXPECT_THAT(frame(), ElementsAre("b exits", "b cleaned up", "c enters"));
    director->popScene();
    EXPECT_THAT(frame(), ElementsAre("c exits", "c cleaned up", "a enters"));

    director->pushScene(scene("d"));
    frame();
    director->pushScene(scene("e"));
    frame();
    // The stack is a, d, e. Scene d already exited when e was shown, so it is only cleaned up, and
    // this happens before the running e exits.
    director->popToRootScene();
    EXPECT_THAT(frame(), ElementsAre("d cleaned up", "e exits", "e cleaned up", "a enters"));
}

TEST_F(DirectorTest, TheRunningSceneStartsAnewWhenItIsShownAgain) {
    Scene* a = scene("a");
    director->runWithScene(a);
    frame();
    director->replaceScene(a);
    EXPECT_THAT(frame(), ElementsAre("a exits", "a cleaned up", "a enters"));
    // This time a is on the stack twice. It exits and enters again, but is not cleaned up, as the
    // lower entry still holds it.
    director->pushScene(a);
    EXPECT_THAT(frame(), ElementsAre("a exits", "a enters"));
}

TEST_F(DirectorTest, ScenesThatNeverShowAreCleanedUp) {
    Scene* a = scene("a");
    director->runWithScene(a);
    frame();

    director->pushScene(scene("b"));
    director->popScene();
    EXPECT_THAT(frame(), ElementsAre("b cleaned up")) << "the running scene takes no notice";

    // Only c is dropped unseen. Replacing d with itself before it was shown must not clean it up,
    // or it would enter in a cleaned-up state.
    director->replaceScene(scene("c"));
    Scene* d = scene("d");
    director->replaceScene(d);
    director->replaceScene(d);
    EXPECT_THAT(frame(), ElementsAre("c cleaned up", "a exits", "a cleaned up", "d enters"));

    director->pushScene(scene("e"));
    director->replaceScene(scene("f"));
    EXPECT_THAT(frame(), ElementsAre("e cleaned up", "d exits", "f enters")) << "d will return";
}

TEST_F(DirectorTest, ASceneThatIsDroppedMayChangeTheStack) {
    director->runWithScene(scene("a"));
    frame();
    TestScene* b = scene("b");
    // The push happens while popScene's victim is being cleaned up. The new scene must land on top
    // of a and not be lost, which the later pop back to a confirms.
    b->atCleanup = [this] { director->pushScene(scene("c")); };
    director->pushScene(b);
    director->popScene();
    EXPECT_THAT(frame(), ElementsAre("b cleaned up", "a exits", "c enters"));
    director->popScene();
    EXPECT_THAT(frame(), ElementsAre("c exits", "c cleaned up", "a enters"));
}

TEST_F(DirectorTest, PoppingTheLastSceneEndsTheDirector) {
    director->runWithScene(scene("a"));
    frame();
    director->popScene();
    EXPECT_TRUE(director->isPurgePending());
    director->popScene();
    director->replaceScene(scene("b")); // too late, but no harm
}

TEST_F(DirectorTest, ASceneTakenBackAtTheLastMomentLeavesTheOldOne) {
    Scene* a = scene("a");
    director->runWithScene(a);
    frame();
    director->pushScene(scene("b"));
    // The listener pops b just as the director is about to show it. The director then finds a on
    // top again, and a still goes through an exit and an enter although it was the running scene.
    director->getEventDispatcher()->addCustomEventListener(Director::EVENT_BEFORE_SET_NEXT_SCENE,
                                                           [this](EventCustom*) { director->popScene(); });
    EXPECT_THAT(frame(), ElementsAre("b cleaned up", "a exits", "a enters"));
    EXPECT_EQ(director->getRunningScene(), a);
}

TEST_F(DirectorTest, MeasuresFramesByTheCallersClock) {
    const struct {
        float given;
        // A step of 0.15 is taken as it is, 0.3 is replaced by a sixtieth of a second, and a
        // negative step becomes zero.
        float used;
    } cases[] = {{0.15f, 0.15f}, {0.3f, 1.0f / 60}, {-1, 0}};
    for (const auto& [given, used] : cases) {
        director.frame(given);
        EXPECT_EQ(director->getDeltaTime(), used);
    }
    // The flag overrides the 0.1 given to the next frame and is then used up: the frame after it
    // has a step of 0.1 again.
    director->setNextDeltaTimeZero(true);
    director.frame(0.1f);
    EXPECT_EQ(director->getDeltaTime(), 0);
    director->mainLoop();
    EXPECT_EQ(director->getDeltaTime(), 0.1f);
}

TEST_F(DirectorTest, SendsAnEventAtEachStepOfAFrame) {
    // The listeners are added in an order unlike the expected one, so the result cannot come from
    // the order of registration.
    for (const char* name :
         {Director::EVENT_AFTER_DRAW, Director::EVENT_BEFORE_DRAW, Director::EVENT_AFTER_VISIT,
          Director::EVENT_BEFORE_UPDATE, Director::EVENT_AFTER_UPDATE, Director::EVENT_AFTER_SET_NEXT_SCENE})
        director->getEventDispatcher()->addCustomEventListener(name, [this](EventCustom* event) {
            calls.push_back(event->getEventName());
            EXPECT_EQ(event->getUserData(), Director::getInstance());
        });
    director->getScheduler()->schedulePerFrame([this](float) { calls.push_back("update"); }, this, 0, false);
    director->runWithScene(scene("a"));
    // The scene changes between the start of drawing and the end of the visit, which is after the
    // update. A new scene therefore misses the update of the frame in which it enters.
    EXPECT_THAT(frame(), ElementsAre("director_before_update", "update", "director_after_update",
                                     "director_before_draw", "a enters", "director_after_set_next_scene",
                                     "director_after_visit", "director_after_draw"));
    director->pause();
    // A paused director still draws but skips the update and its two events. No scene is waiting,
    // so that event is missing too.
    EXPECT_THAT(frame(), ElementsAre("director_before_draw", "director_after_visit", "director_after_draw"));
    director->stopAnimation();
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(DirectorTest, PauseKeepsTheInterval) {
    director->setAnimationInterval(0.5f);
    director->pause();
    // Pausing doubles the interval's rate figure to 0.25 here. A second pause must not remember
    // 0.25 as the interval to return to, or resume would not give back 0.5.
    director->pause();
    EXPECT_EQ(director->getAnimationInterval(), 0.25f);
    director->resume();
    EXPECT_EQ(director->getAnimationInterval(), 0.5f);
}

TEST_F(DirectorTest, ConvertsBetweenWindowAndScene) {
    for (const auto projection : {Director::Projection::ORTHO_2D, Director::Projection::PERSPECTIVE_3D}) {
        director->setProjection(projection);
        // Window coordinates count down from the top and scene coordinates up from the bottom, so
        // y = 0 becomes the full height. The tolerance allows for rounding under both projections.
        const Vec2 topRight = director->convertToGL({HeadlessDirector::WIDTH, 0});
        EXPECT_NEAR(topRight.x, HeadlessDirector::WIDTH, 0.01f);
        EXPECT_NEAR(topRight.y, HeadlessDirector::HEIGHT, 0.01f);
        const Vec2 back = director->convertToUI(director->convertToGL({100, 200}));
        EXPECT_NEAR(back.x, 100, 0.01f);
        EXPECT_NEAR(back.y, 200, 0.01f);
    }
}

TEST_F(DirectorTest, MatrixStacksReturnToWhatTheyHeld) {
    Mat4 move;
    Mat4::createTranslation(1, 2, 3, &move);
    for (const auto type : {MODELVIEW_STACK, PROJECTION_STACK, TEXTURE_STACK}) {
        director->loadMatrix(type, move);
        director->pushMatrix(type);
        director->multiplyMatrix(type, move);
        // Element 12 is the translation along x: 1 after loading, 2 after multiplying by the same
        // move, and 1 again after popping.
        EXPECT_EQ(director->getMatrix(type).m[12], 2);
        director->popMatrix(type);
        EXPECT_EQ(director->getMatrix(type).m[12], 1);
        // The pops now balance the pushes, so one more would take the last matrix. EXPECT_DEATH
        // tries it in a child process, which leaves the stack here as it was for the rest of the
        // test.
        EXPECT_DEATH(director->popMatrix(type), "");
    }
}

TEST_F(DirectorTest, RestartDropsScenesListenersAndTextures) {
    director->runWithScene(scene("a"));
    frame();
    director->getEventDispatcher()->addCustomEventListener(
        Director::EVENT_RESET, [this](EventCustom*) { calls.push_back("reset"); });
    // Ids are compared and not pointers, because a new cache could be allocated at the address of
    // the old one.
    const unsigned int textures = director->getTextureCache()->getObjectId();
    director->restart();
    EXPECT_THAT(frame(), ElementsAre("a exits", "a cleaned up", "reset"));
    EXPECT_EQ(director->getRunningScene(), nullptr);
    EXPECT_FALSE(director->getEventDispatcher()->hasEventListener(Director::EVENT_RESET));
    EXPECT_NE(director->getTextureCache()->getObjectId(), textures);

    struct Endless : Action {
        bool isDone() const override { return false; }
        void step(float) override { ++steps; }
        int steps = 0;
    } action;
    Scene* b = scene("b");
    b->runAction(&action);
    director->runWithScene(b);
    director.frame();
    director.frame();
    // Two frames give one step: the scene enters during the first, after its update, and the
    // action runs in the second. More steps would mean that actions are updated more than once a
    // frame after a restart.
    EXPECT_EQ(action.steps, 1);
    // The action lives on this function's stack while the scene outlives the function, so the
    // scene has to let go of it first.
    b->stopAllActions();
}

TEST(DirectorLifeTest, OnlyTheMainThreadMakesANewDirector) {
    const auto askElsewhere = [] {
        Director* found = nullptr;
        // Joining before returning makes sure that the result has been written and that the thread
        // is done with the local variable.
        std::thread([&found] { found = Director::getInstance(); }).join();
        return found;
    };
    {
        HeadlessDirector director;
        EXPECT_EQ(askElsewhere(), Director::getInstance());
    }
    // With no director left, the other thread gets null and creates nothing. Once the main thread
    // has made a new one, other threads can see it.
    EXPECT_EQ(askElsewhere(), nullptr);
    HeadlessDirector director;
    EXPECT_NE(askElsewhere(), nullptr);
}

TEST(DirectorLifeTest, NoNodeOutlivesIt) {
    struct Child : Node {
        // Inside the parentheses the name means the parameter. The assignment sets the caller's
        // flag and yields a reference to it, to which the member is then bound.
        explicit Child(bool& lives) : lives(lives = true) {}
        ~Child() override { lives = false; }
        bool& lives;
    };
    bool lives = false;
    {
        HeadlessDirector director;
        Scene* scene = Scene::create();
        scene->addChild(finishCreate(new Child(lives), true));
        // The children are removed while the scene is exiting, during the director's shutdown.
        // Even a node let go that late has to be destroyed before the director's scope ends.
        scene->setOnExitCallback([scene] { scene->removeAllChildren(); });
        director->runWithScene(scene);
        director.frame();
        EXPECT_TRUE(lives);
    }
    EXPECT_FALSE(lives);
}

TEST(DirectorLifeTest, OtherThreadsLogAndHandFunctionsOverWhileFramesRun) {
    constexpr int FUNCTIONS = 100;
    int done = 0;
    {
        HeadlessDirector director;
        director->runWithScene(Scene::create());
        std::thread worker([&done] {
            for (int i = 0; i < FUNCTIONS; ++i) {
                log("function %d", i);
                // The worker only queues the increment, and the frames on the main thread perform
                // it, so the plain int needs no lock.
                Director::getInstance()->getScheduler()->performFunctionInMainThread([&done] { ++done; });
            }
        });
        while (done < FUNCTIONS)
            director.frame();
        // The worker asks for the director's instance, so it has to finish before the director
        // goes out of scope.
        worker.join();
    }
    EXPECT_EQ(done, FUNCTIONS);

    // The director's console has gone with it.
    testing::internal::CaptureStdout();
    log("no console any more");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "no console any more\n");
}

} // namespace
