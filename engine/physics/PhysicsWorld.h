#pragma once

#include "engine/base/Held.h"
#include "engine/base/Vector.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsContact.h"
#include "engine/scene/DrawNode.h"
#include "engine/scene/ScenePhysics2D.h"

#include <functional>

namespace engine {

class PhysicsJoint;
class Scene;

struct PhysicsRayCastInfo {
    PhysicsShape* shape;
    Vec2 start;
    Vec2 end;
    Vec2 contact;
    Vec2 normal;
    float fraction; // of the way from start to end
    void* data;     // always null
};

/// A query goes on while its callback returns true.
using PhysicsRayCastCallbackFunc = std::function<bool(PhysicsWorld&, const PhysicsRayCastInfo&, void* data)>;
using PhysicsQueryCallbackFunc = std::function<bool(PhysicsWorld&, PhysicsShape&, void* data)>;

/// The 2D physics of one scene, which owns it and steps it once a frame.
///
/// Contact and query callbacks run while Chipmunk's space must not change, and may all the same add and
/// remove anything. Bodies and joints then leave the space at the next update, where they always enter it.
class PhysicsWorld : public ScenePhysics2D {
public:
    static constexpr int DEBUGDRAW_NONE = 0;
    static constexpr int DEBUGDRAW_SHAPE = 1;
    static constexpr int DEBUGDRAW_JOINT = 2;
    static constexpr int DEBUGDRAW_CONTACT = 4;
    static constexpr int DEBUGDRAW_ALL = DEBUGDRAW_SHAPE | DEBUGDRAW_JOINT | DEBUGDRAW_CONTACT;

    /// For the scene, which deletes it.
    static PhysicsWorld* construct(Scene* scene);
    ~PhysicsWorld() override;

    /// In points per second squared.
    const Vec2& getGravity() const { return _gravity; }
    void setGravity(const Vec2& gravity);

    /// Without automatic steps, step() simulates exactly the time that it is given.
    bool isAutoStep() const override { return _autoStep; }
    void setAutoStep(bool autoStep) { _autoStep = autoStep; }
    void step(float delta);
    void update(float delta, bool userCall = false) override;

    /// The time scale of automatic steps.
    float getSpeed() const { return _speed; }
    void setSpeed(float speed) { _speed = speed; }
    /// Only every so many updates simulate, with the time of them all.
    int getUpdateRate() const { return _updateRate; }
    void setUpdateRate(int rate) { _updateRate = rate; }
    /// That time is cut into so many steps. More than one sets the update rate to 1.
    int getSubsteps() const { return _substeps; }
    void setSubsteps(int substeps);
    /// Above 0: so many equal steps a second, whatever the update rate and the substeps.
    int getFixedUpdateRate() const { return _fixedUpdateRate; }
    void setFixedUpdateRate(int rate) { _fixedUpdateRate = rate; }

    void setPreUpdateCallback(const std::function<void()>& callback) { _preUpdateCallback = callback; }
    void setPostUpdateCallback(const std::function<void()>& callback) { _postUpdateCallback = callback; }

    /// A body that has a node joins and leaves by itself.
    virtual void addBody(PhysicsBody* body);
    /// Destroys the body's joints.
    virtual void removeBody(PhysicsBody* body);
    virtual void removeBody(int tag);
    /// Leaves the joints to their bodies.
    virtual void removeAllBodies();
    const Vector<PhysicsBody*>& getAllBodies() const { return _bodies; }
    PhysicsBody* getBody(int tag) const;

    virtual void addJoint(PhysicsJoint* joint);
    /// A joint that is not destroyed belongs to the caller, who may delete or add it once it has no world.
    virtual void removeJoint(PhysicsJoint* joint, bool destroy = true);
    /// Joints added since the last update stay.
    virtual void removeAllJoints(bool destroy = true);

