#pragma once

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourTileCache.h>

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace engine {

/// What a file of navigation data holds: a header, then for each tile a tile header and the tile's layer,
/// packed. Numbers are little-endian.
struct TileCacheSet {
    static constexpr std::uint32_t MAGIC = 0x54534554;
    static constexpr std::int32_t VERSION = 1;

    struct Header {
        std::uint32_t magic;
        std::int32_t version;
        std::int32_t tileCount;
        dtNavMeshParams meshParams;
        dtTileCacheParams cacheParams;
    };

    /// A 0 in either field ends the tiles.
    struct TileHeader {
        std::uint32_t reference;
        std::int32_t dataSize;
    };

    /// Nothing for a file that is cut short or whose parameters Detour could not work with. A damaged tile is
    /// left out.
    static std::optional<TileCacheSet> parse(std::span<const unsigned char> file);

    Header header;
    /// They point into the file.
    std::vector<std::span<const unsigned char>> tiles;
};

} // namespace engine
