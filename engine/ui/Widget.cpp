/*
 * Covers the life cycle, look, flips, ancestor queries and cloning of widgets. Changes of look run
 * one way: setEnabled sets the brightness, the brightness sets the bright style, and the
 * onPressStateChanged hooks let subclasses show the result. Cloning makes a new instance, copies
 * the properties and then clones the child widgets.
 */
#include "engine/ui/Widget.h"

#include "engine/events/Touch.h"
#include "engine/scene/Camera.h"
#include "engine/ui/layout/LayoutParameter.h"

namespace engine::ui {

Widget::Widget() = default;

Widget* Widget::create() {
    auto* widget = new Widget;
    return finishCreate(widget, widget->init());
}

bool Widget::init() {
    if (!ProtectedNode::init())
        return false;
    // Comes before the calls below, which run virtual hooks that may need the renderers. Inside
    // the constructor, those hooks would not yet reach a subclass.
    initRenderer();
    setBright(true);
    focusChangedCallback = [this](Widget* losing, Widget* gaining) { onFocusChange(losing, gaining); };
    nextFocusedWidgetCallback = nullptr;
    setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    ignoreContentAdaptWithSize(true);
    return true;
}

Widget::~Widget() {
    cleanupWidget();
}

void Widget::cleanupWidget() {
    removeTouchListener();
    forgetFocus();
}

void Widget::onEnter() {
    if (!_usingLayoutComponent)
        updateSizeAndPosition();
    ProtectedNode::onEnter();
}

void Widget::onExit() {
    loseTouch();
    unscheduleUpdate();
    ProtectedNode::onExit();
}

void Widget::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // A hidden widget does not fit its renderers either; that waits until a visit finds it
    // visible.
    if (!_visible)
        return;
    adaptRenderers();
    ProtectedNode::visit(renderer, parentTransform, parentFlags);
}

// Look

void Widget::setEnabled(bool enabled) {
    _enabled = enabled;
    // Overrules an earlier setBright: enabling makes a dimmed widget bright again.
    setBright(enabled);
}

void Widget::setBright(bool bright) {
    _bright = bright;
    if (!bright)
        return onPressStateChangedToDisabled();
    _brightStyle = BrightStyle::NONE; // so that the normal look is shown anew
    setBrightStyle(BrightStyle::NORMAL);
}

void Widget::setBrightStyle(BrightStyle style) {
    if (_brightStyle == style)
        return;
    _brightStyle = style;
    if (style == BrightStyle::NORMAL)
        onPressStateChangedToNormal();
    else if (style == BrightStyle::HIGHLIGHTED)
        onPressStateChangedToPressed();
}

void Widget::setHighlighted(bool highlighted) {
    if (_highlighted == highlighted)
        return;
    _highlighted = highlighted;
    // A widget that is not bright keeps its disabled look, whatever the highlight.
    if (_bright)
        setBrightStyle(highlighted ? BrightStyle::HIGHLIGHTED : BrightStyle::NORMAL);
    else
        onPressStateChangedToDisabled();
}

void Widget::updateChildrenDisplayedRGBA() {
    setColor(getColor());
    setOpacity(getOpacity());
}

// Flips and scale

void Widget::setFlippedX(bool flippedX) {
    // Read before the flag changes. A scale of 2 stays 2 for callers while the node stores -2;
    // read afterwards, it would come out as -2 and be negated back, so nothing would flip.
    const float scale = getScaleX();
    _flippedX = flippedX;
    setScaleX(scale);
}

void Widget::setFlippedY(bool flippedY) {
    const float scale = getScaleY();
    _flippedY = flippedY;
    setScaleY(scale);
}

void Widget::setScale(float scale) {
    setScale(scale, scale);
    setScaleZ(scale);
}

void Widget::setScale(float scaleX, float scaleY) {
    setScaleX(scaleX);
    setScaleY(scaleY);
}

