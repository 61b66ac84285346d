/*
 * Checks the camera's way from world to screen and back, what it sees, and hit tests that build on
 * both. The design size is fixed at 200 by 100, and the expected points follow from it.
 * projectGL() counts y from the bottom and project() from the top, so the same place has two
 * heights.
 */
#include "engine/scene/Camera.h"
#include "engine/math/AABB.h"
#include "tests/engine/scene/Probe.h"

using namespace engine;

namespace {

// In points; leaves room for the rounding of float matrices.
constexpr float TOLERANCE = 0.01f;

void expectNear(const Vec2& actual, const Vec2& expected) {
    EXPECT_NEAR(actual.x, expected.x, TOLERANCE);
    EXPECT_NEAR(actual.y, expected.y, TOLERANCE);
}

// Gives each test the same design size, whatever the size of the window.
class CameraTest : public NodeFixture {
protected:
    CameraTest() {
        director->getOpenGLView()->setDesignResolutionSize(200, 100, ResolutionPolicy::EXACT_FIT);
    }
};

TEST_F(CameraTest, ShowsOneUnitAsOnePoint) {
    for (const auto projection : {Director::Projection::ORTHO_2D, Director::Projection::PERSPECTIVE_3D}) {
        director->setProjection(projection);
        const Camera* camera = Camera::create();
        expectNear(camera->projectGL({0, 0, 0}), {0, 0});
        expectNear(camera->projectGL({150, 20, 0}), {150, 20});
        // 20 from the bottom is 100 - 20 = 80 from the top.
        expectNear(camera->project({150, 20, 0}), {150, 80});

        const Vec3 world(30, 40, 5);
        const Vec2 screen = camera->project(world);
        // A screen point stands for a ray. Two depths give two points on it, and t is the share of
        // the way between them at which z is 5; there the ray must meet the original place.
        const Vec3 near = camera->unproject({screen.x, screen.y, 0.5f});
        const Vec3 far = camera->unproject({screen.x, screen.y, 1});
        const float t = (world.z - near.z) / (far.z - near.z);
        expectNear({near.x + t * (far.x - near.x), near.y + t * (far.y - near.y)}, {world.x, world.y});
    }
}

TEST_F(CameraTest, FollowsItsPlace) {
    Camera* camera = Camera::createOrthographic(200, 100, -100, 100);
    expectNear(camera->projectGL({50, 20, 0}), {50, 20});
    camera->setPosition(10, 0);
    // The camera went 10 to the right, so the point appears 10 further left.
    expectNear(camera->projectGL({50, 20, 0}), {40, 20});

    // Ends at x = -5, left of a view that starts at the camera's x. With the camera at -10 the
    // view begins inside the box.
    const AABB box{{-15, 0, 0}, {-5, 10, 10}};
    EXPECT_FALSE(camera->isVisibleInFrustum(&box));
    camera->setPosition(-10, 0);
    EXPECT_TRUE(camera->isVisibleInFrustum(&box));
}

TEST_F(CameraTest, LooksAtATarget) {
    Camera* camera = Camera::createPerspective(90, 2, 1, 1000);
    camera->setPosition3D({100, 0, 0});
    camera->lookAt({0, 0, 0}, {0, 1, 0});
    // At a distance of 100, an angle of 90 degrees shows 100 units above the centre, which fill 50
    // points. So 100 units up lead to y = 100. Seen from positive x, negative z lies to the right,
    // so 100 units that way lead to x = 150.
    expectNear(camera->projectGL({0, 0, 0}), {100, 50});
    expectNear(camera->projectGL({0, 100, 0}), {100, 100});
    expectNear(camera->projectGL({0, 0, -100}), {150, 50});

    Mat4 place;
    Mat4::createTranslation(60, 5, 5, &place);
    // Only the distance along the view counts, 100 - 60; the offsets in y and z do not.
    EXPECT_NEAR(camera->getDepthInView(place), 40, TOLERANCE);
}

TEST_F(CameraTest, HitsRectanglesAsSeen) {
    Node* node = Node::create();
    node->setPosition(50, 20);
    node->setScale(2);
    const Camera* camera = Camera::create();
    // The node's place and scale turn a square of 10 into the screen area from 50, 20 to 70, 40.
    // The point 69, 39 is 9.5, 9.5 in the node, so it also hits a rectangle that starts at 9, 9.
    // Rectangles without a positive size are never hit.
    const struct {
        Vec2 point;
        Rect rect;
        bool hit;
    } cases[] = {
        {{51, 21}, {0, 0, 10, 10}, true},   {{69, 39}, {0, 0, 10, 10}, true},
        {{49, 21}, {0, 0, 10, 10}, false},  {{51, 41}, {0, 0, 10, 10}, false},
        {{51, 21}, {0, 0, 0, 10}, false},   {{51, 21}, {0, 0, 10, -10}, false},
        {{69, 39}, {9, 9, 100, 100}, true},
    };
    for (const auto& [point, rect, hit] : cases)
        EXPECT_EQ(isScreenPointInRect(point, camera, node->getWorldToNodeTransform(), rect, nullptr), hit)
            << point.x << ' ' << point.y;

    Vec3 place;
    EXPECT_FALSE(
        isScreenPointInRect({30, 20}, camera, node->getWorldToNodeTransform(), {0, 0, 1, 1}, &place));
    // The place is filled in even on a miss, in the node's units: (30 - 50) / 2 = -10.
    expectNear({place.x, place.y}, {-10, 0});
    EXPECT_FALSE(isScreenPointInRect({51, 21}, nullptr, Mat4::IDENTITY, {0, 0, 10, 10}, nullptr));
}

} // namespace
