/*
 * Three small value types for colour (bytes without alpha, bytes with alpha, floats), with
 * conversions, comparisons, named constants and float arithmetic. Conversions between the types
 * are explicit, so the call site shows where alpha is dropped or precision lost. Every way from
 * floats to bytes passes through Color4B, which keeps the rounding in one place. Members that need
 * a later class to be complete are defined after all three classes, and the constants come last
 * because a constexpr object needs its own class complete.
 */
#pragma once

#include <cstdint>

namespace engine {

class Color4B;
class Color4F;

// Colours without alpha compare as opaque ones. Bytes and floats compare after converting one side, and which
// one depends on their order: a == b and b == a can differ.

/// Red, green and blue from 0 to 255.
class Color3B {
public:
    static const Color3B WHITE;
    static const Color3B YELLOW;
    static const Color3B GREEN;
    static const Color3B BLUE;
    static const Color3B RED;
    static const Color3B MAGENTA;
    static const Color3B BLACK;
    static const Color3B ORANGE;
    static const Color3B GRAY;

    constexpr Color3B() = default;
    constexpr Color3B(std::uint8_t r, std::uint8_t g, std::uint8_t b) : r(r), g(g), b(b) {}
    // Drops alpha, so colours that differ only in alpha give the same result.
    explicit constexpr Color3B(const Color4B& color);
    explicit constexpr Color3B(const Color4F& color);

    constexpr bool operator==(const Color3B& right) const = default;
    constexpr bool operator==(const Color4B& right) const;
    constexpr bool operator==(const Color4F& right) const;
    constexpr bool equals(const Color3B& other) const { return *this == other; }

    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
};

/// Red, green, blue and alpha from 0 to 255.
class Color4B {
public:
    static const Color4B WHITE;
    static const Color4B YELLOW;
    static const Color4B GREEN;
    static const Color4B BLUE;
    static const Color4B RED;
    static const Color4B MAGENTA;
    static const Color4B BLACK;
    static const Color4B ORANGE;
    static const Color4B GRAY;

    // Gives transparent black, with alpha 0, which is not equal to BLACK with its alpha of 255.
    constexpr Color4B() = default;
    constexpr Color4B(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a)
        : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4B(const Color3B& color, std::uint8_t a = 255)
        : Color4B(color.r, color.g, color.b, a) {}
    explicit constexpr Color4B(const Color4F& color);

    void set(std::uint8_t newR, std::uint8_t newG, std::uint8_t newB, std::uint8_t newA) {
        *this = {newR, newG, newB, newA};
    }

    constexpr bool operator==(const Color4B& right) const = default;
    constexpr bool operator==(const Color3B& right) const { return *this == Color4B(right); }
    constexpr bool operator==(const Color4F& right) const;

    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;
};

/// Red, green, blue and alpha from 0 to 1. Arithmetic does not clamp.
class Color4F {
public:
    static const Color4F WHITE;
    static const Color4F YELLOW;
    static const Color4F GREEN;
    static const Color4F BLUE;
    static const Color4F RED;
    static const Color4F MAGENTA;
    static const Color4F BLACK;
    static const Color4F ORANGE;
    static const Color4F GRAY;

    constexpr Color4F() = default;
    constexpr Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4F(const Color3B& color, float a = 1)
        : Color4F(color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, a) {}
    explicit constexpr Color4F(const Color4B& color)
        : Color4F(color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f) {}

    constexpr bool operator==(const Color4F& right) const = default;
    // Alpha must be exactly 1; then the floats are cut to bytes. Color4F::ORANGE ==
    // Color3B::ORANGE holds, since 0.5 * 255 = 127.5 becomes 127. The other way round, 127 / 255
    // is about 0.498, not 0.5, and the comparison is false.
    constexpr bool operator==(const Color3B& right) const { return a == 1 && Color3B(*this) == right; }
    constexpr bool operator==(const Color4B& right) const { return *this == Color4F(right); }

