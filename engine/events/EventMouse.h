#pragma once

#include "engine/events/Event.h"
#include "engine/math/Vec2.h"

namespace engine {

/// The mouse moved, scrolled, or one of its buttons changed. The forms "InView" give the points as the window
/// stored them.
class EventMouse : public Event {
public:
    enum class MouseEventType { NONE, DOWN, UP, MOVE, SCROLL };
    enum class MouseButton : int { UNSET = -1, LEFT = 0, RIGHT = 1, MIDDLE = 2 };

    explicit EventMouse(MouseEventType type) : Event(Type::MOUSE), _mouseEventType(type) {}

    MouseEventType getMouseEventType() const { return _mouseEventType; }

    void setCursorPosition(float x, float y);
    float getCursorX() const { return _cursorX; }
    float getCursorY() const { return _cursorY; }

    void setMouseButton(MouseButton button) { _mouseButton = button; }
    MouseButton getMouseButton() const { return _mouseButton; }

    void setScrollData(float scrollX, float scrollY) {
        _scrollX = scrollX;
        _scrollY = scrollY;
    }
    float getScrollX() const { return _scrollX; }
    float getScrollY() const { return _scrollY; }

    Vec2 getLocation() const;
    Vec2 getPreviousLocation() const;
    Vec2 getStartLocation() const;
    Vec2 getDelta() const;
    Vec2 getLocationInView() const { return _point; }
    Vec2 getPreviousLocationInView() const { return _prevPoint; }
    Vec2 getStartLocationInView() const { return _startPoint; }

private:
    MouseEventType _mouseEventType;
    MouseButton _mouseButton = MouseButton::UNSET;
    float _cursorX = 0;
    float _cursorY = 0;
    float _scrollX = 0;
    float _scrollY = 0;
    bool _startCaptured = false;
    Vec2 _startPoint;
    Vec2 _point;
    Vec2 _prevPoint;
};

} // namespace engine
