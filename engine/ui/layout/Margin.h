/*
 * Holds four distances as plain values that are compared exactly, member by member.
 */
#pragma once

namespace engine::ui {

/// The space that is kept free around a widget.
class Margin {
public:
    // Only declared here, as the class is still incomplete at this point; the constexpr definition
    // has to follow below it.
    static const Margin ZERO;

    constexpr Margin() = default;
    constexpr Margin(float left, float top, float right, float bottom)
        : left(left), top(top), right(right), bottom(bottom) {}

    void setMargin(float newLeft, float newTop, float newRight, float newBottom) {
        *this = {newLeft, newTop, newRight, newBottom};
    }

    constexpr bool operator==(const Margin&) const = default;
    constexpr bool equals(const Margin& other) const { return *this == other; }

    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;
};

inline constexpr Margin Margin::ZERO{};

} // namespace engine::ui
