/*
 * Edits the list of quads in an atlas and compares the result as a string, one letter for each
 * quad. The helpers turn letters into quads and back, so each case reads as before, change and
 * after. Other tests check which edits are refused and how far the capacity can grow.
 */
#include "engine/renderer/TextureAtlas.h"

#include "engine/math/Vertex.h"

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

using namespace engine;

namespace {

struct Release {
    void operator()(Ref* object) const { object->release(); }
};

/// Quads are told apart by a letter that they carry as a coordinate.
V3F_C4B_T2F_Quad quad(char letter) {
    V3F_C4B_T2F_Quad quad;
    quad.topLeft.position.x = letter;
    return quad;
}

// Zero is shown as a dot and stands for an empty quad. The length of the string is the atlas's
// count of quads, not its capacity.
std::string letters(TextureAtlas& atlas) {
    std::string letters;
    for (std::int64_t i = 0; i < atlas.getTotalQuads(); ++i)
        letters +=
            atlas.getQuads()[i].topLeft.position.x == 0 ? '.' : char(atlas.getQuads()[i].topLeft.position.x);
    return letters;
}

std::unique_ptr<TextureAtlas, Release> newAtlas(const std::string& letters, std::int64_t capacity) {
    std::unique_ptr<TextureAtlas, Release> atlas(new TextureAtlas);
    EXPECT_TRUE(atlas->initWithTexture(nullptr, capacity));
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const V3F_C4B_T2F_Quad added = quad(letters[i]);
        // Writing at the end raises the count by one, so the atlas holds as many quads as there
        // are letters.
        atlas->updateQuad(&added, i);
    }
    return atlas;
}

TEST(TextureAtlasTest, MovesQuads) {
    const V3F_C4B_T2F_Quad x = quad('X');
    const V3F_C4B_T2F_Quad xy[] = {quad('X'), quad('Y')};
    // Inserting takes the index first, then the amount. Moving takes the old index, the amount and
    // the new index, which counts after the quads are taken out: moving 1 quad from 1 to 3 turns
    // ABCDE into ACDE and then ACDBE. With two arguments, moving copies the tail and leaves the
    // count alone: BC lands on 2 and 3, and the three counted quads read ABB.
    const struct {
        std::string before;
        std::function<void(TextureAtlas&)> change;
        std::string after;
    } cases[] = {
        {"AB", [&](TextureAtlas& atlas) { atlas.updateQuad(&x, 3); }, "AB.X"},
        {"AB", [&](TextureAtlas& atlas) { atlas.insertQuad(&x, 2); }, "ABX"},
        {"AB", [&](TextureAtlas& atlas) { atlas.insertQuad(&x, 0); }, "XAB"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.insertQuads(xy, 3, 2); }, "ABCXY"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.insertQuads(xy, 1, 2); }, "AXYBC"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.insertQuadFromIndex(0, 2); }, "BCA"},
        {"ABCD", [&](TextureAtlas& atlas) { atlas.removeQuadAtIndex(1); }, "ACD"},
        {"ABCD", [&](TextureAtlas& atlas) { atlas.removeQuadsAtIndex(1, 3); }, "A"},
        {"ABCDE", [&](TextureAtlas& atlas) { atlas.moveQuadsFromIndex(3, 1, 1); }, "ADBCE"},
        {"ABCDE", [&](TextureAtlas& atlas) { atlas.moveQuadsFromIndex(1, 1, 3); }, "ACDBE"},
        {"ABCDE", [&](TextureAtlas& atlas) { atlas.moveQuadsFromIndex(0, 2, 3); }, "CDEAB"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.moveQuadsFromIndex(1, 2); }, "ABB"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.fillWithEmptyQuadsFromIndex(1, 4); }, "A.."},
        {"ABC", [&](TextureAtlas& atlas) { atlas.increaseTotalQuadsWith(2); }, "ABC.."},
        {"ABC", [&](TextureAtlas& atlas) { atlas.resizeCapacity(1); }, "A"},
        {"ABC", [&](TextureAtlas& atlas) { atlas.removeAllQuads(); }, ""},
    };
    for (const auto& [before, change, after] : cases) {
        // A capacity of 5 leaves room for the largest case, and a fresh atlas keeps the cases
        // independent.
        const auto atlas = newAtlas(before, 5);
        change(*atlas);
        EXPECT_EQ(letters(*atlas), after) << before;
    }
}

TEST(TextureAtlasTest, RefusesWhatWouldWriteBehindItsQuads) {
    // Three quads in room for five. Index 4 lies behind the end at 3; the next three calls would
    // reach 3 + 3 or 1 + 5 = 6, above the capacity; the move would read up to 2 + 2 = 4, above the
    // count.
    const auto atlas = newAtlas("ABC", 5);
    const std::vector<V3F_C4B_T2F_Quad> quads(5);
    EXPECT_DEATH(atlas->insertQuad(quads.data(), 4), "");
    EXPECT_DEATH(atlas->insertQuads(quads.data(), 3, 3), "");
    EXPECT_DEATH(atlas->increaseTotalQuadsWith(3), "");
    EXPECT_DEATH(atlas->fillWithEmptyQuadsFromIndex(1, 5), "");
    EXPECT_DEATH(atlas->moveQuadsFromIndex(2, 2, 0), "");
}

TEST(TextureAtlasTest, HoldsAsManyQuadsAsIndicesReach) {
    const auto atlas = newAtlas("ABC", 3);
    // Each quad has 4 vertices, so 16384 quads use 65536 of them, just what 16-bit indices can
    // name.
    ASSERT_TRUE(atlas->resizeCapacity(16384));
    // Six indices for each quad; those of the last quad start from vertex 4 * 16383 = 65532.
    const unsigned short* last = atlas->getIndices() + 16383 * 6;
    EXPECT_THAT(std::vector<int>(last, last + 6),
                testing::ElementsAre(65532, 65533, 65534, 65535, 65534, 65533));

    // One quad more would need vertex 65536. The refusal leaves the quads as they were.
    EXPECT_FALSE(atlas->resizeCapacity(16385));
    EXPECT_EQ(letters(*atlas), "ABC");
}

} // namespace
