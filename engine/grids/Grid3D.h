#pragma once

#include "engine/grids/GridBase.h"

namespace engine {

/// A grid whose cells share their corners: moving a vertex bends the four cells around it.
class Grid3D : public GridBase {
public:
    static Grid3D* create(const Size& gridSize, const Rect& rect = Rect::ZERO);
    static Grid3D* create(const Size& gridSize, Texture2D* texture, bool flipped,
                          const Rect& rect = Rect::ZERO);

    /// Positions run from (0, 0) up to and including the grid size.
    Vec3 getVertex(const Vec2& position) const { return _vertices[vertexNumber(position)].position; }
    Vec3 getOriginalVertex(const Vec2& position) const {
        return _originalVertices[vertexNumber(position)].position;
    }
    void setVertex(const Vec2& position, const Vec3& vertex) {
        _vertices[vertexNumber(position)].position = vertex;
    }

    /// Tests and writes depth while the mesh is drawn, for a mesh that folds over itself.
    void setBlitWithDepth(bool blitWithDepth) { _blitWithDepth = blitWithDepth; }

    void beforeBlit() override;
    void afterBlit() override;
    void blit() override;
    void calculateVertexPoints() override;

private:
    double countVertices(double columns, double rows) const override { return (columns + 1) * (rows + 1); }
    int vertexNumber(const Vec2& position) const { return numberOf(position, columns() + 1, rows() + 1); }

    bool _blitWithDepth = false;
    bool _savedDepthTest = false;
    bool _savedDepthWrite = false;
};

} // namespace engine
