#pragma once

#include <utility>

namespace engine {

/// Root of the engine's heap objects: counts its owners and deletes itself when the last one lets go.
/// Counting belongs to the main thread.
class Ref {
public:
    virtual ~Ref();
    Ref(const Ref&) = delete;
    Ref& operator=(const Ref&) = delete;

    void retain();
    void release();

    /// Hands one reference of the caller to the current pool, which releases it at the end of the frame.
    Ref* autorelease();
    /// Keeps the object until the end of the frame, whoever lets go of it.
    void stayForFrame();

    unsigned int getReferenceCount() const { return _referenceCount; }
    unsigned int getObjectId() const { return _objectId; }

protected:
    Ref();

    unsigned int _referenceCount = 1;
    unsigned int _objectId;
    int _scriptBindingId = 0;
    void* _scriptBindingObject = nullptr;
    bool _scriptBindingRooted = false;
};

class Clonable {
public:
    virtual Clonable* clone() const = 0;
    virtual ~Clonable() = default;
};

/// Runs the usual end of a static create(): autoreleases what initialised, deletes what did not.
template <class T>
T* finishCreate(T* object, bool initialised) {
    if (initialised) {
        object->autorelease();
        return object;
    }
    object->release(); // it may have to stay for the frame
    return nullptr;
}

/// Holds another object in the place of the one held so far; either may be null.
template <class T>
void replaceHeld(T*& held, T* object) {
    if (object)
        object->retain();
    if (T* old = std::exchange(held, object))
        old->release();
}

} // namespace engine
