/*
 * Keeps widgets in one row or column inside a scroll view and tracks which of them is selected. An
 * item is both a child of the inner container and an entry in _items, so additions go through
 * childAppended or insertCustomItem, and the container reports removals to forgetItem or
 * forgetAllItems. Most changes only raise _itemsDirty; the next doLayout then sets z order,
 * gravity and margins, sizes the container and lets it place the items.
 */
#include "engine/ui/scrolling/ListView.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/base/ObjectFactory.h"
#include "engine/ui/layout/LinearLayoutParameter.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("ListView", &ListView::createInstance);

using LinearGravity = LinearLayoutParameter::LinearGravity;

struct GravityRule {
    ScrollView::Direction direction;
    ListView::Gravity gravity;
    LinearGravity linearGravity;
};

// A gravity that does not fit the direction, such as LEFT in a horizontal list, matches no row,
// and remedyLayoutParameter then leaves the item's gravity as it was.
constexpr GravityRule GRAVITY_RULES[] = {
    {ScrollView::Direction::VERTICAL, ListView::Gravity::LEFT, LinearGravity::LEFT},
    {ScrollView::Direction::VERTICAL, ListView::Gravity::RIGHT, LinearGravity::RIGHT},
    {ScrollView::Direction::VERTICAL, ListView::Gravity::CENTER_HORIZONTAL, LinearGravity::CENTER_HORIZONTAL},
    {ScrollView::Direction::HORIZONTAL, ListView::Gravity::TOP, LinearGravity::TOP},
    {ScrollView::Direction::HORIZONTAL, ListView::Gravity::BOTTOM, LinearGravity::BOTTOM},
    {ScrollView::Direction::HORIZONTAL, ListView::Gravity::CENTER_VERTICAL, LinearGravity::CENTER_VERTICAL},
};

} // namespace

/// Tells the list of every item that leaves, also of one that removes itself.
class ListView::ItemContainer : public Layout {
public:
    // The list is told before the base class removes the child, while the child is still there to
    // be looked up in _items.
    void removeChild(Node* child, bool cleanup) override {
        if (ListView* list = getList())
            list->forgetItem(child);
        Layout::removeChild(child, cleanup);
    }
    void removeAllChildrenWithCleanup(bool cleanup) override {
        if (ListView* list = getList())
            list->forgetAllItems();
        Layout::removeAllChildrenWithCleanup(cleanup);
    }

private:
    /// Null once the list is being destroyed.
    ListView* getList() const { return dynamic_cast<ListView*>(_parent); }
};

ListView* ListView::create() {
    auto* list = new ListView;
    return finishCreate(list, list->init());
}

Ref* ListView::createInstance() {
    return create();
}

bool ListView::init() {
    if (!ScrollView::init())
        return false;
    setDirection(Direction::VERTICAL);
    return true;
}

ListView::~ListView() {
    if (_model)
        _model->release();
}

std::string ListView::getDescription() const {
    return "ListView";
}

// Items

void ListView::setItemModel(Widget* model) {
    if (model)
        replaceHeld(_model, model);
    else
        log("Can't set a nullptr to item model!");
}

void ListView::pushBackDefaultItem() {
    if (_model)
        pushBackCustomItem(_model->clone());
}

void ListView::insertDefaultItem(std::int64_t index) {
    if (_model)
        insertCustomItem(_model->clone(), index);
}

void ListView::pushBackCustomItem(Widget* item) {
    // The item is not in _items yet, so it gets the margins of a middle place here; doLayout
    // corrects them once it has an index.
    remedyLayoutParameter(item);
    addChild(item);
    requestDoLayout();
}

void ListView::insertCustomItem(Widget* item, std::int64_t index) {
    _items.insert(index, item);
    // The selection stays with its widget: with item 2 selected, an insertion at 2 or before makes
    // it 3, and one at 3 leaves it at 2.
    if (_selectedIndex >= index)
        ++_selectedIndex;
    onItemListChanged();
    // Goes past this class's addChild, which would append the item to _items a second time.
    ScrollView::addChild(item, item->getLocalZOrder(), item->getTag());
    remedyLayoutParameter(item);
    requestDoLayout();
}

