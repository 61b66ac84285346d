#include "engine/events/EventListenerController.h"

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
        const auto callWithKey = [&](const std::function<void(Controller*, int, Event*)>& callback) {
            if (callback)
                callback(controller, keyCode, event);
        };

        switch (controllerEvent->getControllerEventType()) {
        case EventController::ControllerEventType::CONNECTION: {
            const auto& callback = controllerEvent->isConnected() ? onConnected : onDisconnected;
            if (callback)
                callback(controller, event);
            break;
        }
        case EventController::ControllerEventType::BUTTON_STATUS_CHANGED: {
            const Controller::Key key = controller->keys[keyCode];
            if (key.pressed)
                callWithKey(key.wasPressed ? onKeyRepeat : onKeyDown);
            else if (key.wasPressed)
                callWithKey(onKeyUp);
            break;
        }
        case EventController::ControllerEventType::AXIS_STATUS_CHANGED:
            callWithKey(onAxisEvent);
            break;
        }
    });
}

} // namespace engine
