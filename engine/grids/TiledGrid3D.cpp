/*
 * Builds a mesh in which each tile owns four vertices, so that moving one tile leaves its
 * neighbours in place. calculateVertexPoints lays the tiles down column by column; tileIn and
 * setTile find them again through firstVertexOf, which has to count in the same order.
 */
#include "engine/grids/TiledGrid3D.h"

namespace engine {

TiledGrid3D* TiledGrid3D::create(const Size& gridSize, const Rect& rect) {
    auto* grid = new TiledGrid3D;
    return finishCreate(grid, grid->initWithSize(gridSize, rect));
}

TiledGrid3D* TiledGrid3D::create(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect) {
    auto* grid = new TiledGrid3D;
    return finishCreate(grid, grid->initWithSize(gridSize, texture, flipped, rect));
}

void TiledGrid3D::calculateVertexPoints() {
    std::vector<Vertex> vertices;
    std::vector<std::uint16_t> indices;
    for (int x = 0; x < columns(); ++x) {
        for (int y = 0; y < rows(); ++y) {
            // Runs before the tile's vertices are added, so vertices.size() is the number of its
            // first corner: the second tile gets 4, 5, 6, 5, 6, 7. The two triangles share the
            // diagonal between corners 1 and 2.
            for (int corner : {0, 1, 2, 1, 2, 3})
                indices.push_back(static_cast<std::uint16_t>(vertices.size() + corner));
            vertices.insert(vertices.end(),
                            {vertexAt(x, y), vertexAt(x + 1, y), vertexAt(x, y + 1), vertexAt(x + 1, y + 1)});
        }
    }
    setMesh(std::move(vertices), std::move(indices));
}

Quad3 TiledGrid3D::tileIn(const std::vector<Vertex>& vertices, const Vec2& position) const {
    const Vertex* tile = &vertices[firstVertexOf(position)];
    return {tile[0].position, tile[1].position, tile[2].position, tile[3].position};
}

void TiledGrid3D::setTile(const Vec2& position, const Quad3& coords) {
    Vertex* tile = &_vertices[firstVertexOf(position)];
    tile[0].position = coords.bottomLeft;
    tile[1].position = coords.bottomRight;
    tile[2].position = coords.topLeft;
    tile[3].position = coords.topRight;
}

} // namespace engine
