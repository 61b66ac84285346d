#pragma once

#include "engine/grids/TiledGrid3DAction.h"

namespace engine {

/// Shrinks the tiles away, in a sweep towards the top right.
class FadeOutTRTiles : public TiledGrid3DAction {
public:
    static FadeOutTRTiles* create(float duration, const Size& gridSize) {
        return createWithDuration<FadeOutTRTiles>(duration, gridSize);
    }
    FadeOutTRTiles* clone() const override { return create(_duration, _gridSize); }

    void update(float t) override;

    /// How much of a tile is left at a time: nothing at 0, all of it from 1.
    virtual float testFunc(const Size& position, float time);
    /// Shrinks a tile to that share of its size.
    virtual void transformTile(const Vec2& position, float distance);
};

/// Towards the bottom left. The last tile stays.
class FadeOutBLTiles : public FadeOutTRTiles {
public:
    static FadeOutBLTiles* create(float duration, const Size& gridSize) {
        return createWithDuration<FadeOutBLTiles>(duration, gridSize);
    }
    FadeOutBLTiles* clone() const override { return create(_duration, _gridSize); }

    float testFunc(const Size& position, float time) override;
};

/// Upwards, row by row; the tiles keep their width.
class FadeOutUpTiles : public FadeOutTRTiles {
public:
    static FadeOutUpTiles* create(float duration, const Size& gridSize) {
        return createWithDuration<FadeOutUpTiles>(duration, gridSize);
    }
    FadeOutUpTiles* clone() const override { return create(_duration, _gridSize); }

    float testFunc(const Size& position, float time) override;
    void transformTile(const Vec2& position, float distance) override;
};

class FadeOutDownTiles : public FadeOutUpTiles {
public:
    static FadeOutDownTiles* create(float duration, const Size& gridSize) {
        return createWithDuration<FadeOutDownTiles>(duration, gridSize);
    }
    FadeOutDownTiles* clone() const override { return create(_duration, _gridSize); }

    float testFunc(const Size& position, float time) override;
};

} // namespace engine
