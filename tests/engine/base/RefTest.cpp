/*
 * Checks how long counted objects live when they are retained, released or left to a pool. A
 * helper object counts destructions, and clearing the current pool plays the end of a frame, so
 * each test can tell in which frame an object went.
 */
#include "engine/base/Ref.h"

#include "engine/base/AutoreleasePool.h"

#include <gtest/gtest.h>

#include <functional>

using engine::AutoreleasePool;
using engine::PoolManager;
using engine::Ref;

namespace {

/// Counts its ends, and can do something at its own.
struct Counted : Ref {
    explicit Counted(
        int& ends, std::function<void()> atEnd = [] {})
        : ends(ends), atEnd(std::move(atEnd)) {}
    ~Counted() override {
        ++ends;
        // Runs inside the destructor, which lets a test autorelease a new object while a pool is
        // being cleared.
        atEnd();
    }
    // Refers to a local of the test, so objects must be gone before that test returns.
    int& ends;
    std::function<void()> atEnd;
};

void endFrame() {
    PoolManager::getInstance()->getCurrentPool()->clear();
}

} // namespace

TEST(Ref, livesAsLongAsItIsHeld) {
    int ends = 0;
    auto* object = new Counted(ends);
    object->retain();
    EXPECT_EQ(object->getReferenceCount(), 2u);
    object->release();
    EXPECT_EQ(ends, 0);
    object->release();
    EXPECT_EQ(ends, 1);
}

TEST(Ref, isReleasedOnceForEachAutorelease) {
    int ends = 0;
    auto* held = new Counted(ends);
    // Autorelease hands back the object and only postpones a release; the count stays the same
    // until the pool is cleared.
    EXPECT_EQ(held->autorelease(), held);
    held->retain();
    (new Counted(ends))->autorelease();
    endFrame();
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(held->getReferenceCount(), 1u);

    held->retain();
    held->autorelease();
    // Listed twice, the object is released twice: its count of 2 falls to 0 in one clearing.
    held->autorelease();
    endFrame();
    EXPECT_EQ(ends, 2);
}

TEST(Ref, thatADestructorAutoreleasesOutlivesTheFrame) {
    int ends = 0;
    (new Counted(ends, [&ends] { (new Counted(ends))->autorelease(); }))->autorelease();
    endFrame();
    // The object added during the clearing has to wait for the next one, so only its creator has
    // ended.
    EXPECT_EQ(ends, 1);
    endFrame();
    EXPECT_EQ(ends, 2);
}

TEST(Ref, goesToTheNewestPool) {
    int ends = 0;
    {
        // This pool is the current one until the scope closes; then the outer pool takes over
        // again.
        const AutoreleasePool pool("inner");
        (new Counted(ends))->autorelease();
        endFrame();
        EXPECT_EQ(ends, 1);
        (new Counted(ends, [&ends] { (new Counted(ends))->autorelease(); }))->autorelease();
    }
    // The pool's end also releases what is added during it: one object before, then the creator
    // and the object it makes.
    EXPECT_EQ(ends, 3);

    (new Counted(ends))->autorelease();
    // Destroying the manager clears its pools, and the next use sets up a new one.
    PoolManager::destroyInstance();
    EXPECT_EQ(ends, 4);
    (new Counted(ends))->autorelease();
    endFrame();
    EXPECT_EQ(ends, 5);
}

TEST(RefDeathTest, mustNotEndWhileAPoolListsIt) {
    int ends = 0;
    // The release brings the count to zero while the pool still lists the object, which would
    // leave a dangling entry.
    EXPECT_DEATH((new Counted(ends))->autorelease()->release(), "Assertion");
}
