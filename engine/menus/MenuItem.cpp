/*
 * Gives a menu entry its click behaviour: a callback and, for some items, an event to the script
 * engine. Initialization turns the item on, and activate() does the notifying when a menu reports
 * a finished touch. The helper at the end turns a variadic list into the vector that menus are
 * built from.
 */
#include "engine/menus/MenuItem.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/script/ScriptEngineManager.h"

namespace engine {

namespace {

// The value of _scriptType for which activate() also sends the click to the script engine.
constexpr int SCRIPT_WITH_MENU_EVENTS = 1;

} // namespace

MenuItem* MenuItem::create(const MenuCallback& callback) {
    auto* item = new MenuItem;
    return finishCreate(item, item->initWithCallback(callback));
}

bool MenuItem::initWithCallback(const MenuCallback& callback) {
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    _callback = callback;
    _enabled = true;
    _selected = false;
    return true;
}

std::string MenuItem::getDescription() const {
    return "<MenuItem | tag = " + std::to_string(_tag) + ">";
}

// For a position of (100, 50), an anchor offset of (20, 10) and a size of 40 by 20, the origin is
// (80, 40).
Rect MenuItem::rect() const {
    return {_position - _anchorPointInPoints, _contentSize};
}

void MenuItem::activate() {
    if (!_enabled)
        return;
    // Needed until the end of the function, since the script event sent after the callback still
    // points to the item.
    const Held<MenuItem> self(this); // the callback may remove the item
    callIfSet(_callback, this);

    ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine();
    if (script && _scriptType == SCRIPT_WITH_MENU_EVENTS) {
        BasicScriptData data{this, nullptr};
        ScriptEvent event{ScriptEventType::MENU_ITEM, &data};
        script->dispatchScriptEvent(&event);
    }
}

// The caller does va_start and va_end. The list must contain a null, or va_arg reads past the
// arguments; if first is null, others is not touched.
Vector<MenuItem*> menuItemsUntilNull(MenuItem* first, va_list others) {
    Vector<MenuItem*> items;
    for (MenuItem* item = first; item; item = va_arg(others, MenuItem*))
        items.pushBack(item);
    return items;
}

} // namespace engine
