/*
 * Cycles through a list of menu items, of which one at a time is attached as a child. The init
 * methods fill the list and end in setSelectedIndex(0), which attaches the first one. A click
 * moves the index on before the base class handles it, and presses are passed to the attached
 * item.
 */
#include "engine/menus/MenuItemToggle.h"

namespace engine {

MenuItemToggle* MenuItemToggle::create(MenuItem* item) {
    auto* toggle = new MenuItemToggle;
    return finishCreate(toggle, toggle->initWithItem(item));
}

MenuItemToggle* MenuItemToggle::createWithCallback(const MenuCallback& callback,
                                                   const Vector<MenuItem*>& items) {
    auto* toggle = new MenuItemToggle;
    return finishCreate(toggle, toggle->initWithItems(callback, items));
}

MenuItemToggle* MenuItemToggle::createWithCallback(const MenuCallback& callback, MenuItem* first, ...) {
    auto* toggle = new MenuItemToggle;
    va_list others;
    va_start(others, first);
    const bool initialised = toggle->initWithCallback(callback, first, others);
    va_end(others);
    return finishCreate(toggle, initialised);
}

bool MenuItemToggle::initWithItem(MenuItem* item) {
    // The item has to be in the list before initWithItems runs, because that selects index 0. With
    // a null item the list stays empty and the index stays NO_INDEX.
    if (item)
        addSubItem(item);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return initWithItems(nullptr, {});
}

bool MenuItemToggle::initWithCallback(const MenuCallback& callback, MenuItem* first, va_list others) {
    return initWithItems(callback, menuItemsUntilNull(first, others));
}

bool MenuItemToggle::initWithItems(const MenuCallback& callback, const Vector<MenuItem*>& items) {
    initWithCallback(callback);
    _subItems.pushBack(items);
    setSelectedIndex(0);
    return true;
}

void MenuItemToggle::setSelectedIndex(unsigned int index) {
    if (index == _selectedIndex || _subItems.empty())
        return;
    _selectedIndex = index;
    // No cleanup here, since the old item stays in the list and can be attached again; cleanup()
    // does it for the whole list.
    if (_selectedItem)
        _selectedItem->removeFromParentAndCleanup(false);
    _selectedItem = _subItems.at(index);
    addChild(_selectedItem);
    setContentSize(_selectedItem->getContentSize());
    _selectedItem->setPosition(_contentSize.width / 2, _contentSize.height / 2);
}

void MenuItemToggle::cleanup() {
    for (MenuItem* item : _subItems)
        item->cleanup();
    MenuItem::cleanup();
}

// With three sub-items, index 2 gives 3 % 3 = 0. With a single one the index stays 0 and
// setSelectedIndex returns early.
void MenuItemToggle::activate() {
    // NO_INDEX wraps round to the first.
    if (_enabled && !_subItems.empty())
        setSelectedIndex((_selectedIndex + 1) % static_cast<unsigned int>(_subItems.size()));
    MenuItem::activate();
}

void MenuItemToggle::selected() {
    MenuItem::selected();
    if (_selectedItem)
        _selectedItem->selected();
}

void MenuItemToggle::unselected() {
    MenuItem::unselected();
    if (_selectedItem)
        _selectedItem->unselected();
}

void MenuItemToggle::setEnabled(bool enabled) {
    if (enabled == _enabled)
        return;
    MenuItem::setEnabled(enabled);
    // The detached ones are told too, so that they match when their turn comes.
    for (MenuItem* item : _subItems)
        item->setEnabled(enabled);
}

} // namespace engine
