/*
 * Fades tiles out by shrinking them. Each update() asks the virtual testFunc() for the share of
 * each tile that is left, then hides, shrinks or restores the tile. The subclasses change the
 * direction by overriding testFunc(), and the row-wise ones shrink in height only.
 */
#include "engine/grids/FadeOutTiles.h"

#include <cmath>

namespace engine {

namespace {

/// What is left of a tile falls off steeply with the ratio of two distances from the sweep's corner or edge.
float falloff(float dividend, float divisor) {
    constexpr float STEEPNESS = 6;
    return divisor == 0 ? 1 : std::pow(dividend / divisor, STEEPNESS);
}

} // namespace

void FadeOutTRTiles::update(float t) {
    forEachTile([this, t](const Vec2& position) {
        const float distance = testFunc(position, t);
        if (distance == 0)
            turnOffTile(position);
        else if (distance < 1)
            transformTile(position, distance);
        else
            turnOnTile(position);
    });
}

float FadeOutTRTiles::testFunc(const Size& position, float time) {
    // On a 10 by 10 grid at time 0.5 the front is 10, so tile (3, 4) keeps 0.7 to the sixth power,
    // about 0.12.
    const Size front = _gridSize * time;
    return falloff(position.width + position.height, front.width + front.height);
}

void FadeOutTRTiles::transformTile(const Vec2& position, float distance) {
    // Taken off each side: a step of 20 with a quarter left insets by 7.5, leaving 5.
    const Vec2 inset = getStep() / 2 * (1 - distance);
    setTile(position, getOriginalTile(position).insetBy(inset.x, inset.y));
}

float FadeOutBLTiles::testFunc(const Size& position, float time) {
    // Tile (0, 0) makes the divisor 0 and so stays whole.
    const Size front = _gridSize * (1 - time);
    return falloff(front.width + front.height, position.width + position.height);
}

float FadeOutUpTiles::testFunc(const Size& position, float time) {
    return falloff(position.height, _gridSize.height * time);
}

void FadeOutUpTiles::transformTile(const Vec2& position, float distance) {
    setTile(position, getOriginalTile(position).insetBy(0, getStep().y / 2 * (1 - distance)));
}

float FadeOutDownTiles::testFunc(const Size& position, float time) {
    constexpr float LOWEST_ROW = 0.1f; // above 0, so that it goes too
    return falloff(_gridSize.height * (1 - time), position.height > 0 ? position.height : LOWEST_ROW);
}

} // namespace engine