float Widget::getScale() const {
    ENGINE_ASSERT(getScaleX() == getScaleY(), "scaleX should be equal to scaleY.");
    return getScaleX();
}

// Ancestors

Widget* Widget::getAncestorWidget(Node* node) {
    // Starts at the parent, so a node is not its own ancestor; null gives null.
    while (node && (node = node->getParent()))
        if (auto* widget = dynamic_cast<Widget*>(node))
            return widget;
    return nullptr;
}

bool Widget::isAncestorsVisible(const Node* node) {
    // The node's own visibility does not count, and null gives true.
    while (node && (node = node->getParent()))
        if (!node->isVisible())
            return false;
    return true;
}

bool Widget::isAncestorsEnabled() {
    for (Widget* ancestor = getAncestorWidget(this); ancestor; ancestor = getAncestorWidget(ancestor))
        if (!ancestor->isEnabled())
            return false;
    return true;
}

// Layout parameters

void Widget::setLayoutParameter(LayoutParameter* parameter) {
    if (!parameter)
        return;
    _layoutParameterType = static_cast<int>(parameter->getLayoutType());
    _layoutParameters.insert(_layoutParameterType, parameter);
}

// Cloning

Widget* Widget::clone() {
    // A virtual call, through which a subclass can supply an instance of its own kind.
    Widget* copy = createCloneInstance();
    copy->copyProperties(this);
    copy->copyClonedWidgetChildren(this);
    return copy;
}

void Widget::copyProperties(Widget* model) {
    setEnabled(model->isEnabled());
    setVisible(model->isVisible());
    // Has to follow setEnabled, which sets the brightness too.
    setBright(model->isBright());
    setTouchEnabled(model->isTouchEnabled());
    setLocalZOrder(model->getLocalZOrder());
    setTag(model->getTag());
    setName(model->getName());
    setActionTag(model->getActionTag());

    _ignoreSize = model->_ignoreSize;
    setContentSize(model->_contentSize);
    // Written after setContentSize, which may itself change the custom size. The percents are
    // copied as plain fields, for a fresh clone has no parent to work them out against.
    _customSize = model->_customSize;
    _sizeType = model->_sizeType;
    _sizePercent = model->_sizePercent;
    _positionType = model->_positionType;
    _positionPercent = model->_positionPercent;

    setPosition(model->getPosition());
    setAnchorPoint(model->getAnchorPoint());
    // getScaleX hides the flip, so a node scale of -2 is copied as 2, and setFlippedX below makes
    // it -2 again.
    setScale(model->getScaleX(), model->getScaleY());
    setRotationSkewX(model->getRotationSkewX());
    setRotationSkewY(model->getRotationSkewY());
    setFlippedX(model->isFlippedX());
    setFlippedY(model->isFlippedY());
    setColor(model->getColor());
    setOpacity(model->getOpacity());
    setCascadeColorEnabled(model->isCascadeColorEnabled());
    setCascadeOpacityEnabled(model->isCascadeOpacityEnabled());

    _touchCallback = model->_touchCallback;
    _clickCallback = model->_clickCallback;
    _focused = model->_focused;
    _focusEnabled = model->_focusEnabled;
    _propagateTouchEvents = model->_propagateTouchEvents;
    copySpecialProperties(model);

    // Cloned so that the two widgets do not share a parameter. Each call also makes its type the
    // current one, so the model's is restored afterwards.
    for (const auto& [type, parameter] : model->_layoutParameters)
        setLayoutParameter(parameter->clone());
    _layoutParameterType = model->_layoutParameterType; // the map has no order
}

void Widget::copyClonedWidgetChildren(Widget* model) {
    // Nodes that are no widgets are left out; clone takes care of the levels below.
    for (Node* child : model->getChildren())
        if (auto* widget = dynamic_cast<Widget*>(child))
            addChild(widget->clone());
}

} // namespace engine::ui
