#pragma once

#include "engine/ui/layout/Margin.h"
#include "engine/ui/scrolling/ScrollView.h"

namespace engine::ui {

/// A scroll view whose widgets, the items, stand in one line. They are placed at the next visit or jump after
/// a change, and the list then shows its beginning. Points of the view and of an item are given as fractions
/// of their size.
class ListView : public ScrollView {
public:
    /// The first three are for vertical lists, the others for horizontal ones.
    enum class Gravity { LEFT, RIGHT, CENTER_HORIZONTAL, TOP, BOTTOM, CENTER_VERTICAL };
    /// The place in the view at which an item comes to rest.
    enum class MagneticType { NONE, CENTER, BOTH_ENDS, LEFT, RIGHT, TOP, BOTTOM };
    enum class EventType { SELECTION_STARTED, SELECTION_ENDED };
    using EventCallback = std::function<void(Ref*, EventType)>;

    static ListView* create();
    static Ref* createInstance();
    bool init() override;
    ~ListView() override;

    std::string getDescription() const override;

    /// Selecting and scrolling have a listener each.
    using ScrollView::addEventListener;
    void addEventListener(const EventCallback& callback) { _selectionCallback = callback; }

    /// Default items are clones of the model.
    void setItemModel(Widget* model);
    void pushBackDefaultItem();
    void insertDefaultItem(std::int64_t index);
    void pushBackCustomItem(Widget* item);
    void insertCustomItem(Widget* item, std::int64_t index);
    void removeItem(std::int64_t index);
    void removeLastItem() { removeItem(_items.size() - 1); }
    void removeAllItems() { removeAllChildren(); }
    /// Null and -1 stand for an item that is not there.
    Widget* getItem(std::int64_t index) const;
    std::int64_t getIndex(Widget* item) const { return _items.getIndex(item); }
    Vector<Widget*>& getItems() { return _items; }

    void addChild(Node* child) override;
    void addChild(Node* child, int localZOrder) override;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;

    void setDirection(Direction direction) override;
    void setGravity(Gravity gravity);
    void setItemsMargin(float margin);
    float getItemsMargin() const { return _itemsMargin; }
    void setPadding(float left, float top, float right, float bottom);
    void setLeftPadding(float padding) { setPadding(padding, _padding.top, _padding.right, _padding.bottom); }
    void setTopPadding(float padding) { setPadding(_padding.left, padding, _padding.right, _padding.bottom); }
    void setRightPadding(float padding) { setPadding(_padding.left, _padding.top, padding, _padding.bottom); }
    void setBottomPadding(float padding) { setPadding(_padding.left, _padding.top, _padding.right, padding); }
    float getLeftPadding() const { return _padding.left; }
    float getTopPadding() const { return _padding.top; }
    float getRightPadding() const { return _padding.right; }
    float getBottomPadding() const { return _padding.bottom; }
    void requestDoLayout() override { _itemsDirty = true; }
    void doLayout() override;

    /// The nearest item starts to move there at once.
    void setMagneticType(MagneticType type);
    MagneticType getMagneticType() const { return _magneticType; }
    /// Whether the list may go past its ends, so that the first and the last item reach that place too.
    void setMagneticAllowedOutOfBoundary(bool allowed) { _magneticAllowedOutOfBoundary = allowed; }
    bool getMagneticAllowedOutOfBoundary() const { return _magneticAllowedOutOfBoundary; }
    /// How long snapping and scrolling to an item take.
    void setScrollDuration(float seconds);
    float getScrollDuration() const { return _scrollDuration; }

    /// The position is one in the inner container.
    Widget* getClosestItemToPosition(const Vec2& position, const Vec2& itemAnchor) const;
    Widget* getClosestItemToPositionInCurrentView(const Vec2& viewAnchor, const Vec2& itemAnchor) const;
    Widget* getCenterItemInCurrentView() const;
    /// Null in a list of the other direction.
    Widget* getLeftmostItemInCurrentView() const;
    Widget* getRightmostItemInCurrentView() const;
    Widget* getTopmostItemInCurrentView() const;
    Widget* getBottommostItemInCurrentView() const;

    void jumpToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor);
    void scrollToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor);
    void scrollToItem(std::int64_t index, const Vec2& viewAnchor, const Vec2& itemAnchor, float seconds);

    /// -1 while no item is selected.
    std::int64_t getCurSelectedIndex() const { return _selectedIndex; }
    void setCurSelectedIndex(int index);

    void interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) override;

protected:
    ListView() = default;

    Layout* createInnerContainer() override;
    void onSizeChanged() override;
    Widget* createCloneInstance() override;
    void copySpecialProperties(Widget* model) override;
    void copyClonedWidgetChildren(Widget* model) override;

    virtual void onItemListChanged() {}
    /// Gives an item the gravity and the margins of its place in the list.
    virtual void remedyLayoutParameter(Widget* item);
    bool isLayoutPending() const { return _itemsDirty; }

    Rect getBoundaries() const override;
    void prepareJump() override { doLayout(); }
    void handleReleaseLogic(Touch* touch) override;
    void startAttenuatingAutoScroll(const Vec2& delta, const Vec2& initialVelocity) override;
    void startMagneticScroll();
    Vec2 calculateItemDestination(const Vec2& viewAnchor, Widget* item, const Vec2& itemAnchor) const;

    Vector<Widget*> _items;

private:
    class ItemContainer;

    void childAppended(Node* child);
    void forgetItem(Node* child);
    void forgetAllItems();
    Margin getItemMargin(Widget* item) const;
    void updateInnerContainerSize();
    void selectedItemEvent(TouchEventType event);
    Vec2 getViewPointInContainer(const Vec2& viewAnchor) const;
    Widget* getEndItemInCurrentView(Direction direction, const Vec2& viewAnchor) const;

    Widget* _model = nullptr;
    Gravity _gravity = Gravity::CENTER_VERTICAL;
    float _itemsMargin = 0;
    Margin _padding;
    bool _itemsDirty = true;

    MagneticType _magneticType = MagneticType::NONE;
    bool _magneticAllowedOutOfBoundary = true;
    float _scrollDuration = 1;

    std::int64_t _selectedIndex = -1;
    EventCallback _selectionCallback;
};

} // namespace engine::ui
