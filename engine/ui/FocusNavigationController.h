#pragma once

#include "engine/base/Held.h"
#include "engine/events/EventKeyboard.h"

#include <memory>

namespace engine {
class EventDispatcher;
class EventListenerKeyboard;
} // namespace engine

namespace engine::ui {

class Widget;

/// Moves the focus with the keys of a directional pad.
class FocusNavigationController {
public:
    explicit FocusNavigationController(Widget* firstFocusedWidget);
    ~FocusNavigationController();

    void enableFocusNavigation(bool enable);
    /// Where the next move starts; not held.
    void setFirstFocusedWidget(Widget* widget) { *_firstFocusedWidget = widget; }
    Widget* getFirstFocusedWidget() const { return *_firstFocusedWidget; }

private:
    void onKeypadKeyPressed(EventKeyboard::KeyCode key);

    Held<EventDispatcher> _dispatcher;
    Held<EventListenerKeyboard> _keyboardListener; // while navigation is enabled
    // Shared with a move under way, whose focus callbacks may end this controller.
    std::shared_ptr<Widget*> _firstFocusedWidget;
};

} // namespace engine::ui
