/*
 * Closes a share of the gap to the target per step, at separate rates for rising and falling.
 */
#include "engine/math/MathUtil.h"

#include "engine/base/Assert.h"

namespace engine {

void MathUtil::smooth(float* x, float target, float elapsedTime, float responseTime) {
    smooth(x, target, elapsedTime, responseTime, responseTime);
}

void MathUtil::smooth(float* x, float target, float elapsedTime, float riseTime, float fallTime) {
    ENGINE_ASSERT(x, "");
    const float delta = target - *x;
    // Elapsed time 1 with response time 3 closes 1 / (1 + 3), a quarter of the gap.
    if (elapsedTime > 0)
        *x += delta * elapsedTime / (elapsedTime + (delta > 0 ? riseTime : fallTime));
}

} // namespace engine
