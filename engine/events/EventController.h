#pragma once

#include "engine/events/Event.h"

#include <unordered_map>

namespace engine {

/// A game controller: each of its keys as it is now and as it was before.
struct Controller {
    struct Key {
        bool pressed = false;
        bool wasPressed = false;
    };
    std::unordered_map<int, Key> keys;
};

/// A game controller came or went, or one of its keys or axes changed.
class EventController : public Event {
public:
    enum class ControllerEventType { CONNECTION, BUTTON_STATUS_CHANGED, AXIS_STATUS_CHANGED };

    EventController(ControllerEventType type, Controller* controller, int keyCode)
        : Event(Type::GAME_CONTROLLER),
          _controllerEventType(type),
          _controller(controller),
          _keyCode(keyCode) {}
    EventController(Controller* controller, bool connected)
        : Event(Type::GAME_CONTROLLER),
          _controllerEventType(ControllerEventType::CONNECTION),
          _controller(controller),
          _connected(connected) {}

    ControllerEventType getControllerEventType() const { return _controllerEventType; }
    Controller* getController() const { return _controller; }
    int getKeyCode() const { return _keyCode; }
    bool isConnected() const { return _connected; }

private:
    ControllerEventType _controllerEventType;
    Controller* _controller;
    int _keyCode = 0;
    bool _connected = false;
};

} // namespace engine
