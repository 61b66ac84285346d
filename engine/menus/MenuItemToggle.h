#pragma once

#include "engine/menus/MenuItem.h"

#include <limits>

namespace engine {

/// An item that shows one of its sub-items, and the next one after each click. The callback sees the new one.
class MenuItemToggle : public MenuItem {
public:
    /// The index until a sub-item is shown.
    static constexpr unsigned int NO_INDEX = std::numeric_limits<unsigned int>::max();

    /// Only toggles made by this one pass their colour and opacity on.
    static MenuItemToggle* create(MenuItem* item = nullptr);
    static MenuItemToggle* createWithCallback(const MenuCallback& callback, const Vector<MenuItem*>& items);
    /// The list ends with a null.
    static MenuItemToggle* createWithCallback(const MenuCallback& callback, MenuItem* first, ...);
    bool initWithItem(MenuItem* item);
    using MenuItem::initWithCallback;
    bool initWithCallback(const MenuCallback& callback, MenuItem* first, va_list others);

    void addSubItem(MenuItem* item) { _subItems.pushBack(item); }
    void setSelectedIndex(unsigned int index);
    unsigned int getSelectedIndex() const { return _selectedIndex; }
    MenuItem* getSelectedItem() const { return _subItems.at(_selectedIndex); }

    void cleanup() override;
    void activate() override;
    void selected() override;
    void unselected() override;
    void setEnabled(bool enabled) override;

protected:
    MenuItemToggle() = default;

    unsigned int _selectedIndex = NO_INDEX;
    MenuItem* _selectedItem = nullptr; // the only sub-item that is a child
    Vector<MenuItem*> _subItems;

private:
    bool initWithItems(const MenuCallback& callback, const Vector<MenuItem*>& items);
};

} // namespace engine
