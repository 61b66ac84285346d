#pragma once

#include <string>
#include <vector>

namespace engine {

class Ref;

/// Releases the objects given to it later, once each time they were given. The newest pool is the current
/// one.
class AutoreleasePool {
public:
    explicit AutoreleasePool(const std::string& name = "");
    ~AutoreleasePool();
    AutoreleasePool(const AutoreleasePool&) = delete;
    AutoreleasePool& operator=(const AutoreleasePool&) = delete;

    void addObject(Ref* object) { _managedObjects.push_back(object); }
    void clear();
    bool isClearing() const { return _isClearing; }
    bool contains(Ref* object) const;
    void dump();

private:
    std::vector<Ref*> _managedObjects;
    std::string _name;
    bool _isClearing = false;
};

/// The stack of pools of the main thread. The first pool lives as long as the manager.
class PoolManager {
public:
    static PoolManager* getInstance();
    static void destroyInstance();

    AutoreleasePool* getCurrentPool() const { return _releasePoolStack.back(); }
    bool isObjectInPools(Ref* object) const;

    void push(AutoreleasePool* pool) { _releasePoolStack.push_back(pool); }
    void pop();

private:
    PoolManager();
    ~PoolManager();

    static PoolManager* s_singleInstance;
    std::vector<AutoreleasePool*> _releasePoolStack;
};

} // namespace engine
