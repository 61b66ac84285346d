#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Node;

/// Something that happened. It lives only while it is delivered; listeners keep no pointer to it.
class Event : public Ref {
public:
    enum class Type { TOUCH, KEYBOARD, ACCELERATION, MOUSE, FOCUS, GAME_CONTROLLER, CUSTOM };

    explicit Event(Type type) : _type(type) {}

    Type getType() const { return _type; }

    /// Keeps the event from the listeners that have not seen it yet.
    void stopPropagation() { _stopped = true; }
    bool isStopped() const { return _stopped; }

    /// The node for which the listener being called was registered; null for a listener with a fixed
    /// priority.
    Node* getCurrentTarget() const { return _currentTarget; }
    void setCurrentTarget(Node* target) { _currentTarget = target; }

private:
    Type _type;
    bool _stopped = false;
    Node* _currentTarget = nullptr;
};

} // namespace engine
