/*
 * Draws a node tree once for each visible camera and steps the physics and navigation that belong
 * to it. A frame goes from render through renderThrough, which sets up one camera, lets its caller
 * queue the drawing and runs the renderer before the next camera has its turn.
 * Camera::_visitingCamera names the camera of the current pass while the tree is visited. The
 * world and debug camera pointers may be null, and what depends on them is then left out.
 */
#include "engine/scene/Scene.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SceneNavigation.h"
#include "engine/scene/ScenePhysics2D.h"
#include "engine/scene/ScenePhysics3D.h"
#include "engine/scene/Snapshot.h"

namespace engine {

Scene::Scene() : _defaultCamera(Camera::create()) {
    setIgnoreAnchorPointForPosition(true);
    setAnchorPoint({0.5f, 0.5f});

    // A reference beside the one that being a child brings, so that the camera outlives its
    // removal from the tree. The destructor gives it back.
    _defaultCamera->retain();
    Node::addChild(_defaultCamera);

    _projectionListener = _eventDispatcher->addCustomEventListener(
        Director::EVENT_PROJECTION_CHANGED, [this](EventCustom* event) { onProjectionChanged(event); });
    // Held until the destructor, which needs the listener to unregister it; the callback captures
    // this and must not outlive the scene.
    _projectionListener->retain();
    Camera::_visitingCamera = nullptr;
}

Scene::~Scene() {
    replaceHeld<ScenePhysics3D>(_physics3DWorld, nullptr);
    setPhysics3DDebugCamera(nullptr);
    setNavMesh(nullptr);
    setNavMeshDebugCamera(nullptr);
    _eventDispatcher->removeEventListener(_projectionListener);
    _projectionListener->release();
    _physicsWorld.reset(); // its last contact events may ask the scene for its world
    _defaultCamera->release();
}

Scene* Scene::create() {
    auto* scene = new Scene;
    return finishCreate(scene, scene->init());
}

Scene* Scene::createWithSize(const Size& size) {
    auto* scene = new Scene;
    return finishCreate(scene, scene->initWithSize(size));
}

bool Scene::init() {
    return initWithSize(_director->getWinSize());
}

bool Scene::initWithSize(const Size& size) {
    setContentSize(size);
    return true;
}

std::string Scene::getDescription() const {
    return "<Scene | tag = " + std::to_string(_tag) + ">";
}

void Scene::onProjectionChanged(EventCustom*) {
    _defaultCamera->initDefault();
}

// Sorts only when the order was marked dirty. The sort is stable: cameras with orders 1, 0, 1 come
// out as the second, the first, the third. The result is the live list, so a caller that runs
// callbacks while walking it needs a snapshot.
const std::vector<Camera*>& Scene::getCameras() {
    if (_cameraOrderDirty) {
        std::stable_sort(_cameras.begin(), _cameras.end(), [](const Camera* a, const Camera* b) {
            return a->getRenderOrder() < b->getRenderOrder();
        });
        _cameraOrderDirty = false;
    }
    return _cameras;
}

// The base class takes the default camera out with the rest; the scene's own reference keeps it
// alive until it is added again.
void Scene::removeAllChildren() {
    Node::removeAllChildren();
    if (!_defaultCamera->getParent()) // a callback may have done the same
        addChild(_defaultCamera);
}

template <class Draw>
void Scene::renderThrough(Camera* camera, Renderer* renderer, const Mat4& eyeTransform,
                          const Mat4* eyeProjection, Draw draw) {
    // The inverse cancels the camera's own projection P: E * P^-1 * P leaves the eye's projection
    // E.
    if (eyeProjection)
        camera->setAdditionalProjection(*eyeProjection * camera->getProjectionMatrix().getInversed());
    // Inverted because moving the eye one way moves what it sees the other way.
    camera->setAdditionalTransform(eyeTransform.getInversed());
    _director->pushMatrix(PROJECTION_STACK);
    _director->loadMatrix(PROJECTION_STACK, camera->getViewProjectionMatrix());
    camera->apply();
    camera->clearBackground();
    draw();
    // Runs before the matrix is popped and the next camera applied, since the queued commands
    // belong to this camera.
    renderer->render();
    _director->popMatrix(PROJECTION_STACK);
}

void Scene::render(Renderer* renderer, const Mat4& eyeTransform, const Mat4* eyeProjection) {
    constexpr unsigned int DEFAULT_CAMERA_FLAG = 1;
    Camera* defaultCamera = nullptr;
    const Mat4 transform = getNodeToParentTransform();

    const Snapshot<Camera> cameras(getCameras());
    for (Camera* camera : cameras) {
        // Visiting an earlier camera's pass may have run callbacks that removed this one. The
        // snapshot keeps it alive, but only the live list tells whether it still belongs here. A
        // camera added meanwhile waits for the next render.
        const bool left = std::find(_cameras.begin(), _cameras.end(), camera) == _cameras.end();
        if (left || !camera->isVisible())
            continue;
        Camera::_visitingCamera = camera;
        if (camera->getCameraFlag() == DEFAULT_CAMERA_FLAG)
            defaultCamera = camera;
        renderThrough(camera, renderer, eyeTransform, eyeProjection, [&] {
            visit(renderer, transform, 0);
            if (_navMesh && _navMeshDebugCamera == camera)
                _navMesh->debugDraw(renderer);
        });
    }

    // Without a camera set for it, the debug drawing uses the last one drawn above with the
    // default flag; without either it is skipped. The snapshot still holds that camera here, even
    // if it has left the scene.
    Camera* debugCamera = _physics3DDebugCamera ? _physics3DDebugCamera : defaultCamera;
    if (debugCamera && _physics3DWorld && _physics3DWorld->isDebugDrawEnabled())
        renderThrough(debugCamera, renderer, eyeTransform, eyeProjection,
                      [&] { _physics3DWorld->debugDraw(renderer); });
    Camera::_visitingCamera = nullptr;
}

void Scene::setNavMesh(SceneNavigation* navMesh) {
    replaceHeld(_navMesh, navMesh);
}

void Scene::setPhysics3DDebugCamera(Camera* camera) {
    replaceHeld(_physics3DDebugCamera, camera);
}

void Scene::setNavMeshDebugCamera(Camera* camera) {
    replaceHeld(_navMeshDebugCamera, camera);
}

// A 2D world that does not step by itself is left for others to update. Navigation comes last,
// after both worlds have moved.
void Scene::stepPhysicsAndNavigation(float dt) {
    if (_physicsWorld && _physicsWorld->isAutoStep())
        _physicsWorld->update(dt);
    if (_physics3DWorld)
        _physics3DWorld->stepSimulate(dt);
    if (_navMesh)
        _navMesh->update(dt);
}

} // namespace engine
