/*
 * Sorts controller events by type and hands each to the matching callback. A button event brings
 * only a key code; whether the key went down, went up or repeats is read from the controller's own
 * key state during delivery.
 */
#include "engine/events/EventListenerController.h"

#include "engine/base/CallIfSet.h"
#include "engine/events/EventController.h"

namespace engine {

EventListenerController* EventListenerController::create() {
    auto* listener = new EventListenerController;
    return finishCreate(listener, listener->init());
}

bool EventListenerController::init() {
    return EventListener::init(LISTENER_ID, [this](Event* event) {
        const auto* controllerEvent = static_cast<EventController*>(event);
        Controller* controller = controllerEvent->getController();
        const int keyCode = controllerEvent->getKeyCode();
        switch (controllerEvent->getControllerEventType()) {
        case EventController::ControllerEventType::CONNECTION:
            callIfSet(controllerEvent->isConnected() ? onConnected : onDisconnected, controller, event);
            break;
        case EventController::ControllerEventType::BUTTON_STATUS_CHANGED: {
            // Pressed now and before is a repeat, pressed only now is a key down, and pressed only
            // before is a key up; with neither, no callback runs. The controller's state must be
            // up to date before the event is dispatched.
            const Controller::Key key = controller->keys[keyCode];
            if (key.pressed)
                callIfSet(key.wasPressed ? onKeyRepeat : onKeyDown, controller, keyCode, event);
            else if (key.wasPressed)
                callIfSet(onKeyUp, controller, keyCode, event);
            break;
        }
        case EventController::ControllerEventType::AXIS_STATUS_CHANGED:
            callIfSet(onAxisEvent, controller, keyCode, event);
            break;
        }
    });
}

} // namespace engine
