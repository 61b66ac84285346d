/*
 * Tests the helpers beneath the mesh on their own: the compressor, the allocator, the pass that
 * marks polygons and the reader of connection rows. None of it needs a scene. For the compressor,
 * convert() runs either direction into a buffer of a given size; made-up data goes there and back,
 * is exchanged with lzf or arrives damaged.
 */
#include "engine/navmesh/FastLZCompressor.h"
#include "engine/navmesh/GeomData.h"
#include "engine/navmesh/LinearAllocator.h"
#include "engine/navmesh/MeshProcess.h"

#include <gmock/gmock.h>
#include <lzf.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <optional>
#include <random>

using namespace engine;
using namespace testing;

namespace {

using Bytes = std::vector<unsigned char>;

// Both directions share one signature, so one pointer type serves for either. A failed call gives
// no value, which tells it apart from an empty result.
std::optional<Bytes> convert(decltype(&FastLZCompressor::compress) direction, const Bytes& input, int room) {
    FastLZCompressor compressor;
    Bytes output(room);
    int size = -1;
    if (dtStatusFailed((compressor.*direction)(input.data(), input.size(), output.data(), room, &size)))
        return std::nullopt;
    output.resize(size);
    return output;
}

Bytes toBytes(const std::string& text) {
    return {text.begin(), text.end()};
}

Bytes noise(int size, int values) {
    // Seeded with the size, so equal arguments give equal bytes. 256 values leave next to nothing
    // to compress, 3 leave plenty.
    std::mt19937 random(size);
    Bytes bytes(size);
    for (unsigned char& byte : bytes)
        byte = random() % values;
    return bytes;
}

Bytes repeat(const Bytes& bytes, int times) {
    Bytes all;
    for (int i = 0; i < times; ++i)
        all.insert(all.end(), bytes.begin(), bytes.end());
    return all;
}

TEST(FastLZCompressorTest, ExchangesStreamsWithAnotherImplementation) {
    // Level 1 reaches back 8192 bytes, so the second block of 8192 can be copied from the first,
    // while with 8193 it lies a byte too far.
    for (const Bytes& plain : {Bytes{7}, Bytes(3000, 63), noise(33, 256), noise(20000, 3), noise(20000, 256),
                               repeat(noise(8192, 256), 2), repeat(noise(8193, 256), 2)}) {
        SCOPED_TRACE(plain.size());
        const int room = plain.size() * 2 + 8;
        const auto ours = convert(&FastLZCompressor::compress, plain, room);
        ASSERT_TRUE(ours);
        Bytes restored(plain.size());
        EXPECT_EQ(lzf_decompress(ours->data(), ours->size(), restored.data(), restored.size()), plain.size());
        EXPECT_EQ(restored, plain);

        Bytes theirs(room);
        theirs.resize(lzf_compress(plain.data(), plain.size(), theirs.data(), room));
        EXPECT_EQ(convert(&FastLZCompressor::decompress, theirs, plain.size()), plain);
    }
}

TEST(FastLZCompressorTest, ReadsLevel2) {
    const std::string letters = "abcdefghijklmnopqrst";
    // The second run of letters lies 20 + 9000 = 9020 bytes behind the first, farther than level 1
    // reaches.
    const std::string plain = letters + std::string(9000, '.') + letters + "!!!!!!!!";
    // The last piece is given its length because it holds a zero byte, at which a plain literal
    // would end.
    const std::string stream = "\x34" + letters + ".\xe0" + std::string(35, '\xff') +
                               std::string("\x41\x00\xff\x0b\xff\x03\x3c\x07!!!!!!!!", 16);
    EXPECT_EQ(convert(&FastLZCompressor::decompress, toBytes(stream), plain.size()), toBytes(plain));
}

TEST(FastLZCompressorTest, PacksLargeInputsInLevel2) {
    // All are at least 65536 bytes long, from where level 2 is used. A repeat lies one block back:
    // the near form of a distance ends at 8191 and the far one at 73727, and each is tried with
    // one byte more as well.
    for (const Bytes& plain :
         {Bytes(65536, 63), noise(100000, 32), repeat(noise(8191, 256), 9), repeat(noise(8192, 256), 9),
          repeat(noise(73727, 256), 2), repeat(noise(73728, 256), 2)}) {
        SCOPED_TRACE(plain.size());
        const auto stream =
            convert(&FastLZCompressor::compress, plain, FastLZCompressor().maxCompressedSize(plain.size()));
        ASSERT_TRUE(stream);
        EXPECT_EQ(stream->front() >> 5, 1);
        EXPECT_EQ(convert(&FastLZCompressor::decompress, *stream, plain.size()), plain);
    }
}

TEST(FastLZCompressorTest, KeepsToTheRoomItIsGiven) {
    // A run of literals holds at most 32 bytes and costs one more: 100 bytes make four runs, hence
    // 104, and 33 make two, hence 35.
    EXPECT_EQ(FastLZCompressor().maxCompressedSize(100), 104);
    EXPECT_FALSE(convert(&FastLZCompressor::compress, noise(33, 256), 34));
    EXPECT_TRUE(convert(&FastLZCompressor::compress, noise(33, 256), 35));
    EXPECT_TRUE(convert(&FastLZCompressor::compress, Bytes(3000, 63), 50));
}

TEST(FastLZCompressorTest, RefusesDamagedStreams) {
    const std::pair<const char*, Bytes> cases[] = {
        {"empty", {}},
        {"cut in the literals", {2, 'a', 'b'}},
        {"cut in a match", {0, 'a', 0x20}},
        {"cut in a long match", {0, 'a', 0xe0, 0}},
        {"match from before the beginning", {0, 'a', 0x20, 1}},
        {"match beyond the room", {0, 'a', 0xe0, 1, 0}},
        {"literals beyond the room", {0, 'a', 0xe0, 0, 0, 0, 'b'}},
        {"level 3", {0x40, 'a'}},
    };
    // One literal and nine copies fill the room of 10 exactly; the cases beyond the room ask for
    // an eleventh byte.
    EXPECT_EQ(convert(&FastLZCompressor::decompress, {0, 'a', 0xe0, 0, 0}, 10), Bytes(10, 'a'));
    for (const auto& [what, stream] : cases)
        EXPECT_FALSE(convert(&FastLZCompressor::decompress, stream, 10)) << what;
}

TEST(LinearAllocatorTest, HandsOutItsBufferAnewAfterAReset) {
    LinearAllocator allocator(100);
    char* first = static_cast<char*>(allocator.alloc(33));
    // 33 + SIZE_MAX would wrap round to 32 and seem to fit. The refusal takes nothing: the next
    // block starts right at 33, without padding.
    EXPECT_EQ(allocator.alloc(SIZE_MAX), nullptr);
    EXPECT_EQ(allocator.alloc(67), first + 33);
    EXPECT_EQ(allocator.alloc(1), nullptr);
    allocator.reset();
    EXPECT_EQ(allocator.alloc(100), first);
    EXPECT_EQ(allocator.getHighWaterMark(), 100u);
}

TEST(MeshProcessTest, MarksOnlyTheGround) {
    const GeomData geometry;
    dtNavMeshCreateParams params{};
    params.polyCount = 3;
    unsigned char areas[] = {63, 0, 5};
    unsigned short flags[] = {0, 0, 8};
    // 63 is Detour's area for walkable ground in a tile cache. It becomes 0 and gets flag 1, as
    // area 0 does, while area 5 keeps its area and its flags.
    MeshProcess(&geometry).process(&params, areas, flags);
    EXPECT_THAT(areas, ElementsAre(0, 0, 5));
    EXPECT_THAT(flags, ElementsAre(1, 1, 8));
}

GeomData read(const std::string& text) {
    const Bytes bytes = toBytes(text);
    return readGeomData(bytes.data(), bytes.data() + bytes.size());
}

TEST(GeomDataTest, ReadsTheConnectionRows) {
    // Other rows and leading blanks are passed over, and a row with nan is dropped. The 511
    // characters fill one line as the reader takes it, so what follows counts as a line of its
    // own; the values it lacks are 0.
    const GeomData data = read("f mesh.obj\r\n\r\n \tc 1 2 3  4 5 6 0.5 1 5 8\r\n"
                               "c 1 2 nan 4 5 6 0.5 1 5 8\n" +
                               std::string(511, '#') + "c 7 8 9 10 11 12 2");
    ASSERT_EQ(data.offMeshConCount, 2);
    EXPECT_THAT(std::vector(data.offMeshConVerts, data.offMeshConVerts + 12),
                ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
    const auto rest = [&](int i) {
        return std::tuple(data.offMeshConRads[i], data.offMeshConDirs[i], data.offMeshConAreas[i],
                          data.offMeshConFlags[i]);
    };
    EXPECT_THAT(rest(0), FieldsAre(0.5f, 1, 5, 8));
    EXPECT_THAT(rest(1), FieldsAre(2, 0, 0, 0));

    std::string many;
    for (int i = 0; i < 300; ++i)
        many += "c 1 2 3 4 5 6 1 1 1 1\n";
    // There is room for 256 connections, and rows beyond that are dropped.
    EXPECT_EQ(read(many).offMeshConCount, 256);
}

} // namespace
