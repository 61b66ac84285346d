#pragma once

#include "engine/math/Vec3.h"

#include <recastnavigation/DetourTileCache.h>

#include <optional>
#include <span>
#include <vector>

namespace engine {

/// Detour's tile cache, given no more changes of obstacles than it carries out. It works them off in rounds,
/// one tile in an update, and silently forgets the tiles of a round that it has no room to list.
class TileCache : public dtTileCache {
public:
    /// Both can be refused, to be tried again after an update.
    std::optional<dtObstacleRef> tryToAdd(const Vec3& position, float radius, float height);
    bool tryToRemove(dtObstacleRef reference);
    /// Now, or as soon as a round has room.
    void remove(dtObstacleRef reference);

    void advance(float dt, dtNavMesh& mesh);

private:
    /// Whether the next round rebuilds these tiles.
    bool admit(std::span<const dtCompressedTileRef> tiles);

    bool _idle = true;
    std::vector<dtCompressedTileRef> _tilesOfNextRound;
    std::vector<dtObstacleRef> _waitingRemovals;
};

} // namespace engine
