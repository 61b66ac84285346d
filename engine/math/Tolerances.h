#pragma once

namespace engine {

/// Shorter vectors have no direction, matrices with a smaller determinant no inverse.
inline constexpr float MATH_TINY_LENGTH = 2e-37f;
/// Added where a zero would make an angle undefined.
inline constexpr float MATH_ANGLE_BIAS = 1e-37f;
inline constexpr float MATH_SMALL = 1e-6f;
/// The step from 1 to the next float.
inline constexpr float MATH_FLOAT_EPSILON = 0x1p-23f;

} // namespace engine
