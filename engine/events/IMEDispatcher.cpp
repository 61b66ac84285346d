/*
 * Routes typed text and editing keys to a single attached receiver, and keyboard notices to the
 * whole list of known receivers. Being listed and being attached are separate states; attachment
 * moves between receivers only when both sides agree. With nobody attached, text and keys are
 * dropped. Nothing here locks, so the calls belong on one thread.
 */
#include "engine/events/IMEDispatcher.h"

#include "engine/base/StringUtils.h"
#include "engine/events/IMEDelegate.h"

#include <utility>

namespace engine {

IMEDispatcher* IMEDispatcher::sharedDispatcher() {
    // Never destroyed: receivers may go after all static objects.
    static auto* const instance = new IMEDispatcher;
    return instance;
}

void IMEDispatcher::addDelegate(IMEDelegate* delegate) {
    _delegateList.push_front(delegate);
}

void IMEDispatcher::removeDelegate(IMEDelegate* delegate) {
    // Clears the attachment as well, so that no later text reaches a receiver that is gone. It
    // gets no didDetachWithIME call.
    if (_attachedDelegate == delegate)
        _attachedDelegate = nullptr;
    _delegateList.remove(delegate);
}

bool IMEDispatcher::attachDelegateWithIME(IMEDelegate* delegate) {
    if (_attachedDelegate == delegate)
        return true;
    // The holder is asked before the newcomer, and a refusal from either leaves the attachment as
    // it was.
    if ((_attachedDelegate && !_attachedDelegate->canDetachWithIME()) || !delegate->canAttachWithIME())
        return false;
    // The slot is empty while the old holder is told, so text dispatched from its callback goes
    // nowhere.
    if (IMEDelegate* previous = std::exchange(_attachedDelegate, nullptr))
        previous->didDetachWithIME();
    _attachedDelegate = delegate;
    delegate->didAttachWithIME();
    return true;
}

bool IMEDispatcher::detachDelegateWithIME(IMEDelegate* delegate) {
    if (_attachedDelegate != delegate || !delegate->canDetachWithIME())
        return false;
    _attachedDelegate = nullptr;
    delegate->didDetachWithIME();
    return true;
}

void IMEDispatcher::dispatchInsertText(const char* text, std::size_t length) {
    if (_attachedDelegate && text && length > 0)
        _attachedDelegate->insertText(text, length);
}

void IMEDispatcher::dispatchDeleteBackward() {
    if (_attachedDelegate)
        _attachedDelegate->deleteBackward();
}

void IMEDispatcher::dispatchControlKey(EventKeyboard::KeyCode keyCode) {
    if (_attachedDelegate)
        _attachedDelegate->controlKey(keyCode);
}

const std::string& IMEDispatcher::getContentText() {
    return _attachedDelegate ? _attachedDelegate->getContentText() : STD_STRING_EMPTY;
}

void IMEDispatcher::notifyAll(void (IMEDelegate::*notification)(IMEKeyboardNotificationInfo&),
                              IMEKeyboardNotificationInfo& info) {
    // The iterator steps on before the call, because a receiver may remove itself from the list in
    // its handler. Receivers added meanwhile go to the front and miss this round.
    for (auto next = _delegateList.begin(); next != _delegateList.end();)
        ((*next++)->*notification)(info);
}

void IMEDispatcher::dispatchKeyboardWillShow(IMEKeyboardNotificationInfo& info) {
    notifyAll(&IMEDelegate::keyboardWillShow, info);
}

void IMEDispatcher::dispatchKeyboardDidShow(IMEKeyboardNotificationInfo& info) {
    notifyAll(&IMEDelegate::keyboardDidShow, info);
}

void IMEDispatcher::dispatchKeyboardWillHide(IMEKeyboardNotificationInfo& info) {
    notifyAll(&IMEDelegate::keyboardWillHide, info);
}

void IMEDispatcher::dispatchKeyboardDidHide(IMEKeyboardNotificationInfo& info) {
    notifyAll(&IMEDelegate::keyboardDidHide, info);
}

} // namespace engine
