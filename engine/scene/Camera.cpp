/*
 * Turns a node's place in the world into the matrices through which a scene is drawn, and maps
 * points between world and window with them. The view, its product with the projection and the
 * frustum are cached. getViewMatrix compares the node's world transform with the last one and
 * marks the other two stale, so their readers go through it first; a new projection marks them
 * too. On entering and leaving a scene the camera joins and leaves that scene's list.
 */
#include "engine/scene/Camera.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/math/AABB.h"
#include "engine/math/Vec4.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/CameraBackgroundBrush.h"
#include "engine/scene/Scene.h"

#include <cstring>

namespace engine {

Camera* Camera::_visitingCamera = nullptr;

namespace {

Viewport defaultViewport;

} // namespace

const Viewport& Camera::getDefaultViewport() {
    return defaultViewport;
}

void Camera::setDefaultViewport(const Viewport& viewport) {
    defaultViewport = viewport;
}

Camera* Camera::getDefaultCamera() {
    const Scene* scene = Director::getInstance()->getRunningScene();
    return scene ? scene->getDefaultCamera() : nullptr;
}

Camera* Camera::create() {
    auto* camera = new Camera;
    finishCreate(camera, camera->initDefault());
    // The other two factories leave the depth at -1, so a camera made here draws over theirs until
    // setDepth says otherwise.
    camera->setDepth(0);
    return camera;
}

Camera* Camera::createPerspective(float fieldOfView, float aspectRatio, float nearPlane, float farPlane) {
    auto* camera = new Camera;
    return finishCreate(camera, camera->initPerspective(fieldOfView, aspectRatio, nearPlane, farPlane));
}

Camera* Camera::createOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane) {
    auto* camera = new Camera;
    return finishCreate(camera, camera->initOrthographic(zoomX, zoomY, nearPlane, farPlane));
}

Camera::~Camera() {
    setBackgroundBrush(nullptr);
}

// Projection and view

bool Camera::initDefault() {
    const Size& size = _director->getWinSize();
    switch (_director->getProjection()) {
    case Director::Projection::ORTHO_2D:
        initOrthographic(size.width, size.height, -1024, 1024);
        setPosition3D(Vec3::ZERO);
        setRotation3D(Vec3::ZERO);
        break;
    case Director::Projection::PERSPECTIVE_3D: {
        const float zEye = _director->getZEye();
        // The far plane lies half a window height behind z = 0: with zEye 500 and a height of 600
        // it is 800 away, so nodes down to z = -300 are seen.
        initPerspective(60, size.width / size.height, 10, zEye + size.height / 2);
        // Set before lookAt, which takes its direction from the position.
        setPosition3D({size.width / 2, size.height / 2, zEye});
        lookAt({size.width / 2, size.height / 2, 0}, Vec3::UNIT_Y);
        break;
    }
    default:
        log("unrecognized projection");
    }
    return true;
}

bool Camera::initPerspective(float fieldOfView, float aspectRatio, float nearPlane, float farPlane) {
    Mat4::createPerspective(fieldOfView, aspectRatio, nearPlane, farPlane, &_projection);
    _viewProjectionDirty = _frustumDirty = true;
    return true;
}

bool Camera::initOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane) {
    Mat4::createOrthographicOffCenter(0, zoomX, 0, zoomY, nearPlane, farPlane, &_projection);
    _viewProjectionDirty = _frustumDirty = true;
    return true;
}

const Mat4& Camera::getViewMatrix() const {
    const Mat4 worldTransform = getNodeToWorldTransform();
    // An exact comparison of bytes notices a move of the camera or of an ancestor without being
    // told, and spares the inverse while nothing moves.
    if (std::memcmp(worldTransform.m, _worldTransform.m, sizeof worldTransform.m) != 0) {
        _viewProjectionDirty = _frustumDirty = true;
        _worldTransform = worldTransform;
        _view = worldTransform.getInversed();
    }
    return _view;
}

const Mat4& Camera::getViewProjectionMatrix() const {
    // Called for its effect: it may mark the product stale, so it has to come before the test.
    getViewMatrix();
    if (_viewProjectionDirty) {
        _viewProjectionDirty = false;
        Mat4::multiply(_projection, _view, &_viewProjection);
    }
    return _viewProjection;
}

void Camera::setAdditionalProjection(const Mat4& additionalProjection) {
    // Multiplies onto the current projection, so repeated calls add up.
    _projection = additionalProjection * _projection;
    _viewProjectionDirty = _frustumDirty = true;
    getViewProjectionMatrix();
}

void Camera::lookAt(const Vec3& target, const Vec3& up) {
    // A camera looks along its own -z, so z points from the target back to it. At (0, 0, 5),
    // looking at the origin with up (0, 1, 0), z is (0, 0, 1), x is (1, 0, 0) and y is (0, 1, 0).
    // The target must differ from the position, and up must not be parallel to the line between
    // them, or an axis has no direction.
    const Vec3 z = (getPosition3D() - target).getNormalized();
    Vec3 x, y;
    Vec3::cross(up.getNormalized(), z, &x);
    x.normalize();
    Vec3::cross(z, x, &y);
    y.normalize();

    Quaternion rotation(Mat4(x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, 0, 0, 0, 1));
    rotation.normalize();
    setRotationQuat(rotation);
}

// World and window

Vec2 Camera::projectGL(const Vec3& worldPoint) const {
    Vec4 clip;
    getViewProjectionMatrix().transformVector(Vec4(worldPoint.x, worldPoint.y, worldPoint.z, 1), &clip);
    ENGINE_ASSERT(clip.w != 0, "clipPos.w can't be 0.0f!");
    const Size& window = _director->getWinSize();
    // Dividing by w gives -1 to 1 across the window, which is then shifted and scaled: 0 in a
    // window 800 wide becomes 400.
    return {(clip.x / clip.w + 1) * 0.5f * window.width, (clip.y / clip.w + 1) * 0.5f * window.height};
}

