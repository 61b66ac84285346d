#pragma once

#include "engine/scene/Frustum.h"
#include "engine/scene/Node.h"

namespace engine {

class CameraBackgroundBrush;
struct AABB;
struct Viewport;

/// The place and the lens through which a scene is drawn. It joins the scene's cameras when it enters the
/// scene.
class Camera : public Node {
public:
    /// Null outside a render pass of a scene, and while no touch is offered to the nodes.
    static Camera* getVisitingCamera() { return _visitingCamera; }
    /// That of the running scene, if there is one.
    static Camera* getDefaultCamera();
    /// The window's viewport, in pixels.
    static const Viewport& getDefaultViewport();
    static void setDefaultViewport(const Viewport& viewport);

    /// Sees the plane z = 0 of the window, one unit to a point.
    static Camera* create();
    static Camera* createPerspective(float fieldOfView, float aspectRatio, float nearPlane, float farPlane);
    static Camera* createOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane);
    bool initDefault();
    bool initPerspective(float fieldOfView, float aspectRatio, float nearPlane, float farPlane);
    bool initOrthographic(float zoomX, float zoomY, float nearPlane, float farPlane);
    ~Camera() override;

    const Mat4& getProjectionMatrix() const { return _projection; }
    const Mat4& getViewMatrix() const;
    const Mat4& getViewProjectionMatrix() const;
    /// Applied after the projection, until the next init.
    void setAdditionalProjection(const Mat4& additionalProjection);
    virtual void lookAt(const Vec3& target, const Vec3& up);
    /// Whether the camera had moved when it was last applied or visited.
    bool isViewProjectionUpdated() const { return _viewProjectionUpdated; }

    /// Between the world and the window, in points. y runs down from the top; with GL, up from the bottom.
    Vec2 project(const Vec3& worldPoint) const;
    Vec2 projectGL(const Vec3& worldPoint) const;
    Vec3 unproject(const Vec3& screenPoint) const;
    void unproject(const Size& viewport, const Vec3* src, Vec3* dst) const;
    Vec3 unprojectGL(const Vec3& screenPoint) const;
    void unprojectGL(const Size& viewport, const Vec3* src, Vec3* dst) const;

    /// How far in front of the camera the transform puts its origin.
    float getDepthInView(const Mat4& transform) const;
    bool isVisibleInFrustum(const AABB* box) const;

    /// Cameras with a higher depth draw later, over the others.
    void setDepth(std::int8_t depth);
    std::int8_t getDepth() const { return _depth; }
    int getRenderOrder() const;
    unsigned int getCameraFlag() const { return _cameraFlag; }
    void setScene(Scene* scene);

    void apply();
    void applyViewport();
    void clearBackground();
    void setBackgroundBrush(CameraBackgroundBrush* brush);
    bool isBrushValid() const;

    void onEnter() override;
    void onExit() override;
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

    /// Set by the scene while it renders and by the event dispatcher while it offers a touch.
    static Camera* _visitingCamera;

protected:
    Camera() = default;

private:
    Scene* _scene = nullptr;
    Mat4 _projection;
    mutable Mat4 _view;
    mutable Mat4 _worldTransform; // that the view was made from
    mutable Mat4 _viewProjection;
    mutable bool _viewProjectionDirty = true;
    bool _viewProjectionUpdated = false;
    unsigned int _cameraFlag = 1;
    mutable Frustum _frustum;
    mutable bool _frustumDirty = true;
    std::int8_t _depth = -1;
    CameraBackgroundBrush* _backgroundBrush = nullptr;
};

/// Whether a point of the window, seen through the camera, lies in a rectangle of a node's own space.
/// hitPoint, when given, receives the place where the line of sight meets the rectangle's plane.
bool isScreenPointInRect(const Vec2& screenPoint, const Camera* camera, const Mat4& worldToLocal,
                         const Rect& rect, Vec3* hitPoint);

} // namespace engine
