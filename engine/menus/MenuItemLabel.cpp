/*
 * Makes a label node clickable, enlarging it while pressed and recolouring it while disabled. The
 * label is a child whose size becomes the item's, which is the area a menu tests for touches.
 * selected() and unselected() animate between the resting scale and a larger one, and activate()
 * ends the animation before the callback runs.
 */
#include "engine/menus/MenuItemLabel.h"

#include "engine/actions/TransformActions.h"
#include "engine/text/LabelProtocol.h"

namespace engine {

namespace {

constexpr int ZOOM_TAG = static_cast<int>(0xC0C05002);
constexpr float ZOOM_SECONDS = 0.1f;
constexpr float PRESSED_ZOOM = 1.2f;
constexpr std::uint8_t DISABLED_GREY = 126;

// Casts across from Node to the text interface; null or a node without text fails the assertion.
LabelProtocol& textOf(Node* label) {
    auto* text = dynamic_cast<LabelProtocol*>(label);
    ENGINE_ASSERT(text, "the label of the item shows no text");
    return *text;
}

} // namespace

MenuItemLabel* MenuItemLabel::create(Node* label, const MenuCallback& callback) {
    auto* item = new MenuItemLabel;
    return finishCreate(item, item->initWithLabel(label, callback));
}

bool MenuItemLabel::initWithLabel(Node* label, const MenuCallback& callback) {
    initWithCallback(callback);
    setDisabledColor({DISABLED_GREY, DISABLED_GREY, DISABLED_GREY});
    setLabel(label);
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
    return true;
}

void MenuItemLabel::setLabel(Node* label) {
    // Without this test the same label would be added a second time and then removed as the old
    // one.
    if (label == _label)
        return;
    if (label) {
        // Puts the label's corner on the item's origin, so that the two rectangles coincide.
        label->setAnchorPoint(Vec2::ANCHOR_BOTTOM_LEFT);
        setContentSize(label->getContentSize());
        addChild(label);
    }
    if (_label)
        removeChild(_label, true);
    _label = label;
}

void MenuItemLabel::setString(const std::string& text) {
    textOf(_label).setString(text);
    setContentSize(_label->getContentSize());
}

const std::string& MenuItemLabel::getString() const {
    return textOf(_label).getString();
}

void MenuItemLabel::activate() {
    if (!_enabled)
        return;
    // Stops every action on the item, not just the zoom, and the scale returns at once, so the
    // callback finds the item at rest.
    stopAllActions();
    setScale(_restScale);
    MenuItem::activate();
}

void MenuItemLabel::selected() {
    if (!_enabled)
        return;
    MenuItem::selected();
    // In the middle of a zoom the scale is not the one to return to.
    if (!getActionByTag(ZOOM_TAG))
        _restScale = getScale();
    // From a resting scale of 1 the target is 1.2. Pressed again at 1.1 on the way back, it is
    // still 1.2 and not 1.32.
    zoomTo(_restScale * PRESSED_ZOOM);
}

void MenuItemLabel::unselected() {
    if (!_enabled)
        return;
    MenuItem::unselected();
    zoomTo(_restScale);
}

void MenuItemLabel::zoomTo(float scale) {
    // Leaves one zoom at a time; its tag is also how selected() notices one in progress.
    stopActionByTag(ZOOM_TAG);
    Action* zoom = ScaleTo::create(ZOOM_SECONDS, scale);
    zoom->setTag(ZOOM_TAG);
    runAction(zoom);
}

void MenuItemLabel::setEnabled(bool enabled) {
    // Acts only on a real change: disabling twice would otherwise save the disabled colour as the
    // one to restore. The base call comes last because this test needs the old value.
    if (enabled != _enabled) {
        if (!enabled)
            _savedColor = getColor();
        setColor(enabled ? _savedColor : _disabledColor);
    }
    MenuItem::setEnabled(enabled);
}

} // namespace engine
