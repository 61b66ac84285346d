#include "engine/navmesh/TileCacheSet.h"

#include "engine/navmesh/FastLZCompressor.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace engine {

namespace {

static_assert(sizeof(TileCacheSet::Header) == 92 && std::endian::native == std::endian::little);

/// Reads a record from the front of the bytes, and moves them on.
template <class Record>
bool take(std::span<const unsigned char>& bytes, Record& record) {
    if (bytes.size() < sizeof record)
        return false;
    std::memcpy(&record, bytes.data(), sizeof record);
    bytes = bytes.subspan(sizeof record);
    return true;
}

bool areFinite(std::span<const float> numbers) {
    return std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); });
}

bool hasFiniteNumbers(const dtNavMeshParams& mesh, const dtTileCacheParams& cache) {
    const float lengths[] = {mesh.tileWidth,
                             mesh.tileHeight,
                             cache.cs,
                             cache.ch,
                             cache.walkableHeight,
                             cache.walkableRadius,
                             cache.walkableClimb,
                             cache.maxSimplificationError};
    return areFinite(mesh.orig) && areFinite(cache.orig) && areFinite(lengths);
}

/// A search visits every place for a tile within its reach, so tiles that are tiny beside it never let it
/// end. The crowd's reach follows from the walkable radius.
bool isSoundExtent(float extent, int cells, const dtTileCacheParams& cache) {
    constexpr float MIN_EXTENT = 0.01f;
    constexpr float MAX_MISMATCH = 2;
    constexpr float MAX_TILES_PER_RADIUS = 16;
    const float expected = cells * cache.cs;
    return extent >= MIN_EXTENT && extent <= expected * MAX_MISMATCH && expected <= extent * MAX_MISMATCH &&
           cache.walkableRadius <= extent * MAX_TILES_PER_RADIUS;
}

bool hasSoundGrid(const dtNavMeshParams& mesh, const dtTileCacheParams& cache) {
    constexpr float MIN_CELL_SIZE = 0.001f;
    return cache.cs >= MIN_CELL_SIZE && cache.ch > 0 && isSoundExtent(mesh.tileWidth, cache.width, cache) &&
           isSoundExtent(mesh.tileHeight, cache.height, cache);
}

/// Detour allocates by these counts before it asks whether its references can number that many.
bool hasSoundLimits(const dtNavMeshParams& mesh, const dtTileCacheParams& cache) {
    constexpr int INDEX_BITS = 22; // of a reference, for tile and polygon together
    constexpr int MAX_OBSTACLES = 1 << 16;
    if (std::min({mesh.maxTiles, mesh.maxPolys, cache.maxTiles, cache.maxObstacles}) < 0)
        return false;
    const auto bitsFor = [](unsigned int count) { return std::countr_zero(std::bit_ceil(count)); };
    return bitsFor(mesh.maxTiles) + bitsFor(mesh.maxPolys) <= INDEX_BITS &&
           bitsFor(cache.maxTiles) <= INDEX_BITS && cache.maxObstacles <= MAX_OBSTACLES;
}

bool isSound(const TileCacheSet::Header& header) {
    return header.magic == TileCacheSet::MAGIC && header.version == TileCacheSet::VERSION &&
           header.tileCount >= 0 && hasFiniteNumbers(header.meshParams, header.cacheParams) &&
           hasSoundGrid(header.meshParams, header.cacheParams) &&
           hasSoundLimits(header.meshParams, header.cacheParams);
}

/// Each cell has a bit for each neighbour that it leads to, and Detour follows them without looking. One that
/// leads out of the grid, or has no way back, tangles the contours until Detour crashes or hangs on them.
bool areLinksMutual(std::span<const unsigned char> links, int width, int height) {
    enum Side { MINUS_X = 1, PLUS_Z = 2, PLUS_X = 4, MINUS_Z = 8 };
    const auto leads = [&](int x, int z, Side side) {
        return x >= 0 && z >= 0 && x < width && z < height && (links[z * width + x] & side);
    };
    for (int z = 0; z <= height; ++z)
        for (int x = 0; x <= width; ++x)
            if (leads(x, z, MINUS_X) != leads(x - 1, z, PLUS_X) ||
                leads(x, z, MINUS_Z) != leads(x, z - 1, PLUS_Z))
                return false;
    return true;
}

bool isSoundLayer(std::span<const unsigned char> tile) {
    constexpr int GRIDS = 3;     // heights, areas, links
    constexpr int MIN_CELLS = 2; // Detour divides by zero on the contour of a single one
    dtTileCacheLayerHeader layer;
    if (!take(tile, layer) || !areFinite(layer.bmin) || !areFinite(layer.bmax))
        return false;

    const int cells = layer.width * layer.height;
    std::vector<unsigned char> grids(cells * GRIDS);
    int size = 0;
    FastLZCompressor().decompress(tile.data(), tile.size(), grids.data(), grids.size(), &size);
    return cells >= MIN_CELLS && size == cells * GRIDS &&
           areLinksMutual(std::span(grids).last(cells), layer.width, layer.height);
}

} // namespace

std::optional<TileCacheSet> TileCacheSet::parse(std::span<const unsigned char> file) {
    TileCacheSet set{};
    if (!take(file, set.header) || !isSound(set.header))
        return std::nullopt;

    for (int i = 0; i < set.header.tileCount; ++i) {
        TileHeader tile;
        if (!take(file, tile))
            return std::nullopt;
        if (tile.reference == 0 || tile.dataSize == 0)
            break;
        if (tile.dataSize < 0 || static_cast<std::size_t>(tile.dataSize) > file.size())
            return std::nullopt;
        if (isSoundLayer(file.first(tile.dataSize)))
            set.tiles.push_back(file.first(tile.dataSize));
        file = file.subspan(tile.dataSize);
    }
    return set;
}

} // namespace engine
