#pragma once

#include "engine/scene/Node.h"

#include <vector>

namespace engine {

class Camera;
class EventCustom;
class EventListenerCustom;
class NavMesh;
class Physics3DWorld;
class PhysicsWorld;

/// The root of what is shown. It is drawn once for each of its visible cameras, of which it brings one along.
class Scene : public Node {
public:
    static Scene* create();
    static Scene* createWithSize(const Size& size);
    bool init() override;
    bool initWithSize(const Size& size);
    ~Scene() override;

    std::string getDescription() const override;

    /// The cameras that have entered the scene, in the order in which they draw.
    const std::vector<Camera*>& getCameras();
    Camera* getDefaultCamera() const { return _defaultCamera; }
    void setCameraOrderDirty() { _cameraOrderDirty = true; }
    void onProjectionChanged(EventCustom* event);

    /// eyeTransform moves every camera; eyeProjection, when there is one, takes the place of their
    /// projections.
    virtual void render(Renderer* renderer, const Mat4& eyeTransform, const Mat4* eyeProjection);

    /// Whether this scene goes on showing the one that ran before it and leaves that one itself, as a
    /// transition does.
    virtual bool takesOverFrom(const Scene* /*previous*/) const { return false; }

    /// The default camera stays.
    void removeAllChildren() override;

    PhysicsWorld* getPhysicsWorld() const { return _physicsWorld.get(); }
    Physics3DWorld* getPhysics3DWorld() const { return _physics3DWorld; }
    NavMesh* getNavMesh() const { return _navMesh; }
    void setNavMesh(NavMesh* navMesh);
    /// The camera whose pass shows the debug drawing.
    void setPhysics3DDebugCamera(Camera* camera);
    void setNavMeshDebugCamera(Camera* camera);
    void stepPhysicsAndNavigation(float dt);

protected:
    Scene();

private:
    friend class Camera; // joins and leaves the list

    template <class Draw>
    void renderThrough(Camera* camera, Renderer* renderer, const Mat4& eyeTransform,
                       const Mat4* eyeProjection, Draw draw);

    std::vector<Camera*> _cameras;
    Camera* _defaultCamera;
    bool _cameraOrderDirty = true;
    EventListenerCustom* _projectionListener;

    std::unique_ptr<PhysicsWorld> _physicsWorld;
    Physics3DWorld* _physics3DWorld = nullptr;
    Camera* _physics3DDebugCamera = nullptr;
    NavMesh* _navMesh = nullptr;
    Camera* _navMeshDebugCamera = nullptr;
};

} // namespace engine
