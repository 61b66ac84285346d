/*
 * Exercises the C-style array of counted objects: growth, removal with and without order, bulk
 * removal and refusal of bad places. The fixture supplies three objects and two arrays, and its
 * destructor checks after each test that the arrays have given back the references they took.
 */
#include "engine/base/ObjectArray.h"

#include "engine/base/Ref.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <vector>

using engine::objectArrayNew;
using engine::Ref;
using testing::ElementsAre;

namespace {

struct ObjectArray : testing::Test {
    // The arrays go first, so that each object is left with only the creator's reference. A leaked
    // or doubled release in a test shows up here.
    ~ObjectArray() override {
        objectArrayFree(array);
        objectArrayFree(other);
        for (Ref* object : {a, b, c}) {
            EXPECT_EQ(object->getReferenceCount(), 1u);
            object->release();
        }
    }
    void fill(std::initializer_list<Ref*> objects) {
        for (Ref* object : objects)
            objectArrayAppendObjectWithResize(array, object);
    }
    // Copies the used part only; places from num up to max hold nothing to read.
    std::vector<Ref*> content() const { return {array->arr, array->arr + array->num}; }

    struct Object : Ref {};
    Ref* a = new Object;
    Ref* b = new Object;
    Ref* c = new Object;
    engine::ObjectArray* array = objectArrayNew(0);
    engine::ObjectArray* other = objectArrayNew(1);
};

using ObjectArrayDeathTest = ObjectArray;

} // namespace

TEST_F(ObjectArray, growsByDoublingAndShrinks) {
    fill({a, a, a, a, a, a, a});
    // Seven objects fill the array exactly, so the next insertion doubles it to 14.
    EXPECT_EQ(array->max, 7);
    objectArrayInsertObjectAtIndex(array, b, 1);
    EXPECT_EQ(array->max, 14);
    EXPECT_THAT(content(), ElementsAre(a, b, a, a, a, a, a, a));
    objectArrayShrink(array);
    EXPECT_EQ(array->max, 8);
    objectArrayRemoveAllObjects(array);
    objectArrayShrink(array);
    // An empty array shrinks to one place, not to none.
    EXPECT_EQ(array->max, 1);
}

TEST_F(ObjectArray, removesWithAndWithoutKeepingTheOrder) {
    fill({a, b, c, a});
    objectArraySwapObjectsAtIndexes(array, 0, 1);
    objectArrayRemoveObjectAtIndex(array, 0);
    EXPECT_THAT(content(), ElementsAre(a, c, a));
    // The swap and removal took b out already, so this finds nothing and changes nothing.
    objectArrayRemoveObject(array, b);
    // The last object moves into the gap: a, c, a becomes a, c. Closing the gap in order would
    // give c, a.
    objectArrayFastRemoveObject(array, a);
    EXPECT_THAT(content(), ElementsAre(a, c));
    // With false the array's reference is not released but left to the caller, who must release
    // it.
    objectArrayRemoveObject(array, c, false);
    EXPECT_EQ(c->getReferenceCount(), 2u);
    c->release();
}

TEST_F(ObjectArray, removesFirstOrAllOccurrencesOfOthers) {
    // Appends without growing, which fits because other was made with one place.
    objectArrayAppendObject(other, a);
    fill({a, b, a, c});
    // Appending an array to itself must read the old content although the block may move when it
    // grows.
    objectArrayAppendArrayWithResize(array, array);
    // Takes out only the first a of a, b, a, c, a, b, a, c; the full removal below takes the other
    // three.
    objectArrayRemoveArray(array, other);
    EXPECT_THAT(content(), ElementsAre(b, a, c, a, b, a, c));
    objectArrayFullRemoveArray(array, other);
    EXPECT_THAT(content(), ElementsAre(b, c, b, c));
}

TEST_F(ObjectArray, isWholeWhenAnObjectEnds) {
    struct Observer : Ref {
        explicit Observer(engine::ObjectArray* array, std::int64_t& seen) : array(array), seen(seen) {}
        // Runs while the array is removing it. The array must already have dropped the object and
        // lowered its count, or this records -1 or a wrong number.
        ~Observer() override { seen = objectArrayContainsObject(array, this) ? -1 : array->num; }
        engine::ObjectArray* array;
        std::int64_t& seen;
    };
    std::int64_t seen = 0;
    auto* observer = new Observer(array, seen);
    fill({a, observer, b});
    // Leaves the array as the only holder, so that the removal destroys the object.
    observer->release();
    objectArrayRemoveObjectAtIndex(array, 1);
    EXPECT_EQ(seen, 2);
}

TEST_F(ObjectArrayDeathTest, refusesPlacesOutside) {
    fill({a});
    // With one object the last valid index is 0, so removing at 1 is refused.
    EXPECT_DEATH(objectArrayRemoveObjectAtIndex(array, 1), "Assertion");
    EXPECT_DEATH(objectArrayInsertObjectAtIndex(array, b, 2), "Assertion");
    EXPECT_DEATH(objectArrayAppendObjectWithResize(array, nullptr), "Assertion");
}
