#pragma once

#include "engine/math/Quaternion.h"
#include "engine/physics3d/Physics3DObject.h"
#include "engine/scene/Component.h"

namespace engine {

/// Ties a 3D object to a node: the object is in the scene's world while the node is in the scene, and each
/// follows the other.
class Physics3DComponent : public Component {
public:
    enum PhysicsSyncFlag { SYNC_NONE, SYNC_NODE_TO_PHYSICS, SYNC_PHYSICS_TO_NODE, SYNC_BOTH };

    static Physics3DComponent* create(Physics3DObject* object, const Vec3& translationInPhysics = Vec3::ZERO,
                                      const Quaternion& rotationInPhysics = Quaternion::identity());
    static const std::string& getPhysics3DComponentName();
    bool init() override;
    ~Physics3DComponent() override;

    Physics3DObject* getPhysics3DObject() const { return _object; }
    /// In the world, the one takes the other's place.
    void setPhysics3DObject(Physics3DObject* object);
    /// Where the node stands as seen from the object.
    void setTransformInPhysics(const Vec3& translation, const Quaternion& rotation);
    void setSyncFlag(PhysicsSyncFlag flag) { _syncFlag = flag; }

    /// A disabled component keeps its object out of the world, and still synchronises.
    void setEnabled(bool enabled) override;
    void addToPhysicsWorld(Physics3DWorld* world);

    /// A node that comes back finds its component enabled or disabled as it was before it left.
    void onEnter() override;
    void onExit() override;
    void onRemove() override;

    void preSimulate();
    void postSimulate();
    void syncNodeToPhysics();
    void syncPhysicsToNode();

protected:
    Physics3DComponent() = default;

private:
    friend class Physics3DWorld;

    void insertObject(Physics3DWorld* world);
    void registerWith(Physics3DWorld* world);
    void unregister();
    void leaveWorld();
    bool canSynchronise() const { return _owner && _object && _object->getCollisionObject(); }

    Mat4 _transformInPhysics;
    Mat4 _inverseTransformInPhysics;
    Held<Physics3DObject> _object;
    PhysicsSyncFlag _syncFlag = SYNC_BOTH;
    Physics3DWorld* _world = nullptr; // that lists the component
    bool _disabledByLeaving = false;
};

} // namespace engine
