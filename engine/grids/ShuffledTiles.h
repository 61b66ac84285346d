#pragma once

#include "engine/grids/TiledGrid3DAction.h"

#include <vector>

namespace engine {

/// An effect that draws a random order of the tiles at each start, after seeding the C library's generator.
class RandomOrderTiles : public TiledGrid3DAction {
public:
    /// Given as the seed, it leaves the generator as it is.
    static constexpr unsigned int NO_SEED = 0xFFFFFFFF;

    bool initWithDuration(float duration, const Size& gridSize, unsigned int seed);
    void startWithTarget(Node* target) override;

    static void shuffle(unsigned int* array, unsigned int count);

protected:
    unsigned int _seed = 0;
    std::vector<unsigned int> _tileOrder;
};

/// The way of one tile of ShuffleTiles, measured in tiles.
struct Tile {
    Vec2 offset;
    Vec2 startPosition;
    Size delta;
};

/// Lets every tile glide to the place of another.
class ShuffleTiles : public RandomOrderTiles {
public:
    static ShuffleTiles* create(float duration, const Size& gridSize, unsigned int seed) {
        return createWithDuration<ShuffleTiles>(duration, gridSize, seed);
    }
    ShuffleTiles* clone() const override { return create(_duration, _gridSize, _seed); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

    /// From the tile's own cell to the one that it is bound for.
    Size getDelta(const Size& position) const;
    void placeTile(const Vec2& position, Tile* tile);

private:
    std::vector<Tile> _tiles;
};

/// Turns the tiles off one after the other.
class TurnOffTiles : public RandomOrderTiles {
public:
    static TurnOffTiles* create(float duration, const Size& gridSize, unsigned int seed = 0) {
        return createWithDuration<TurnOffTiles>(duration, gridSize, seed);
    }
    TurnOffTiles* clone() const override { return create(_duration, _gridSize, _seed); }

    void update(float t) override;
};

} // namespace engine
