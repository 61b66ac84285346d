/*
 * Keeps reference-counted objects alive through a std::vector of pointers. Adding or copying
 * retains an object, removing releases it, and moving hands the references over without touching
 * the counts. A release can destroy the object and run its destructor, so the order of steps
 * matters in assignment, erasing and replacing. Writing through a mutable iterator bypasses the
 * counting; replace() is the way to change an entry.
 */
#pragma once

#include "engine/base/Assert.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace engine {

/// A growable array that holds one reference of each object in it. Null is never stored.
template <class T>
class Vector {
public:
    using iterator = typename std::vector<T>::iterator;
    using const_iterator = typename std::vector<T>::const_iterator;
    using const_reverse_iterator = typename std::vector<T>::const_reverse_iterator;

    Vector() = default;
    explicit Vector(std::int64_t capacity) { reserve(capacity); }
    Vector(const Vector& other) : _data(other._data) { addRefForAllObjects(); }
    // The references change owner, so no count moves. The other vector must end up empty, or its
    // destructor would release them a second time.
    Vector(Vector&& other) noexcept : _data(std::move(other._data)) { other._data.clear(); }
    ~Vector() { clear(); }

    Vector& operator=(const Vector& other) {
        if (this != &other) {
            // The entries of other may live only as long as this vector holds them.
            Vector copy(other);
            *this = std::move(copy);
        }
        return *this;
    }

    Vector& operator=(Vector&& other) noexcept {
        if (this != &other) {
            // The entries are taken over before the old ones are released, because that release
            // may destroy the object that contains the other vector.
            std::vector<T> taken = std::move(other._data);
            other._data.clear();
            clear();
            _data = std::move(taken);
        }
        return *this;
    }

    // The capacity must not be negative: the cast would turn -1 into a huge number, and
    // std::vector throws std::length_error for that.
    void reserve(std::int64_t n) { _data.reserve(static_cast<std::size_t>(n)); }
    std::int64_t size() const { return static_cast<std::int64_t>(_data.size()); }
    bool empty() const { return _data.empty(); }

    T at(std::int64_t index) const {
        ENGINE_ASSERT(index >= 0 && index < size(), "index out of range in getObjectAtIndex()");
        return _data[static_cast<std::size_t>(index)];
    }
    // Neither front() nor back() checks for an empty vector, so the caller has to.
    T front() const { return _data.front(); }
    T back() const { return _data.back(); }

    iterator begin() { return _data.begin(); }
    iterator end() { return _data.end(); }
    const_iterator begin() const { return _data.begin(); }
    const_iterator end() const { return _data.end(); }
    const_iterator cbegin() const { return _data.cbegin(); }
    const_iterator cend() const { return _data.cend(); }
    const_reverse_iterator crbegin() const { return _data.crbegin(); }
    const_reverse_iterator crend() const { return _data.crend(); }

    iterator find(T object) { return std::find(_data.begin(), _data.end(), object); }
    const_iterator find(T object) const { return std::find(_data.begin(), _data.end(), object); }
    std::int64_t getIndex(T object) const {
        const auto position = find(object);
        return position == _data.end() ? -1 : position - _data.begin();
    }
    bool contains(T object) const { return find(object) != _data.end(); }

    void pushBack(T object) {
        ENGINE_ASSERT(object != nullptr, "The object should not be nullptr");
        _data.push_back(object);
        object->retain();
    }
    void pushBack(const Vector& other) {
        // Appending {a, b} to itself gives {a, b, a, b}. Without the fixed count the loop would
        // chase its own growing end.
        const std::size_t count = other._data.size(); // the two may be the same vector
        for (std::size_t i = 0; i < count; ++i)
            pushBack(other._data[i]);
    }
    void insert(std::int64_t index, T object) {
        // An index equal to the size is allowed and appends.
        ENGINE_ASSERT(index >= 0 && index <= size(), "Invalid index!");
        ENGINE_ASSERT(object != nullptr, "The object should not be nullptr");
        _data.insert(_data.begin() + index, object);
        object->retain();
    }

    void popBack() {
        ENGINE_ASSERT(!_data.empty(), "no objects added");
        T last = _data.back();
        _data.pop_back();
        last->release();
    }
    iterator erase(std::int64_t index) {
        ENGINE_ASSERT(index >= 0 && index < size(), "Invalid index!");
        return erase(_data.begin() + index);
    }
    iterator erase(iterator position) {
        ENGINE_ASSERT(position >= _data.begin() && position < _data.end(), "Invalid position!");
        // The gap is closed first, so that a destructor sees the vector whole.
        T object = *position;
        // Erasing index 1 of {a, b, c} leaves {a, c} and returns the position of c; erasing the
        // last entry returns end().
        const auto next = _data.erase(position);
        object->release();
        return next;
    }
    void eraseObject(T object, bool removeAll = false) {
        ENGINE_ASSERT(object != nullptr, "The object should not be nullptr");
        // Each round searches anew, as erasing invalidates the position. With {a, b, a}, removing
        // a leaves {b, a}, or {b} with removeAll. An object that is not there changes nothing.
        for (auto position = find(object); position != _data.end(); position = find(object)) {
            _data.erase(position);
            object->release();
            if (!removeAll)
                break;
        }
    }
    void replace(std::int64_t index, T object) {
        ENGINE_ASSERT(index >= 0 && index < size(), "Invalid index!");
        ENGINE_ASSERT(object != nullptr, "The object should not be nullptr");
        // Retaining comes first, so that replacing an object with itself cannot drop its last
        // reference in between.
        object->retain();
        std::exchange(_data[static_cast<std::size_t>(index)], object)->release();
    }
    void clear() {
        for (T object : _data)
            object->release();
        _data.clear();
    }

    // Adds one more reference per entry. clear() gives back only one for each, so whoever calls
    // this from outside must release the extra ones.
    void addRefForAllObjects() {
        for (T object : _data)
            object->retain();
    }

private:
    std::vector<T> _data;
};

} // namespace engine
