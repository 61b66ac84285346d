#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

namespace engine::backend {

enum class BufferType : std::int32_t { VERTEX, INDEX };

enum class BufferUsage : std::int32_t {
    STATIC,
    DYNAMIC, ///< rewritten from frame to frame
};

enum class ShaderStage : std::int32_t {
    VERTEX,
    FRAGMENT,
    VERTEX_AND_FRAGMENT, ///< only of a uniform that both stages declare
};

enum class VertexFormat : std::int32_t {
    FLOAT4,
    FLOAT3,
    FLOAT2,
    FLOAT,
    INT4,
    INT3,
    INT2,
    INT,
    USHORT4,
    USHORT2,
    UBYTE4,
};

enum class VertexStepMode : std::int32_t { VERTEX, INSTANCE };
enum class PrimitiveType : std::int32_t { POINT, LINE, LINE_STRIP, TRIANGLE, TRIANGLE_STRIP };
enum class IndexFormat : std::int32_t { U_SHORT, U_INT };
enum class CullMode : std::int32_t { NONE, BACK, FRONT };

/// Of the faces that count as front faces.
enum class Winding : std::int32_t { CLOCK_WISE, COUNTER_CLOCK_WISE };

enum class CompareFunction : std::int32_t {
    NEVER,
    LESS,
    LESS_EQUAL,
    GREATER,
    GREATER_EQUAL,
    EQUAL,
    NOT_EQUAL,
    ALWAYS,
};

enum class StencilOperation : std::int32_t { KEEP, ZERO, REPLACE, INVERT, INCREMENT_WRAP, DECREMENT_WRAP };
enum class BlendOperation : std::int32_t { ADD, SUBTRACT, REVERSE_SUBTRACT };

enum class BlendFactor : std::uint32_t {
    ZERO,
    ONE,
    SRC_COLOR,
    ONE_MINUS_SRC_COLOR,
    SRC_ALPHA,
    ONE_MINUS_SRC_ALPHA,
    DST_COLOR,
    ONE_MINUS_DST_COLOR,
    DST_ALPHA,
    ONE_MINUS_DST_ALPHA,
    CONSTANT_ALPHA, ///< acts as ZERO, like the other of its kind
    SRC_ALPHA_SATURATE,
    ONE_MINUS_CONSTANT_ALPHA,
    BLEND_COLOR,
};

/// Only these five take effect: any other combination writes nothing.
enum class ColorWriteMask : std::uint32_t { RED = 1, GREEN = 2, BLUE = 4, ALPHA = 8, ALL = 15 };

/// Receives rows of pixels without gaps, or null when they could not be read. The pixels are valid during the
/// call.
using PixelCallback = std::function<void(const unsigned char* pixels, int width, int height)>;

/// Where a uniform lives: the byte offset in its stage's values, or the texture index of a sampler.
struct UniformLocation {
    std::int32_t location = -1;
    ShaderStage shaderStage = ShaderStage::VERTEX;

    explicit operator bool() const { return location >= 0; }
    bool operator==(const UniformLocation&) const = default;

    /// Hash of the location given, so that the type can be its own hasher.
    std::size_t operator()(const UniformLocation& other) const {
        return static_cast<std::size_t>(other.location) << 4 |
               (static_cast<std::size_t>(other.shaderStage) & 0xF);
    }
};

/// What a shader stage declares about one of its uniforms or samplers.
struct UniformInfo {
    std::int32_t count = 0;
    std::int32_t location = -1;
    std::int32_t type = 0; ///< 0 float, 1 integer, 2 boolean
    bool isArray = false;
    std::uint32_t bufferSize = 0; ///< bytes up to the next uniform; 0 for samplers
    bool isMatrix = false;
    bool needsWidening = false; ///< three components, which the GPU stores as four
};

/// One input of a vertex shader.
struct AttributeBindInfo {
    std::string attributeName;
    std::int32_t location = -1; ///< the attribute's index in a VertexLayout
    std::int32_t size = 0;
    std::int32_t type = 0;
};

} // namespace engine::backend
