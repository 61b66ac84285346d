#pragma once

#include "engine/scene/Node.h"

#include <cstdarg>
#include <functional>

namespace engine {

/// Is given the item that was clicked.
using MenuCallback = std::function<void(Ref*)>;

/// What a menu holds: a node that can be pressed and calls back when it is clicked. It shows nothing itself.
class MenuItem : public Node {
public:
    static MenuItem* create(const MenuCallback& callback = nullptr);
    bool initWithCallback(const MenuCallback& callback);

    std::string getDescription() const override;

    void setCallback(const MenuCallback& callback) { _callback = callback; }
    /// The item as its parent sees it, leaving out scale and rotation.
    Rect rect() const;

    /// The touch has ended on the item.
    virtual void activate();
    /// The touch has come onto the item; it has left it or ended.
    virtual void selected() { _selected = true; }
    virtual void unselected() { _selected = false; }

    virtual bool isEnabled() const { return _enabled; }
    virtual void setEnabled(bool enabled) { _enabled = enabled; }
    virtual bool isSelected() const { return _selected; }

protected:
    MenuItem() = default;

    bool _selected = false;
    bool _enabled = false;
    MenuCallback _callback;
};

/// The items in front of the first null.
Vector<MenuItem*> menuItemsUntilNull(MenuItem* first, va_list others);

} // namespace engine
