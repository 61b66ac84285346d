/*
 * Builds tile files for flat test floors and runs a scene on them. Terrain asks hasFloor about
 * places and turns the answers into cells, links, compressed layers and at last the bytes of a
 * file. NavStage writes these to a temporary folder, loads them as a mesh, hands it to its scene
 * and offers helpers to add nodes, run frames and ask about paths. Since run() clears the pool
 * first, whatever it is to work on must be in the scene by then.
 */
#pragma once

#include "engine/base/AutoreleasePool.h"
#include "engine/base/Held.h"
#include "engine/navmesh/NavMesh.h"
#include "engine/navmesh/NavMeshAgent.h"
#include "engine/navmesh/NavMeshObstacle.h"
#include "engine/navmesh/TileCacheSet.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/Vec3Matchers.h"

namespace engine {

/// Makes the file of a flat floor at height 5. As it stands it is 24 by 24, with a gap from x = 16 to 18.
struct Terrain {
    static constexpr float FLOOR = 5;
    static constexpr float CELL = 0.25f;
    /// Leads over the gap.
    static constexpr const char* CONNECTION = "c 15 5 12  19 5 12 0.6 1 5 1\n";

    // Tests set these fields by name, and C++ wants such names in the order of declaration, so the
    // order matters.
    int tilesAcross = 3;
    // Along one side of a tile: 32 * 0.25 = 8 units, and three tiles make 24. The layer's header
    // keeps the number in a byte, so it may not exceed 255.
    int cells = 32;
    int maxObstacles = 128;
    std::function<bool(float x, float z)> hasFloor = [](float x, float) { return x < 16 || x > 18; };

    TileCacheSet::Header header() const {
        const int tiles = tilesAcross * tilesAcross;
        return {TileCacheSet::MAGIC,
                TileCacheSet::VERSION,
                tiles,
                {{0, FLOOR, 0}, cells * CELL, cells * CELL, tiles, 1024},
                {{0, FLOOR, 0}, CELL, 0.2f, cells, cells, 2, 0.6f, 0.9f, 1.3f, tiles, maxObstacles}};
    }

    std::string layer(int tileX, int tileZ) const {
        const float extent = cells * CELL;
        const auto size = static_cast<unsigned char>(cells);
        const auto last = static_cast<unsigned char>(cells - 1);
        dtTileCacheLayerHeader layer{DT_TILECACHE_MAGIC,
                                     DT_TILECACHE_VERSION,
                                     tileX,
                                     tileZ,
                                     0,
                                     {tileX * extent, FLOOR, tileZ * extent},
                                     {(tileX + 1) * extent, FLOOR + 1, (tileZ + 1) * extent},
                                     0,
                                     0,
                                     size,
                                     size,
                                     0,
                                     last,
                                     0,
                                     last};
        // All zero to begin with, which is what a cell without floor keeps: no area and no links.
        std::vector<unsigned char> heights(cells * cells), areas(heights), links(heights);
        for (int i = 0; i < cells * cells; ++i) {
            // From a place in the layer to one in the whole terrain: with 32 cells, i = 33 in tile
            // (1, 0) gives x = 32 + 1 and z = 0 + 1.
            const int x = tileX * cells + i % cells;
            const int z = tileZ * cells + i / cells;
            if (isFloorCell(x, z)) {
                areas[i] = DT_TILECACHE_WALKABLE_AREA;
                links[i] = linksOf(x, z);
            }
        }
        FastLZCompressor compressor;
        unsigned char* data = nullptr;
        int dataSize = 0;
        dtBuildTileCacheLayer(&compressor, &layer, heights.data(), areas.data(), links.data(), &data,
                              &dataSize);
        // Detour allocated the data, so it is copied out and then given back through dtFree().
        const std::string bytes(data, data + dataSize);
        dtFree(data);
        return bytes;
    }

    std::string file() const { return file(header()); }
    std::string file(const TileCacheSet::Header& header) const {
        std::string bytes = bytesOf(header);
        for (int i = 0; i < tilesAcross * tilesAcross; ++i)
            bytes += tile(layer(i % tilesAcross, i / tilesAcross));
        return bytes;
    }

