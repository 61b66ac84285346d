/*
 * Displaces the corners of tiles at random, one coordinate at a time. Each shake starts from the
 * original tile, so the offsets do not add up over the updates; the shattering variant lets the
 * first update through and skips the rest.
 */
#include "engine/grids/ShakyTiles.h"

#include <cstdlib>
#include <utility>

namespace engine {

bool ShakyTiles3D::initWithDuration(float duration, const Size& gridSize, int range, bool shakeZ) {
    _range = range;
    _shakeZ = shakeZ;
    return GridAction::initWithDuration(duration, gridSize);
}

void ShakyTiles3D::shake(Quad3& tile, float Vec3::*coordinate) const {
    // A range of 0 would make the remainder below divide by zero.
    if (_range == 0)
        return;
    // A range of 5 gives rand() % 10 - 5, a whole number from -5 to 4.
    for (Vec3* corner : tile.corners())
        corner->*coordinate += static_cast<float>(std::rand() % (2L * _range) - _range);
}

void ShakyTiles3D::update(float) {
    forEachTile([this](const Vec2& position) {
        Quad3 tile = getOriginalTile(position);
        shake(tile, &Vec3::x);
        shake(tile, &Vec3::y);
        if (_shakeZ)
            shake(tile, &Vec3::z);
        setTile(position, tile);
    });
}

bool ShatteredTiles3D::initWithDuration(float duration, const Size& gridSize, int range, bool shatterZ) {
    _shattered = false;
    return ShakyTiles3D::initWithDuration(duration, gridSize, range, shatterZ);
}

void ShatteredTiles3D::update(float t) {
    if (!std::exchange(_shattered, true))
        ShakyTiles3D::update(t);
}

} // namespace engine
