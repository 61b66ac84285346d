/*
 * Counts the owners of heap objects and deletes an object when its last reference goes, telling
 * the installed script engine on the way. A new object starts with a count of one, which belongs
 * to its creator.
 */
#include "engine/base/Ref.h"

#include "engine/base/Assert.h"
#include "engine/base/AutoreleasePool.h"
#include "engine/base/ScriptBinding.h"

namespace engine {

Ref::Ref() {
    static unsigned int uObjectCount = 0;
    _objectId = ++uObjectCount;
}

Ref::~Ref() {
    ScriptBinding* script = ScriptBinding::getInstalled();
    if (script && (_scriptBindingId != 0 || script->getScriptKind() == 2))
        script->removeObjectBinding(this);
}

void Ref::retain() {
    ENGINE_ASSERT(_referenceCount > 0, "reference count should be greater than 0");
    ++_referenceCount;
}

void Ref::release() {
    ENGINE_ASSERT(_referenceCount > 0, "reference count should be greater than 0");
    if (--_referenceCount > 0)
        return;

    // A pool that still lists the object would release it again after the deletion. While the
    // current pool is being cleared the check does not apply.
    const PoolManager* pools = PoolManager::getInstance();
    ENGINE_ASSERT(pools->getCurrentPool()->isClearing() || !pools->isObjectInPools(this),
                  "The reference shouldn't be 0 because it is still in autorelease pool.");

    ScriptBinding* script = ScriptBinding::getInstalled();
    if (script && script->getScriptKind() == 2)
        script->onObjectReleased(this);
    delete this;
}

Ref* Ref::autorelease() {
    PoolManager::getInstance()->getCurrentPool()->addObject(this);
    return this;
}

void Ref::stayForFrame() {
    // Retaining could not stop a destruction under way, and the pool would later release a deleted
    // object.
    if (_referenceCount == 0) // its end has begun
        return;
    retain();
    PoolManager::getInstance()->getFramePool()->addObject(this);
}

} // namespace engine
