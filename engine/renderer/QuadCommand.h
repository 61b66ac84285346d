#pragma once

#include "engine/renderer/TrianglesCommand.h"

#include <cstdint>
#include <vector>

namespace engine {

struct V3F_C4B_T2F_Quad;

/// Triangles that come as quads.
class QuadCommand : public TrianglesCommand {
public:
    /// 16-bit indices reach no further; what exceeds it is not drawn.
    static constexpr std::int64_t MAX_QUADS = 10922;

    void init(float globalZOrder, Texture2D* texture, const BlendFunc& blendType, V3F_C4B_T2F_Quad* quads,
              std::int64_t quadCount, const Mat4& mv, unsigned int flags);

private:
    static void reIndex(int indexCount);

    /// The last array serves all quad commands. Commands queued before it grew still point into earlier ones.
    static std::vector<std::vector<unsigned short>> __indices;
};

} // namespace engine
