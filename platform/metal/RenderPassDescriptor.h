#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>

namespace metal {

class Texture;

/// What an encoder draws into. An attachment without a clear value keeps what it holds.
struct RenderPassDescriptor {
    /// Clears; what is drawn next goes into these textures.
    void begin() const;
    bool operator==(const RenderPassDescriptor&) const = default;

    std::shared_ptr<Texture> colorTexture = nullptr;
    std::optional<std::array<float, 4>> clearColor = std::nullopt;
    std::shared_ptr<Texture> depthStencilTexture = nullptr;
    std::optional<float> clearDepth = std::nullopt;
    std::optional<std::uint32_t> clearStencil = std::nullopt;

private:
    static void attach(const Texture* color, const Texture* depthStencil);
};

} // namespace metal
