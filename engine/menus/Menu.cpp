/*
 * Runs a layer of clickable items by following one touch from beginning to end. onTouchBegan()
 * picks an item and the camera to keep using, onTouchMoved() changes the selection as the touch
 * travels, and onTouchEnded() activates what is selected. Every change of selection made by a
 * touch goes through select(), which tells the old and new items. Those calls run item code that
 * may remove items or the menu itself, so the state is updated before them and the objects are
 * held during them.
 */
#include "engine/menus/Menu.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/Touch.h"
#include "engine/events/TouchHandlers.h"
#include "engine/script/ScriptHook.h"

namespace engine {

namespace {

// A null child fails too, since the cast then yields null.
void checkIsItem(const Node* child) {
    ENGINE_ASSERT(dynamic_cast<const MenuItem*>(child), "Menu only supports MenuItem objects as children");
}

} // namespace

Menu* Menu::create() {
    return createWithArray({});
}

Menu* Menu::create(MenuItem* first, ...) {
    va_list others;
    va_start(others, first);
    Menu* menu = createWithItems(first, others);
    va_end(others);
    return menu;
}

Menu* Menu::createWithItems(MenuItem* first, va_list others) {
    return createWithArray(menuItemsUntilNull(first, others));
}

// A null item gives an empty menu, because the list ends at its first null.
Menu* Menu::createWithItem(MenuItem* item) {
    return create(item, nullptr);
}

Menu* Menu::createWithArray(const Vector<MenuItem*>& items) {
    auto* menu = new Menu;
    return finishCreate(menu, menu->initWithArray(items));
}

bool Menu::init() {
    return initWithArray({});
}

bool Menu::initWithArray(const Vector<MenuItem*>& items) {
    if (!Layer::init())
        return false;
    // The field starts out false, and onTouchBegan() refuses touches until it is set.
    _enabled = true;
    setPosition(_contentSize.width / 2, _contentSize.height / 2);
    // Items get the z orders 0, 1, 2 and so on, in the order of the list.
    int order = 0;
    for (MenuItem* item : items)
        addChild(item, order++);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(createTouchListenerFor(this), this);
    return true;
}

std::string Menu::getDescription() const {
    return "<Menu | Tag = " + std::to_string(_tag) + ">";
}

void Menu::addChild(Node* child, int localZOrder, int tag) {
    checkIsItem(child);
    Layer::addChild(child, localZOrder, tag);
}

void Menu::addChild(Node* child, int localZOrder, const std::string& name) {
    checkIsItem(child);
    Layer::addChild(child, localZOrder, name);
}

void Menu::removeChild(Node* child, bool cleanup) {
    checkIsItem(child);
    // Clears the selection directly, so a removed item gets no unselected(). A touch being tracked
    // goes on and can select another item.
    if (child == _selectedItem)
        _selectedItem = nullptr;
    Layer::removeChild(child, cleanup);
}

void Menu::removeAllChildrenWithCleanup(bool cleanup) {
    _selectedItem = nullptr;
    Layer::removeAllChildrenWithCleanup(cleanup);
}

void Menu::onEnter() {
    if (!isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        Layer::onEnter();
}

void Menu::onExit() {
    if (isTakenByScript(this, _scriptType, NodeEvent::EXIT))
        return;
    // Comes before the layer's own exit, so that the selected item is released and the menu is
    // idle when it returns. A script that takes the event skips both steps.
    stopTracking();
    Layer::onExit();
}

// Walks from the menu up to the root; one hidden ancestor is enough to hide it.
bool Menu::isShown() const {
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible())
            return false;
    return true;
}

bool Menu::onTouchBegan(Touch* touch, Event*) {
    Camera* camera = Camera::getVisitingCamera();
    if (_state != State::IDLE || !_enabled || !camera || !isShown())
        return false;
    MenuItem* item = getItemForTouch(touch, camera);
    if (!item)
        return false;
    // Set before select(): if the item's selected() takes the menu out of the scene, onExit()
    // makes it idle again, and setting the state afterwards would undo that.
    _state = State::TRACKING_TOUCH;
    _trackingCamera = camera;
    select(item);
    return true;
}

// A menu that has left the scene and come back is idle, yet still hears the rest of its touch.
void Menu::onTouchMoved(Touch* touch, Event*) {
    if (_state == State::TRACKING_TOUCH)
        select(getItemForTouch(touch, _trackingCamera));
}

void Menu::onTouchEnded(Touch*, Event*) {
    const Held<Menu> self(this); // the item may remove the menu
    // Taken before stopTracking(), which clears the selection. The item is thus unselected and the
    // menu idle before the callback runs, and the parent test skips an item that was removed in
    // between.
    const Held<MenuItem> item(_selectedItem.get());
    stopTracking();
    if (item && item->getParent() == this)
        item->activate();
}

void Menu::onTouchCancelled(Touch*, Event*) {
    stopTracking();
}

// Harmless when nothing is tracked: select(nullptr) then returns at once.
void Menu::stopTracking() {
    _state = State::IDLE;
    _trackingCamera = nullptr;
    select(nullptr);
}

void Menu::select(MenuItem* item) {
    if (item == _selectedItem)
        return;
    // What the items do in answer may remove them, or the menu.
    const Held<Menu> self(this);
    const Held<MenuItem> previous(_selectedItem.get());
    const Held<MenuItem> next(item);
    // Stored before either item is told, so that code called from them sees the new selection. If
    // the old item's unselected() removes the new one, removeChild() clears this field and the
    // test below leaves out selected().
    _selectedItem = item;
    if (previous)
        previous->unselected();
    if (next && next.get() == _selectedItem)
        next->selected();
}

MenuItem* Menu::getItemForTouch(Touch* touch, const Camera* camera) {
    const Vec2 point = touch->getLocation();
    for (Node* child : _children) {
        auto* item = dynamic_cast<MenuItem*>(child);
        // The point is tested against the item's own untransformed rectangle, so its scale and
        // rotation are taken into account. Where items overlap, the first in _children wins.
        if (item && item->isVisible() && item->isEnabled() &&
            isScreenPointInRect(point, camera, item->getWorldToNodeTransform(),
                                Rect(Vec2::ZERO, item->getContentSize()), nullptr))
            return item;
    }
    return nullptr;
}

} // namespace engine
