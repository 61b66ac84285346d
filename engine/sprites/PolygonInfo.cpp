/*
 * Switches between a mesh held in vectors and a view of vertices that somebody else holds. Both
 * ways go through setMesh, which keeps _triangles pointing at the current vectors; a view
 * overwrites it afterwards.
 */
#include "engine/sprites/PolygonInfo.h"

#include "engine/base/Assert.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/renderer/QuadIndices.h"

#include <array>
#include <utility>

namespace engine {

namespace {

constexpr int MAX_VIEWED_QUADS = 9;

constexpr auto quadIndices9 = [] {
    std::array<unsigned short, 6 * MAX_VIEWED_QUADS> indices{};
    fillQuadIndices(indices);
    return indices;
}();

} // namespace

PolygonInfo::PolygonInfo(const PolygonInfo& other) : _rect(other._rect), _filename(other._filename) {
    const TrianglesCommand::Triangles& mesh = other._triangles;
    // Copying _triangles itself would leave it pointing into the other object, so the vertices and
    // indices are copied through it, which also turns a view into a mesh of its own.
    setMesh({mesh.verts, mesh.verts + mesh.vertCount}, {mesh.indices, mesh.indices + mesh.indexCount});
}

PolygonInfo& PolygonInfo::operator=(const PolygonInfo& other) {
    if (this != &other) {
        PolygonInfo copy(other);
        setMesh(std::move(copy._vertices), std::move(copy._indices));
        _rect = copy._rect;
        _filename = std::move(copy._filename);
    }
    return *this;
}

void PolygonInfo::setQuads(V3F_C4B_T2F_Quad* quads, int numberOfQuads) {
    ENGINE_ASSERT(numberOfQuads >= 1 && numberOfQuads <= MAX_VIEWED_QUADS, "Invalid number of Quads");
    const auto count = static_cast<unsigned int>(numberOfQuads);
    // The quads are read as one run of vertices: two quads make 8 vertices and 12 indices.
    setTriangles({&quads->topLeft, quadIndices9.data(), 4 * count, 6 * count});
}

void PolygonInfo::setTriangles(const TrianglesCommand::Triangles& triangles) {
    setMesh({}, {});
    _triangles = triangles;
}

void PolygonInfo::setMesh(std::vector<V3F_C4B_T2F> vertices, std::vector<unsigned short> indices) {
    // A draw command may still point into the old vectors, so they are handed on instead of being
    // freed here.
    if (!_vertices.empty())
        keepForFrame(std::pair(std::move(_vertices), std::move(_indices)));
    _vertices = std::move(vertices);
    _indices = std::move(indices);
    _triangles = {_vertices.data(), _indices.data(), static_cast<unsigned int>(_vertices.size()),
                  static_cast<unsigned int>(_indices.size())};
}

float PolygonInfo::getArea() const {
    float area = 0;
    for (unsigned int i = 0; i + 2 < _triangles.indexCount; i += 3) {
        const auto corner = [&](unsigned int k) -> const Vec3& {
            return _triangles.verts[_triangles.indices[i + k]].position;
        };
        const Vec3& a = corner(0);
        const Vec3& b = corner(1);
        const Vec3& c = corner(2);
        // Half the cross product: (0, 0), (4, 0), (0, 2) gives 4 * 2 / 2 = 4.
        area += (a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y)) / 2;
    }
    return area;
}

} // namespace engine
