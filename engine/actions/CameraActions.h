#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Vec3.h"

#include <limits>

namespace engine {

/// Turns the node in space as if a camera looked at it from another side. The view stays when the action
/// ends.
class ActionCamera : public ActionInterval {
public:
    /// Starts again from the front.
    ActionCamera* clone() const override;
    ActionInterval* reverse() const override;

    // These need a node to turn.
    void setEye(const Vec3& eye);
    void setEye(float x, float y, float z) { setEye({x, y, z}); }
    const Vec3& getEye() const { return _eye; }
    void setCenter(const Vec3& center);
    const Vec3& getCenter() const { return _center; }
    void setUp(const Vec3& up);
    const Vec3& getUp() const { return _up; }

    void updateTransform();

    /// Goes back to the front, without telling the node.
    void restore();

protected:
    /// The eye is so close that only its direction counts.
    static constexpr float DISTANCE = std::numeric_limits<float>::epsilon();

    Vec3 _center;
    Vec3 _eye{0, 0, DISTANCE};
    Vec3 _up{0, 1, 0};
};

/// Leads the eye over a sphere around the middle of the node.
class OrbitCamera : public ActionCamera {
public:
    /// Angles are in degrees: Z from the axis towards the viewer, X around that axis. A radius or angle that
    /// is not a number stands for where the eye is at the start.
    static OrbitCamera* create(float duration, float radius, float deltaRadius, float angleZ,
                               float deltaAngleZ, float angleX, float deltaAngleX);
    bool initWithDuration(float duration, float radius, float deltaRadius, float angleZ, float deltaAngleZ,
                          float angleX, float deltaAngleX);
    OrbitCamera* clone() const override;

    void startWithTarget(Node* target) override;
    void update(float t) override;

    /// Where the eye is; the angles are in radians.
    void sphericalRadius(float* newRadius, float* zenith, float* azimuth) const;

private:
    float _radius = 0;
    float _deltaRadius = 0;
    float _angleZ = 0;
    float _deltaAngleZ = 0;
    float _angleX = 0;
    float _deltaAngleX = 0;
};

} // namespace engine
