#pragma once

#include "engine/events/Event.h"

namespace engine {

namespace ui {
class Widget;
}

/// The focus went from one widget to another; either can be null.
class EventFocus : public Event {
public:
    EventFocus(ui::Widget* widgetLosingFocus, ui::Widget* widgetGettingFocus)
        : Event(Type::FOCUS),
          _widgetGettingFocus(widgetGettingFocus),
          _widgetLosingFocus(widgetLosingFocus) {}

    ui::Widget* getWidgetGettingFocus() const { return _widgetGettingFocus; }
    ui::Widget* getWidgetLosingFocus() const { return _widgetLosingFocus; }

private:
    ui::Widget* _widgetGettingFocus;
    ui::Widget* _widgetLosingFocus;
};

} // namespace engine
