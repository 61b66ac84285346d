/*
 * Describes one mouse event: its type is fixed at construction, while position, button and scroll
 * are filled in by setters before dispatch. The position is kept in the PointerPath base.
 */
#pragma once

#include "engine/events/Event.h"
#include "engine/events/PointerPath.h"

namespace engine {

/// The mouse moved, scrolled, or one of its buttons changed.
class EventMouse : public Event, public PointerPath {
public:
    enum class MouseEventType { NONE, DOWN, UP, MOVE, SCROLL };
    // UNSET is -1 because 0 already means the left button.
    enum class MouseButton : int { UNSET = -1, LEFT = 0, RIGHT = 1, MIDDLE = 2 };

    explicit EventMouse(MouseEventType type) : Event(Type::MOUSE), _mouseEventType(type) {}

    MouseEventType getMouseEventType() const { return _mouseEventType; }

    // Both coordinates go in together, so the path never holds a new x with an old y.
    void setCursorPosition(float x, float y) { moveTo({x, y}); }
    float getCursorX() const { return getLocationInView().x; }
    float getCursorY() const { return getLocationInView().y; }

    void setMouseButton(MouseButton button) { _mouseButton = button; }
    MouseButton getMouseButton() const { return _mouseButton; }

    void setScrollData(float scrollX, float scrollY) {
        _scrollX = scrollX;
        _scrollY = scrollY;
    }
    float getScrollX() const { return _scrollX; }
    float getScrollY() const { return _scrollY; }

private:
    MouseEventType _mouseEventType;
    MouseButton _mouseButton = MouseButton::UNSET;
    // Both stay 0 unless setScrollData is called.
    float _scrollX = 0;
    float _scrollY = 0;
};

} // namespace engine
