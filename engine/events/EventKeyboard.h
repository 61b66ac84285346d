/*
 * Carries one key change to the keyboard listeners: which key, and whether it went down or up,
 * both fixed at construction. EventListenerKeyboard uses isPressed to choose between its two
 * callbacks and hands the key code on. The codes are numbers with gaps, and the function keys,
 * digits and letters name only the ends of their runs.
 */
#pragma once

#include "engine/events/Event.h"

namespace engine {

/// A key pressed or released.
class EventKeyboard : public Event {
public:
    // The fixed underlying type lets a KeyCode hold values that have no name here, such as 51 for
    // F5 (47 + 4) or 126 for C (124 + 2). A switch over key codes therefore needs a default.
    enum class KeyCode : int {
        NONE = 0,
        PAUSE = 1,
        SCROLL_LOCK = 2,
        PRINT_SCREEN = 3,
        ESCAPE = 6,
        BACKSPACE = 7,
        TAB = 8,
        CAPS_LOCK = 11,
        LEFT_SHIFT = 12,
        RIGHT_SHIFT = 13,
        LEFT_CONTROL = 14,
        RIGHT_CONTROL = 15,
        LEFT_ALT = 16,
        RIGHT_ALT = 17,
        SUPER = 19,
        INSERT = 20,
        HOME = 21,
        PAGE_UP = 22,
        DELETE = 23,
        END = 24,
        PAGE_DOWN = 25,
        LEFT_ARROW = 26,
        RIGHT_ARROW = 27,
        UP_ARROW = 28,
        DOWN_ARROW = 29,
        NUM_LOCK = 30,
        KP_ADD = 31,
        KP_SUBTRACT = 32,
        KP_MULTIPLY = 33,
        KP_DIVIDE = 34,
        KP_ENTER = 35,
        KP_HOME = 36,
        KP_END = 46,
        F1 = 47, // F2 to F12 follow
        F12 = 58,
        SPACE = 59,
        APOSTROPHE = 67,
        COMMA = 72,
        MINUS = 73,
        PERIOD = 74,
        SLASH = 75,
        DIGIT_0 = 76, // 1 to 9 follow
        DIGIT_9 = 85,
        SEMICOLON = 87,
        EQUAL = 89,
        LEFT_BRACKET = 119,
        BACKSLASH = 120,
        RIGHT_BRACKET = 121,
        GRAVE_ACCENT = 123,
        A = 124, // B to Z follow
        Z = 149,
        DPAD_LEFT = 159,
        DPAD_RIGHT = 160,
        DPAD_UP = 161,
        DPAD_DOWN = 162,
        ENTER = 164,
    };

    EventKeyboard(KeyCode keyCode, bool pressed)
        : Event(Type::KEYBOARD), _keyCode(keyCode), _pressed(pressed) {}

    KeyCode getKeyCode() const { return _keyCode; }
    bool isPressed() const { return _pressed; }

private:
    KeyCode _keyCode;
    bool _pressed;
};

} // namespace engine
