#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Mat4.h"
#include "engine/physics/CachedImpulses.h"
#include "engine/physics/EdgeShapes.h"
#include "engine/physics/SolidShapes.h"
#include "engine/scene/Component.h"

#include <memory>
#include <optional>

namespace engine {

class PhysicsJoint;
class PhysicsWorld;

/// Makes its node a rigid body, centred on the node's content, while the node stands in a scene with
/// physics. Positions are in the world's space. Rotations are in degrees, clockwise, as a node's; angular
/// velocities in radians per second, counter-clockwise.
class PhysicsBody : public Component {
public:
    static inline const std::string COMPONENT_NAME = "PhysicsBody";

    /// Here and in the setters, a mass or moment of 0 or less is ignored.
    static PhysicsBody* create();
    static PhysicsBody* create(float mass);
    static PhysicsBody* create(float mass, float moment);
    static PhysicsBody* createCircle(float radius,
                                     const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                     const Vec2& offset = Vec2::ZERO);
    static PhysicsBody* createBox(const Size& size,
                                  const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                  const Vec2& offset = Vec2::ZERO);
    static PhysicsBody* createPolygon(const Vec2* points, int count,
                                      const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                      const Vec2& offset = Vec2::ZERO);
    /// Bodies made of edges are not dynamic.
    static PhysicsBody* createEdgeSegment(const Vec2& a, const Vec2& b,
                                          const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                          float border = PhysicsShapeEdge::DEFAULT_BORDER);
    static PhysicsBody* createEdgeBox(const Size& size,
                                      const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                      float border = PhysicsShapeEdge::DEFAULT_BORDER,
                                      const Vec2& offset = Vec2::ZERO);
    static PhysicsBody* createEdgePolygon(const Vec2* points, int count,
                                          const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                          float border = PhysicsShapeEdge::DEFAULT_BORDER);
    static PhysicsBody* createEdgeChain(const Vec2* points, int count,
                                        const PhysicsMaterial& material = PHYSICSBODY_MATERIAL_DEFAULT,
                                        float border = PhysicsShapeEdge::DEFAULT_BORDER);
    bool init() override;
    /// Deletes the joints that it still has.
    ~PhysicsBody() override;

    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }

    /// From a contact or query callback, the simulation follows as soon as the step or query has ended.
    virtual PhysicsShape* addShape(PhysicsShape* shape, bool addMassAndMoment = true);
    void removeShape(PhysicsShape* shape, bool reduceMassAndMoment = true);
    void removeShape(int tag, bool reduceMassAndMoment = true);
    void removeAllShapes(bool reduceMassAndMoment = true);
    PhysicsShape* getShape(int tag) const;
    const Vector<PhysicsShape*>& getShapes() const { return _shapes; }

    /// The setters reach the shapes that the body has now; the getters ask the first.
    void setCategoryBitmask(int bitmask);
    int getCategoryBitmask() const;
    void setCollisionBitmask(int bitmask);
    int getCollisionBitmask() const;
    void setContactTestBitmask(int bitmask);
    int getContactTestBitmask() const;
    void setGroup(int group);
    int getGroup() const;

    /// The first amount added takes the place of the default value, which returns when nothing is left.
    void addMass(float mass);
    void addMoment(float moment);
    /// What is set here stays when the body is scaled. The two belong together: a body whose moment is far
    /// too small for its mass and size gives way at each corner in turn, and sinks through what it lies on.
    void setMass(float mass);
    void setMoment(float moment);
    float getMass() const { return PhysicsHelper::cpfloat2float(_mass.value); }
    float getMoment() const { return PhysicsHelper::cpfloat2float(_moment.value); }
    float getArea() const { return PhysicsHelper::cpfloat2float(_area); }
    float getDensity() const;

    /// A body that is not dynamic stops, and from then on moves only as it is told. From a callback, this
    /// happens when the step or query has ended.
    void setDynamic(bool dynamic);
    bool isDynamic() const { return _dynamic; }
    void setRotationEnable(bool enable);
    bool isRotationEnabled() const { return _rotationEnabled; }
    void setGravityEnable(bool enable) { _gravityEnabled = enable; }
    bool isGravityEnabled() const { return _gravityEnabled; }
    /// A disabled body stays in its world's list and takes no part in the simulation.
    void setEnabled(bool enable) override;
    /// A resting body stays where it is until something touches, moves or pushes it. Only a dynamic body that
    /// is being simulated and that no joint holds can be put to rest, and not from a callback.
    void setResting(bool rest);
    bool isResting() const;

    /// Force, impulse and offset are in the body's own space.
    virtual void applyForce(const Vec2& force, const Vec2& offset = Vec2::ZERO);
    virtual void resetForces();
    virtual void applyImpulse(const Vec2& impulse, const Vec2& offset = Vec2::ZERO);
    /// Takes the place of the torque applied so far.
    virtual void applyTorque(float torque);
    virtual void setVelocity(const Vec2& velocity);
    virtual Vec2 getVelocity();
    virtual void setAngularVelocity(float velocity);
    virtual float getAngularVelocity();
    virtual Vec2 getVelocityAtLocalPoint(const Vec2& point);
    virtual Vec2 getVelocityAtWorldPoint(const Vec2& point);
    virtual void setVelocityLimit(float limit) { _velocityLimit = limit; }
    virtual float getVelocityLimit() { return _velocityLimit; }
    virtual void setAngularVelocityLimit(float limit) { _angularVelocityLimit = limit; }
    virtual float getAngularVelocityLimit() { return _angularVelocityLimit; }

