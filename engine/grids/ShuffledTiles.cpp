/*
 * Effects built on a random permutation of the tile numbers, _tileOrder, drawn when the action
 * starts. ShuffleTiles reads it as the destination of each tile, TurnOffTiles as the sequence in
 * which tiles go off.
 */
#include "engine/grids/ShuffledTiles.h"

#include <cmath>
#include <cstdlib>
#include <numeric>

namespace engine {

bool RandomOrderTiles::initWithDuration(float duration, const Size& gridSize, unsigned int seed) {
    _seed = seed;
    return GridAction::initWithDuration(duration, gridSize);
}

void RandomOrderTiles::startWithTarget(Node* target) {
    GridAction::startWithTarget(target);
    if (_seed != NO_SEED)
        std::srand(_seed);
    _tileOrder.resize(countTiles());
    std::iota(_tileOrder.begin(), _tileOrder.end(), 0);
    shuffle(_tileOrder.data(), _tileOrder.size());
}

// Swaps the last of the remaining entries with a random one of them, possibly itself, then
// shortens the range by one. A count of 0 does nothing.
void RandomOrderTiles::shuffle(unsigned int* array, unsigned int count) {
    for (; count > 0; --count)
        std::swap(array[count - 1], array[std::rand() % count]);
}

void ShuffleTiles::startWithTarget(Node* target) {
    // The order must be drawn first, because getDelta reads it.
    RandomOrderTiles::startWithTarget(target);
    _tiles.clear();
    forEachTile([this](const Vec2& position) { _tiles.push_back({position, position, getDelta(position)}); });
}

Size ShuffleTiles::getDelta(const Size& position) const {
    return Size(positionOfTile(_tileOrder.at(numberOfTile(position)))) - position;
}

void ShuffleTiles::placeTile(const Vec2& position, Tile* tile) {
    const Vec2 step = getStep();
    // Cut toward zero to whole points: an offset of (0.5, -0.25) with steps of 30 gives (15, -7).
    displaceTile(position, {std::trunc(tile->offset.x * step.x), std::trunc(tile->offset.y * step.y), 0});
}

void ShuffleTiles::update(float t) {
    for (Tile& tile : _tiles) {
        tile.offset = tile.delta * t;
        placeTile(tile.startPosition, &tile);
    }
}

void TurnOffTiles::update(float t) {
    // With 10 tiles and t = 0.37, 3.7 is cut to 3: ranks 0 to 2 are off and the rest on. Setting
    // every tile each time also lets t run backwards.
    const float turnedOff = std::trunc(t * _tileOrder.size());
    for (std::size_t rank = 0; rank < _tileOrder.size(); ++rank) {
        const Vec2 position = positionOfTile(_tileOrder[rank]);
        if (rank < turnedOff)
            turnOffTile(position);
        else
            turnOnTile(position);
    }
}

} // namespace engine
