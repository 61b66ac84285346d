/*
 * Wraps an unordered_map so that storing an object retains it, and replacing or removing it
 * releases it.
 */
#pragma once

#include "engine/base/Assert.h"

#include <cstddef>
#include <unordered_map>
#include <utility>

namespace engine {

/// A hash map that holds one reference of each object in it. Null is never stored.
template <class K, class V>
class Map {
public:
    using iterator = typename std::unordered_map<K, V>::iterator;
    using const_iterator = typename std::unordered_map<K, V>::const_iterator;

    Map() = default;
    Map(const Map& other) : _data(other._data) {
        for (auto& [key, object] : _data)
            object->retain();
    }
    // A moved-from map may still hold entries, and its destructor would release objects that now
    // belong to this one.
    Map(Map&& other) noexcept : _data(std::move(other._data)) { other._data.clear(); }
    // Taking the argument by value serves both copy and move. The old entries leave with the
    // parameter, which releases them.
    Map& operator=(Map other) noexcept {
        _data.swap(other._data);
        return *this;
    }
    ~Map() { clear(); }

    void reserve(std::size_t n) { _data.reserve(n); }
    std::size_t size() const { return _data.size(); }
    bool empty() const { return _data.empty(); }

    V at(const K& key) const {
        const auto entry = _data.find(key);
        return entry == _data.end() ? nullptr : entry->second;
    }

    void insert(const K& key, V object) {
        ENGINE_ASSERT(object != nullptr, "Object is nullptr!");
        // Retaining before releasing keeps the object alive when it replaces itself under the same
        // key.
        object->retain();
        const auto [entry, added] = _data.try_emplace(key, object);
        if (!added)
            std::exchange(entry->second, object)->release();
    }

    std::size_t erase(const K& key) {
        // The entry leaves the map before the release, so code run by the object's end no longer
        // finds it.
        auto node = _data.extract(key);
        if (node.empty())
            return 0;
        node.mapped()->release();
        return 1;
    }

    void clear() {
        for (auto& [key, object] : _data)
            object->release();
        _data.clear();
    }

    // Assigning a different object through this iterator adjusts no reference counts.
    iterator begin() { return _data.begin(); }
    iterator end() { return _data.end(); }
    const_iterator begin() const { return _data.begin(); }
    const_iterator end() const { return _data.end(); }

private:
    std::unordered_map<K, V> _data;
};

} // namespace engine
