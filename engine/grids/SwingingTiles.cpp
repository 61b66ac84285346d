/*
 * Moves tiles along z by a sine of the time. Both effects get their heights from heightAt, which
 * scales by the swings, amplitude and rate, and each update starts again from the original tiles,
 * so offsets do not add up.
 */
#include "engine/grids/SwingingTiles.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float PI = std::numbers::pi_v<float>;

} // namespace

bool SwingingTiles::initWithDuration(float duration, const Size& gridSize, unsigned int swings,
                                     float amplitude) {
    _swings = swings;
    _amplitude = amplitude;
    _amplitudeRate = 1;
    return GridAction::initWithDuration(duration, gridSize);
}

float SwingingTiles::heightAt(float t, float phase) const {
    // As t runs from 0 to 1 the angle makes _swings full turns: 2 swings at t = 0.125 give sin(PI
    // / 2), the full height.
    return std::sin(t * PI * _swings * 2 + phase) * _amplitude * _amplitudeRate;
}

void WavesTiles3D::update(float t) {
    constexpr float RADIANS_PER_POINT = 0.01f;
    forEachTile([this, t](const Vec2& position) {
        Quad3 tile = getOriginalTile(position);
        const float height = heightAt(t, (tile.bottomLeft.y + tile.bottomLeft.x) * RADIANS_PER_POINT);
        for (Vec3* corner : tile.corners())
            corner->z = height;
        setTile(position, tile);
    });
}

void JumpTiles3D::update(float t) {
    // Half a turn apart, the two heights are opposites.
    const float heights[] = {heightAt(t, 0), heightAt(t, PI)};
    forEachTile([&](const Vec2& position) {
        displaceTile(position, {0, 0, heights[static_cast<int>(position.x + position.y) % 2]});
    });
}

} // namespace engine
