/*
 * Sends events by hand through the dispatcher of a headless director and checks which listeners
 * are called, in what order, and what happens when listeners, nodes or touches change meanwhile.
 * The listeners made by the fixture write their name to a shared list; sending an event returns
 * that list and empties it, so each expectation sees one delivery alone. Ownership matters
 * throughout: a created object is also held by the pool until the next frame, so tests run a frame
 * wherever an object has to die as soon as its owner drops it.
 */
#include "engine/events/EventDispatcher.h"

#include "engine/events/EventCustom.h"
#include "engine/events/EventKeyboard.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventMouse.h"
#include "engine/events/EventTouch.h"
#include "engine/events/Touch.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using EventCode = EventTouch::EventCode;

namespace {

// The director is declared first because the dispatcher is fetched from it; it is also destroyed
// last, after the touch and the list that callbacks write to.
class EventDispatcherTest : public testing::Test {
protected:
    // The frame lets the director take the scene up, so that nodes added to it are running and
    // their listeners can be reached.
    EventDispatcherTest() {
        director->runWithScene(scene);
        director.frame();
    }

    // The parent keeps the node. The pool holds it as well until the next frame, so a bare pointer
    // stays good until then even if the parent drops it.
    Node* addNode(Node* parent, int localZOrder = 0) {
        Node* node = Node::create();
        parent->addChild(node, localZOrder);
        return node;
    }

    EventListenerKeyboard* keyListener(const std::string& name) {
        auto* listener = EventListenerKeyboard::create();
        listener->onKeyPressed = [this, name](EventKeyboard::KeyCode, Event*) { calls.push_back(name); };
        return listener;
    }
    void listenToKeys(const std::string& name, Node* node) {
        dispatcher->addEventListenerWithSceneGraphPriority(keyListener(name), node);
    }
    // Negative priorities are served before the listeners of nodes and positive ones after them. A
    // literal 0 picks this overload and not the one for nodes, since int is its exact type.
    void listenToKeys(const std::string& name, int priority) {
        dispatcher->addEventListenerWithFixedPriority(keyListener(name), priority);
    }

    /// Claims every touch.
    EventListenerTouchOneByOne* listenToTouches(const std::string& name, Node* node, bool swallow = false) {
        auto* listener = EventListenerTouchOneByOne::create();
        listener->setSwallowTouches(swallow);
        listener->onTouchBegan = [this, name](Touch*, Event*) {
            calls.push_back(name + " began");
            return true;
        };
        listener->onTouchMoved = [this, name](Touch*, Event*) { calls.push_back(name + " moved"); };
        listener->onTouchEnded = [this, name](Touch*, Event*) { calls.push_back(name + " ended"); };
        dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
        return listener;
    }

    /// The listeners that a key reaches, in order.
    std::vector<std::string> pressKey() { return send(EventKeyboard(EventKeyboard::KeyCode::SPACE, true)); }
    std::vector<std::string> touch(EventCode code, const std::vector<Touch*>& touches) {
        return send(EventTouch(code, touches));
    }
    // Takes an rvalue so that a test can pass a temporary, which lives until the dispatch has
    // returned. Exchanging the list leaves it empty for the next event.
    std::vector<std::string> send(Event&& event) {
        dispatcher->dispatchEvent(&event);
        return std::exchange(calls, {});
    }