void ListView::removeItem(std::int64_t index) {
    if (Widget* item = getItem(index))
        removeChild(item, true);
}

Widget* ListView::getItem(std::int64_t index) const {
    // The check also serves callers that pass size() - 1 of an empty list: they get null for -1.
    return index >= 0 && index < _items.size() ? _items.at(index) : nullptr;
}

void ListView::addChild(Node* child) {
    // Forwards to the overload with a name, which calls childAppended, so the item is recorded
    // once.
    checkNewChild(child);
    addChild(child, child->getLocalZOrder(), child->getName());
}

void ListView::addChild(Node* child, int localZOrder) {
    checkNewChild(child);
    addChild(child, localZOrder, child->getName());
}

void ListView::addChild(Node* child, int localZOrder, int tag) {
    ScrollView::addChild(child, localZOrder, tag);
    childAppended(child);
}

void ListView::addChild(Node* child, int localZOrder, const std::string& name) {
    ScrollView::addChild(child, localZOrder, name);
    childAppended(child);
}

// Nodes that are not widgets stay plain children of the container and get no index.
void ListView::childAppended(Node* child) {
    auto* item = dynamic_cast<Widget*>(child);
    if (item && item->getParent() == _innerContainer) { // it may have left again
        _items.pushBack(item);
        onItemListChanged();
    }
}

void ListView::forgetItem(Node* child) {
    requestDoLayout();
    const std::int64_t index = getIndex(dynamic_cast<Widget*>(child));
    if (index < 0)
        return;
    // With item 3 selected, removing item 1 makes the selection 2, removing 3 clears it, and
    // removing 5 changes nothing.
    if (index == _selectedIndex)
        _selectedIndex = -1;
    else if (index < _selectedIndex)
        --_selectedIndex;
    _items.erase(index);
    onItemListChanged();
}

void ListView::forgetAllItems() {
    _selectedIndex = -1;
    _items.clear();
    onItemListChanged();
}

// Placing the items

Layout* ListView::createInnerContainer() {
    auto* container = new ItemContainer;
    return finishCreate(container, container->init());
}

void ListView::setDirection(Direction direction) {
    if (direction < Direction::NONE || direction > Direction::BOTH)
        return;
    if (direction == Direction::VERTICAL)
        setLayoutType(Type::VERTICAL);
    else if (direction == Direction::HORIZONTAL)
        setLayoutType(Type::HORIZONTAL);
    ScrollView::setDirection(direction);
}

void ListView::setGravity(Gravity gravity) {
    if (std::exchange(_gravity, gravity) != gravity)
        requestDoLayout();
}

void ListView::setItemsMargin(float margin) {
    if (std::exchange(_itemsMargin, margin) != margin)
        requestDoLayout();
}

void ListView::setPadding(float left, float top, float right, float bottom) {
    const Margin padding(left, top, right, bottom);
    if (std::exchange(_padding, padding) != padding)
        requestDoLayout();
}

void ListView::onSizeChanged() {
    const Held<ListView> self(this);
    ScrollView::onSizeChanged();
    // Across the line the container is as large as the view, so a new view size needs a new
    // layout.
    requestDoLayout();
}

void ListView::doLayout() {
    if (!_itemsDirty)
        return;
    const Held<ListView> self(this);
    for (int index = 0; index < _items.size(); ++index) {
        // The index replaces whatever z order addChild was given, so the z order follows the order
        // of the list.
        _items.at(index)->setLocalZOrder(index);
        remedyLayoutParameter(_items.at(index));
    }
    updateInnerContainerSize();
    _innerContainer->forceDoLayout();
    // Cleared last, so requestDoLayout calls made during the steps above do not bring on a further
    // pass.
    _itemsDirty = false;
}

