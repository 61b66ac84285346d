/*
 * Builds a scene with physics, checks its size and its 3D world, then drops a body from height 0
 * to show that stepping the scene moves the node.
 */
#include "engine/base/AutoreleasePool.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(SceneWithPhysicsTest, HasBothWorldsAndTheSizeOfTheWindow) {
    const HeadlessDirector director;
    const AutoreleasePool pool;
    Scene* scene = Scene::createWithPhysics();
    EXPECT_TRUE(scene->getContentSize().equals(director->getWinSize()));
    EXPECT_NE(scene->getPhysics3DWorld(), nullptr);

    Node* node = Node::create();
    scene->addChild(node);
    node->addComponent(PhysicsBody::createCircle(1));
    for (int i = 0; i < 2; ++i)
        scene->stepPhysicsAndNavigation(0.5f);
    // That is -24.5: the speed gained in one step, -49, times one more step of 0.5.
    EXPECT_FLOAT_EQ(node->getPositionY(), -98 * 0.5f * 0.5f);

    EXPECT_EQ(Scene::create()->getPhysicsWorld(), nullptr);
}
