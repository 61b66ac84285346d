#include "engine/ui/layout/LayoutComponent.h"

#include "engine/scene/Snapshot.h"
#include "engine/ui/Helper.h"
#include "engine/ui/layout/Layout.h"

#include <algorithm>

namespace engine::ui {

namespace {

bool layoutSystemActive = true;

LayoutComponent* componentOf(const Node* node) {
    return dynamic_cast<LayoutComponent*>(node->getComponent(Widget::LAYOUT_COMPONENT_NAME));
}

} // namespace

void Helper::changeLayoutSystemActiveState(bool active) {
    layoutSystemActive = active;
}

void Helper::doLayout(Node* root) {
    if (!layoutSystemActive)
        return;
    for (Node* child : Snapshot<Node>(root->getChildren()))
        if (LayoutComponent* component = componentOf(child))
            component->refreshLayout();
}

// One axis

Vec2 LayoutComponent::Axis::with(Vec2 vector, float value) const {
    vector.*coordinate = value;
    return vector;
}

void LayoutComponent::Axis::setEdge(Edge newEdge) {
    edge = newEdge;
    if (edge != Edge::NONE)
        positionPercentEnabled = false;
}

void LayoutComponent::Axis::enablePositionPercent(bool enabled) {
    positionPercentEnabled = enabled;
    if (enabled)
        edge = Edge::NONE;
}

void LayoutComponent::Axis::enablePercentLength(bool enabled) {
    percentLengthEnabled = enabled;
    if (enabled)
        stretchEnabled = false;
}

void LayoutComponent::Axis::enableStretch(bool enabled) {
    stretchEnabled = enabled;
    if (enabled)
        percentLengthEnabled = false;
}

void LayoutComponent::Axis::fit(float parentLength, float anchor, bool percentOnly, float& position,
                                float& length) const {
    if (percentOnly && edge != Edge::NONE)
        return;

    const bool stretched = stretchEnabled && !percentOnly;
    if (stretched && edge == Edge::CENTER)
        length = std::max(parentLength - lowMargin - highMargin, 0.0f);
    else if (stretched || percentLengthEnabled)
        length = parentLength * percentLength;

    if (edge == Edge::HIGH)
        position = parentLength - (highMargin + (1 - anchor) * length);
    else if (edge == Edge::LOW || stretched)
        position = lowMargin + anchor * length;
    else if (followsPositionPercent())
        position = parentLength * positionPercent;
}

// The component

LayoutComponent::LayoutComponent() {
    _name = Widget::LAYOUT_COMPONENT_NAME;
}

LayoutComponent* LayoutComponent::create() {
    auto* component = new LayoutComponent;
    return finishCreate(component, component->init());
}

LayoutComponent* LayoutComponent::bindLayoutComponent(Node* node) {
    LayoutComponent* component = componentOf(node);
    if (!component) {
        component = create();
        node->addComponent(component);
    }
    return component;
}

Node* LayoutComponent::getOwnerParent() const {
    return _owner ? _owner->getParent() : nullptr;
}

void LayoutComponent::refreshLayout() {
    const Node* parent = getOwnerParent();
    if (!_active || !parent)
        return;

    const Size& area = parent->getContentSize();
    const Vec2& anchor = _owner->getAnchorPoint();
    Vec2 position = _owner->getPosition();
    Size size = _owner->getContentSize();
    _x.fit(area.width, anchor.x, _percentOnly, position.x, size.width);
    _y.fit(area.height, anchor.y, _percentOnly, position.y, size.height);
    _owner->setPosition(position);
    _owner->setContentSize(size);

    if (auto* layout = dynamic_cast<Layout*>(_owner))
        layout->refreshPercentChildren();
    else
        Helper::doLayout(_owner);
}

void LayoutComponent::refreshMargins(Axis& axis) {
    const Node* parent = getOwnerParent();
    if (!parent)
        return;
    const float position = axis.of(getPosition());
    const float anchor = axis.of(getAnchorPosition());
    const float length = axis.of(getSize());
    axis.lowMargin = position - anchor * length;
    axis.highMargin = axis.of(parent->getContentSize()) - (position + (1 - anchor) * length);
}

/// Stores which share of the parent a value is, and returns the value to use: in a parent without extent, one
/// that is bound to its share is 0.
float LayoutComponent::noteShare(const Axis& axis, float value, float& share, bool boundToShare) const {
    const Node* parent = getOwnerParent();
    if (!parent)
        return value;
    const float parentLength = axis.of(parent->getContentSize());
    share = parentLength != 0 ? value / parentLength : 0;
    return parentLength == 0 && boundToShare ? 0 : value;
}

// Position

const Vec2& LayoutComponent::getPosition() const {
    return _owner->getPosition();
}

void LayoutComponent::setPosition(const Vec2& position) {
    _owner->setPosition(Vec2(noteShare(_x, position.x, _x.positionPercent, _x.followsPositionPercent()),
                             noteShare(_y, position.y, _y.positionPercent, _y.followsPositionPercent())));
    refreshHorizontalMargin();
    refreshVerticalMargin();
}

const Vec2& LayoutComponent::getAnchorPosition() const {
    return _owner->getAnchorPoint();
}

void LayoutComponent::setAnchorPosition(const Vec2& point) {
    const Vec2 corner = _owner->getBoundingBox().origin;
    _owner->setAnchorPoint(point);
    setPosition(getPosition() + corner - _owner->getBoundingBox().origin);
}

void LayoutComponent::setPositionPercent(Axis& axis, float percent) {
    axis.positionPercent = percent;
    const Node* parent = getOwnerParent();
    if (!parent || !axis.followsPositionPercent())
        return;
    _owner->setPosition(axis.with(getPosition(), axis.of(parent->getContentSize()) * percent));
    refreshMargins(axis);
}

// Size

const Size& LayoutComponent::getSize() const {
    return _owner->getContentSize();
}

void LayoutComponent::setSize(const Size& size) {
    const auto noteLength = [this, &size](Axis& axis) {
        const bool bound = axis.percentLengthEnabled || (axis.stretchEnabled && axis.edge != Edge::CENTER);
        return noteShare(axis, axis.of(size), axis.percentLength, bound);
    };
    _owner->setContentSize({noteLength(_x), noteLength(_y)});
    refreshHorizontalMargin();
    refreshVerticalMargin();
}

void LayoutComponent::setLength(Axis& axis, float length) {
    _owner->setContentSize(
        axis.with(getSize(), noteShare(axis, length, axis.percentLength, axis.percentLengthEnabled)));
    refreshMargins(axis);
}

void LayoutComponent::setPercentLength(Axis& axis, float percent) {
    axis.percentLength = percent;
    const Node* parent = getOwnerParent();
    if (!parent || !axis.percentLengthEnabled)
        return;
    _owner->setContentSize(axis.with(getSize(), axis.of(parent->getContentSize()) * percent));
    refreshMargins(axis);
}

void LayoutComponent::setUsingPercentContentSize(bool enabled) {
    _x.percentLengthEnabled = _y.percentLengthEnabled = enabled;
}

void LayoutComponent::setPercentContentSize(const Vec2& percent) {
    setPercentWidth(percent.x);
    setPercentHeight(percent.y);
}

} // namespace engine::ui
