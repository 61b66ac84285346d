#include "engine/base/Vector.h"

#include "engine/base/Ref.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <utility>
#include <vector>

using engine::Ref;
using testing::ElementsAre;

namespace {

/// Three objects that a test owns, so that their counts can be read at any time.
struct Vector : testing::Test {
    struct Object : Ref {};

    ~Vector() override {
        for (Object* object : {a, b, c})
            object->release();
    }
    std::vector<Object*> content() const { return {vector.begin(), vector.end()}; }
    /// What others than the test hold of a, b and c.
    std::array<int, 3> held() const {
        const auto others = [](const Object* object) {
            return static_cast<int>(object->getReferenceCount()) - 1;
        };
        return {others(a), others(b), others(c)};
    }

    Object* a = new Object;
    Object* b = new Object;
    Object* c = new Object;
    engine::Vector<Object*> vector;
};

using VectorDeathTest = Vector;

} // namespace

TEST_F(Vector, holdsEachEntryOnce) {
    vector.pushBack(a);
    vector.pushBack(c);
    vector.insert(1, b);
    vector.insert(3, a);
    EXPECT_THAT(content(), ElementsAre(a, b, c, a));
    EXPECT_THAT(held(), ElementsAre(2, 1, 1));

    vector.replace(1, b);
    vector.replace(2, b);
    EXPECT_THAT(held(), ElementsAre(2, 2, 0));
    EXPECT_EQ(*vector.erase(0), b);
    vector.popBack();
    EXPECT_THAT(content(), ElementsAre(b, b));
    vector.clear();
    EXPECT_THAT(held(), ElementsAre(0, 0, 0));
}

TEST_F(Vector, removesOneOrAllOfAnObject) {
    for (Object* object : {a, b, a, a})
        vector.pushBack(object);
    vector.eraseObject(a);
    EXPECT_THAT(content(), ElementsAre(b, a, a));
    vector.eraseObject(c);
    vector.eraseObject(a, true);
    EXPECT_THAT(content(), ElementsAre(b));
    EXPECT_THAT(held(), ElementsAre(0, 1, 0));
    EXPECT_EQ(vector.getIndex(a), -1);
}

TEST_F(Vector, copiesReferencesAndMovesThem) {
    vector.pushBack(a);
    vector.pushBack(b);
    vector.pushBack(vector);
    EXPECT_THAT(content(), ElementsAre(a, b, a, b));

    engine::Vector<Object*> other(vector);
    EXPECT_THAT(held(), ElementsAre(4, 4, 0));
    other.clear();
    other.pushBack(c);
    other = std::move(vector);
    EXPECT_THAT(held(), ElementsAre(2, 2, 0));
    EXPECT_TRUE(vector.empty());
    vector = other;
    EXPECT_THAT(held(), ElementsAre(4, 4, 0));
}

TEST_F(VectorDeathTest, refusesNullAndPlacesOutside) {
    vector.pushBack(a);
    EXPECT_DEATH(vector.pushBack(nullptr), "Assertion");
    EXPECT_DEATH(vector.insert(2, b), "Assertion");
    EXPECT_DEATH(vector.at(1), "Assertion");
    EXPECT_DEATH(vector.erase(-1), "Assertion");
}
