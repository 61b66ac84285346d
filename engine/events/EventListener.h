#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <string>

namespace engine {

class Event;
class Node;

/// What one client wants to hear about, and the dispatcher's notes on it. Set the callbacks, then register
/// it.
class EventListener : public Ref {
public:
    using ListenerID = std::string;

    enum class Type {
        TOUCH_ONE_BY_ONE = 1,
        TOUCH_ALL_AT_ONCE = 2,
        KEYBOARD = 3,
        MOUSE = 4,
        ACCELERATION = 5,
        FOCUS = 6,
        GAME_CONTROLLER = 7,
        CUSTOM = 8,
    };

    /// Whether the callbacks that this kind of listener needs are there.
    virtual bool checkAvailable() = 0;
    /// A new, unregistered listener with the same callbacks; null when there can be none.
    virtual EventListener* clone() = 0;

    bool isEnabled() const { return _enabled; }

protected:
    EventListener() = default;
    bool init(const ListenerID& listenerID, const std::function<void(Event*)>& callback);
    const ListenerID& getListenerID() const { return _listenerId; }

private:
    friend class EventDispatcher;

    bool isRegistered() const { return _registered; }
    void setRegistered(bool registered) { _registered = registered; }
    /// 0 for a listener that follows its node.
    int getFixedPriority() const { return _fixedPriority; }
    void setFixedPriority(int fixedPriority) { _fixedPriority = fixedPriority; }
    Node* getAssociatedNode() const { return _node; }
    void setAssociatedNode(Node* node) { _node = node; }
    bool isPaused() const { return _paused; }
    void setPaused(bool paused) { _paused = paused; }

    std::function<void(Event*)> _onEvent;
    ListenerID _listenerId;
    bool _registered = false;
    int _fixedPriority = 0;
    Node* _node = nullptr;
    bool _paused = false;
    bool _enabled = true;
};

} // namespace engine
