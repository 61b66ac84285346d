/*
 * Holds a width and a height with plain arithmetic on them. Implicit conversions in both
 * directions let a Size be passed where a Vec2 is wanted, and the reverse.
 */
#pragma once

#include "engine/base/Assert.h"
#include "engine/math/Vec2.h"

namespace engine {

/// A width and a height.
class Size {
public:
    static const Size ZERO;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    constexpr Size(const Vec2& v) : width(v.x), height(v.y) {}
    constexpr operator Vec2() const { return {width, height}; }

    void setSize(float newWidth, float newHeight) { *this = {newWidth, newHeight}; }
    // Both sides become a Vec2, so its tolerance applies to width and height.
    bool equals(const Size& other) const { return Vec2(*this).equals(other); }

    constexpr Size operator+(const Size& other) const { return {width + other.width, height + other.height}; }
    constexpr Size operator-(const Size& other) const { return {width - other.width, height - other.height}; }
    constexpr Size operator*(float f) const { return {width * f, height * f}; }
    Size operator/(float f) const {
        ENGINE_ASSERT(f != 0, "Size division by 0.");
        return {width / f, height / f};
    }

    float width = 0;
    float height = 0;
};

// Defined out here because a constexpr object of the class needs the class to be complete.
inline constexpr Size Size::ZERO(0, 0);

} // namespace engine
