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
class SceneNavigation;
class ScenePhysics2D;
class ScenePhysics3D;

/// The root of what is shown. It is drawn once for each of its visible cameras, of which it brings one along.
class Scene : public Node {
public:
    static Scene* create();
    static Scene* createWithSize(const Size& size);
    bool init() override;
    bool initWithSize(const Size& size);
    /// With a 2D and a 3D world. Inline, so that only a caller needs engine/physics and engine/physics3d.
    static Scene* createWithPhysics() {
        auto* scene = new Scene;
        return finishCreate(scene, scene->initWithPhysics());
    }
    bool initWithPhysics() {
        createPhysicsWorld();
        return Scene::init() && createPhysics3DWorld();
    }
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

    /// Each of these three is defined in the room of its class, which a program has to ask for.
    PhysicsWorld* getPhysicsWorld() const;
    Physics3DWorld* getPhysics3DWorld() const;
    NavMesh* getNavMesh() const;
    void setNavMesh(SceneNavigation* navMesh);
    /// The camera whose pass shows the debug drawing.
    void setPhysics3DDebugCamera(Camera* camera);
    void setNavMeshDebugCamera(Camera* camera);
    void stepPhysicsAndNavigation(float dt);

protected:
    Scene();

    /// Defined in engine/physics and in engine/physics3d.
    void createPhysicsWorld();
    bool createPhysics3DWorld();

private:
    friend class Camera; // joins and leaves the list

    template <class Draw>
    void renderThrough(Camera* camera, Renderer* renderer, const Mat4& eyeTransform,
                       const Mat4* eyeProjection, Draw draw);

    std::vector<Camera*> _cameras;
    Camera* _defaultCamera;
    bool _cameraOrderDirty = true;
    EventListenerCustom* _projectionListener;

    std::unique_ptr<ScenePhysics2D> _physicsWorld;
    ScenePhysics3D* _physics3DWorld = nullptr;
    Camera* _physics3DDebugCamera = nullptr;
    SceneNavigation* _navMesh = nullptr;
    Camera* _navMeshDebugCamera = nullptr;
};

} // namespace engine