    HeadlessDirector director;
    EventDispatcher* dispatcher = director->getEventDispatcher();
    Scene* scene = Scene::create();
    std::vector<std::string> calls;
    Touch finger;
};

// Fixed priorities run in ascending order around the scene graph: -5, then both -1 in the order
// they were added, then the nodes, then 3. Among nodes the one drawn last comes first: the child
// at 1, the parent, and the child at -1 that lies behind its parent.
TEST_F(EventDispatcherTest, AsksTheTopmostNodeFirst) {
    Node* parent = addNode(scene);
    Node* behind = addNode(parent, -1);
    Node* front = addNode(parent, 1);
    listenToKeys("late", 3);
    listenToKeys("parent", parent);
    listenToKeys("behind", behind);
    listenToKeys("early", -1);
    listenToKeys("front", front);
    listenToKeys("earliest", -5);
    listenToKeys("also early", -1);
    EXPECT_THAT(pressKey(),
                ElementsAre("earliest", "early", "also early", "front", "parent", "behind", "late"));

    // Both changes must reorder listeners that are already registered. The child at 2 now lies
    // over its sibling at 1, and the parent's global order of 1 beats the 0 of its children,
    // whatever their local order.
    behind->setLocalZOrder(2);
    parent->setGlobalZOrder(1);
    EXPECT_THAT(pressKey(),
                ElementsAre("earliest", "early", "also early", "parent", "behind", "front", "late"));
}

// The extra reference keeps the node alive outside the scene, so that being out of the tree can be
// told from being destroyed. The listener stays registered through both states and is silent
// whenever the node isn't running.
TEST_F(EventDispatcherTest, ReachesNodesOnlyWhileTheyRun) {
    Node* node = Node::create();
    node->retain();
    director.frame(); // the pool lets go of it
    listenToKeys("node", node);
    EXPECT_THAT(pressKey(), IsEmpty());
    scene->addChild(node);
    EXPECT_THAT(pressKey(), ElementsAre("node"));
    // Passing false takes the node out of the scene without ending its listener, which is still
    // there when the node dies below.
    scene->removeChild(node, false);
    EXPECT_THAT(pressKey(), IsEmpty());
    // This was the last reference, so the node is destroyed, and its listener has to leave the
    // dispatcher with it.
    node->release();
    director.frame();
    EXPECT_FALSE(dispatcher->hasEventListener(EventListenerKeyboard::LISTENER_ID));

    // A fixed listener depends on no node, so the silence that follows can only come from the
    // disabled dispatcher.
    listenToKeys("fixed", 1);
    dispatcher->setEnabled(false);
    EXPECT_THAT(pressKey(), IsEmpty());
}

// A one-by-one listener gets the moves and the end of just those touches for which its began
// callback returned true. The all-at-once listener gets the touches of an event in one vector,
// whose size is kept here.
TEST_F(EventDispatcherTest, AClaimedTouchIsFollowedToItsEnd) {
    Touch other;
    // The touch needs an ID of its own to be told from the finger.
    other.setTouchInfo(1, 0, 0);
    std::size_t together = 0;
    auto* all = EventListenerTouchAllAtOnce::create();
    all->onTouchesBegan = [&together](const std::vector<Touch*>& touches, Event*) {
        together = touches.size();
    };
    dispatcher->addEventListenerWithSceneGraphPriority(all, scene);
    listenToTouches("below", addNode(scene));
    auto* top = listenToTouches("top", addNode(scene));

    EXPECT_THAT(touch(EventCode::BEGAN, {&finger}), ElementsAre("top began", "below began"));
    EXPECT_EQ(together, 1u);
    EXPECT_THAT(touch(EventCode::MOVED, {&finger}), ElementsAre("top moved", "below moved"));
    EXPECT_THAT(touch(EventCode::MOVED, {&other}), IsEmpty()) << "nobody claimed it";
    EXPECT_THAT(touch(EventCode::ENDED, {&finger}), ElementsAre("top ended", "below ended"));
    EXPECT_THAT(touch(EventCode::MOVED, {&finger}), IsEmpty());

    // Swallowing may be switched on after registration. The upper listener now claims the finger
    // and refuses the other touch, so it is asked twice, while the lower one is offered only the
    // touch that was refused. The all-at-once listener comes after both and gets that single touch
    // too.
    top->setSwallowTouches(true);
    top->onTouchBegan = [this](Touch* touch, Event*) {
        calls.push_back("top asked");
        return touch == &finger;
    };
    EXPECT_THAT(touch(EventCode::BEGAN, {&finger, &other}),
                ElementsAre("top asked", "top asked", "below began"));
    EXPECT_EQ(together, 1u) << "a swallowed touch is kept from everybody else";
    // Each touch now has one claimant: the finger moves the upper listener, the other touch the
    // lower one.
    EXPECT_THAT(touch(EventCode::MOVED, {&finger, &other}), ElementsAre("top moved", "below moved"));
}

// Builds two touches one after the other at the same address. The listener claims the first but is
// paused when it ends, so it never hears of the end. The second begins during the pause and is
// claimed by nobody; its move must not reach the listener merely because the address matches the
// old claim.
TEST_F(EventDispatcherTest, ANewTouchIsNotTakenForAnOldOne) {
    Node* node = addNode(scene);
    listenToTouches("node", node);
    // The aligned buffer guarantees that both touches share an address, which two ordinary
    // allocations would not. Objects placed in it have to be destroyed by hand.
    alignas(Touch) std::byte place[sizeof(Touch)];
    auto* first = new (place) Touch;
    touch(EventCode::BEGAN, {first});
    node->pause();
    touch(EventCode::ENDED, {first});
    first->~Touch();

    auto* second = new (place) Touch;
    touch(EventCode::BEGAN, {second});
    node->resume();
    EXPECT_THAT(touch(EventCode::MOVED, {second}), IsEmpty());
    second->~Touch();
}

// Each case changes the listeners from inside a callback. The running delivery calls nobody added
// by the change and nobody it removed, and the next event shows the result. No frame runs in this
// test, so the pool's reference to the listener lasts to the end and the count can be compared
// exactly.
TEST_F(EventDispatcherTest, ListenersMayChangeDuringADelivery) {
    auto* fickle = keyListener("fickle");
    fickle->retain();
    const std::string id = EventListenerKeyboard::LISTENER_ID;
    const struct {
        const char* name;
        std::function<void()> change;
        std::vector<std::string> next;
    } cases[] = {
        {"add", [&] { dispatcher->addEventListenerWithFixedPriority(fickle, 2); }, {"first", "fickle"}},
        {"remove", [&] { dispatcher->removeEventListener(fickle); }, {"first"}},
        {"remove, add, remove",
         [&] {
             dispatcher->removeEventListener(fickle);
             dispatcher->addEventListenerWithFixedPriority(fickle, 2);
             dispatcher->removeEventListener(fickle);
         },
         {"first"}},
        {"add after the removal of all",
         [&] {
             dispatcher->removeEventListenersForListenerID(id);
             dispatcher->addEventListenerWithFixedPriority(fickle, 2);
         },
         {"fickle"}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // In the other cases the listener is registered beforehand at priority 2, so its turn
        // would come right after the change made at priority 1.
        const bool listensBefore = std::string(test.name) != "add";
        if (listensBefore)
            dispatcher->addEventListenerWithFixedPriority(fickle, 2);
        auto* first = keyListener("first");
        // The flag lives in the callback and is false only on the first call. The second event
        // therefore reports the new state without changing it again.
        first->onKeyPressed = [this, &test, done = false](EventKeyboard::KeyCode, Event*) mutable {
            calls.push_back("first");
            if (!std::exchange(done, true))
                test.change();
        };
        dispatcher->addEventListenerWithFixedPriority(first, 1);
        EXPECT_THAT(pressKey(), ElementsAre("first")) << "a change tells at the next event";
        EXPECT_EQ(pressKey(), test.next);
        // Empties the dispatcher for the next case. A higher count afterwards would mean that it
        // still held a listener it had dropped.
        dispatcher->removeEventListenersForListenerID(id);
        EXPECT_EQ(fickle->getReferenceCount(), 2u) << "the pool's and ours";
    }
    fickle->release();
}

// The node added later lies on top, so its callback runs first and destroys the node below, whose
// listener is next in line. The delivery has to skip that listener without touching the dead node.
TEST_F(EventDispatcherTest, ACallbackMayDeleteTheNodesBelow) {
    const auto listenToClicks = [this](Node* node, const std::function<void(EventMouse*)>& callback) {
        auto* listener = EventListenerMouse::create();
        listener->onMouseDown = callback;
        dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
    };
    Node* below = addNode(scene);
    listenToClicks(below, [this](EventMouse*) { calls.push_back("below clicked"); });
    listenToClicks(addNode(scene), [below](EventMouse*) { below->removeFromParent(); });
    director.frame(); // only the scene holds them now
    EXPECT_THAT(send(EventMouse(EventMouse::MouseEventType::DOWN)), IsEmpty());

    listenToTouches("below", addNode(scene));
    // The replaced callback removes every child of the scene, its own node included, while it is
    // running. It still returns true, so a claim is made for a listener whose node is gone.
    listenToTouches("top", addNode(scene))->onTouchBegan = [this](Touch*, Event*) {
        scene->removeAllChildren();
        return true;
    };
    director.frame();
    EXPECT_THAT(touch(EventCode::BEGAN, {&finger}), IsEmpty());
}

// The second camera has the greater depth, so it is asked before the default one. Returning false
// leaves the touch unclaimed, which lets it be offered again through the next camera. The visiting
// camera is set only during the callbacks.
TEST_F(EventDispatcherTest, OffersTouchesThroughEachCameraThatSeesTheNode) {
    Camera* second = Camera::create();
    second->setDepth(1);
    scene->addChild(second);
    Node* node = addNode(scene);
    std::vector<Camera*> cameras;
    listenToTouches("node", node)->onTouchBegan = [&cameras](Touch*, Event*) {
        cameras.push_back(Camera::getVisitingCamera());
        return false;
    };

    touch(EventCode::BEGAN, {&finger});
    EXPECT_THAT(cameras, ElementsAre(second, scene->getDefaultCamera()));
    EXPECT_EQ(Camera::getVisitingCamera(), nullptr);

    cameras.clear();
    // Neither camera sees mask 4, so the node is not offered the touch at all.
    node->setCameraMask(4, true);
    touch(EventCode::BEGAN, {&finger});
    EXPECT_THAT(cameras, IsEmpty());
}

// The inner event is delivered completely before the outer callback goes on. Stopping it silences
// the second inner listener but leaves the outer event alone. The user data is a bare pointer to a
// local string, which is enough because the dispatch returns before the string dies.
TEST_F(EventDispatcherTest, EventsMayBeSentFromCallbacks) {
    dispatcher->addCustomEventListener("outer", [this](EventCustom* event) {
        calls.push_back("outer");
        dispatcher->dispatchCustomEvent("inner", event->getUserData());
        calls.push_back("outer again");
    });
    dispatcher->addCustomEventListener("inner", [this](EventCustom* event) {
        calls.push_back(*static_cast<std::string*>(event->getUserData()));
        event->stopPropagation();
    });
    dispatcher->addCustomEventListener("inner", [this](EventCustom*) { calls.push_back("never"); });
    std::string text = "inner";
    dispatcher->dispatchCustomEvent("outer", &text);
    EXPECT_THAT(calls, ElementsAre("outer", "inner", "outer again"));
}

// The name alone decides: the listener on the background event is spared although the test itself
// added it.
TEST_F(EventDispatcherTest, RemovesAllButTheInternalListeners) {
    const auto nothing = [](EventCustom*) {};
    dispatcher->addCustomEventListener("event_come_to_background", nothing);
    dispatcher->addCustomEventListener("other", nothing);
    dispatcher->removeAllEventListeners();
    EXPECT_TRUE(dispatcher->hasEventListener("event_come_to_background"));
    EXPECT_FALSE(dispatcher->hasEventListener("other"));
}

TEST_F(EventDispatcherTest, ChangesFixedPriorities) {
    auto* mover = keyListener("mover");
    dispatcher->addEventListenerWithFixedPriority(mover, 1);
    listenToKeys("other", 2);
    // Moving from 1 to 3 puts the listener behind the one at 2.
    dispatcher->setPriority(mover, 3);
    EXPECT_THAT(pressKey(), ElementsAre("other", "mover"));
    // A listener can't be registered twice, and 0 is no valid fixed priority. Each death test runs
    // its statement in a child process, so the dispatcher here stays as it was.
    EXPECT_DEATH(dispatcher->addEventListenerWithFixedPriority(mover, 1), "");
    EXPECT_DEATH(listenToKeys("zero", 0), "");
}

// The first removal destroys the listener and leaves the pointer dangling. The later calls must
// therefore only compare the address with the registered listeners and never read through it.
TEST_F(EventDispatcherTest, IgnoresAListenerThatIsGone) {
    EventListener* gone = dispatcher->addCustomEventListener("news", [](EventCustom*) {});
    director.frame(); // the dispatcher alone holds it now
    dispatcher->removeEventListener(gone);
    dispatcher->removeEventListener(gone);
    dispatcher->setPriority(gone, 2);
    EXPECT_FALSE(dispatcher->hasEventListener("news"));
}

// The shared pointer holds null but still runs its deleter when the last copy of the callback
// dies. Destroying the first listener thus calls back into the dispatcher in the middle of a
// removal and asks it to remove the second, which is part of the same removal. The pointer is
// captured by reference because it is set only afterwards.
TEST_F(EventDispatcherTest, RemovesListenersWhoseEndRemovesOthers) {
    EventListener* second = nullptr;
    dispatcher->addCustomEventListener("news", [owner = std::shared_ptr<void>(nullptr, [&](void*) {
                                                    dispatcher->removeEventListener(second);
                                                })](EventCustom*) {});
    second = dispatcher->addCustomEventListener("news", [](EventCustom*) {});
    director.frame();
    dispatcher->removeCustomEventListeners("news");
    EXPECT_FALSE(dispatcher->hasEventListener("news"));
}

} // namespace
