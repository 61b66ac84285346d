/*
 * Builds a contact for two shapes and copies the touching points and normal out of Chipmunk's
 * arbiter, keeping the previous set beside the new one.
 */
#include "engine/physics/PhysicsContact.h"

#include <memory>

namespace engine {

PhysicsContact* PhysicsContact::construct(PhysicsShape* a, PhysicsShape* b) {
    // Frees the contact again when init() refuses a missing shape.
    std::unique_ptr<PhysicsContact> contact(new PhysicsContact);
    return contact->init(a, b) ? contact.release() : nullptr;
}

bool PhysicsContact::init(PhysicsShape* a, PhysicsShape* b) {
    _shapeA = a;
    _shapeB = b;
    return a && b;
}

void PhysicsContact::generateContactData() {
    if (!_contactInfo)
        return;
    PhysicsContactData data;
    data.count = cpArbiterGetCount(_contactInfo);
    for (int i = 0; i < std::min(data.count, PhysicsContactData::POINT_MAX); ++i)
        data.points[i] = PhysicsHelper::cpv2point(cpArbiterGetPointA(_contactInfo, i));
    // Without points the normal stays at its default.
    if (data.count > 0)
        data.normal = PhysicsHelper::cpv2point(cpArbiterGetNormal(_contactInfo));
    _previousData = std::exchange(_data, data);
}

} // namespace engine