    /// The fraction of the speed that update() takes away per second.
    void setLinearDamping(float damping) { _linearDamping = damping; }
    float getLinearDamping() const { return _linearDamping; }
    void setAngularDamping(float damping) { _angularDamping = damping; }
    float getAngularDamping() const { return _angularDamping; }
    void update(float delta) override;

    /// A body that has a node is placed by that node before every step.
    virtual void setPosition(float x, float y);
    Vec2 getPosition() const;
    virtual void setRotation(float degrees);
    float getRotation();
    virtual void setScale(float scaleX, float scaleY);
    /// How far the shapes stand from the position and the rotation.
    void setPositionOffset(const Vec2& offset);
    const Vec2& getPositionOffset() const { return _positionOffset; }
    void setRotationOffset(float degrees);
    float getRotationOffset() const { return _rotationOffset; }
    Vec2 world2Local(const Vec2& point) const;
    Vec2 local2World(const Vec2& point) const;

    /// Places the body where its node stands now, for who cannot wait until the next update does.
    void followNode();
    /// The world has the node's place copied into the body before it steps, and back afterwards.
    void beforeSimulation(const Mat4& parentToWorldTransform, const Mat4& nodeToWorldTransform, float scaleX,
                          float scaleY, float rotation);
    void afterSimulation(const Mat4& parentToWorldTransform, float parentRotation);

    Node* getNode() const { return _owner; }
    cpBody* getCPBody() const { return _cpBody.get(); }
    PhysicsWorld* getWorld() const { return _world; }
    const std::vector<PhysicsJoint*>& getJoints() const { return _joints; }
    /// For the joint; others ask the world to remove it.
    void removeJoint(PhysicsJoint* joint) { std::erase(_joints, joint); }

    void addToPhysicsWorld();
    /// Destroys the joints that the body has in that world.
    void removeFromPhysicsWorld();
    void removeFromWorld() { removeFromPhysicsWorld(); }

    void onAdd() override;
    void onRemove() override;
    void onEnter() override { addToPhysicsWorld(); }
    void onExit() override { removeFromPhysicsWorld(); }

protected:
    PhysicsBody() { _name = COMPONENT_NAME; }

private:
    friend class PhysicsJoint; // enters the list of joints, shares Chipmunk's body
    friend class PhysicsWorld; // writes the link, resumes what was postponed

    static constexpr float DEFAULT_MASS = 1;
    static constexpr float DEFAULT_MOMENT = 200;

    /// A mass or a moment, always above 0. In floats, rounding would leave something of shapes that are gone.
    struct Total {
        explicit Total(cpFloat fallback) : fallback(fallback), value(fallback) {}
        bool set(cpFloat amount);
        void add(cpFloat amount);

        cpFloat fallback;
        cpFloat value;
        bool isDefault = true;
        bool setByUser = false;
    };

    static PhysicsBody* createWith(PhysicsShape* shape, bool dynamic);
    static void updateVelocity(cpBody* body, cpVect gravity, cpFloat damping, cpFloat dt);

    /// The world whose space holds the body. It lags behind getWorld() while a change is pending.
    PhysicsWorld* simulatingWorld() const;
    /// The joints that have a constraint on the body in some space, those about to leave included.
    std::vector<PhysicsJoint*> activeJoints() const;
    /// Gives Chipmunk's body its type, as soon as its space and those of its joints allow it.
    void applyType();
    void applyMassAndMoment();
    void place(const Mat4& nodeToWorldTransform, float rotation);
    bool isCenteredOnOwnersPosition() const;

    std::vector<PhysicsJoint*> _joints;
    Vector<PhysicsShape*> _shapes;
    PhysicsWorld* _world = nullptr;
    /// Shared with the joints, whose constraints may have to stay in a space for longer than this body lives.
    std::shared_ptr<cpBody> _cpBody;
    int _tag = 0;

    bool _dynamic = true;
    bool _rotationEnabled = true;
    bool _gravityEnabled = true;
    Total _mass{DEFAULT_MASS};
    Total _moment{DEFAULT_MOMENT};
    cpFloat _area = 0;
    float _velocityLimit = PHYSICS_INFINITY;
    float _angularVelocityLimit = PHYSICS_INFINITY;
    float _linearDamping = 0;
    float _angularDamping = 0;
    CachedImpulses _cachedImpulses;

    Vec2 _positionOffset;
    float _rotationOffset = 0;
    Vec3 _ownerCenter; // in the owner's space
    float _recordedRotation = 0;
    cpFloat _recordedAngle = 0; // Chipmunk's angle for that rotation
    std::optional<Vec2> _recordedScale = Vec2::ONE;
    std::optional<Vec2> _recordedPosition; // none until the node has placed the body
};

} // namespace engine
