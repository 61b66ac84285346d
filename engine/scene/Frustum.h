#pragma once

#include "engine/math/Plane.h"

namespace engine {

struct AABB;
struct OBB;
class Camera;
class Mat4;

/// What a camera sees, between six planes that face outwards. Until it is initialised it culls nothing.
class Frustum {
public:
    bool initFrustum(const Camera* camera);
    bool initFrustum(const Mat4& viewProjection);

    /// True only when the box lies wholly outside one plane; some boxes near a corner pass unseen.
    bool isOutOfFrustum(const AABB& aabb) const;
    bool isOutOfFrustum(const OBB& obb) const;

private:
    template <class NearestCorner>
    bool isOutOfAnyPlane(NearestCorner nearestCorner) const;

    Plane _planes[6]; // left, right, bottom, top, near, far
    bool _clipNearFar = true;
    bool _initialized = false;
};

} // namespace engine
