/*
 * Builds a mesh whose neighbouring cells share their corner vertices, so that moving one vertex
 * bends all cells around it. blit() prepares the command before the base class's blit() runs.
 * beforeBlit() and afterBlit() are a pair that switches depth testing and writing on and then puts
 * the saved settings back, if _blitWithDepth is set.
 */
#include "engine/grids/Grid3D.h"

#include "engine/renderer/Renderer.h"

namespace engine {

Grid3D* Grid3D::create(const Size& gridSize, const Rect& rect) {
    auto* grid = new Grid3D;
    return finishCreate(grid, grid->initWithSize(gridSize, rect));
}

Grid3D* Grid3D::create(const Size& gridSize, Texture2D* texture, bool flipped, const Rect& rect) {
    auto* grid = new Grid3D;
    return finishCreate(grid, grid->initWithSize(gridSize, texture, flipped, rect));
}

void Grid3D::calculateVertexPoints() {
    std::vector<Vertex> vertices;
    // y runs inside x, so left + 1 in the index loop is the vertex one row on.
    for (int x = 0; x <= columns(); ++x)
        for (int y = 0; y <= rows(); ++y)
            vertices.push_back(vertexAt(x, y));

    std::vector<std::uint16_t> indices;
    for (int y = 0; y < rows(); ++y) {
        for (int x = 0; x < columns(); ++x) {
            const int left = vertexNumber(Vec2(x, y));
            const int right = vertexNumber(Vec2(x + 1, y));
            // Two triangles that share the diagonal from right to left + 1; 2 by 3 cells give 12
            // vertices and 36 indices.
            for (int index : {left, right, left + 1, right, right + 1, left + 1})
                indices.push_back(static_cast<std::uint16_t>(index));
        }
    }
    setMesh(std::move(vertices), std::move(indices));
}

void Grid3D::blit() {
    _blitCommand.init(0, _blendFunc);
    GridBase::blit();
}

void Grid3D::beforeBlit() {
    if (!_blitWithDepth)
        return;
    Renderer* renderer = Director::getInstance()->getRenderer();
    _savedDepthTest = renderer->getDepthTest();
    _savedDepthWrite = renderer->getDepthWrite();
    renderer->setDepthTest(true);
    renderer->setDepthWrite(true);
}

void Grid3D::afterBlit() {
    if (!_blitWithDepth)
        return;
    Renderer* renderer = Director::getInstance()->getRenderer();
    renderer->setDepthTest(_savedDepthTest);
    renderer->setDepthWrite(_savedDepthWrite);
}

} // namespace engine
