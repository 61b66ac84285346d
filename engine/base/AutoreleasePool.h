#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {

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
    /// Clears until nothing is left, also of what the end of the objects hands in.
    void drain();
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

    /// The pool that is cleared when the frame ends, also where a callback has made one of its own.
    AutoreleasePool* getFramePool() const { return _framePool ? _framePool : getCurrentPool(); }
    void beginFrame() { _framePool = getCurrentPool(); }
    void endFrame() {
        getFramePool()->clear();
        _framePool = nullptr;
    }

    void push(AutoreleasePool* pool) { _releasePoolStack.push_back(pool); }
    void pop();

private:
    PoolManager();
    ~PoolManager();

    static PoolManager* s_singleInstance;
    std::vector<AutoreleasePool*> _releasePoolStack;
    AutoreleasePool* _framePool = nullptr;
};

/// Keeps a value until the end of the frame: what is drawn already may still point into it.
template <class T>
void keepForFrame(T value) {
    struct Kept : Ref {
        explicit Kept(T value) : value(std::move(value)) {}
        T value;
    };
    PoolManager::getInstance()->getFramePool()->addObject(new Kept(std::move(value)));
}

/// Holds another object in the place of one that may be drawn already; either may be null.
template <class T>
void replaceDrawn(T*& held, T* object) {
    if (held)
        held->stayForFrame();
    replaceHeld(held, object);
}

} // namespace engine
