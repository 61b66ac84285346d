#pragma once

#include <memory>

namespace engine {

/// Gives out links to an object that do not keep it alive and that turn null when it dies.
template <class T>
class WeakLinks {
public:
    explicit WeakLinks(T* object) : _object(object, [](T*) {}) {}

    std::weak_ptr<T> link() const { return _object; }

private:
    std::shared_ptr<T> _object;
};

} // namespace engine