Vec2 Camera::project(const Vec3& worldPoint) const {
    const Vec2 point = projectGL(worldPoint);
    return {point.x, _director->getWinSize().height - point.y};
}

Vec3 Camera::unproject(const Vec3& screenPoint) const {
    Vec3 result;
    unproject(_director->getWinSize(), &screenPoint, &result);
    return result;
}

void Camera::unproject(const Size& viewport, const Vec3* src, Vec3* dst) const {
    ENGINE_ASSERT(src && dst, "vec3 can not be null");
    const Vec3 flipped(src->x, viewport.height - src->y, src->z);
    unprojectGL(viewport, &flipped, dst);
}

Vec3 Camera::unprojectGL(const Vec3& screenPoint) const {
    Vec3 result;
    unprojectGL(_director->getWinSize(), &screenPoint, &result);
    return result;
}

void Camera::unprojectGL(const Size& viewport, const Vec3* src, Vec3* dst) const {
    ENGINE_ASSERT(src && dst, "vec3 can not be null");
    // The reverse of projectGL: x = 200 in a width of 800 becomes -0.5. Depths from 0 to 1 spread
    // to -1 to 1.
    Vec4 point(src->x / viewport.width * 2 - 1, src->y / viewport.height * 2 - 1, src->z * 2 - 1, 1);
    getViewProjectionMatrix().getInversed().transformVector(&point);
    *dst = {point.x, point.y, point.z};
    if (point.w != 0)
        *dst = *dst / point.w;
}

float Camera::getDepthInView(const Mat4& transform) const {
    Vec3 inView;
    getNodeToWorldTransform().getInversed().transformPoint(
        {transform.m[12], transform.m[13], transform.m[14]}, &inView);
    // In view space what lies ahead has a negative z, so -5 becomes a depth of 5, and a place
    // behind the camera gets a negative one.
    return -inView.z;
}

bool Camera::isVisibleInFrustum(const AABB* box) const {
    // Asking for the view finds out whether the camera has moved.
    getViewMatrix();
    if (_frustumDirty) {
        _frustum.initFrustum(this);
        _frustumDirty = false;
    }
    return !_frustum.isOutOfFrustum(*box);
}

// In a scene

void Camera::setDepth(std::int8_t depth) {
    if (_depth == depth)
        return;
    _depth = depth;
    if (_scene)
        _scene->setCameraOrderDirty();
}

int Camera::getRenderOrder() const {
    // Depth -1 gives 32511, 0 gives 32512 and 1 gives 32513, so the order follows the depth.
    return 127 * 256 + _depth;
}

void Camera::setScene(Scene* scene) {
    if (_scene == scene)
        return;
    // The scene's list holds a bare pointer to the camera, so the camera leaves the old list
    // before it joins another. Erasing keeps the rest in order; only joining has to mark the order
    // dirty.
    if (_scene) {
        auto& cameras = _scene->_cameras;
        const auto position = std::find(cameras.begin(), cameras.end(), this);
        if (position != cameras.end())
            cameras.erase(position);
    }
    _scene = scene;
    if (scene && std::find(scene->_cameras.begin(), scene->_cameras.end(), this) == scene->_cameras.end()) {
        scene->_cameras.push_back(this);
        scene->setCameraOrderDirty();
    }
}

void Camera::onEnter() {
    // A scene given earlier through setScene is kept.
    if (!_scene)
        if (Scene* scene = getScene())
            setScene(scene);
    Node::onEnter();
}

void Camera::onExit() {
    setScene(nullptr);
    Node::onExit();
}

void Camera::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    _viewProjectionUpdated = _transformUpdated;
    Node::visit(renderer, parentTransform, parentFlags);
}

void Camera::apply() {
    _viewProjectionUpdated = _transformUpdated;
    applyViewport();
}

void Camera::applyViewport() {
    _director->getRenderer()->setViewPort(defaultViewport.x, defaultViewport.y, defaultViewport.width,
                                          defaultViewport.height);
}

void Camera::clearBackground() {
    if (_backgroundBrush)
        _backgroundBrush->drawBackground(this);
}

void Camera::setBackgroundBrush(CameraBackgroundBrush* brush) {
    replaceHeld(_backgroundBrush, brush);
}

bool Camera::isBrushValid() const {
    return _backgroundBrush && _backgroundBrush->isValid();
}

bool isScreenPointInRect(const Vec2& screenPoint, const Camera* camera, const Mat4& worldToLocal,
                         const Rect& rect, Vec3* hitPoint) {
    if (!camera || rect.size.width <= 0 || rect.size.height <= 0)
        return false;

    Vec3 near, far;
    // Two depths on the same line of sight are enough, since the whole line counts and not just
    // the stretch between them.
    worldToLocal.transformPoint(camera->unprojectGL({screenPoint.x, screenPoint.y, -1}), &near);
    worldToLocal.transformPoint(camera->unprojectGL({screenPoint.x, screenPoint.y, 1}), &far);
    const Vec3 ray = far - near;
    // The rectangle lies in the plane z = 0.
    if (ray.z == 0)
        return false;
    // Goes to where z is 0: near (0, 0, 10) and far (20, 0, -10) give a factor of -0.5 and the hit
    // (10, 0, 0).
    const Vec3 hit = near - ray * (near.z / ray.z);
    // Also written when the hit lies outside the rectangle; the early returns leave it alone.
    if (hitPoint)
        *hitPoint = hit;
    return rect.containsPoint({hit.x, hit.y});
}

} // namespace engine
