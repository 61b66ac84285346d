/*
 * Translates OpenGL's numbers to the backend's enums and, for blend factors, back again. The
 * tables hold the pairs; the three conversions to the backend share find, which asserts that the
 * number is known. The way back walks the blend table itself and answers GL_ONE where it has no
 * match.
 */
#include "engine/renderer/GraphicsConstants.h"

#include "engine/base/Assert.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace engine::utils {

namespace {

using backend::BlendFactor;
using backend::SamplerAddressMode;
using backend::SamplerFilter;

constexpr int GL_ONE = 1;

// Each backend value stands here once, so the search in toGLBlendFactor has at most one answer. A
// second number for the same value would make the order of the rows matter.
constexpr std::pair<int, BlendFactor> BLEND_FACTORS[] = {
    {0, BlendFactor::ZERO},
    {GL_ONE, BlendFactor::ONE},
    {0x0300, BlendFactor::SRC_COLOR},
    {0x0301, BlendFactor::ONE_MINUS_SRC_COLOR},
    {0x0302, BlendFactor::SRC_ALPHA},
    {0x0303, BlendFactor::ONE_MINUS_SRC_ALPHA},
    {0x0304, BlendFactor::DST_ALPHA},
    {0x0305, BlendFactor::ONE_MINUS_DST_ALPHA},
    {0x0306, BlendFactor::DST_COLOR},
    {0x0307, BlendFactor::ONE_MINUS_DST_COLOR},
    {0x0308, BlendFactor::SRC_ALPHA_SATURATE},
    {0x8003, BlendFactor::CONSTANT_ALPHA},
    {0x8004, BlendFactor::ONE_MINUS_CONSTANT_ALPHA},
    {0x8005, BlendFactor::BLEND_COLOR},
};

// Six numbers fall on two filters, so the choice between mipmaps is lost here and the original
// number can't be recovered from the result.
constexpr std::pair<int, SamplerFilter> FILTERS[] = {
    {0x2600, SamplerFilter::NEAREST}, // nearest
    {0x2700, SamplerFilter::NEAREST}, // nearest in the nearest mipmap
    {0x2601, SamplerFilter::LINEAR},  // linear
    {0x2701, SamplerFilter::LINEAR},  // linear in the nearest mipmap
    {0x2702, SamplerFilter::LINEAR},  // nearest, between mipmaps
    {0x2703, SamplerFilter::LINEAR},  // linear, between mipmaps
};

constexpr std::pair<int, SamplerAddressMode> ADDRESS_MODES[] = {
    {0x2901, SamplerAddressMode::REPEAT},
    {0x8370, SamplerAddressMode::MIRROR_REPEAT},
    {0x812F, SamplerAddressMode::CLAMP_TO_EDGE},
    {0x2900, SamplerAddressMode::CLAMP_TO_EDGE}, // the old clamp
};

// Works for any table of pairs whose first part is the number; the return type follows from the
// second part. The number has to be in the table, because the entry is read straight after the
// check.
template <class Table>
auto find(const Table& table, int constant, const char* complaint) {
    const auto entry = std::find_if(std::begin(table), std::end(table),
                                    [constant](const auto& pair) { return pair.first == constant; });
    ENGINE_ASSERT(entry != std::end(table), complaint);
    return entry->second;
}

} // namespace

BlendFactor toBackendBlendFactor(int factor) {
    return find(BLEND_FACTORS, factor, "");
}

// 0x0302 becomes SRC_ALPHA and comes back as 0x0302, whereas 0x8003 becomes CONSTANT_ALPHA and
// comes back as 1.
int toGLBlendFactor(BlendFactor blendFactor) {
    // Constant alpha has no way back.
    if (blendFactor == BlendFactor::CONSTANT_ALPHA || blendFactor == BlendFactor::ONE_MINUS_CONSTANT_ALPHA)
        return GL_ONE;
    for (const auto& [gl, value] : BLEND_FACTORS)
        if (value == blendFactor)
            return gl;
    // A value without a row ends here, with no assertion, unlike in the other direction.
    return GL_ONE;
}

SamplerFilter toBackendSamplerFilter(int mode) {
    return find(FILTERS, mode, "invalid GL sampler filter!");
}

SamplerAddressMode toBackendAddressMode(int mode) {
    return find(ADDRESS_MODES, mode, "invalid GL address mode");
}

} // namespace engine::utils
