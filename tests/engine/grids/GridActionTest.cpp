/*
 * Runs grid actions by hand and checks where they put tiles and vertices, without drawing a
 * picture. play() starts an action on the fixture's node and takes it to one moment, given as a
 * fraction of its duration; the action leaves its grid on the node, where the helpers compare
 * tiles with their original places. Starting another action replaces that grid, so moves do not
 * add up from case to case, unless ReuseGrid has marked it to be kept.
 */
#include "engine/grids/AmplitudeActions.h"
#include "engine/grids/FadeOutTiles.h"
#include "engine/grids/Grid3D.h"
#include "engine/grids/Grid3DAction.h"
#include "engine/grids/GridControlActions.h"
#include "engine/grids/NodeGrid.h"
#include "engine/grids/ShakyTiles.h"
#include "engine/grids/ShuffledTiles.h"
#include "engine/grids/SplitTiles.h"
#include "engine/grids/SwingingTiles.h"
#include "engine/grids/TiledGrid3D.h"
#include "tests/support/WindowedDirector.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

using namespace engine;

namespace {

const Size FOUR_BY_THREE(4, 3);

/// Lifts one vertex of a mesh.
struct Lift : Grid3DAction {
    static Lift* create(const Size& gridSize) { return createWithDuration<Lift>(1, gridSize); }
    // Adds to the original vertex and not to the current one, so repeated updates do not pile up.
    void update(float t) override { setVertex({1, 1}, getOriginalVertex({1, 1}) + Vec3(0, 0, 10 * t)); }
};

class GridActionTest : public testing::Test {
protected:
    void play(Action* action, float t) {
        // The start puts the grid on the node, so it has to come before the update.
        action->startWithTarget(node);
        action->update(t);
    }
    // Null while the node has no grid or has a mesh, so a tile action must have been played before
    // the helpers below are used.
    TiledGrid3D* tiles() const { return dynamic_cast<TiledGrid3D*>(node->getGrid()); }
    Vec3 shiftOf(const Vec2& position) const {
        return tiles()->getTile(position).bottomLeft - tiles()->getOriginalTile(position).bottomLeft;
    }
    Vec3 sizeOf(const Vec2& position) const {
        return tiles()->getTile(position).topRight - tiles()->getTile(position).bottomLeft;
    }
    /// Where the lower left corners of the tiles are, in the order of their numbers.
    std::vector<std::array<float, 3>> corners() const {
        std::vector<std::array<float, 3>> all;
        // Column by column: in a grid of four by three, tile (1, 0) is at index 3.
        for (float x = 0; x < tiles()->getGridSize().width; ++x) {
            for (float y = 0; y < tiles()->getGridSize().height; ++y) {
                const Vec3 corner = tiles()->getTile({x, y}).bottomLeft;
                all.push_back({corner.x, corner.y, corner.z});
            }
        }
        return all;
    }

