#pragma once

#include "engine/base/Held.h"
#include "engine/base/Ref.h"

/// Points to the delegate or data source of a popover or an alert. One that is an engine object is kept
/// alive meanwhile, for the menu or view that opened a popover may well be closed before it.
template <class Interface>
class DelegatePointer {
public:
    /// An owner that is its own delegate does not hold itself.
    explicit DelegatePointer(const engine::Ref* owner) : _owner(owner) {}

    DelegatePointer& operator=(Interface* delegate) {
        _delegate = delegate;
        auto* object = dynamic_cast<engine::Ref*>(delegate);
        _held = object == _owner ? nullptr : object;
        return *this;
    }

    operator Interface*() const { return _delegate; }
    Interface* operator->() const { return _delegate; }

private:
    const engine::Ref* _owner;
    Interface* _delegate = nullptr;
    engine::Held<engine::Ref> _held;
};
