/*
 * Gives a scene its physics world, made from the default description and put in place of an
 * earlier one.
 */
#include "engine/physics3d/Physics3DWorld.h"
#include "engine/scene/Scene.h"

namespace engine {

bool Scene::createPhysics3DWorld() {
    const Physics3DWorldDes description;
    replaceHeld<ScenePhysics3D>(_physics3DWorld, Physics3DWorld::create(&description));
    return _physics3DWorld != nullptr;
}

Physics3DWorld* Scene::getPhysics3DWorld() const {
    return static_cast<Physics3DWorld*>(_physics3DWorld);
}

} // namespace engine
