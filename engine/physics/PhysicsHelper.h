/*
 * Converts single values and whole arrays between the engine's types and Chipmunk's, so that the
 * other physics classes needn't cast. Going to Chipmunk is exact, while coming back rounds to a
 * float's roughly seven digits.
 */
#pragma once

#include "engine/math/Rect.h"
#include "engine/math/Size.h"
#include "engine/math/Vec2.h"

#include <chipmunk/chipmunk.h>

#include <algorithm>
#include <numbers>
#include <vector>

namespace engine {

/// Converts between the engine's floats and Chipmunk's doubles.
class PhysicsHelper {
public:
    static constexpr double RADIANS_PER_DEGREE = std::numbers::pi / 180;

    static float cpfloat2float(cpFloat value) { return static_cast<float>(value); }
    static cpVect point2cpv(const Vec2& point) { return {point.x, point.y}; }
    static Vec2 cpv2point(const cpVect& v) { return {cpfloat2float(v.x), cpfloat2float(v.y)}; }
    static cpVect size2cpv(const Size& size) { return {size.width, size.height}; }
    static Size cpv2size(const cpVect& v) { return {cpfloat2float(v.x), cpfloat2float(v.y)}; }
    // Chipmunk wants left, bottom, right, top: a 30 x 40 rectangle at (10, 20) becomes 10, 20, 40,
    // 60.
    static cpBB rect2cpbb(const Rect& rect) {
        return cpBBNew(rect.getMinX(), rect.getMinY(), rect.getMaxX(), rect.getMaxY());
    }

    // The caller provides room for count elements in out. A negative count is taken as zero, and
    // nothing is written.
    static cpVect* points2cpvs(const Vec2* in, cpVect* out, int count) {
        std::transform(in, in + std::max(count, 0), out, point2cpv);
        return out;
    }
    static std::vector<cpVect> points2cpvs(const Vec2* in, int count) {
        std::vector<cpVect> out(std::max(count, 0));
        points2cpvs(in, out.data(), count);
        return out;
    }
    static Vec2* cpvs2points(const cpVect* in, Vec2* out, int count) {
        std::transform(in, in + std::max(count, 0), out, cpv2point);
        return out;
    }
};

} // namespace engine
