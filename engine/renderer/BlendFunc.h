#pragma once

#include <cstdint>

namespace engine {

namespace backend {
enum class BlendFactor : std::uint32_t;
}

/// How a drawn colour and the one beneath it are weighted.
struct BlendFunc {
    static const BlendFunc DISABLE;
    static const BlendFunc ALPHA_PREMULTIPLIED;
    static const BlendFunc ALPHA_NON_PREMULTIPLIED;
    static const BlendFunc ADDITIVE;

    /// The usual one for colours whose alpha is multiplied into them, or is not.
    static const BlendFunc& forAlpha(bool premultiplied) {
        return premultiplied ? ALPHA_PREMULTIPLIED : ALPHA_NON_PREMULTIPLIED;
    }

    constexpr bool operator==(const BlendFunc& other) const = default;

    backend::BlendFactor src;
    backend::BlendFactor dst;
};

} // namespace engine
