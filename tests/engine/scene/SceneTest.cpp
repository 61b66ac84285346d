/*
 * Checks how a scene handles its cameras, its children and its navigation mesh. The fixture enters
 * a scene that holds a probe, and the probe reports its draws to a callback that notes the
 * visiting camera. render() returns those cameras in drawing order, so the tests can compare whole
 * sequences. Some tests put their own callback in place of the fixture's.
 */
#include "engine/scene/Scene.h"
#include "engine/scene/Camera.h"
#include "engine/scene/SceneNavigation.h"
#include "tests/engine/scene/Probe.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace engine;
using testing::ElementsAre;

namespace {

class SceneTest : public NodeFixture {
protected:
    SceneTest() {
        // Keeps the scene alive when a test clears the autorelease pool; the destructor releases
        // it after onExit().
        scene->retain();
        scene->addChild(probe);
        scene->onEnter();
        probe->then = [this](const std::string& event) {
            if (event == "draw")
                drawnFor.push_back(Camera::getVisitingCamera());
        };
    }
    ~SceneTest() override {
        scene->onExit();
        scene->release();
    }

    Camera* addCamera(int depth) {
        Camera* camera = Camera::createOrthographic(200, 100, -1, 1);
        camera->setDepth(depth);
        scene->addChild(camera);
        return camera;
    }
    std::vector<Camera*> render(const Mat4* eyeProjection = nullptr) {
        // Starts afresh, so the result covers a single rendering.
        drawnFor.clear();
        scene->render(director->getRenderer(), Mat4::IDENTITY, eyeProjection);
        return drawnFor;
    }

    Scene* scene = Scene::create();
    Probe* probe = Probe::create("probe", events);
    std::vector<Camera*> drawnFor;
};

TEST_F(SceneTest, IsDrawnOnceForEachCamera) {
    Camera* first = scene->getDefaultCamera();
    EXPECT_EQ(scene->getContentSize().width, HeadlessDirector::WIDTH);
    EXPECT_THAT(render(), ElementsAre(first));

    Camera* above = addCamera(1);
    Camera* below = addCamera(-1);
    Camera* second = addCamera(0);
    // Lower depths are drawn first, and at equal depth the default camera precedes the one added
    // later.
    EXPECT_THAT(render(), ElementsAre(below, first, second, above));

    above->setDepth(-2);
    second->setVisible(false);
    EXPECT_THAT(render(), ElementsAre(above, below, first));
    EXPECT_EQ(Camera::getVisitingCamera(), nullptr);

    above->removeFromParent();
    EXPECT_THAT(render(), ElementsAre(below, first));
}

TEST_F(SceneTest, CamerasMayLeaveWhileItIsDrawn) {
    Camera* last = addCamera(2);
    addCamera(1);
    probe->then = [&](const std::string& event) {
        if (event != "draw")
            return;
        drawnFor.push_back(Camera::getVisitingCamera());
        // Leaves during the first draw, before its own turn at depth 2, so just the default camera
        // and the one at depth 1 draw.
        last->removeFromParent();
    };
    EXPECT_EQ(render().size(), 2u);
}

TEST_F(SceneTest, NodesFindTheCamerasProjection) {
    Mat4 projection;
    // The callback stays in the probe after this body ends, so it may touch the local matrix for
    // "draw" alone.
    probe->then = [&](const std::string& event) {
        if (event == "draw")
            projection = director->getMatrix(PROJECTION_STACK);
    };
    Camera* camera = scene->getDefaultCamera();
    render();
    // Nodes find view and projection combined on the stack, bit for bit the camera's own product.
    EXPECT_EQ(std::memcmp(projection.m, camera->getViewProjectionMatrix().m, sizeof projection.m), 0);

    Mat4 eye;
    Mat4::createOrthographic(10, 10, -1, 1, &eye);
    render(&eye);
    // The eye's matrix replaces the camera's projection; its horizontal scale is 2 / 10 = 0.2.
    EXPECT_NEAR(camera->getProjectionMatrix().m[0], eye.m[0], 1e-4f);
    EXPECT_NEAR(camera->getProjectionMatrix().m[14], eye.m[14], 1e-4f);
}

TEST_F(SceneTest, KeepsItsDefaultCamera) {
    Camera* camera = scene->getDefaultCamera();
    addCamera(1);
    // Removes the children again from within their removal, which the scene has to withstand.
    probe->setOnExitCallback([this] { scene->removeAllChildren(); });
    scene->removeAllChildren();
    EXPECT_EQ(scene->getChildrenCount(), 1);
    EXPECT_THAT(scene->getCameras(), ElementsAre(camera));

    scene->removeAllChildrenWithCleanup(true);
    // Would destroy a default camera that nothing but the pool still held. The new design size
    // then shows that the camera still follows it.
    PoolManager::getInstance()->getCurrentPool()->clear();
    director->getOpenGLView()->setDesignResolutionSize(400, 300, ResolutionPolicy::EXACT_FIT);
    EXPECT_NEAR(camera->projectGL({300, 200, 0}).x, 300, 0.01f);
}

TEST_F(SceneTest, StepsAndShowsItsNavigationMesh) {
    struct TestMesh : SceneNavigation {
        void update(float dt) override { time += dt; }
        void debugDraw(Renderer*) override { shownFor = Camera::getVisitingCamera(); }
        float time = 0;
        Camera* shownFor = nullptr;
    };
    auto* mesh = new TestMesh;
    scene->setNavMesh(mesh);
    // Gives up the reference from new; the scene's own keeps the mesh alive for the checks below.
    mesh->release();
    Camera* camera = addCamera(1);
    scene->setNavMeshDebugCamera(camera);

    scene->stepPhysicsAndNavigation(0.5f);
    render();
    EXPECT_EQ(mesh->time, 0.5f);
    EXPECT_EQ(mesh->shownFor, camera);
}

} // namespace
