/*
 * Builds small Bullet scenes for tests: shapes go into bodies or triggers, two bodies into a link,
 * and Stage3D hangs such objects on nodes of a running scene and steps it. Both run() and end()
 * clear the autorelease pool, so a test must have an object added or held before it calls them.
 */
#pragma once

#include "engine/base/AutoreleasePool.h"
#include "engine/physics3d/Physics3D.h"
#include "engine/physics3d/Physics3DComponent.h"
#include "engine/physics3d/Physics3DConstraint.h"
#include "engine/physics3d/Physics3DRigidBody.h"
#include "engine/physics3d/Physics3DWorld.h"
#include "engine/scene/Scene.h"
#include "tests/support/Vec3Matchers.h"

#include <btBulletDynamicsCommon.h>

namespace engine {

inline void clearPool() {
    PoolManager::getInstance()->getCurrentPool()->clear();
}

inline Mat4 placedAt(const Vec3& position) {
    Mat4 transform;
    Mat4::createTranslation(position, &transform);
    return transform;
}

// Takes half edges, as btBoxShape does: {20, 1, 20} gives a box of 40 by 2 by 40.
inline Physics3DShape* boxShape(const Vec3& halfSize) {
    return Physics3DShape::create(std::make_unique<btBoxShape>(convertVec3TobtVector3(halfSize)));
}

inline Physics3DShape* ballShape() {
    return Physics3DShape::create(std::make_unique<btSphereShape>(0.5f));
}

// A mass of 0 makes a body static in Bullet, which addGround() relies on.
inline Physics3DRigidBody* makeBody(Physics3DShape* shape, float mass, const Vec3& position = {}) {
    const Physics3DRigidBodyDes description{mass, {}, shape, placedAt(position), false};
    return Physics3DRigidBody::create(&description);
}

inline Physics3DRigidBody* makeBall(const Vec3& position = {}) {
    return makeBody(ballShape(), 1, position);
}

/// A cube with edges of 2.
inline Physics3DCollider* makeTrigger() {
    const Physics3DColliderDes description{.shape = boxShape(Vec3::ONE), .trigger = true};
    return Physics3DCollider::create(&description);
}

/// Hangs the second body 2 below the first.
inline Physics3DConstraint* makeLink(Physics3DRigidBody* upper, Physics3DRigidBody* lower) {
    // Each pivot is in its own body's frame: the origin of upper meets the point 2 above the
    // origin of lower.
    return Physics3DConstraint::create(
        std::make_unique<btPoint2PointConstraint>(*upper->getRigidBody(), *lower->getRigidBody(),
                                                  btVector3(0, 0, 0), btVector3(0, 2, 0)),
        upper, lower);
}

inline Vec3 positionOf(const Physics3DObject* object) {
    // The matrix is stored by columns, so elements 12 to 14 hold the translation.
    return Vec3(object->getWorldTransform().m + 12);
}

inline Physics3DComponent* componentOf(const Node* node) {
    return static_cast<Physics3DComponent*>(
        node->getComponent(Physics3DComponent::getPhysics3DComponentName()));
}

/// A running scene with physics. Running it clears the pool, as a frame does.
struct Stage3D {
    Stage3D() { scene->onEnter(); }
    ~Stage3D() { end(); }

    // May be called early by a test: the destructor's second call then finds no scene and just
    // clears the pool.
    void end() {
        if (scene && scene->isRunning())
            scene->onExit();
        scene = nullptr;
        clearPool();
    }

    Node* add(Physics3DObject* object, const Vec3& position, Node* parent = nullptr) {
        Node* node = Node::create();
        node->setPosition3D(position);
        node->addComponent(Physics3DComponent::create(object));
        (parent ? parent : scene.get())->addChild(node);
        return node;
    }

    /// Its top is at height 0.
    Physics3DRigidBody* addGround() {
        // Half a height of 1 around y = -1 puts the top at 0.
        Physics3DRigidBody* ground = makeBody(boxShape({20, 1, 20}), 0);
        add(ground, {0, -1, 0});
        return ground;
    }

    void run(int frames) {
        for (int i = 0; i < frames; ++i) {
            clearPool();
            scene->stepPhysicsAndNavigation(1 / 60.0f);
        }
    }

    // Must stay declared before world, whose initialiser reads it.
    Held<Scene> scene{Scene::createWithPhysics()};
    Physics3DWorld* world = scene->getPhysics3DWorld();
};

} // namespace engine
