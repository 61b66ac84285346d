#pragma once

#include "engine/math/Rect.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/TrianglesCommand.h"

#include <string>
#include <vector>

namespace engine {

/// The triangles that a sprite draws. It either has a mesh of its own or looks at one of somebody else, who
/// keeps it alive; a copy always has its own.
class PolygonInfo {
public:
    PolygonInfo() = default;
    PolygonInfo(const PolygonInfo& other);
    PolygonInfo& operator=(const PolygonInfo& other);

    /// Look at up to nine quads, which follow each other, or at any triangles.
    void setQuad(V3F_C4B_T2F_Quad* quad) { setQuads(quad, 1); }
    void setQuads(V3F_C4B_T2F_Quad* quads, int numberOfQuads);
    void setTriangles(const TrianglesCommand::Triangles& triangles);
    /// Three indices make a triangle.
    void setMesh(std::vector<V3F_C4B_T2F> vertices, std::vector<unsigned short> indices);

    const TrianglesCommand::Triangles& getTriangles() const { return _triangles; }
    unsigned int getVertCount() const { return _triangles.vertCount; }
    unsigned int getTrianglesCount() const { return _triangles.indexCount / 3; }
    /// Clockwise triangles count as negative.
    float getArea() const;

    /// The picture that the mesh was made for, and the part of it, in pixels, that the mesh covers.
    const std::string& getFilename() const { return _filename; }
    void setFilename(const std::string& filename) { _filename = filename; }
    const Rect& getRect() const { return _rect; }
    void setRect(const Rect& rect) { _rect = rect; }

private:
    TrianglesCommand::Triangles _triangles;
    std::vector<V3F_C4B_T2F> _vertices;
    std::vector<unsigned short> _indices;
    Rect _rect;
    std::string _filename;
};

} // namespace engine
