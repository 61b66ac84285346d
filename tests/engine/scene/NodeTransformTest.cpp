/*
 * Checks the matrices that a node builds from position, anchor, scale, rotation and skew, and the
 * conversions between node, parent and world that rest on them. Each case sends a point through
 * the transform and compares the result with coordinates worked out by hand. Other tests change a
 * property after the transform has been used, to see that it is built anew and that values set
 * from outside last as long as they should.
 */
#include "engine/math/AffineTransform.h"
#include "tests/engine/scene/Probe.h"

using namespace engine;

namespace {

// Sines and cosines of floats do not give round results, so points are compared with this margin
// on each axis.
constexpr float TOLERANCE = 1e-3f;

void expectNear(const Vec2& actual, const Vec2& expected, const std::string& what = "") {
    EXPECT_NEAR(actual.x, expected.x, TOLERANCE) << what;
    EXPECT_NEAR(actual.y, expected.y, TOLERANCE) << what;
}

using NodeTransformTest = NodeFixture;

TEST_F(NodeTransformTest, PlacesPointsInTheParent) {
    // With the anchor in the middle, (10, 5) is the point that lands on the position. Scaling by
    // (2, -1) turns the offset (10, 5) of the far corner into (20, -5), hence (120, 45).
    const struct {
        const char* what;
        std::function<void(Node*)> set;
        Vec2 point; ///< of a node of 20 x 10 points that stands on (100, 50) with its middle
        Vec2 inParent;
    } cases[] = {
        {"anchor", [](Node*) {}, {10, 5}, {100, 50}},
        {"ignored anchor", [](Node* n) { n->setIgnoreAnchorPointForPosition(true); }, {0, 0}, {100, 50}},
        {"scale", [](Node* n) { n->setScale(2, -1); }, {20, 10}, {120, 45}},
        {"rotation is clockwise", [](Node* n) { n->setRotation(90); }, {20, 5}, {100, 40}},
        {"rotation about the anchor",
         [](Node* n) {
             // The lower left corner now stands on (100, 50), but the node still turns about its
             // middle at (110, 55), so half a turn takes the corner to (120, 60).
             n->setIgnoreAnchorPointForPosition(true);
             n->setRotation(180);
         },
         {0, 0},
         {120, 60}},
        {"rotation about y",
         [](Node* n) {
             // Seen from the front, the offset of 10 along x shrinks to 10 * cos 60° = 5.
             n->setRotation3D({0, 60, 0});
         },
         {20, 5},
         {105, 50}},
        {"unequal rotations turn the axes apart",
         [](Node* n) {
             // Each axis turns clockwise by its own angle. The offset 10 along x points straight
             // down after 90 degrees, and the offset 5 along y becomes 5 * (sin 30°, cos 30°).
             n->setRotationSkewX(30);
             n->setRotationSkewY(90);
         },
         {20, 10},
         {100 + 5 * 0.5f, 40 + 5 * 0.8660254f}},
        {"equal rotations after unequal ones",
         [](Node* n) {
             n->setRotationSkewX(30);
             n->setRotationSkewY(50);
             // Replaces both angles, so nothing of the 30 and 50 may be left in the result.
             n->setRotation(90);
         },
         {20, 5},
         {100, 40}},
        {"skew", [](Node* n) { n->setSkewX(45); }, {10, 10}, {105, 55}},
        {"scale before rotation",
         [](Node* n) {
             // Scale acts first whatever the order of the setters: the offset 10 becomes 30 along
             // x and is then turned to point down, which gives 50 - 30 = 20.
             n->setRotation(90);
             n->setScaleX(3);
         },
         {20, 5},
         {100, 20}},
    };
    for (const auto& [what, set, point, inParent] : cases) {
        Node* node = Node::create();
        node->setContentSize({20, 10});
        node->setAnchorPoint({0.5f, 0.5f});
        node->setPosition(100, 50);
        set(node);
        expectNear(PointApplyTransform(point, node->getNodeToParentTransform()), inParent, what);
    }
}

TEST_F(NodeTransformTest, AnglesAndQuaternionAgree) {
    Node* node = Node::create();
    node->setRotation3D({20, -30, 40});
    Node* copy = Node::create();
    // The copy knows the quaternion alone, so its angles have to be worked out from it.
    copy->setRotationQuat(node->getRotationQuat());
    const Vec3 angles = copy->getRotation3D();
    EXPECT_NEAR(angles.x, 20, TOLERANCE);
    EXPECT_NEAR(angles.y, -30, TOLERANCE);
    EXPECT_NEAR(angles.z, 40, TOLERANCE);
}

TEST_F(NodeTransformTest, ConvertsBetweenNodeAndWorld) {
    Node* parent = Node::create();
    parent->setPosition(10, 20);
    parent->setScale(2);
    Node* node = Node::create();
    node->setContentSize({4, 6});
    node->setAnchorPoint({0.5f, 0.5f});
    node->setPosition(30, 40);
    node->setRotation(90);
    parent->addChild(node);

    // AR counts from the anchor. That point lies on (30, 40) in the parent, and the parent doubles
    // it and adds (10, 20).
    expectNear(node->convertToWorldSpaceAR({0, 0}), {70, 100});
    // (4, 3) lies 2 to the right of the anchor. The rotation turns this into 2 downwards, so (30,
    // 38) in the parent and (70, 96) in the world.
    expectNear(node->convertToWorldSpace({4, 3}), {70, 96});
    expectNear(node->convertToNodeSpace({70, 96}), {4, 3});
    expectNear(node->convertToNodeSpaceAR({70, 96}), {2, 0});
    expectNear(PointApplyAffineTransform({4, 3}, node->getNodeToWorldAffineTransform()), {70, 96});
    // With an ancestor given, the conversion stops there and leaves out the parent's own scale and
    // position.
    expectNear(PointApplyTransform({4, 3}, node->getNodeToParentTransform(parent)), {30, 38});

    // The box is in the parent's coordinates. A quarter turn swaps 4 x 6 for 6 x 4 around the
    // middle (30, 40).
    const Rect box = node->getBoundingBox();
    expectNear(box.origin, {27, 38});
    expectNear(box.size, {6, 4});

    // Moving the parent has to reach the child's world transform although the child itself has not
    // changed.
    parent->setPosition(0, 0);
    expectNear(node->convertToWorldSpaceAR({0, 0}), {60, 80});
}

TEST_F(NodeTransformTest, AdditionalTransformOutlivesOtherChanges) {
    Node* node = Node::create();
    node->setPosition(10, 0);
    const auto place = [node] { return PointApplyTransform({1, 0}, node->getNodeToParentTransform()); };
    expectNear(place(), {11, 0});

    // This transform acts on the node's points before its own: (1, 0) becomes (3, 5), and the
    // position adds 10.
    node->setAdditionalTransform(AffineTransformMake(3, 0, 0, 3, 0, 5));
    expectNear(place(), {13, 5});
    // The visit uses the transform, and the new position after it forces a rebuild, which must
    // still contain the additional part.
    node->visit(nullptr, Mat4::IDENTITY, 0);
    node->setPosition(20, 0);
    expectNear(place(), {23, 5});
    expectNear(PointApplyTransform({23, 5}, node->getParentToNodeTransform()), {1, 0});

    node->setAdditionalTransform(nullptr);
    expectNear(place(), {21, 0});

    Mat4 given;
    Mat4::createTranslation(7, 7, 0, &given);
    // A matrix given whole replaces the one made from the properties until one of them changes:
    // the next setPosition drops it again.
    node->setNodeToParentTransform(given);
    expectNear(place(), {8, 7});
    node->setPosition(30, 0);
    expectNear(place(), {31, 0});
}

TEST_F(NodeTransformTest, NormalizedPositionFollowsTheParentsSize) {
    Node* parent = Node::create();
    parent->setContentSize({200, 100});
    Node* node = Node::create();
    parent->addChild(node);
    node->setPositionNormalized({0.5f, 0.25f});
    // The fraction becomes a position when the parent is visited, not when it is set.
    expectNear(node->getPosition(), {0, 0});

    parent->visit(nullptr, Mat4::IDENTITY, 0);
    expectNear(node->getPosition(), {100, 25});
    parent->setContentSize({400, 100});
    parent->visit(nullptr, Mat4::IDENTITY, 0);
    expectNear(node->getPosition(), {200, 25});

    // A plain position ends the tie to the parent's size. Otherwise a width of 800 would put the
    // node at x = 400.
    node->setPosition(1, 2);
    parent->setContentSize({800, 100});
    parent->visit(nullptr, Mat4::IDENTITY, 0);
    expectNear(node->getPosition(), {1, 2});
}

using NodeTransformDeathTest = NodeTransformTest;

TEST_F(NodeTransformDeathTest, HasNoSingleValueForUnequalOnes) {
    Node* node = Node::create();
    // The two axes now differ in scale, and the next line turns one axis alone, so a getter for a
    // single value has nothing true to return.
    node->setScale(1, 2);
    node->setRotationSkewX(3);
    EXPECT_DEATH(node->getScale(), "Assertion");
    EXPECT_DEATH(node->getRotation(), "Assertion");
    EXPECT_DEATH(node->getRotation3D(), "Assertion");
}

} // namespace
