/*
 * Keeps references to objects and releases them at a later clear. A pool puts itself on the
 * manager's stack when it is made and takes the top off when it ends. So pools have to end in the
 * reverse order of their making, or the wrong one is taken off.
 */
#include "engine/base/AutoreleasePool.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <utility>

namespace engine {

AutoreleasePool::AutoreleasePool(const std::string& name) : _name(name) {
    _managedObjects.reserve(150);
    PoolManager::getInstance()->push(this);
}

AutoreleasePool::~AutoreleasePool() {
    // Runs while the pool is still on the stack, so objects handed to the current pool by
    // destructors land here and are released as well.
    drain();
    PoolManager::getInstance()->pop();
}

void AutoreleasePool::clear() {
    _isClearing = true;
    // What destructors autorelease meanwhile belongs to the next clear.
    for (Ref* object : std::exchange(_managedObjects, {}))
        object->release();
    _isClearing = false;
}

void AutoreleasePool::drain() {
    while (!_managedObjects.empty())
        clear();
}

bool AutoreleasePool::contains(Ref* object) const {
    return std::find(_managedObjects.begin(), _managedObjects.end(), object) != _managedObjects.end();
}

void AutoreleasePool::dump() {
    log("autorelease pool: %s, number of managed object %d\n", _name.c_str(),
        static_cast<int>(_managedObjects.size()));
    log("%20s%20s%20s", "Object pointer", "Object id", "reference count");
    for (const Ref* object : _managedObjects)
        log("%20p%20u%20u\n", static_cast<const void*>(object), object->getObjectId(),
            object->getReferenceCount());
}

PoolManager* PoolManager::s_singleInstance = nullptr;

PoolManager* PoolManager::getInstance() {
    if (!s_singleInstance) {
        // Must be assigned before the pool is made: the pool's constructor calls getInstance again
        // and would otherwise recurse without end.
        s_singleInstance = new PoolManager;
        new AutoreleasePool("engine autorelease pool"); // puts itself on the stack, which owns it
    }
    return s_singleInstance;
}

void PoolManager::destroyInstance() {
    // The pointer is reset only afterwards, because the pools being deleted still reach this
    // manager through getInstance to pop themselves.
    delete s_singleInstance;
    s_singleInstance = nullptr;
}

PoolManager::PoolManager() {
    _releasePoolStack.reserve(10);
}

PoolManager::~PoolManager() {
    // Each deleted pool pops itself, which is what ends the loop.
    while (!_releasePoolStack.empty())
        delete _releasePoolStack.back();
}

bool PoolManager::isObjectInPools(Ref* object) const {
    return std::any_of(_releasePoolStack.begin(), _releasePoolStack.end(),
                       [object](const AutoreleasePool* pool) { return pool->contains(object); });
}

void PoolManager::pop() {
    ENGINE_ASSERT(!_releasePoolStack.empty(), "");
    _releasePoolStack.pop_back();
}

} // namespace engine
