#pragma once

#include "engine/events/EventCustom.h"
#include "engine/physics/PhysicsHelper.h"

#include <optional>
#include <utility>

namespace engine {

class PhysicsShape;
class PhysicsWorld;

inline constexpr const char* PHYSICSCONTACT_EVENT_NAME = "PhysicsContactEvent";

/// Where two shapes touch, in the world's space.
struct PhysicsContactData {
    static constexpr int POINT_MAX = 4;

    Vec2 points[POINT_MAX]; // on shape A
    int count = 0;
    Vec2 normal;
};

/// Two shapes that touch. The same event is dispatched for every phase until they part.
class PhysicsContact : public EventCustom {
public:
    enum class EventCode { NONE, BEGIN, PRESOLVE, POSTSOLVE, SEPARATE };

    /// For the world, which deletes it. Null unless there are two shapes.
    static PhysicsContact* construct(PhysicsShape* a, PhysicsShape* b);

    PhysicsShape* getShapeA() const { return _shapeA; }
    PhysicsShape* getShapeB() const { return _shapeB; }
    PhysicsWorld* getWorld() const { return _world; }
    void setWorld(PhysicsWorld* world) { _world = world; }
    EventCode getEventCode() const { return _eventCode; }
    void setEventCode(EventCode eventCode) { _eventCode = eventCode; }
    bool isNotificationEnabled() const { return _notificationEnabled; }
    void setNotificationEnable(bool enable) { _notificationEnabled = enable; }
    cpArbiter* getContactInfo() const { return _contactInfo; }
    void setContactInfo(cpArbiter* contactInfo) { _contactInfo = contactInfo; }

    /// Whether the shapes are to collide, as the last listener has answered.
    void setResult(bool result) { _result = result; }
    bool resetResult() { return std::exchange(_result, true); }

    /// As of the last begin or pre-solve callback, and of the one before it; null until there was one.
    const PhysicsContactData* getContactData() const { return _data ? &*_data : nullptr; }
    const PhysicsContactData* getPreContactData() const { return _previousData ? &*_previousData : nullptr; }
    void generateContactData();

private:
    PhysicsContact() : EventCustom(PHYSICSCONTACT_EVENT_NAME) {}
    bool init(PhysicsShape* a, PhysicsShape* b);

    PhysicsWorld* _world = nullptr;
    PhysicsShape* _shapeA = nullptr;
    PhysicsShape* _shapeB = nullptr;
    EventCode _eventCode = EventCode::NONE;
    bool _notificationEnabled = true;
    bool _result = true;
    cpArbiter* _contactInfo = nullptr;
    std::optional<PhysicsContactData> _data;
    std::optional<PhysicsContactData> _previousData;
};

/// The values that a collision was solved with. Valid only during the callback that receives it.
class PhysicsContactPostSolve {
public:
    explicit PhysicsContactPostSolve(cpArbiter* contactInfo) : _contactInfo(contactInfo) {}

    float getRestitution() const {
        return PhysicsHelper::cpfloat2float(cpArbiterGetRestitution(_contactInfo));
    }
    float getFriction() const { return PhysicsHelper::cpfloat2float(cpArbiterGetFriction(_contactInfo)); }
    Vec2 getSurfaceVelocity() const {
        return PhysicsHelper::cpv2point(cpArbiterGetSurfaceVelocity(_contactInfo));
    }

protected:
    cpArbiter* _contactInfo;
};

/// The same values before the collision is solved, when they can still be changed for this step.
class PhysicsContactPreSolve : private PhysicsContactPostSolve {
public:
    explicit PhysicsContactPreSolve(cpArbiter* contactInfo) : PhysicsContactPostSolve(contactInfo) {}

    using PhysicsContactPostSolve::getFriction;
    using PhysicsContactPostSolve::getRestitution;
    using PhysicsContactPostSolve::getSurfaceVelocity;

    void setRestitution(float restitution) { cpArbiterSetRestitution(_contactInfo, restitution); }
    void setFriction(float friction) { cpArbiterSetFriction(_contactInfo, friction); }
    void setSurfaceVelocity(const Vec2& velocity) {
        cpArbiterSetSurfaceVelocity(_contactInfo, PhysicsHelper::point2cpv(velocity));
    }
    /// The shapes pass through each other until they part.
    void ignore() { cpArbiterIgnore(_contactInfo); }
};

} // namespace engine
