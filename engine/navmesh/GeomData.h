#pragma once

#include <cstdint>

namespace engine {

/// The off-mesh connections of a mesh, in the arrays that Detour builds tiles from.
struct GeomData {
    static constexpr int MAX_CONNECTIONS = 256;
    /// The start, then the end.
    static constexpr int FLOATS_PER_CONNECTION = 6;

    float offMeshConVerts[MAX_CONNECTIONS * FLOATS_PER_CONNECTION] = {};
    float offMeshConRads[MAX_CONNECTIONS] = {};
    std::uint8_t offMeshConDirs[MAX_CONNECTIONS] = {};
    std::uint8_t offMeshConAreas[MAX_CONNECTIONS] = {};
    std::uint16_t offMeshConFlags[MAX_CONNECTIONS] = {};
    std::uint32_t offMeshConIds[MAX_CONNECTIONS] = {};
    int offMeshConCount = 0;
};

/// Copies the next row that is not blank, and returns where the text goes on. A row that does not fit is
/// continued as the next one.
const unsigned char* parseRow(const unsigned char* position, const unsigned char* end, char* row, int length);

/// Reads the rows "c startX startY startZ endX endY endZ radius bothWays area flags" of a geometry file. What
/// a row leaves out is 0; a row with a number that is not finite is passed over.
GeomData readGeomData(const unsigned char* position, const unsigned char* end);

} // namespace engine
