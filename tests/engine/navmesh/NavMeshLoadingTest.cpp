/*
 * Feeds whole, altered, cut and damaged tile files to the loader and checks which are refused and
 * what can be walked on afterwards. The files are built in memory from a small terrain, then
 * written and loaded through the fixture. Most of the work goes through exercise(), which uses a
 * loaded mesh with an agent, an obstacle and a path search, so that damage which loading lets
 * through would show up in use.
 */
#include "tests/engine/navmesh/Terrain.h"

#include <cmath>
#include <random>

using namespace engine;

namespace {

struct NavMeshLoadingTest : NavTest {
    /// Puts the mesh of the file through its paces. False when the file is refused.
    bool exercise(const std::string& file) {
        // A refused file sets the scene's mesh to null as well, so no round goes on with the mesh
        // of the one before.
        scene->setNavMesh(mesh = load(file));
        if (!mesh)
            return false;
        addAgent(1, 1)->move({7, 5, 7});
        addObstacle(4, 4, 1);
        run(6);
        path({1, 5, 1}, {7, 5, 7});
        scene->removeAllChildren();
        return true;
    }

    // Tiles of 16 cells at 0.25 are 4 units wide, 8 by 8 in all. The gap, x from 2 to 3 beyond z =
    // 5, lies in tile (0, 1) and leaves the others whole.
    Terrain small{
        .tilesAcross = 2, .cells = 16, .hasFloor = [](float x, float z) { return x < 2 || x > 3 || z < 5; }};
};

TEST_F(NavMeshLoadingTest, NeedsBothFiles) {
    const std::string tiles = folder.write("tiles.bin", small.file());
    const std::string geometry = folder.write("geometry.txt", "# no connections\n");
    EXPECT_NE(NavMesh::create(tiles, geometry), nullptr);
    EXPECT_NE(NavMesh::create(tiles, folder.write("empty.txt", "")), nullptr);
    EXPECT_EQ(NavMesh::create(tiles, folder.path("missing")), nullptr);
    EXPECT_EQ(NavMesh::create(folder.path("missing"), geometry), nullptr);
}

TEST_F(NavMeshLoadingTest, JudgesTheHeader) {
    using Header = TileCacheSet::Header;
    const struct {
        const char* what;
        void (*change)(Header&);
        bool loads;
    } cases[] = {
        {"no tiles", [](Header& h) { h.tileCount = 0; }, true},
        {"no obstacles", [](Header& h) { h.cacheParams.maxObstacles = 0; }, true},
        {"walkable radius 0", [](Header& h) { h.cacheParams.walkableRadius = 0; }, true},
        {"room for one tile", [](Header& h) { h.cacheParams.maxTiles = 1; }, true},
        {"room for one polygon", [](Header& h) { h.meshParams.maxPolys = 1; }, true},
        {"magic", [](Header& h) { ++h.magic; }, false},
        {"version", [](Header& h) { h.version = 2; }, false},
        {"more tiles than there are", [](Header& h) { ++h.tileCount; }, false},
        {"tiny tiles", [](Header& h) { h.meshParams.tileWidth = 1e-5f; }, false},
        {"origin", [](Header& h) { h.meshParams.orig[2] = NAN; }, false},
        {"vast walkable radius", [](Header& h) { h.cacheParams.walkableRadius = 1e6f; }, false},
        {"too many tiles to number", [](Header& h) { h.meshParams.maxTiles = INT_MAX; }, false},
        {"negative obstacles", [](Header& h) { h.cacheParams.maxObstacles = -1; }, false},
    };
    // A fresh header for each case keeps the changes apart. Those that load have to get through
    // exercise() too, even without a tile or a slot for the obstacle.
    for (const auto& c : cases) {
        Header header = small.header();
        c.change(header);
        EXPECT_EQ(exercise(small.file(header)), c.loads) << c.what;
    }
}

TEST_F(NavMeshLoadingTest, ABadTileLeavesAHole) {
    const std::string second = small.layer(1, 0);
    std::string reshaped = second;
    // 8 by 32 is 256 cells, just like 16 by 16, so the amount of data still fits. The links,
    // though, were made for rows of 16, and in rows of 8 some of them point past the edge.
    reshaped[offsetof(dtTileCacheLayerHeader, width)] = 8;
    reshaped[offsetof(dtTileCacheLayerHeader, height)] = 32;
    const struct {
        const char* what;
        std::string tile;
        bool readsOn;
    } cases[] = {
        {"shorter than a layer's header", Terrain::tile(second.substr(0, 20)), true},
        {"damaged stream", Terrain::tile(second + '\x05'), true},
        {"links that lead out of the grid", Terrain::tile(reshaped), true},
        {"place that is taken", Terrain::tile(small.layer(0, 0)), true},
        {"reference 0", Terrain::bytesOf(TileCacheSet::TileHeader{0, 9}), false},
        {"size 0", Terrain::tile(""), false},
    };
    // The tile under test takes the place of (1, 0), between good ones. (5, 1) lies in it and has
    // to be a hole; (6, 6) lies in the last tile and tells whether reading went on.
    const std::string front = Terrain::bytesOf(small.header()) + Terrain::tile(small.layer(0, 0));
    const std::string back = Terrain::tile(small.layer(0, 1)) + Terrain::tile(small.layer(1, 1));
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ASSERT_TRUE(mesh = load(front + c.tile + back));
        EXPECT_TRUE(isWalkable(1, 1));
        EXPECT_FALSE(isWalkable(5, 1));
        EXPECT_EQ(isWalkable(6, 6), c.readsOn);
    }
    // A negative size refuses the whole file, whereas size 0 just ends the reading and keeps the
    // tiles so far.
    EXPECT_FALSE(load(front + Terrain::bytesOf(TileCacheSet::TileHeader{1, -60}) + back));
}

TEST_F(NavMeshLoadingTest, WalksTilesOfAnySize) {
    // Sides of 20, 22, 23 and 50 units. Stripes one unit wide break the single tile into many
    // strips of floor; x = 0.5 is the middle of the first.
    for (const int cells : {80, 88, 92, 200}) {
        const Terrain striped{
            .tilesAcross = 1, .cells = cells, .hasFloor = [](float x, float) { return int(x) % 2 == 0; }};
        EXPECT_TRUE(exercise(striped.file())) << cells;
        EXPECT_TRUE(isWalkable(0.5f, 5)) << cells;
    }
}

TEST_F(NavMeshLoadingTest, RefusesAFileCutAtAnyLength) {
    const std::string file = small.file();
    // Unlike a complete tile with bad contents, a file that ends early is refused as a whole, even
    // if just the last byte is gone.
    for (std::size_t length = 0; length < file.size(); ++length)
        EXPECT_FALSE(exercise(file.substr(0, length))) << length;
}

TEST_F(NavMeshLoadingTest, SurvivesDamageToAnyByte) {
    const std::string file = small.file();
    std::mt19937 random(1);
    std::size_t loaded = 0;
    for (std::size_t position = 0; position < file.size(); ++position) {
        std::string damaged = file;
        // The mask lies between 1 and 255 and is never 0, so the byte really changes. The fixed
        // seed repeats the same damage in every run.
        damaged[position] ^= 1 + random() % 255;
        loaded += exercise(damaged);
    }
    EXPECT_GT(loaded, file.size() / 2) << "most damage costs a tile at most";
}

} // namespace
