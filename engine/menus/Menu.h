#pragma once

#include "engine/base/Held.h"
#include "engine/base/Value.h"
#include "engine/menus/MenuItem.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layer.h"

namespace engine {

/// A layer of menu items, with its origin in the middle of the window. It follows one touch at a time and
/// activates the item on which that ends.
class Menu : public Layer {
public:
    enum class State { IDLE, TRACKING_TOUCH };

    static Menu* create();
    /// The lists end with a null.
    static Menu* create(MenuItem* first, ...);
    static Menu* createWithItems(MenuItem* first, va_list others);
    static Menu* createWithItem(MenuItem* item);
    static Menu* createWithArray(const Vector<MenuItem*>& items);
    bool init() override;
    bool initWithArray(const Vector<MenuItem*>& items);

    std::string getDescription() const override;

    virtual bool isEnabled() const { return _enabled; }
    virtual void setEnabled(bool enabled) { _enabled = enabled; }

    /// One column from the top, or one row from the left, centred on the origin.
    void alignItemsVertically();
    void alignItemsVerticallyWithPadding(float padding);
    void alignItemsHorizontally();
    void alignItemsHorizontallyWithPadding(float padding);
    /// Rows from the top, each with the given number of columns. The numbers add up to the number of items;
    /// a list of arguments ends with 0.
    void alignItemsInColumns(int columns, ...);
    void alignItemsInColumnsWithArray(const ValueVector& rows);
    /// Likewise columns from the left, each with the given number of rows.
    void alignItemsInRows(int rows, ...);
    void alignItemsInRowsWithArray(const ValueVector& columns);

    /// Every child is a MenuItem.
    using Layer::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void removeChild(Node* child, bool cleanup) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    void onEnter() override;
    void onExit() override;

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    Menu() = default;

    /// The first of the visible and enabled children that lies under the touch, or null.
    virtual MenuItem* getItemForTouch(Touch* touch, const Camera* camera);

    bool _enabled = false;
    State _state = State::IDLE;
    Held<MenuItem> _selectedItem; // under the tracked touch
    Held<Camera> _trackingCamera; // through which that touch began

private:
    bool isShown() const;
    void select(MenuItem* item);
    void stopTracking();
};

} // namespace engine
