#pragma once

#include "engine/grids/TiledGrid3DAction.h"

namespace engine {

/// An effect that swings the tiles towards the viewer and away, a number of times.
class SwingingTiles : public TiledGrid3DAction {
public:
    bool initWithDuration(float duration, const Size& gridSize, unsigned int swings, float amplitude);

    void setAmplitudeRate(float rate) override { _amplitudeRate = rate; }
    float getAmplitudeRate() const override { return _amplitudeRate; }

protected:
    /// The height at a time of a tile that is ahead by an angle, in radians.
    float heightAt(float t, float phase) const;

    unsigned int _swings = 0;
    float _amplitude = 0;

private:
    float _amplitudeRate = 1;
};

/// A wave runs diagonally through the tiles.
class WavesTiles3D : public SwingingTiles {
public:
    static WavesTiles3D* create(float duration, const Size& gridSize, unsigned int waves, float amplitude) {
        return createWithDuration<WavesTiles3D>(duration, gridSize, waves, amplitude);
    }
    WavesTiles3D* clone() const override { return create(_duration, _gridSize, _swings, _amplitude); }

    void update(float t) override;
};

/// Like the squares of a chessboard: those of one colour rise while the others sink.
class JumpTiles3D : public SwingingTiles {
public:
    static JumpTiles3D* create(float duration, const Size& gridSize, unsigned int jumps, float amplitude) {
        return createWithDuration<JumpTiles3D>(duration, gridSize, jumps, amplitude);
    }
    JumpTiles3D* clone() const override { return create(_duration, _gridSize, _swings, _amplitude); }

    void update(float t) override;
};

} // namespace engine