    static std::string tile(const std::string& layer) {
        return bytesOf(TileCacheSet::TileHeader{1, static_cast<int>(layer.size())}) + layer;
    }
    template <class Record>
    static std::string bytesOf(const Record& record) {
        // Copies the record as it lies in memory, so the file suits a reader with the same layout.
        return {reinterpret_cast<const char*>(&record), sizeof record};
    }

    bool isFloorCell(int x, int z) const {
        // The range comes first, so hasFloor is asked only about places on the terrain. It is
        // asked at the cell's middle: cell 63 at 15.875 is floor, cell 64 at 16.125 is gap.
        return std::min(x, z) >= 0 && std::max(x, z) < tilesAcross * cells &&
               hasFloor((x + 0.5f) * CELL, (z + 0.5f) * CELL);
    }

    /// A bit for each neighbour: among the low four within the tile, among the high four across its edge.
    unsigned char linksOf(int x, int z) const {
        // The order is that of Detour's directions and decides the bits. For cell (31, 0) with 32
        // cells to the tile, (30, 0) and (31, 1) set bits 0 and 1, (32, 0) across the edge sets
        // bit 6, and (31, -1) is no floor: 1 + 2 + 64 = 67.
        constexpr int STEPS[][2] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};
        unsigned char links = 0;
        for (int side = 0; side < 4; ++side) {
            const int nextX = x + STEPS[side][0];
            const int nextZ = z + STEPS[side][1];
            // Division rounds towards zero, so -1 passes for the same tile, but isFloorCell()
            // turns such a cell down.
            const bool sameTile = nextX / cells == x / cells && nextZ / cells == z / cells;
            if (isFloorCell(nextX, nextZ))
                links |= 1 << (sameTile ? side : side + 4);
        }
        return links;
    }
};

/// A running scene with a mesh. Running it clears the pool, as a frame does.
struct NavStage {
    static constexpr float FRAME = 1 / 30.0f;

    NavStage() {
        use(Terrain());
        scene->onEnter();
    }
    ~NavStage() {
        scene->onExit();
        clearPool();
    }

    static void clearPool() { PoolManager::getInstance()->getCurrentPool()->clear(); }

    NavMesh* load(const std::string& file, const std::string& geometry = Terrain::CONNECTION) const {
        return NavMesh::create(folder.write("tiles.bin", file), folder.write("geometry.txt", geometry));
    }
    void use(const Terrain& terrain, const std::string& geometry = Terrain::CONNECTION) {
        scene->setNavMesh(mesh = load(terrain.file(), geometry));
    }

    template <class T>
    T* add(T* component, const Vec3& position, Node* parent = nullptr) {
        Node* node = Node::create();
        // Place and component come before addChild(), so that the node is complete when it enters
        // the running scene.
        node->setPosition3D(position);
        node->addComponent(component);
        (parent ? parent : scene.get())->addChild(node);
        return component;
    }
    NavMeshAgent* addAgent(float x, float z) { return add(NavMeshAgent::create({}), {x, Terrain::FLOOR, z}); }
    NavMeshObstacle* addObstacle(float x, float z, float radius) {
        return add(NavMeshObstacle::create(radius, 2), {x, Terrain::FLOOR, z});
    }
    static Vec3 placeOf(const Component* component) { return component->getOwner()->getPosition3D(); }

    std::vector<Vec3> path(const Vec3& start, const Vec3& end) const {
        std::vector<Vec3> points;
        mesh->findPath(start, end, points);
        return points;
    }
    bool isWalkable(float x, float z) const {
        const Vec3 point(x, Terrain::FLOOR, z);
        const std::vector<Vec3> points = path(point, point);
        // The search may begin on floor nearby, so a place in a hole can still yield a path; it
        // counts only if it begins at the place itself.
        return !points.empty() && points.front().distance(point) < 0.01f;
    }

    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            clearPool();
            scene->stepPhysicsAndNavigation(FRAME);
        }
    }

    TemporaryFolder folder;
    Held<Scene> scene{Scene::create()};
    // A plain pointer that does not keep the mesh alive.
    NavMesh* mesh = nullptr;
};

// Bases are set up from left to right and taken down in reverse, so the director is there before
// the stage and outlasts it.
struct NavTest : testing::Test, private HeadlessDirector, NavStage {};

} // namespace engine
