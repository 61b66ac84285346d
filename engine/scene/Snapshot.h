#pragma once

#include <cstddef>
#include <vector>

namespace engine {

/// The objects of a list as they stand now, held until the snapshot goes: they can be walked while callbacks
/// change the list. The walker passes over those that have left meanwhile.
template <class T>
class Snapshot {
public:
    class Iterator {
    public:
        explicit Iterator(std::size_t position) : _position(position) {}
        T* operator*() const { return objects()[_position]; }
        Iterator& operator++() {
            ++_position;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        std::size_t _position;
    };

    template <class List>
    explicit Snapshot(const List& list) : _begin(objects().size()) {
        for (T* object : list) {
            object->retain();
            objects().push_back(object);
        }
        _end = objects().size();
    }
    ~Snapshot() {
        for (T* object : *this)
            object->release();
        objects().resize(_begin);
    }
    Snapshot(const Snapshot&) = delete;
    Snapshot& operator=(const Snapshot&) = delete;

    Iterator begin() const { return Iterator(_begin); }
    Iterator end() const { return Iterator(_end); }

private:
    /// Snapshots lie on each other in one array that keeps its memory, so that taking them every frame
    /// allocates nothing. It is never freed: nodes may outlive static objects.
    static std::vector<T*>& objects() {
        static std::vector<T*>& stack = *new std::vector<T*>;
        return stack;
    }

    std::size_t _begin;
    std::size_t _end;
};

} // namespace engine
