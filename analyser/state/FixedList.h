#pragma once

#include <array>
#include <cstddef>

/// At most N values without memory of their own, for records that are copied whole from thread to thread.
template <class T, std::size_t N>
class FixedList {
public:
    std::size_t size() const { return _count; }
    bool empty() const { return _count == 0; }
    void clear() { _count = 0; }

    /// False when the list is full.
    bool push_back(T value) {
        if (_count == N)
            return false;
        _values[_count++] = value;
        return true;
    }

    T& operator[](std::size_t index) { return _values[index]; }
    const T& operator[](std::size_t index) const { return _values[index]; }
    T* begin() { return _values.data(); }
    T* end() { return _values.data() + _count; }
    const T* begin() const { return _values.data(); }
    const T* end() const { return _values.data() + _count; }

private:
    std::array<T, N> _values{};
    std::size_t _count = 0;
};
