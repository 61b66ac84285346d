/*
 * Listens for directional pad keys while enabled and moves the focus from a remembered widget to
 * the next one in that direction. The result becomes the start of the following move. The
 * listener's presence is the enabled state, and the destructor disables navigation because the
 * listener's callback captures this controller.
 */
#include "engine/ui/FocusNavigationController.h"

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/ui/Widget.h"

namespace engine::ui {

namespace {

constexpr int LISTENER_PRIORITY = 1;

constexpr std::pair<EventKeyboard::KeyCode, Widget::FocusDirection> DIRECTIONS[] = {
    {EventKeyboard::KeyCode::DPAD_LEFT, Widget::FocusDirection::LEFT},
    {EventKeyboard::KeyCode::DPAD_RIGHT, Widget::FocusDirection::RIGHT},
    {EventKeyboard::KeyCode::DPAD_UP, Widget::FocusDirection::UP},
    {EventKeyboard::KeyCode::DPAD_DOWN, Widget::FocusDirection::DOWN},
};

} // namespace

FocusNavigationController::FocusNavigationController(Widget* firstFocusedWidget)
    : _dispatcher(Director::getInstance()->getEventDispatcher()),
      _firstFocusedWidget(std::make_shared<Widget*>(firstFocusedWidget)) {}

FocusNavigationController::~FocusNavigationController() {
    enableFocusNavigation(false);
}

void FocusNavigationController::enableFocusNavigation(bool enable) {
    // Nothing to do when the wanted state is the present one, so a repeated enable never registers
    // a second listener.
    if (enable == (_keyboardListener != nullptr))
        return;
    if (!enable) {
        _dispatcher->removeEventListener(_keyboardListener);
        _keyboardListener = nullptr;
    } else {
        _keyboardListener = EventListenerKeyboard::create();
        _keyboardListener->onKeyPressed = [this](EventKeyboard::KeyCode key, Event*) {
            onKeypadKeyPressed(key);
        };
        _dispatcher->addEventListenerWithFixedPriority(_keyboardListener, LISTENER_PRIORITY);
    }
}

void FocusNavigationController::onKeypadKeyPressed(EventKeyboard::KeyCode key) {
    const auto* entry = std::ranges::find(DIRECTIONS, key, [](const auto& pair) { return pair.first; });
    // Keeps the widget alive through the search, whose callbacks might release it. The stored
    // pointer is not held, so it must be replaced before its widget is destroyed.
    const Held<Widget> start(*_firstFocusedWidget);
    if (entry == std::end(DIRECTIONS) || !start)
        return;
    // A copy of the shared pointer, so the result still has somewhere to go if a callback destroys
    // this controller. A null result leaves later keys without effect until a widget is set again.
    const std::shared_ptr<Widget*> place = _firstFocusedWidget;
    *place = start->findNextFocusedWidget(entry->second, start);
}

} // namespace engine::ui
