#pragma once

#include "engine/events/EventListener.h"

namespace engine {

namespace ui {
class Widget;
}

class EventListenerFocus : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_focus_event";

    static EventListenerFocus* create();
    bool init();

    bool checkAvailable() override;
    EventListenerFocus* clone() override;

    /// The widget that lost the focus, then the one that got it.
    std::function<void(ui::Widget*, ui::Widget*)> onFocusChanged;
};

} // namespace engine
