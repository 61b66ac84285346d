/*
 * Limits how many tiles the obstacle changes between two updates may touch. Adding and removing
 * both ask admit, which refuses while the cache is still busy and otherwise books the tiles in
 * _tilesOfNextRound. advance runs the update, empties the bookings and then retries the removals
 * that remove had to put off.
 */
#include "engine/navmesh/TileCache.h"

#include "engine/navmesh/DetourPoint.h"

#include <algorithm>

namespace engine {

std::optional<dtObstacleRef> TileCache::tryToAdd(const Vec3& position, float radius, float height) {
    const Vec3 min = position - Vec3(radius, 0, radius);
    const Vec3 max = position + Vec3(radius, height, radius);
    dtCompressedTileRef tiles[DT_MAX_TOUCHED_TILES];
    int count = 0;
    queryTiles(floats(min), floats(max), tiles, &count, DT_MAX_TOUCHED_TILES);

    // Records are freed only when a tile is rebuilt: a cylinder that moves about beside the mesh would use
    // them all up, for good.
    dtObstacleRef reference = 0;
    if (count == 0 || !admit({tiles, tiles + count}) ||
        dtStatusFailed(addObstacle(floats(position), radius, height, &reference)))
        return std::nullopt;
    return reference;
}

bool TileCache::tryToRemove(dtObstacleRef reference) {
    const dtTileCacheObstacle* obstacle = getObstacleByRef(reference);
    // An obstacle that is already gone counts as removed, which also ends its retries.
    return !obstacle ||
           (admit({obstacle->touched, obstacle->ntouched}) && dtStatusSucceed(removeObstacle(reference)));
}

void TileCache::remove(dtObstacleRef reference) {
    if (!tryToRemove(reference))
        _waitingRemovals.push_back(reference);
}

bool TileCache::admit(std::span<const dtCompressedTileRef> tiles) {
    constexpr std::size_t MAX_TILES_PER_ROUND = 64;
    // Tiles already booked are counted again here: with 60 booked, a change that touches 5 is
    // refused even if it shares them all.
    if (!_idle || _tilesOfNextRound.size() + tiles.size() > MAX_TILES_PER_ROUND)
        return false;
    for (const dtCompressedTileRef tile : tiles)
        if (std::ranges::find(_tilesOfNextRound, tile) == _tilesOfNextRound.end())
            _tilesOfNextRound.push_back(tile);
    return true;
}

void TileCache::advance(float dt, dtNavMesh& mesh) {
    update(dt, &mesh, &_idle);
    // Must come before the retries, which book tiles for the new round.
    _tilesOfNextRound.clear();
    std::erase_if(_waitingRemovals, [this](dtObstacleRef reference) { return tryToRemove(reference); });
}

} // namespace engine
