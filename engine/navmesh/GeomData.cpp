/*
 * Reads off-mesh connections from the text of a geometry file into fixed arrays. readGeomData
 * takes one row after another from parseRow and hands those that begin with c to addConnection,
 * which fills the same index in each array. It stops at the end of the text or when the arrays are
 * full.
 */
#include "engine/navmesh/GeomData.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace engine {

namespace {

void addConnection(GeomData& data, const char* fields) {
    float ends[GeomData::FLOATS_PER_CONNECTION] = {};
    float radius = 0;
    int direction = 0, area = 0, flags = 0;
    // sscanf stops at the first field that it cannot read, and the rest keep their zeros. It also
    // accepts nan and inf, hence the test below, which comes before the count is raised so that a
    // refused row takes no index.
    std::sscanf(fields, "%f %f %f  %f %f %f %f %d %d %d", &ends[0], &ends[1], &ends[2], &ends[3], &ends[4],
                &ends[5], &radius, &direction, &area, &flags);
    if (!std::isfinite(radius) ||
        !std::ranges::all_of(ends, [](float value) { return std::isfinite(value); }))
        return;

    const int index = data.offMeshConCount++;
    std::ranges::copy(ends, &data.offMeshConVerts[index * GeomData::FLOATS_PER_CONNECTION]);
    data.offMeshConRads[index] = radius;
    data.offMeshConDirs[index] = direction;
    data.offMeshConAreas[index] = area;
    data.offMeshConFlags[index] = flags;
}

} // namespace

const unsigned char* parseRow(const unsigned char* position, const unsigned char* end, char* row,
                              int length) {
    int kept = 0;
    // One place is kept for the closing zero.
    while (position < end && kept < length - 1) {
        const char character = *position++;
        if (character == '\n' && kept > 0)
            break;
        const bool leadingBlank = kept == 0 && (character == ' ' || character == '\t' || character == '\n');
        if (!leadingBlank && character != '\r')
            row[kept++] = character;
    }
    row[kept] = '\0';
    return position;
}

GeomData readGeomData(const unsigned char* position, const unsigned char* end) {
    constexpr int ROW_SIZE = 512;
    GeomData data;
    char row[ROW_SIZE];
    while (position < end && data.offMeshConCount < GeomData::MAX_CONNECTIONS) {
        position = parseRow(position, end, row, ROW_SIZE);
        if (row[0] == 'c')
            addConnection(data, row + 1);
    }
    return data;
}

} // namespace engine
