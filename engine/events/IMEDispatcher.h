#pragma once

#include "engine/events/EventKeyboard.h"

#include <cstddef>
#include <list>
#include <string>

namespace engine {

class IMEDelegate;
struct IMEKeyboardNotificationInfo;

/// Brings typed text and editing keys to the one receiver that holds the input.
class IMEDispatcher {
public:
    static IMEDispatcher* sharedDispatcher();

    void dispatchInsertText(const char* text, std::size_t length);
    void dispatchDeleteBackward();
    void dispatchControlKey(EventKeyboard::KeyCode keyCode);
    /// The text of the receiver that holds the input.
    const std::string& getContentText();

    void dispatchKeyboardWillShow(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidShow(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardWillHide(IMEKeyboardNotificationInfo& info);
    void dispatchKeyboardDidHide(IMEKeyboardNotificationInfo& info);

private:
    friend class IMEDelegate;

    IMEDispatcher() = default;

    void addDelegate(IMEDelegate* delegate);
    void removeDelegate(IMEDelegate* delegate);
    bool attachDelegateWithIME(IMEDelegate* delegate);
    bool detachDelegateWithIME(IMEDelegate* delegate);

    void notifyAll(void (IMEDelegate::*notification)(IMEKeyboardNotificationInfo&),
                   IMEKeyboardNotificationInfo& info);

    std::list<IMEDelegate*> _delegateList; // the newest first
    IMEDelegate* _attachedDelegate = nullptr;
};

} // namespace engine