    // Declared before node, so the director is there when the node is created.
    WindowedDirector director{200, 120};
    NodeGrid* node = NodeGrid::create({100, 50, 400, 300}); // four by three tiles are 100 points each
};
using GridActionDeathTest = GridActionTest;

TEST_F(GridActionTest, WithoutARectAGridCoversItsWholeTexture) {
    const Grid3D* grid = Grid3D::create({16, 4});
    // The window of 200 by 120 gets a texture with the next powers of two, 256 by 128. The steps
    // are then 256 / 16 = 16 and 128 / 4 = 32.
    EXPECT_TRUE(grid->getGridRect().equals({0, 0, 256, 128}));
    EXPECT_EQ(grid->getStep(), Vec2(16, 32));
    EXPECT_EQ(grid->getVertex({16, 4}), Vec3(256, 128, 0));
}

TEST_F(GridActionTest, ImpossibleSizesGiveNoGridAndActionsThatDoNothing) {
    // A mesh of 255 by 255 has 256 * 256 = 65536 vertices, and 128 by 128 tiles with 4 corners
    // each have as many, which is just what 16 bits can number. One more column is too much for
    // either.
    EXPECT_NE(Grid3D::create({255, 255}), nullptr);
    EXPECT_NE(TiledGrid3D::create({128, 128}), nullptr);
    EXPECT_EQ(Grid3D::create({256, 255}), nullptr);
    for (const Size& size : {Size(0, 1), Size(2, -1), Size(1.5f, 2), Size(129, 128), Size(1e30f, NAN)}) {
        for (Action* action : std::initializer_list<Action*>{
                 ShakyTiles3D::create(1, size, 4, true), ShuffleTiles::create(1, size, 1),
                 TurnOffTiles::create(1, size), FadeOutTRTiles::create(1, size), SplitRows::create(1, 0),
                 Lift::create({0, 0}), StopGrid::create(), ReuseGrid::create(1)}) {
            // Starting and updating must both cope with a node that has no grid.
            play(action, 0.5f);
            EXPECT_EQ(node->getGrid(), nullptr);
        }
    }
}

TEST_F(GridActionTest, EachActionBringsItsOwnGridUnlessOneIsMarkedForReuse) {
    play(Lift::create({2, 2}), 1);
    auto* first = dynamic_cast<Grid3D*>(node->getGrid());
    play(ReuseGrid::create(1)->clone(), 1);
    play(Lift::create({2, 2}), 0.5f);
    ASSERT_EQ(node->getGrid(), first);
    // The first lift left the vertex at z 10. Reuse makes that the original, and the second lift
    // adds 10 * 0.5, so z is 15.
    EXPECT_EQ(first->getVertex({1, 1}), Vec3(300, 200, 15));

    // The single reuse is used up, so this start brings a new grid and switches the old one off.
    play(Lift::create({2, 2}), 0);
    EXPECT_NE(node->getGrid(), first);
    EXPECT_FALSE(first->isActive());
    EXPECT_TRUE(node->getGrid()->isActive());
    play(StopGrid::create(), 1);
    EXPECT_FALSE(node->getGrid()->isActive());
}

// Each death statement runs in a child process, so the grid and its mark for reuse are unchanged
// for the next one. The text is matched against the message the program dies with.
TEST_F(GridActionDeathTest, MisuseStopsTheProgram) {
    EXPECT_DEATH(SplitRows::create(1, 2)->startWithTarget(Node::create()), "node");
    play(TurnOffTiles::create(1, FOUR_BY_THREE), 0);
    EXPECT_DEATH(tiles()->getTile({1.5f, 0}), "isWhole");
    EXPECT_DEATH(tiles()->getTile({0, 3}), "height");
    play(ReuseGrid::create(1), 1);
    // A marked grid can only be taken over by an action of the same size and kind: here first the
    // size is wrong, then a mesh action meets tiles.
    EXPECT_DEATH(play(TurnOffTiles::create(1, {5, 3}), 0), "canDeform");
    EXPECT_DEATH(play(Lift::create(FOUR_BY_THREE), 0), "canDeform");
}

TEST_F(GridActionTest, ClonesMoveTilesByTheirFormulas) {
    // Rows and columns move by the window's size times t, 200 * 0.5 = 100 or 120 * 1 = 120, and
    // reversed at 0.75 by 120 * 0.25 = 30. For jumping tiles, even means the sum of both
    // coordinates; one jump is at its height after a quarter of the time, two after an eighth.
    const struct {
        const char* name;
        Action* action;
        float t;
        Vec2 tile;
        Vec3 shift;
    } cases[] = {
        {"even rows go left", SplitRows::create(1, 3), 0.5f, {0, 2}, {-100, 0, 0}},
        {"odd rows go right", SplitRows::create(1, 3), 0.5f, {0, 1}, {100, 0, 0}},
        {"even columns go down", SplitCols::create(1, 3), 1, {0, 0}, {0, -120, 0}},
        {"reversed", SplitCols::create(1, 3)->reverse(), 0.75f, {1, 0}, {0, 30, 0}},
        {"even tiles jump", JumpTiles3D::create(1, FOUR_BY_THREE, 1, 30), 0.25f, {1, 1}, {0, 0, 30}},
        {"odd tiles sink", JumpTiles3D::create(1, FOUR_BY_THREE, 2, 30), 0.125f, {2, 1}, {0, 0, -30}},
        {"waves", WavesTiles3D::create(1, FOUR_BY_THREE, 2, 10), 0.25f, {0, 0}, {0, 0, -10 * std::sin(1.5f)}},
        {"no range", ShakyTiles3D::create(1, FOUR_BY_THREE, 0, true), 0.5f, {1, 1}, {}},
    };
    for (const auto& [name, action, t, tile, shift] : cases) {
        // Plays a clone, so a parameter lost in cloning shows as a wrong shift.
        play(action->clone(), t);
        EXPECT_LT((shiftOf(tile) - shift).length(), 0.001f) << name;
    }
}

TEST_F(GridActionTest, FadingTilesShrinkAboutTheirMiddle) {
    const Vec2 whole(100, 100);
    // The powers give the share of a side that is left. For the first action at half time the
    // limit is 4 * 0.5 + 3 * 0.5 = 3.5: tile (2, 1) has the sum 3 and keeps (3 / 3.5)^6 = 0.39657
    // of its 100 points, while tile (2, 2) with the sum 4 is beyond the limit and whole.
    const struct {
        Action* action;
        float t;
        Vec2 tile;
        Vec2 size;
    } cases[] = {
        {FadeOutTRTiles::create(1, FOUR_BY_THREE), 0, {0, 0}, whole},
        {FadeOutTRTiles::create(1, FOUR_BY_THREE), 0.5f, {0, 0}, {}},
        {FadeOutTRTiles::create(1, FOUR_BY_THREE), 0.5f, {2, 1}, {39.657f, 39.657f}}, // (3 / 3.5)^6
        {FadeOutTRTiles::create(1, FOUR_BY_THREE), 0.5f, {2, 2}, whole},
        {FadeOutBLTiles::create(1, FOUR_BY_THREE), 0.5f, {2, 2}, {44.880f, 44.880f}}, // (3.5 / 4)^6
        {FadeOutBLTiles::create(1, FOUR_BY_THREE), 1, {0, 0}, whole},
        {FadeOutBLTiles::create(1, FOUR_BY_THREE), 1, {1, 0}, {}},
        {FadeOutUpTiles::create(1, FOUR_BY_THREE), 0.5f, {3, 1}, {100, 8.779f}},    // (1 / 1.5)^6
        {FadeOutDownTiles::create(1, FOUR_BY_THREE), 0.5f, {3, 2}, {100, 17.798f}}, // (1.5 / 2)^6
        {FadeOutDownTiles::create(1, FOUR_BY_THREE), 1, {0, 0}, {}},
    };
    for (const auto& [action, t, tile, size] : cases) {
        SCOPED_TRACE(testing::Message() << "tile " << tile.x << ", " << tile.y << " at " << t);
        play(action->clone(), t);
        EXPECT_NEAR(sizeOf(tile).x, size.x, 0.01);
        EXPECT_NEAR(sizeOf(tile).y, size.y, 0.01);
        if (!size.isZero()) {
            // The middle stays when twice the shift and the size add up to 100. A side of 39.657
            // goes with a shift of 30.1715, and 60.343 + 39.657 = 100. Tiles that are gone have no
            // middle to compare.
            EXPECT_LT((shiftOf(tile) * 2 + sizeOf(tile) - Vec3(100, 100, 0)).length(), 0.01f);
        }
    }
}

TEST_F(GridActionTest, ShakyTilesMoveInEveryUpdateAndShatteredOnesOnce) {
    std::srand(1);
    Action* shaky = ShakyTiles3D::create(1, FOUR_BY_THREE, 2, true);
    shaky->startWithTarget(node);
    std::set<float> shifts[3];
    for (int i = 0; i < 100; ++i) {
        shaky->update(0.5f);
        const Vec3 shift = shiftOf({1, 2});
        shifts[0].insert(shift.x);
        shifts[1].insert(shift.y);
        shifts[2].insert(shift.z);
    }
    // A range of 2 gives whole shifts from -2 to 1; 2 itself never comes up. A hundred updates are
    // enough to meet all four on each axis.
    for (const std::set<float>& seen : shifts)
        EXPECT_EQ(seen, std::set<float>({-2, -1, 0, 1}));

    Action* shattered = ShatteredTiles3D::create(1, FOUR_BY_THREE, 20, false)->clone();
    shattered->startWithTarget(node);
    const auto intact = corners();
    // The first update scatters the tiles, and the later one must leave them where they are.
    shattered->update(0);
    const auto fallen = corners();
    shattered->update(1);
    EXPECT_NE(fallen, intact);
    EXPECT_EQ(corners(), fallen);
    // The last argument of create() was false, which keeps the tiles from moving in depth.
    for (const auto& [x, y, z] : fallen)
        EXPECT_EQ(z, 0);
}

TEST_F(GridActionTest, ShuffledTilesEndInEachOthersPlaces) {
    Action* shuffle = ShuffleTiles::create(1, FOUR_BY_THREE, 7);
    play(shuffle, 0);
    const auto places = corners();
    shuffle->update(1);
    const auto shuffled = corners();
    EXPECT_NE(shuffled, places);
    // Exact equality is wanted: at the end every tile sits on a place that another or the same
    // tile had at the start.
    EXPECT_TRUE(std::ranges::is_permutation(shuffled, places));

    play(shuffle->clone(), 1);
    EXPECT_EQ(corners(), shuffled) << "the seed settles the order";
    Action* unseeded = ShuffleTiles::create(1, FOUR_BY_THREE, ShuffleTiles::NO_SEED);
    // Without a seed the action goes on with the current state of std::rand(), so seeding it with
    // 7 beforehand must give the same order as the seed 7.
    std::srand(7);
    play(unseeded, 1);
    EXPECT_EQ(corners(), shuffled);
}

TEST_F(GridActionTest, TilesTurnOffInStepWithTheTime) {
    Action* turnOff = TurnOffTiles::create(1, FOUR_BY_THREE);
    turnOff->startWithTarget(node);
    // The count is cut to a whole number: 12 * 0.55 = 6.6 gives 6. The times also run backwards,
    // so tiles have to be turned on again, and a time below 0 turns none off.
    for (const auto& [t, off] : {std::pair{0.55f, 6}, {1, 12}, {0.25f, 3}, {-0.1f, 0}}) {
        turnOff->update(t);
        // A tile that is off has its corners at zero. No tile lies there otherwise, since the grid
        // starts at (100, 50).
        EXPECT_EQ(std::ranges::count(corners(), std::array<float, 3>{}), off) << t;
    }
}

TEST_F(GridActionTest, WrappersChangeTheAmplitude) {
    // Alone it lifts tile (0, 0) by 100 at a quarter of the time, and lowers it as far at three quarters.
    const auto jump = [] { return JumpTiles3D::create(1, FOUR_BY_THREE, 1, 100); };
    AccelDeccelAmplitude* squared = AccelDeccelAmplitude::create(jump(), 3);
    squared->setRate(2);
    // The factor is t when rising, 1 - t when falling, and for both it climbs to 1 at half time
    // and sinks again. At a quarter that last one is 0.5, so 50 at rate 1 and 100 * 0.5^2 = 25 at
    // rate 2. Reversed, the jump runs backwards while the amplitude still rises, hence -25 and
    // then 75.
    const struct {
        const char* name;
        Action* action;
        float atQuarter;
        float atThreeQuarters;
    } cases[] = {
        {"rising", AccelAmplitude::create(jump(), 1), 25, -75},
        {"falling", DeccelAmplitude::create(jump(), 1), 75, -25},
        {"both, squared", squared, 25, -25},
        {"a clone has rate 1", squared->clone(), 50, -50},
        {"reversed", AccelAmplitude::create(jump(), 1)->reverse(), -25, 75},
    };
    for (const auto& [name, action, atQuarter, atThreeQuarters] : cases) {
        play(action, 0.25f);
        EXPECT_NEAR(shiftOf({0, 0}).z, atQuarter, 0.01) << name;
        // The same action goes on, so it must scale the full amplitude again and not what the
        // first update left of it.
        action->update(0.75f);
        EXPECT_NEAR(shiftOf({0, 0}).z, atThreeQuarters, 0.01) << name;
    }
}

} // namespace