    // Alpha takes part like the other components: the sum of two opaque colours has alpha 2.
    constexpr Color4F operator+(const Color4F& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
    constexpr Color4F operator-(const Color4F& c) const { return {r - c.r, g - c.g, b - c.b, a - c.a}; }
    constexpr Color4F operator*(const Color4F& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
    // A zero component in the divisor gives infinity or NaN in that component; dividing by RED
    // does so for green and blue.
    constexpr Color4F operator/(const Color4F& c) const { return {r / c.r, g / c.g, b / c.b, a / c.a}; }
    constexpr Color4F operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color4F operator/(float s) const { return {r / s, g / s, b / s, a / s}; }
    // The compound forms work out the whole result before assigning it, so c may be this same
    // colour.
    Color4F& operator+=(const Color4F& c) { return *this = *this + c; }
    Color4F& operator-=(const Color4F& c) { return *this = *this - c; }
    Color4F& operator*=(const Color4F& c) { return *this = *this * c; }
    Color4F& operator/=(const Color4F& c) { return *this = *this / c; }
    Color4F& operator*=(float s) { return *this = *this * s; }
    Color4F& operator/=(float s) { return *this = *this / s; }

    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;
};

// Cuts the fraction off and does not clamp. After the step through int, the byte cast keeps the
// low eight bits: 2.0 gives 510, which becomes 254. Bring components back to 0 to 1 first when
// arithmetic may have left that range.
constexpr Color4B::Color4B(const Color4F& color)
    : Color4B(static_cast<std::uint8_t>(static_cast<int>(color.r * 255.0f)),
              static_cast<std::uint8_t>(static_cast<int>(color.g * 255.0f)),
              static_cast<std::uint8_t>(static_cast<int>(color.b * 255.0f)),
              static_cast<std::uint8_t>(static_cast<int>(color.a * 255.0f))) {}
constexpr Color3B::Color3B(const Color4B& color) : Color3B(color.r, color.g, color.b) {}
constexpr Color3B::Color3B(const Color4F& color) : Color3B(Color4B(color)) {}

constexpr bool Color3B::operator==(const Color4B& right) const {
    return Color4B(*this) == right;
}
// The floats are compared exactly, so a component matches only if it equals the byte divided by
// 255.0f.
constexpr bool Color3B::operator==(const Color4F& right) const {
    return Color4F(*this) == right;
}
// Bytes decide here, so different floats can match one colour: 0.5 and 0.499 both become 127.
constexpr bool Color4B::operator==(const Color4F& right) const {
    return *this == Color4B(right);
}

inline constexpr Color3B Color3B::WHITE(255, 255, 255);
inline constexpr Color3B Color3B::YELLOW(255, 255, 0);
inline constexpr Color3B Color3B::GREEN(0, 255, 0);
inline constexpr Color3B Color3B::BLUE(0, 0, 255);
inline constexpr Color3B Color3B::RED(255, 0, 0);
inline constexpr Color3B Color3B::MAGENTA(255, 0, 255);
inline constexpr Color3B Color3B::BLACK(0, 0, 0);
inline constexpr Color3B Color3B::ORANGE(255, 127, 0);
inline constexpr Color3B Color3B::GRAY(166, 166, 166);

// Built from the constants above with the default alpha of 255, so those must be defined first,
// and a change there carries over.
inline constexpr Color4B Color4B::WHITE(Color3B::WHITE);
inline constexpr Color4B Color4B::YELLOW(Color3B::YELLOW);
inline constexpr Color4B Color4B::GREEN(Color3B::GREEN);
inline constexpr Color4B Color4B::BLUE(Color3B::BLUE);
inline constexpr Color4B Color4B::RED(Color3B::RED);
inline constexpr Color4B Color4B::MAGENTA(Color3B::MAGENTA);
inline constexpr Color4B Color4B::BLACK(Color3B::BLACK);
inline constexpr Color4B Color4B::ORANGE(Color3B::ORANGE);
inline constexpr Color4B Color4B::GRAY(Color3B::GRAY);

// Written out as floats, not derived from the bytes, so a change to a byte constant does not reach
// these.
inline constexpr Color4F Color4F::WHITE(1, 1, 1, 1);
inline constexpr Color4F Color4F::YELLOW(1, 1, 0, 1);
inline constexpr Color4F Color4F::GREEN(0, 1, 0, 1);
inline constexpr Color4F Color4F::BLUE(0, 0, 1, 1);
inline constexpr Color4F Color4F::RED(1, 0, 0, 1);
inline constexpr Color4F Color4F::MAGENTA(1, 0, 1, 1);
inline constexpr Color4F Color4F::BLACK(0, 0, 0, 1);
inline constexpr Color4F Color4F::ORANGE(1, 0.5f, 0, 1);
inline constexpr Color4F Color4F::GRAY(0.65f, 0.65f, 0.65f, 1);

} // namespace engine