void ListView::remedyLayoutParameter(Widget* item) {
    ENGINE_ASSERT(item != nullptr, "ListView Item can't be nullptr!");
    // An item may bring its own parameter, but in a vertical or horizontal list it must be a
    // linear one, or the assertion below fails.
    if (!item->getLayoutParameter())
        item->setLayoutParameter(LinearLayoutParameter::create());
    if (_direction != Direction::VERTICAL && _direction != Direction::HORIZONTAL)
        return;

    auto* parameter = dynamic_cast<LinearLayoutParameter*>(item->getLayoutParameter());
    ENGINE_ASSERT(parameter != nullptr, "Layout parameter can't be nullptr!");
    for (const GravityRule& rule : GRAVITY_RULES)
        if (rule.direction == _direction && rule.gravity == _gravity)
            parameter->setGravity(rule.linearGravity);
    parameter->setMargin(getItemMargin(item));
}

// The first item carries the padding at the beginning, later ones the gap before them, and the
// last also the padding at the end. In a vertical list with paddings of 20 above and 30 below and
// a gap of 5, three items get top and bottom margins of 20 and 0, 5 and 0, 5 and 30. A lone item
// counts as the first, so its far margin is 0.
Margin ListView::getItemMargin(Widget* item) const {
    const bool first = item == getItem(0);
    const bool last = !first && item == getItem(_items.size() - 1);
    Margin margin = _padding;
    const bool vertical = _direction == Direction::VERTICAL;
    if (!first)
        (vertical ? margin.top : margin.left) = _itemsMargin;
    if (!last)
        (vertical ? margin.bottom : margin.right) = 0;
    return margin;
}

// Adds up both dimensions, then uses the one along the line. Three items 100 high with a gap of 5
// and paddings of 20 and 30 need 10 + 50 + 300 = 360.
void ListView::updateInnerContainerSize() {
    Size total;
    // Without items the count less one would give -1 gaps.
    if (!_items.empty()) {
        const float gaps = static_cast<float>(_items.size() - 1) * _itemsMargin;
        total = {gaps + _padding.left + _padding.right, gaps + _padding.top + _padding.bottom};
    }
    for (const Widget* item : _items)
        total = total + item->getContentSize();

    if (_direction == Direction::VERTICAL)
        setInnerContainerSize({_contentSize.width, total.height});
    else if (_direction == Direction::HORIZONTAL)
        setInnerContainerSize({total.width, _contentSize.height});
}

// Selection

void ListView::setCurSelectedIndex(int index) {
    if (!getItem(index))
        return;
    _selectedIndex = index;
    selectedItemEvent(TouchEventType::ENDED);
}

void ListView::interceptTouchEvent(TouchEventType event, Widget* sender, Touch* touch) {
    const Held<ListView> self(this);
    ScrollView::interceptTouchEvent(event, sender, touch);
    if (!isTouchEnabled() || event == TouchEventType::MOVED)
        return;

    // Climbs from the touched widget to the ancestor directly inside the container, so a touch on
    // a widget within an item selects that item. If there is none, the selection stays as it was.
    for (Widget* widget = sender; widget; widget = widget->getWidgetParent())
        if (widget->getParent() == _innerContainer) {
            _selectedIndex = getIndex(widget);
            break;
        }
    if (sender->isHighlighted())
        selectedItemEvent(event);
}

void ListView::selectedItemEvent(TouchEventType event) {
    // Keeps the list alive if the callback lets go of it, as sendGenericEvent still follows.
    const Held<ListView> self(this);
    // Every event other than BEGAN is reported as the end of the selection.
    const EventType selection =
        event == TouchEventType::BEGAN ? EventType::SELECTION_STARTED : EventType::SELECTION_ENDED;
    callIfSet(_selectionCallback, this, selection);
    sendGenericEvent(static_cast<int>(selection));
}

// Cloning

Widget* ListView::createCloneInstance() {
    return create();
}

void ListView::copySpecialProperties(Widget* model) {
    const auto* list = dynamic_cast<ListView*>(model);
    if (!list)
        return;
    ScrollView::copySpecialProperties(model);
    replaceHeld(_model, list->_model);
    setItemsMargin(list->_itemsMargin);
    setGravity(list->_gravity);
    _selectionCallback = list->_selectionCallback;
}

void ListView::copyClonedWidgetChildren(Widget* model) {
    if (auto* list = dynamic_cast<ListView*>(model))
        for (Widget* item : list->_items)
            pushBackCustomItem(item->clone());
}

} // namespace engine::ui
