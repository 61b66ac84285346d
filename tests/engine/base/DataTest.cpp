/*
 * Checks who owns the byte block of a Data object: copying duplicates it, moving passes it on, and
 * taking it leaves the object null. Two helpers convert between strings and blocks.
 */
#include "engine/base/Data.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

using engine::Data;

namespace {

Data dataOf(const std::string& text) {
    Data data;
    data.copy(reinterpret_cast<const unsigned char*>(text.data()), static_cast<std::int64_t>(text.size()));
    return data;
}

std::string textOf(const Data& data) {
    return {data.getBytes(), data.getBytes() + data.getSize()};
}

} // namespace

TEST(Data, copiesBytesAndMovesBlocks) {
    Data first = dataOf("bytes");
    Data second = first;
    second.getBytes()[0] = 'B';
    EXPECT_EQ(textOf(first), "bytes");
    EXPECT_EQ(textOf(second), "Bytes");

    // Remembers the address, to prove that the move hands over this very block and copies no
    // bytes.
    const unsigned char* block = second.getBytes();
    first = std::move(second);
    EXPECT_EQ(first.getBytes(), block);
    EXPECT_TRUE(second.isNull());

    first = Data::Null;
    EXPECT_TRUE(first.isNull());
}

TEST(Data, copiesFromInsideItsOwnBlock) {
    Data data = dataOf("0123456789");
    // The source lies inside the block being replaced, so its bytes must be read before that block
    // is freed or overwritten.
    EXPECT_EQ(data.copy(data.getBytes() + 3, 4), 4);
    EXPECT_EQ(textOf(data), "3456");
    EXPECT_EQ(data.copy(data.getBytes(), 2), 2);
    EXPECT_EQ(textOf(data), "34");
    // Copying zero bytes leaves the content as it was.
    EXPECT_EQ(data.copy(data.getBytes(), 0), 0);
    EXPECT_EQ(textOf(data), "34");
}

TEST(Data, handsItsBlockOver) {
    Data data = dataOf("0123456789");
    std::int64_t size = 0;
    unsigned char* block = data.takeBuffer(&size);
    EXPECT_EQ(size, 10);
    EXPECT_TRUE(data.isNull());

    Data other;
    // Between the two calls the block belongs to no object; fastSet gives it to other, so nothing
    // here frees it.
    other.fastSet(block, size);
    EXPECT_EQ(textOf(other), "0123456789");
}
