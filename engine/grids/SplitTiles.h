#pragma once

#include "engine/grids/TiledGrid3DAction.h"

namespace engine {

/// An effect that cuts the picture into strips and pulls them out of the window, to either side in turn.
class SplitTiles : public TiledGrid3DAction {
public:
    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    /// The way of the second strip; the first goes the opposite way.
    virtual Vec3 way(const Size& window) const = 0;

    unsigned int _strips = 0;

private:
    Vec3 _way;
};

class SplitRows : public SplitTiles {
public:
    static SplitRows* create(float duration, unsigned int rows) {
        return createWithDuration<SplitRows>(duration, rows);
    }
    bool initWithDuration(float duration, unsigned int rows);
    SplitRows* clone() const override { return create(_duration, _strips); }

private:
    Vec3 way(const Size& window) const override { return {window.width, 0, 0}; }
};

class SplitCols : public SplitTiles {
public:
    static SplitCols* create(float duration, unsigned int cols) {
        return createWithDuration<SplitCols>(duration, cols);
    }
    bool initWithDuration(float duration, unsigned int cols);
    SplitCols* clone() const override { return create(_duration, _strips); }

private:
    Vec3 way(const Size& window) const override { return {0, window.height, 0}; }
};

} // namespace engine
