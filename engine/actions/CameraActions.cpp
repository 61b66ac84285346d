/*
 * Turns a node by giving it a look-at matrix as its additional transform. The eye, centre and up
 * vectors are the shared state: each setter stores one and has updateTransform() rebuild the
 * matrix, which reads _target, so the action must have been started first. When an OrbitCamera
 * starts, it fills in what was given as not a number from the current eye; its update() then turns
 * a radius and two angles into a new eye for each t.
 */
#include "engine/actions/CameraActions.h"

#include "engine/actions/ReverseTime.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float PI = std::numbers::pi_v<float>;
constexpr float RADIANS_PER_DEGREE = PI / 180;

} // namespace

ActionCamera* ActionCamera::clone() const {
    return finishCreate(new ActionCamera, true);
}

// The move is wrapped and not negated number by number. OrbitCamera has no reverse() of its own
// and takes this one.
ActionInterval* ActionCamera::reverse() const {
    return ReverseTime::create(this);
}

void ActionCamera::setEye(const Vec3& eye) {
    _eye = eye;
    updateTransform();
}

void ActionCamera::setCenter(const Vec3& center) {
    _center = center;
    updateTransform();
}

void ActionCamera::setUp(const Vec3& up) {
    _up = up;
    updateTransform();
}

// These values repeat the member initialisers of the class, so the two must change together.
void ActionCamera::restore() {
    _center = {};
    _eye = {0, 0, DISTANCE};
    _up = {0, 1, 0};
}

void ActionCamera::updateTransform() {
    Mat4 view;
    Mat4::createLookAt(_eye, _center, _up, &view);
    const Vec2& anchor = _target->getAnchorPointInPoints();
    // The two shifts make the view turn about the anchor point: the anchor goes to the origin, the
    // view is applied, and the anchor goes back. At a zero anchor both would change nothing.
    if (!anchor.isZero()) {
        Mat4 toAnchor;
        Mat4 fromAnchor;
        Mat4::createTranslation(anchor.x, anchor.y, 0, &toAnchor);
        Mat4::createTranslation(-anchor.x, -anchor.y, 0, &fromAnchor);
        view = toAnchor * view * fromAnchor;
    }
    _target->setAdditionalTransform(view);
}

OrbitCamera* OrbitCamera::create(float duration, float radius, float deltaRadius, float angleZ,
                                 float deltaAngleZ, float angleX, float deltaAngleX) {
    return createWithDuration<OrbitCamera>(duration, radius, deltaRadius, angleZ, deltaAngleZ, angleX,
                                           deltaAngleX);
}

bool OrbitCamera::initWithDuration(float duration, float radius, float deltaRadius, float angleZ,
                                   float deltaAngleZ, float angleX, float deltaAngleX) {
    _radius = radius;
    _deltaRadius = deltaRadius;
    _angleZ = angleZ;
    _deltaAngleZ = deltaAngleZ;
    _angleX = angleX;
    _deltaAngleX = deltaAngleX;
    return ActionInterval::initWithDuration(duration);
}

OrbitCamera* OrbitCamera::clone() const {
    return create(_duration, _radius, _deltaRadius, _angleZ, _deltaAngleZ, _angleX, _deltaAngleX);
}

void OrbitCamera::startWithTarget(Node* target) {
    ActionCamera::startWithTarget(target);
    float radius;
    float zenith;
    float azimuth;
    sphericalRadius(&radius, &zenith, &azimuth);
    // The radius comes back in units of DISTANCE, as _radius is given, but the angles come in
    // radians and must become degrees. The default eye gives 1, 0 and 0.
    if (std::isnan(_radius))
        _radius = radius;
    if (std::isnan(_angleZ))
        _angleZ = zenith / RADIANS_PER_DEGREE;
    if (std::isnan(_angleX))
        _angleX = azimuth / RADIANS_PER_DEGREE;
}

void OrbitCamera::update(float t) {
    if (!_target)
        return;
    const float radius = (_radius + _deltaRadius * t) * DISTANCE;
    const float zenith = (_angleZ + _deltaAngleZ * t) * RADIANS_PER_DEGREE;
    const float azimuth = (_angleX + _deltaAngleX * t) * RADIANS_PER_DEGREE;
    // With radius 1, angleZ 90 and angleX 0 the direction is about (1, 0, 0), so the eye stands
    // one DISTANCE to the right of the centre.
    const Vec3 direction(std::sin(zenith) * std::cos(azimuth), std::sin(zenith) * std::sin(azimuth),
                         std::cos(zenith));
    setEye(direction * radius + _center);
}

void OrbitCamera::sphericalRadius(float* newRadius, float* zenith, float* azimuth) const {
    // Both lengths are divisors below. An eye on the z axis has no length in the plane, and the
    // replacement makes its azimuth 0 instead of not a number.
    const auto orSmallest = [](float length) { return length == 0 ? DISTANCE : length; };
    const Vec3 eye = _eye - _center;
    const float radius = orSmallest(eye.length());
    const float inPlane = orSmallest(Vec2(eye.x, eye.y).length());
    *newRadius = radius / DISTANCE;
    *zenith = std::acos(eye.z / radius);
    *azimuth = std::asin(eye.y / inPlane);
    // The arcsine covers only the half with x from 0 up. Towards (-1, 0) it gives 0, which this
    // turns into PI.
    if (eye.x < 0)
        *azimuth = PI - *azimuth;
}

} // namespace engine