    void rayCast(const PhysicsRayCastCallbackFunc& func, const Vec2& start, const Vec2& end, void* data);
    /// Finds shapes by their bounding boxes.
    void queryRect(const PhysicsQueryCallbackFunc& func, const Rect& rect, void* data);
    void queryPoint(const PhysicsQueryCallbackFunc& func, const Vec2& point, void* data);
    /// These two know nothing of bodies added since the last update or query.
    Vector<PhysicsShape*> getShapes(const Vec2& point) const;
    PhysicsShape* getShape(const Vec2& point) const;

    /// Each update draws what the mask names into a node of the running scene, or of its own if none runs.
    int getDebugDrawMask() const { return _debugDrawMask; }
    void setDebugDrawMask(int mask);

protected:
    explicit PhysicsWorld(Scene* scene) : _scene(scene) {}
    bool init();

    virtual void addBodyOrDelay(PhysicsBody* body);
    virtual void removeBodyOrDelay(PhysicsBody* body);
    virtual void updateBodies();
    virtual void updateJoints();

    /// These five change the space, so it must not be locked.
    virtual void doAddBody(PhysicsBody* body);
    virtual void doRemoveBody(PhysicsBody* body);
    virtual void doRemoveJoint(PhysicsJoint* joint);
    virtual void addShape(PhysicsShape* shape);
    virtual void removeShape(PhysicsShape* shape);

    virtual bool collisionBeginCallback(PhysicsContact& contact);
    virtual bool collisionPreSolveCallback(PhysicsContact& contact);
    virtual void collisionPostSolveCallback(PhysicsContact& contact);
    virtual void collisionSeparateCallback(PhysicsContact& contact);

    virtual void debugDraw();

private:
    friend class PhysicsBody;
    friend class PhysicsJoint;
    friend class PhysicsShape;
    friend class PhysicsWorldCallback;

    /// Null for no space.
    static PhysicsWorld* of(const cpSpace* space);

    /// Everything in Chipmunk that calls back runs inside this. What that postpones comes afterwards.
    template <class Function>
    void whileLocked(Function function) {
        ++_locks;
        function();
        if (--_locks == 0)
            catchUp();
    }
    bool isLocked() const { return _locks > 0; }
    /// Leaves them as they are until catchUp().
    void postpone(PhysicsBody* body) { _postponedBodies.pushBack(body); }
    void postpone(PhysicsShape* shape) { _postponedShapes.pushBack(shape); }
    void catchUp();

    void listenToCollisions();
    bool areKeptApartByJoint(const PhysicsBody* a, const PhysicsBody* b) const;
    void dispatch(PhysicsContact& contact, PhysicsContact::EventCode eventCode);

    void stepSpace(float dt);
    void stepAtFixedRate();
    void stepAtUpdateRate();

    bool hasPendingBodies() const { return !_bodiesToAdd.empty() || !_bodiesToRemove.empty(); }
    void removeStrayBodies();
    void removePendingBodies();
    void removePendingJoints();
    void placeConstraints();
    void putToRest(PhysicsBody* body);

    template <class Query>
    void runQuery(bool hasCallback, Query query);

    Scene* _scene;
    cpSpace* _space = nullptr;
    int _locks = 0;

    Vec2 _gravity{0, -98};
    bool _autoStep = true;
    float _speed = 1;
    int _updateRate = 1;
    int _updateRateCount = 0;
    int _substeps = 1;
    int _fixedUpdateRate = 0;
    float _accumulatedTime = 0;
    std::function<void()> _preUpdateCallback;
    std::function<void()> _postUpdateCallback;

    Vector<PhysicsBody*> _bodies;
    Vector<PhysicsBody*> _bodiesToAdd;
    Vector<PhysicsBody*> _bodiesToRemove;
    std::vector<PhysicsJoint*> _joints;
    std::vector<PhysicsJoint*> _jointsToAdd;
    std::vector<PhysicsJoint*> _jointsToRemove;
    Vector<PhysicsShape*> _postponedShapes;
    Vector<PhysicsBody*> _postponedBodies;

    Held<DrawNode> _debugDrawNode;
    int _debugDrawMask = DEBUGDRAW_NONE;
};

} // namespace engine
