#pragma once

#include "engine/base/Data.h"

#include <cstddef>
#include <string>

namespace engine {

/// What a whole file is read into.
class ResizableBuffer {
public:
    virtual ~ResizableBuffer() = default;
    /// Keeps the content. False, and the old size stays, when there is no memory.
    virtual bool resize(std::size_t size) = 0;
    virtual void* buffer() const = 0;
};

template <class T>
class ResizableBufferAdapter;

template <>
class ResizableBufferAdapter<std::string> : public ResizableBuffer {
public:
    explicit ResizableBufferAdapter(std::string* target) : _target(target) {}
    bool resize(std::size_t size) override {
        _target->resize(size);
        return true;
    }
    void* buffer() const override { return _target->empty() ? nullptr : _target->data(); }

private:
    std::string* _target;
};

template <>
class ResizableBufferAdapter<Data> : public ResizableBuffer {
public:
    explicit ResizableBufferAdapter(Data* target) : _target(target) {}
    bool resize(std::size_t size) override;
    void* buffer() const override { return _target->getBytes(); }

private:
    Data* _target;
};

} // namespace engine
