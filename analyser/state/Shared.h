#pragma once

#include <atomic>

/// One word that several threads read and write, inside records that are otherwise plain values. No order
/// between different words is promised.
template <class T>
class Shared {
public:
    Shared() = default;
    explicit Shared(T value) : _value(value) {}
    Shared(const Shared& other) : _value(other.get()) {}
    Shared& operator=(const Shared& other) {
        set(other.get());
        return *this;
    }
    Shared& operator=(T value) {
        set(value);
        return *this;
    }

    operator T() const { return get(); }
    T get() const { return _value.load(std::memory_order_relaxed); }
    void set(T value) { _value.store(value, std::memory_order_relaxed); }
    T exchange(T value) { return _value.exchange(value, std::memory_order_relaxed); }
    /// False, and nothing changed, when another value has been set meanwhile.
    bool change(T from, T to) { return _value.compare_exchange_strong(from, to, std::memory_order_relaxed); }
    T operator++(int) { return _value.fetch_add(1, std::memory_order_relaxed); }

private:
    std::atomic<T> _value{};
};
