#pragma once

#include <cmath>

namespace engine {

/// Scales a vector to length 1, unless it is shorter than the least length, where rounding would choose its
/// direction.
template <class V>
void normalize(V& v, float leastLength) {
    const float squared = v.lengthSquared();
    if (squared == 1)
        return;
    const float length = std::sqrt(squared);
    if (length >= leastLength)
        v.scale(1 / length);
}

} // namespace engine
