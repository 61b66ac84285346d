/*
 * Keeps a counted object alive for as long as the holder points to it.
 */
#pragma once

#include "engine/base/Ref.h"

namespace engine {

/// A pointer that holds one reference of its object.
template <class T>
class Held {
public:
    Held() = default;
    explicit Held(T* object) { *this = object; }
    ~Held() { *this = nullptr; }
    // A copied pointer would have no reference of its own, yet its destructor would give one up.
    Held(const Held&) = delete;
    Held& operator=(const Held&) = delete;
    Held& operator=(T* object) {
        replaceHeld(_object, object);
        return *this;
    }

    T* get() const { return _object; }
    operator T*() const { return _object; }
    T* operator->() const { return _object; }

private:
    T* _object = nullptr;
};

} // namespace engine
