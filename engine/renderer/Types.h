#pragma once

#include <cstdint>

namespace engine {

/// Masks of the attachments that are drawn into, or cleared.
using RenderTargetFlag = std::uint8_t;
using ClearFlag = std::uint8_t;

namespace attachment {
inline constexpr std::uint8_t NONE = 0;
inline constexpr std::uint8_t COLOR = 1;
inline constexpr std::uint8_t DEPTH = 2;
inline constexpr std::uint8_t STENCIL = 4;
inline constexpr std::uint8_t ALL = COLOR | DEPTH | STENCIL;
} // namespace attachment

/// Pixels of the render target, counted from its lower left corner.
struct Viewport {
    int x = 0;
    int y = 0;
    unsigned int width = 0;
    unsigned int height = 0;

    bool operator==(const Viewport&) const = default;
};

struct ScissorRect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    bool operator==(const ScissorRect&) const = default;
};

} // namespace engine
