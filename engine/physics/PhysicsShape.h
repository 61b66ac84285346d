#pragma once

#include "engine/base/Ref.h"
#include "engine/physics/PhysicsHelper.h"
#include "engine/physics/PhysicsMaterial.h"

#include <vector>

namespace engine {

class PhysicsBody;
class PhysicsWorld;

/// A piece of a body's outline, with its share of the mass and the masks that decide what it collides with.
/// Setters ignore negative values, except those of masks, group and tag.
class PhysicsShape : public Ref {
public:
    enum class Type { UNKNOWN, CIRCLE, BOX, POLYGON, EDGESEGMENT, EDGEBOX, EDGEPOLYGON, EDGECHAIN };
    static constexpr int ALL_CATEGORIES = -1;

    ~PhysicsShape() override = 0;

    Type getType() const { return _type; }
    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }

    /// Null for a shape that a callback has removed, although its last contact events are still to come.
    PhysicsBody* getBody() const { return _body; }
    /// For the body, whose addShape and removeShape are what others call.
    void setBody(PhysicsBody* body);

    float getArea() const { return _area; }
    float getMass() const { return _mass; }
    void setMass(float mass);
    float getMoment() const { return _moment; }
    void setMoment(float moment);

    const PhysicsMaterial& getMaterial() const { return _material; }
    void setMaterial(const PhysicsMaterial& material);
    /// Changes the mass and leaves the moment.
    void setDensity(float density);
    void setRestitution(float restitution);
    void setFriction(float friction);

    /// A sensor reports contacts and pushes nothing.
    bool isSensor() const { return _sensor; }
    void setSensor(bool sensor);

    /// Two shapes collide when the category of each is in the collision mask of the other, and report their
    /// contacts when it is in the other's contact-test mask.
    int getCategoryBitmask() const { return _categoryBitmask; }
    void setCategoryBitmask(int bitmask) { _categoryBitmask = bitmask; }
    int getCollisionBitmask() const { return _collisionBitmask; }
    void setCollisionBitmask(int bitmask) { _collisionBitmask = bitmask; }
    int getContactTestBitmask() const { return _contactTestBitmask; }
    void setContactTestBitmask(int bitmask) { _contactTestBitmask = bitmask; }
    /// Shapes of one positive group always collide, those of one negative group never meet.
    int getGroup() const { return _group; }
    void setGroup(int group);

    /// The point is in the world's space; the boundary is outside.
    bool containsPoint(const Vec2& point) const;

    virtual float calculateDefaultMoment() { return 0; }
    virtual Vec2 getOffset() { return Vec2::ZERO; }
    virtual Vec2 getCenter() { return getOffset(); }
    virtual float calculateArea() { return 0; }
    /// The body is not told. A scale of 0 is not applied, since no later one could undo it.
    virtual void setScale(float scaleX, float scaleY);

    /// The centroid; the mean of points that enclose no area.
    static Vec2 getPolygonCenter(const Vec2* points, int count);
    static void recenterPoints(Vec2* points, int count, const Vec2& center = Vec2::ZERO);

    const std::vector<cpShape*>& getCPShapes() const { return _cpShapes; }

protected:
    PhysicsShape() = default;

    /// What Chipmunk's shapes sit on while they belong to no body.
    static cpBody* sharedBody();
    static Vec2 centerOf(const std::vector<cpVect>& points);

    /// Takes ownership.
    void addShape(cpShape* shape);
    bool initSolid(Type type, cpShape* shape, const PhysicsMaterial& material);

    /// A kind first stretches its geometry by scaleFactor().
    virtual void updateScale() { _scale = _newScale; }
    cpTransform scaleFactor() const;

    std::vector<cpShape*> _cpShapes;
    Type _type = Type::UNKNOWN;
    float _mass = 0;
    float _moment = 0;

private:
    friend class PhysicsBody;  // ends the link
    friend class PhysicsWorld; // resumes what was postponed

    float massFor(float density) const;
    void applyGroup(cpShape* shape) const;
    /// Brings Chipmunk's shapes onto the body and into its space, as soon as the spaces involved allow it.
    void followBody();
    /// The world whose space holds Chipmunk's shapes, or some of them.
    PhysicsWorld* simulatingWorld() const;

    PhysicsBody* _body = nullptr;
    float _area = 0;
    bool _sensor = false;
    Vec2 _scale = Vec2::ONE;
    Vec2 _newScale = Vec2::ONE;
    PhysicsMaterial _material;
    int _tag = 0;
    int _categoryBitmask = ALL_CATEGORIES;
    int _collisionBitmask = ALL_CATEGORIES;
    int _contactTestBitmask = 0;
    int _group = 0;
};

} // namespace engine
