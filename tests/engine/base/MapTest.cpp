/*
 * Follows reference counts to check that a map holds one reference to each stored object and gives
 * it up on replacement, erasure and destruction.
 */
#include "engine/base/Map.h"

#include "engine/base/Ref.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

TEST(Map, holdsOneObjectForEachKey) {
    struct Object : engine::Ref {};
    auto* a = new Object;
    auto* b = new Object;
    {
        engine::Map<std::string, Object*> map;
        map.insert("key", a);
        map.insert("key", a);
        // One reference from new and one from the map; inserting the same object again adds none.
        EXPECT_EQ(a->getReferenceCount(), 2u);
        map.insert("key", b);
        EXPECT_EQ(a->getReferenceCount(), 1u);
        EXPECT_EQ(map.at("key"), b);
        EXPECT_EQ(map.at("other"), nullptr);

        engine::Map<std::string, Object*> copy = map;
        EXPECT_EQ(b->getReferenceCount(), 3u);
        map = std::move(copy);
        // The creator, map and copy made three; the move drops the one map had before.
        EXPECT_EQ(b->getReferenceCount(), 2u);
        EXPECT_EQ(map.erase("key"), 1u);
        EXPECT_EQ(map.erase("key"), 0u);
        EXPECT_EQ(b->getReferenceCount(), 1u);
        // Left in the map on purpose, so that its destructor has to release it.
        map.insert("key", a);
    }
    EXPECT_EQ(a->getReferenceCount(), 1u);
    a->release();
    b->release();
}
