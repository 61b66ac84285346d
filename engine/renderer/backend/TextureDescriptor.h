/*
 * Plain values that describe a texture: its kind, format, use and size, with the sampling nested
 * inside, so that one descriptor carries both.
 */
#pragma once

#include "engine/images/PixelFormat.h"

namespace engine::backend {

enum class TextureType : std::int32_t { TEXTURE_2D, TEXTURE_CUBE };
enum class TextureUsage : std::int32_t { READ = 0, RENDER_TARGET = 2 };

// The numbers are set by hand and leave out 2 and 4, so a table indexed by them needs entries for
// the gaps.
enum class SamplerFilter : std::int32_t {
    NEAREST = 0,
    NEAREST_MIPMAP = 1,
    LINEAR = 3,
    LINEAR_MIPMAP = 5,
    DONT_CARE = 6, ///< keep the current one
};

enum class SamplerAddressMode : std::int32_t {
    REPEAT,
    MIRROR_REPEAT,
    CLAMP_TO_EDGE,
    DONT_CARE, ///< keep the current one
};

struct SamplerDescriptor {
    SamplerFilter magFilter = SamplerFilter::LINEAR;
    SamplerFilter minFilter = SamplerFilter::LINEAR;
    SamplerAddressMode sAddressMode = SamplerAddressMode::CLAMP_TO_EDGE;
    SamplerAddressMode tAddressMode = SamplerAddressMode::CLAMP_TO_EDGE;
};

// By default this is a sampled RGBA8888 2D texture with no size, so the creator has to fill in at
// least width and height.
struct TextureDescriptor {
    TextureType textureType = TextureType::TEXTURE_2D;
    PixelFormat textureFormat = PixelFormat::RGBA8888;
    TextureUsage textureUsage = TextureUsage::READ;
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    std::uint32_t depth = 0;
    SamplerDescriptor samplerDescriptor;
};

} // namespace engine::backend
