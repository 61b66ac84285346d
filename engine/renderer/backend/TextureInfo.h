#pragma once

#include <cstdint>
#include <vector>

namespace engine::backend {

class TextureBackend;

/// The textures bound to one sampler. Holds a reference of each.
struct TextureInfo {
    TextureInfo() = default;
    TextureInfo(std::vector<std::uint32_t> slots, std::vector<TextureBackend*> textures);
    TextureInfo(const TextureInfo& other);
    TextureInfo(TextureInfo&& other) noexcept;
    TextureInfo& operator=(TextureInfo other) noexcept;
    ~TextureInfo();

    std::vector<std::uint32_t> slots;
    std::vector<TextureBackend*> textures; ///< may contain null
};

} // namespace engine::backend
