/*
 * Names the settings for drawing and gives most of them the OpenGL constant as their value, so
 * that a cast turns one into an argument for OpenGL. PixelFormat and ShaderStage are the
 * exceptions, with numbers of their own; Texture.cpp looks up what belongs to a pixel format in a
 * table.
 */
#pragma once

#include <epoxy/gl.h>

#include <cstdint>

namespace metal {

/// The numbers are stored and compared by callers.
enum class PixelFormat : std::uint32_t {
    Invalid = 0,
    A8Unorm = 1,
    R8Unorm = 10,
    RGBA8Unorm = 70,
    BGRA8Unorm = 80,
    BC1_RGBA = 130,
    BC2_RGBA = 132,
    BC3_RGBA = 134,
    Depth32Float = 252,
    Depth24Unorm_Stencil8 = 255,
    Depth32Float_Stencil8 = 260,
};

enum class ShaderStage { Vertex, Fragment };

enum class PrimitiveType : GLenum {
    Point = GL_POINTS,
    Line = GL_LINES,
    LineStrip = GL_LINE_STRIP,
    Triangle = GL_TRIANGLES,
    TriangleStrip = GL_TRIANGLE_STRIP,
};

enum class IndexType : GLenum { UInt16 = GL_UNSIGNED_SHORT, UInt32 = GL_UNSIGNED_INT };

// GL_NONE is no face that glCullFace accepts, so None has to become disabled culling.
enum class CullMode : GLenum { None = GL_NONE, Front = GL_FRONT, Back = GL_BACK };

/// Of front faces, as seen. Pictures are drawn upside down for OpenGL, which turns the winding round.
enum class Winding : GLenum { Clockwise = GL_CCW, CounterClockwise = GL_CW };

enum class CompareFunction : GLenum {
    Never = GL_NEVER,
    Less = GL_LESS,
    Equal = GL_EQUAL,
    LessEqual = GL_LEQUAL,
    Greater = GL_GREATER,
    NotEqual = GL_NOTEQUAL,
    GreaterEqual = GL_GEQUAL,
    Always = GL_ALWAYS,
};

// The wrapping operations go round at the ends: in 8 bits, 255 + 1 gives 0 and 0 - 1 gives 255.
enum class StencilOperation : GLenum {
    Keep = GL_KEEP,
    Zero = GL_ZERO,
    Replace = GL_REPLACE,
    Invert = GL_INVERT,
    IncrementWrap = GL_INCR_WRAP,
    DecrementWrap = GL_DECR_WRAP,
};

enum class BlendOperation : GLenum {
    Add = GL_FUNC_ADD,
    Subtract = GL_FUNC_SUBTRACT,
    // Destination minus source, where Subtract takes the destination from the source.
    ReverseSubtract = GL_FUNC_REVERSE_SUBTRACT,
};

enum class BlendFactor : GLenum {
    Zero = GL_ZERO,
    One = GL_ONE,
    SourceColor = GL_SRC_COLOR,
    OneMinusSourceColor = GL_ONE_MINUS_SRC_COLOR,
    SourceAlpha = GL_SRC_ALPHA,
    OneMinusSourceAlpha = GL_ONE_MINUS_SRC_ALPHA,
    DestinationColor = GL_DST_COLOR,
    OneMinusDestinationColor = GL_ONE_MINUS_DST_COLOR,
    DestinationAlpha = GL_DST_ALPHA,
    OneMinusDestinationAlpha = GL_ONE_MINUS_DST_ALPHA,
    SourceAlphaSaturated = GL_SRC_ALPHA_SATURATE,
    BlendColor = GL_CONSTANT_COLOR,
};

// Signed, because glSamplerParameteri takes its values as GLint.
enum class SamplerFilter : GLint { Nearest = GL_NEAREST, Linear = GL_LINEAR };

enum class SamplerAddressMode : GLint {
    Repeat = GL_REPEAT,
    MirrorRepeat = GL_MIRRORED_REPEAT,
    ClampToEdge = GL_CLAMP_TO_EDGE,
};

} // namespace metal
