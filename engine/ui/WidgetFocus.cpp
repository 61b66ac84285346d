/*
 * Keeps track of the focused widget and moves focus from one widget to another. requestFocus and
 * findNextFocusedWidget announce a change through dispatchFocusEvent, which runs the two widgets'
 * callbacks and then sends an EventFocus. Announcing alone alters no state here: the flags and
 * s_focusedWidget move when onFocusChange calls setFocused, first on the loser and then on the
 * gainer.
 */
#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventFocus.h"
#include "engine/ui/FocusNavigationController.h"
#include "engine/ui/Widget.h"
#include "engine/ui/layout/Layout.h"

namespace engine::ui {

Widget* Widget::s_focusedWidget = nullptr;
FocusNavigationController* Widget::s_focusNavigationController = nullptr;

void Widget::enableDpadNavigation(bool enable) {
    if (!enable) {
        delete std::exchange(s_focusNavigationController, nullptr);
        return;
    }
    if (!s_focusNavigationController)
        s_focusNavigationController = new FocusNavigationController(s_focusedWidget);
    s_focusNavigationController->enableFocusNavigation(true);
}

// Losing focus clears just the flag. s_focusedWidget goes on pointing at this widget until another
// one gains focus or forgetFocus runs.
void Widget::setFocused(bool focused) {
    _focused = focused;
    if (!focused)
        return;
    s_focusedWidget = this;
    if (s_focusNavigationController)
        s_focusNavigationController->setFirstFocusedWidget(this);
}

void Widget::forgetFocus() {
    if (s_focusedWidget == this) {
        s_focusedWidget = nullptr;
        // This deletes the controller, so navigation stays off until enableDpadNavigation(true)
        // builds a new one.
        enableDpadNavigation(false);
    } else if (s_focusNavigationController && s_focusNavigationController->getFirstFocusedWidget() == this) {
        s_focusNavigationController->setFirstFocusedWidget(s_focusedWidget);
    }
}

void Widget::requestFocus() {
    if (s_focusedWidget != this)
        dispatchFocusEvent(s_focusedWidget, this);
}

void Widget::onFocusChange(Widget* losing, Widget* gaining) {
    if (losing)
        losing->setFocused(false);
    if (gaining)
        gaining->setFocused(true);
}

void Widget::dispatchFocusEvent(Widget* losing, Widget* gaining) {
    // A loser that no longer has the flag is replaced by the recorded widget. That may turn out to
    // be the gainer itself, so the comparison has to come after this step.
    if (losing && !losing->isFocused())
        losing = s_focusedWidget;
    if (losing == gaining)
        return;

    Director* director = _director; // a callback may end this widget
    const Held<Widget> heldLosing(losing);
    const Held<Widget> heldGaining(gaining);
    for (Widget* widget : {gaining, losing})
        if (widget)
            callIfSet(widget->focusChangedCallback, losing, gaining);
    EventFocus event(losing, gaining);
    director->getEventDispatcher()->dispatchEvent(&event);
}

Widget* Widget::findNextFocusedWidget(FocusDirection direction, Widget* current) {
    if (Widget* next = callIfSet(nextFocusedWidgetCallback, direction)) {
        dispatchFocusEvent(this, next);
        return next;
    }

    const bool currentIsLayout = dynamic_cast<Layout*>(current) != nullptr;
    if (!_focused && !currentIsLayout)
        return current;
    // The question climbs from layout to layout with the same current widget, and a callback set
    // on the way up decides first.
    if (dynamic_cast<Layout*>(_parent))
        return getWidgetParent()->findNextFocusedWidget(direction, current);
    // The focus loops inside the outermost layout.
    return currentIsLayout ? current->findNextFocusedWidget(direction, current) : current;
}

} // namespace engine::ui
