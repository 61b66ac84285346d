#pragma once

#include "engine/grids/GridAction.h"
#include "engine/grids/Quad3.h"

namespace engine {

class TiledGrid3D;

/// The base of effects that move separate tiles. Where no grid could be made, there are no tiles to move.
class TiledGrid3DAction : public GridAction {
public:
    GridBase* getGrid() override;

    Quad3 getTile(const Vec2& position) const;
    Quad3 getOriginalTile(const Vec2& position) const;
    void setTile(const Vec2& position, const Quad3& coords);
    void turnOnTile(const Vec2& position) { setTile(position, getOriginalTile(position)); }
    void turnOffTile(const Vec2& position) { setTile(position, Quad3()); }

protected:
    /// Tiles are numbered column by column.
    unsigned int countTiles() const;
    Vec2 positionOfTile(unsigned int number) const;
    unsigned int numberOfTile(const Vec2& position) const;
    /// The width and height of a tile.
    Vec2 getStep() const;

    /// Calls the function with the position of each tile, in the order of their numbers.
    template <class Function>
    void forEachTile(Function function) {
        for (unsigned int number = 0, count = countTiles(); number < count; ++number)
            function(positionOfTile(number));
    }
    /// Puts a tile at an offset from its original place.
    void displaceTile(const Vec2& position, const Vec3& offset) {
        setTile(position, getOriginalTile(position).movedBy(offset));
    }

private:
    bool canDeform(const GridBase* grid) const override;
    TiledGrid3D* tiles() const;
    unsigned int rows() const { return static_cast<unsigned int>(_gridSize.height); }
};

} // namespace engine
