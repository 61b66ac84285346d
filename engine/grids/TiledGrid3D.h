/*
 * Keeps the tiles readable in two states: setTile changes the current vertices alone, so
 * getOriginalTile still gives the place from which an effect measures its offsets.
 */
#pragma once

#include "engine/grids/GridBase.h"
#include "engine/grids/Quad3.h"

namespace engine {

/// A grid of separate tiles, each with four corners of its own. Tiles are drawn without blending.
class TiledGrid3D : public GridBase {
public:
    static TiledGrid3D* create(const Size& gridSize, const Rect& rect = Rect::ZERO);
    static TiledGrid3D* create(const Size& gridSize, Texture2D* texture, bool flipped,
                               const Rect& rect = Rect::ZERO);

    Quad3 getTile(const Vec2& position) const { return tileIn(_vertices, position); }
    Quad3 getOriginalTile(const Vec2& position) const { return tileIn(_originalVertices, position); }
    void setTile(const Vec2& position, const Quad3& coords);

    void calculateVertexPoints() override;

private:
    static constexpr int CORNERS = 4;

    // Reckoned in double, so that a huge grid gives a large number instead of an int overflow.
    double countVertices(double columns, double rows) const override { return CORNERS * columns * rows; }
    // With 2 rows, tile (1, 0) comes third, after the two of column 0, and starts at vertex 8.
    int firstVertexOf(const Vec2& position) const { return CORNERS * numberOf(position, columns(), rows()); }
    Quad3 tileIn(const std::vector<Vertex>& vertices, const Vec2& position) const;
};

} // namespace engine
