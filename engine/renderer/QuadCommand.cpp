/*
 * Turns quads into indexed triangles, with four vertices and six indices for each quad. The index
 * pattern is the same for every command, so init first has reIndex make the shared array long
 * enough, then points at its start and leaves the rest to TrianglesCommand.
 */
#include "engine/renderer/QuadCommand.h"

#include "engine/base/Log.h"
#include "engine/math/Vertex.h"
#include "engine/renderer/QuadIndices.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
constexpr int MIN_INDICES = 2048;
constexpr int MAX_INDICES = 65536;
} // namespace

std::vector<std::vector<unsigned short>> QuadCommand::__indices;

void QuadCommand::init(float globalZOrder, Texture2D* texture, const BlendFunc& blendType,
                       V3F_C4B_T2F_Quad* quads, std::int64_t quadCount, const Mat4& mv, unsigned int flags) {
    // 10922 quads need 65532 indices, which fits MAX_INDICES; one more would need 65538.
    if (quadCount > MAX_QUADS) {
        static bool logged = false;
        if (!std::exchange(logged, true))
            log("engine: QuadCommand: %lld quads, only the first %lld are drawn",
                static_cast<long long>(quadCount), static_cast<long long>(MAX_QUADS));
        quadCount = MAX_QUADS;
    }
    reIndex(static_cast<int>(quadCount) * 6);

    Triangles triangles;
    triangles.verts = &quads->topLeft;
    triangles.indices = __indices.back().data();
    triangles.vertCount = static_cast<unsigned int>(quadCount) * 4;
    triangles.indexCount = static_cast<unsigned int>(quadCount) * 6;
    TrianglesCommand::init(globalZOrder, texture, blendType, triangles, mv, flags);
}

void QuadCommand::reIndex(int indexCount) {
    // With no array yet, -1 makes even a count of 0 create one, which init relies on when it calls
    // back().
    const int capacity = __indices.empty() ? -1 : static_cast<int>(__indices.back().size());
    if (indexCount <= capacity)
        return;

    // A quarter is added to spare later growth: 3000 indices make room for 3750, and small
    // requests get 2560.
    const int newCapacity = std::min(std::max(indexCount, MIN_INDICES) * 5 / 4, MAX_INDICES);
    log("engine: QuadCommand: resizing index size from [%d] to [%d]", capacity, newCapacity);
    // A new array is added instead of resizing the last, which could move indices that queued
    // commands point to.
    fillQuadIndices(__indices.emplace_back(newCapacity));
}

} // namespace engine
