#pragma once

#include "engine/events/EventKeyboard.h"
#include "engine/math/Rect.h"

#include <cstddef>
#include <string>

namespace engine {

/// An on-screen keyboard that comes or goes.
struct IMEKeyboardNotificationInfo {
    Rect begin;
    Rect end;
    float duration = 0;
};

/// Receives typed text while it holds the input. Every object of this class is known to the dispatcher.
class IMEDelegate {
public:
    IMEDelegate();
    virtual ~IMEDelegate();
    IMEDelegate(const IMEDelegate&) = delete;
    IMEDelegate& operator=(const IMEDelegate&) = delete;

    /// Takes the input, or gives it back. False when this receiver or the one that holds it refuses.
    virtual bool attachWithIME();
    virtual bool detachWithIME();

    virtual bool canAttachWithIME() { return false; }
    virtual void didAttachWithIME() {}
    virtual bool canDetachWithIME() { return false; }
    virtual void didDetachWithIME() {}

    /// UTF-8, length in bytes.
    virtual void insertText(const char* /*text*/, std::size_t /*length*/) {}
    virtual void deleteBackward() {}
    virtual void controlKey(EventKeyboard::KeyCode) {}
    virtual const std::string& getContentText();

    virtual void keyboardWillShow(IMEKeyboardNotificationInfo&) {}
    virtual void keyboardDidShow(IMEKeyboardNotificationInfo&) {}
    virtual void keyboardWillHide(IMEKeyboardNotificationInfo&) {}
    virtual void keyboardDidHide(IMEKeyboardNotificationInfo&) {}
};

} // namespace engine
