/*
 * Keeps a widget's size and position in step with their fractions of the parent's size. The size
 * and position types say which side is the source: absolute values refresh the fractions, while
 * percent fractions produce the values. A new size goes through setContentSize to onSizeChanged,
 * which has the child widgets recompute theirs, so a change runs down the tree. With a layout
 * component in use, the component holds the fractions, and the percent setters and getters work on
 * it instead.
 */
#include "engine/ui/Widget.h"
#include "engine/ui/layout/LayoutComponent.h"

namespace engine::ui {

namespace {

Vec2 sizeAsPercent(const Size& size, const Size& parentSize) {
    // The results are fractions of one, not hundredths: 50 in a parent 200 wide gives 0.25. Each
    // axis is guarded separately against division by zero.
    return {parentSize.width > 0 ? size.width / parentSize.width : 0,
            parentSize.height > 0 ? size.height / parentSize.height : 0};
}

Vec2 positionAsPercent(const Vec2& position, const Size& parentSize) {
    // Unlike a size, a position needs both parent sides to be positive: in a 200 by 0 parent, x =
    // 50 gives 0, though a width of 50 would give 0.25.
    return parentSize.width > 0 && parentSize.height > 0 ? sizeAsPercent(position, parentSize) : Vec2::ZERO;
}

Vec2 inPoints(const Vec2& percent, const Size& parentSize) {
    return {parentSize.width * percent.x, parentSize.height * percent.y};
}

} // namespace

// Size

void Widget::setContentSize(const Size& size) {
    // The comparison is with the content size, so a call that would not change it returns before
    // _customSize is written.
    if (_contentSize.equals(size))
        return;
    _customSize = size;
    ProtectedNode::setContentSize(_customSize);
    // The request stays in _customSize while the renderer sets the real size. Asking for 100x50
    // with an 80x40 renderer leaves _customSize at 100x50 and the content at 80x40.
    if (_ignoreSize && !_unifySize)
        ProtectedNode::setContentSize(getVirtualRendererSize());
    if (!_usingLayoutComponent && _running && _parent)
        _sizePercent = sizeAsPercent(_customSize, _parent->getContentSize());
    onSizeChanged();
}

void Widget::applySize(Size size) {
    setContentSize(_ignoreSize ? getVirtualRendererSize() : size);
}

void Widget::onSizeChanged() {
    if (_usingLayoutComponent)
        return;
    for (Node* child : getChildren())
        if (auto* widget = dynamic_cast<Widget*>(child))
            widget->updateSizeAndPosition();
}

void Widget::ignoreContentAdaptWithSize(bool ignore) {
    // While sizes are unified the argument is not stored, and _ignoreSize keeps its value.
    if (_unifySize)
        return setContentSize(_customSize);
    if (_ignoreSize == ignore)
        return;
    _ignoreSize = ignore;
    applySize(_customSize);
}

void Widget::updateContentSizeWithTextureSize(const Size& size) {
    setContentSize(_unifySize || _ignoreSize ? size : _customSize);
}

// Lets an image give the widget its size as long as none has been set. A 64x32 image turns a zero
// _customSize into 64x32, and a later 100x100 image leaves that alone.
void Widget::adoptAsCustomSize(const Size& imageSize) {
    if (!_ignoreSize && _customSize.equals(Size::ZERO))
        _customSize = imageSize;
}

void Widget::setSizeType(SizeType type) {
    _sizeType = type;
    if (_usingLayoutComponent)
        getOrCreateLayoutComponent()->setUsingPercentContentSize(type == SizeType::PERCENT);
}

void Widget::setSizePercent(const Vec2& percent) {
    if (_usingLayoutComponent) {
        LayoutComponent* component = getOrCreateLayoutComponent();
        component->setUsingPercentContentSize(true);
        component->setPercentContentSize(percent);
        return component->refreshLayout();
    }
    _sizePercent = percent;
    // Outside a running scene the fraction is only stored. updateSizeAndPosition turns it into
    // points once it is called with a parent's size.
    const Size size = _running && _parent ? Size(inPoints(percent, _parent->getContentSize())) : _customSize;
    applySize(size);
    // When the size is ignored, applySize has passed the renderer's size to setContentSize, which
    // may have stored it in _customSize. This puts the size worked out from the fraction back.
    _customSize = size;
}

const Vec2& Widget::getSizePercent() {
    // The getter returns a reference to the member, so the component's value is copied into it
    // first.
    if (_usingLayoutComponent)
        _sizePercent = getOrCreateLayoutComponent()->getPercentContentSize();
    return _sizePercent;
}

// Position

void Widget::setPosition(const Vec2& position) {
    if (!_usingLayoutComponent && _running && getWidgetParent())
        _positionPercent = positionAsPercent(position, _parent->getContentSize());
    Node::setPosition(position.x, position.y);
}

void Widget::setPositionType(PositionType type) {
    _positionType = type;
    if (!_usingLayoutComponent)
        return;
    LayoutComponent* component = getOrCreateLayoutComponent();
    component->setPositionPercentXEnabled(type == PositionType::PERCENT);
    component->setPositionPercentYEnabled(type == PositionType::PERCENT);
}

void Widget::setPositionPercent(const Vec2& percent) {
    if (_usingLayoutComponent) {
        LayoutComponent* component = getOrCreateLayoutComponent();
        component->setPositionPercentX(percent.x);
        component->setPositionPercentY(percent.y);
        return component->refreshLayout();
    }
    _positionPercent = percent;
    if (_running && getWidgetParent())
        setPosition(inPoints(percent, _parent->getContentSize()));
}

const Vec2& Widget::getPositionPercent() {
    if (_usingLayoutComponent) {
        const LayoutComponent* component = getOrCreateLayoutComponent();
        _positionPercent = {component->getPositionPercentX(), component->getPositionPercentY()};
    }
    return _positionPercent;
}

// Both

void Widget::updateSizeAndPosition() {
    if (_parent)
        updateSizeAndPosition(_parent->getContentSize());
}

// When a parent grows from 200 to 400 wide, an absolute width of 50 stays and its fraction drops
// from 0.25 to 0.125. A percent width of 0.25 keeps its fraction and grows from 50 to 100.
void Widget::updateSizeAndPosition(const Size& parentSize) {
    if (_sizeType == SizeType::ABSOLUTE) {
        applySize(_customSize);
        _sizePercent = sizeAsPercent(_customSize, parentSize);
    } else {
        const Size size = inPoints(_sizePercent, parentSize);
        applySize(size);
        _customSize = size;
    }

    Vec2 position = getPosition();
    if (_positionType == PositionType::ABSOLUTE)
        _positionPercent = positionAsPercent(position, parentSize);
    else
        position = inPoints(_positionPercent, parentSize);
    setPosition(position);
}

LayoutComponent* Widget::getOrCreateLayoutComponent() {
    return LayoutComponent::bindLayoutComponent(this);
}

} // namespace engine::ui
