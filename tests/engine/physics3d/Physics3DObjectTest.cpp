/*
 * Checks single physics objects and the conversions between the engine's and Bullet's types. Some
 * tests look at return values, velocities and reference counts right after a call, while the one
 * on kinematic bodies needs the fixture's world and its frames.
 */
#include "tests/engine/physics3d/Stage3D.h"

using namespace engine;
using namespace testing;

namespace {

struct Physics3DObjectTest : Test, Stage3D {};

TEST_F(Physics3DObjectTest, TransformsMeanTheSameOnBothSides) {
    const Quaternion turn(Vec3(1, 2, 3), 0.7f);
    Mat4 matrix = placedAt({4, 5, 6});
    matrix.rotate(turn);
    Vec3 expected;
    // A point sent through both transforms shows that rotation and translation are applied in the
    // same order on both sides.
    matrix.transformPoint({1, 0, -2}, &expected);

    const btTransform converted = convertMat4TobtTransform(matrix);
    EXPECT_THAT(convertbtVector3ToVec3(converted({1, 0, -2})), IsAt3D(expected.x, expected.y, expected.z));
    // The dot product of two unit quaternions is 1 when they are the same rotation.
    EXPECT_NEAR(converted.getRotation().dot(convertQuatTobtQuat(turn)), 1, 1e-5);
    EXPECT_EQ(convertbtQuatToQuat(convertQuatTobtQuat(turn)), turn);
    EXPECT_THAT(convertbtTransformToMat4(converted).m, ElementsAreArray(matrix.m));
}

TEST_F(Physics3DObjectTest, NeedsAShape) {
    const Physics3DColliderDes collider;
    // A missing shape is answered with a null object, so callers have to check what create
    // returns.
    EXPECT_EQ(makeBody(nullptr, 1), nullptr);
    EXPECT_EQ(Physics3DCollider::create(&collider), nullptr);
}

TEST_F(Physics3DObjectTest, AnswersImpulsesByMassAndShape) {
    const Physics3DRigidBodyDes description{2, {9, 9, 9}, ballShape(), {}, false};
    Physics3DRigidBody* ball = Physics3DRigidBody::create(&description);
    ball->applyImpulse({4, 0, 0}, {0, 0.5f, 0});
    EXPECT_THAT(ball->getLinearVelocity(), IsAt3D(2, 0, 0));
    // The impulse of 4 on a mass of 2 gives a speed of 2. Applied 0.5 above the centre it turns
    // with 0.5 * 4 = 2 about -Z, and 2 / 0.2 = 10. The 9s in the description have no part in this.
    EXPECT_THAT(ball->getAngularVelocity(), IsAt3D(0, 0, -10)) << "the inertia of the ball is 0.2";
}

TEST_F(Physics3DObjectTest, AKinematicBodyStaysUntilItIsSetFree) {
    addGround();
    Physics3DRigidBody* ball = makeBall();
    ball->setKinematic(true);
    const Node* node = add(ball, {0, 2, 0});
    run(30);
    EXPECT_THAT(node->getPosition3D(), IsAt3D(0, 2, 0));

    // Gravity must take hold again without any push, though the ball has been still for 30 frames.
    ball->setKinematic(false);
    run(300);
    EXPECT_THAT(node->getPosition3D(), IsNear3D(0, 0.5f, 0, 0.02f));
    EXPECT_FALSE(ball->getRigidBody()->isActive()) << "it can sleep again";
}

TEST_F(Physics3DObjectTest, ListsAConstraintOnce) {
    Physics3DRigidBody* body = makeBall();
    Physics3DConstraint* link = makeLink(body, makeBall());
    body->addConstraint(link);
    body->addConstraint(link);
    // This link is not in the body's list, so removing it must leave the list as it is.
    body->removeConstraint(makeLink(body, makeBall()));
    ASSERT_EQ(body->getConstraintCount(), 1u);
    // One reference is from creation and one from the body. Had the second addConstraint retained
    // it again, there would be three.
    EXPECT_EQ(link->getReferenceCount(), 2u);
    // The suffix picks the overload that takes an index; a plain 0 could also be a null pointer.
    body->removeConstraint(0u);
    EXPECT_EQ(link->getReferenceCount(), 1u);
    EXPECT_DEATH(body->getConstraint(0), "idx < _constraintList.size");
}

} // namespace
