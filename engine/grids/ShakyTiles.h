#pragma once

#include "engine/grids/TiledGrid3DAction.h"

namespace engine {

/// Throws every corner of every tile up to range points from its place, anew in each update.
class ShakyTiles3D : public TiledGrid3DAction {
public:
    static ShakyTiles3D* create(float duration, const Size& gridSize, int range, bool shakeZ) {
        return createWithDuration<ShakyTiles3D>(duration, gridSize, range, shakeZ);
    }
    bool initWithDuration(float duration, const Size& gridSize, int range, bool shakeZ);
    ShakyTiles3D* clone() const override { return create(_duration, _gridSize, _range, _shakeZ); }

    void update(float t) override;

protected:
    int _range = 0;
    bool _shakeZ = false;

private:
    void shake(Quad3& tile, float Vec3::*coordinate) const;
};

/// Does the same once in its life; the tiles stay where they fell.
class ShatteredTiles3D : public ShakyTiles3D {
public:
    static ShatteredTiles3D* create(float duration, const Size& gridSize, int range, bool shatterZ) {
        return createWithDuration<ShatteredTiles3D>(duration, gridSize, range, shatterZ);
    }
    bool initWithDuration(float duration, const Size& gridSize, int range, bool shatterZ);
    ShatteredTiles3D* clone() const override { return create(_duration, _gridSize, _range, _shakeZ); }

    void update(float t) override;

private:
    bool _shattered = false;
};

} // namespace engine
