#include "engine/ui/layout/Layout.h"

#include "engine/base/ObjectFactory.h"
#include "engine/scene/DrawNode.h"
#include "engine/scene/LayerGradient.h"
#include "engine/script/ScriptHook.h"
#include "engine/ui/Helper.h"
#include "engine/ui/layout/LinearHorizontalLayoutManager.h"
#include "engine/ui/layout/LinearLayoutParameter.h"
#include "engine/ui/layout/LinearVerticalLayoutManager.h"
#include "engine/ui/layout/RelativeLayoutManager.h"
#include "engine/ui/layout/RelativeLayoutParameter.h"
#include "engine/ui/layout/StencilClip.h"

namespace engine::ui {

namespace {

const ObjectFactory::TInfo registration("Layout", &Layout::createInstance);

template <class Parameter>
void supplyParameter(Widget* widget) {
    if (!dynamic_cast<Parameter*>(widget->getLayoutParameter()))
        widget->setLayoutParameter(Parameter::create());
}

} // namespace

Layout::Layout() = default;
Layout::~Layout() = default;

Layout* Layout::create() {
    auto* layout = new Layout;
    return finishCreate(layout, layout->init());
}

Ref* Layout::createInstance() {
    return create();
}

bool Layout::init() {
    if (!Widget::init())
        return false;
    ignoreContentAdaptWithSize(false);
    setContentSize(Size::ZERO);
    setAnchorPoint(Vec2::ZERO);
    return true;
}

std::string Layout::getDescription() const {
    return "Layout";
}

// Children

void Layout::addChild(Node* child) {
    checkNewChild(child);
    addChild(child, child->getLocalZOrder(), child->getTag());
}

void Layout::addChild(Node* child, int localZOrder) {
    checkNewChild(child);
    addChild(child, localZOrder, child->getTag());
}

void Layout::addChild(Node* child, int localZOrder, int tag) {
    prepareChild(child);
    Widget::addChild(child, localZOrder, tag);
    _layoutDirty = true;
}

void Layout::addChild(Node* child, int localZOrder, const std::string& name) {
    prepareChild(child);
    Widget::addChild(child, localZOrder, name);
    _layoutDirty = true;
}

void Layout::prepareChild(Node* child) {
    checkNewChild(child);
    supplyTheLayoutParameterLackToChild(dynamic_cast<Widget*>(child));
    child->setGlobalZOrder(_globalZOrder);
}

void Layout::removeChild(Node* child, bool cleanup) {
    Widget::removeChild(child, cleanup);
    _layoutDirty = true;
}

void Layout::removeAllChildrenWithCleanup(bool cleanup) {
    Widget::removeAllChildrenWithCleanup(cleanup);
    _layoutDirty = true;
}

// Placing the children

void Layout::supplyTheLayoutParameterLackToChild(Widget* child) {
    if (!child)
        return;
    if (_layoutType == Type::VERTICAL || _layoutType == Type::HORIZONTAL)
        supplyParameter<LinearLayoutParameter>(child);
    else if (_layoutType == Type::RELATIVE)
        supplyParameter<RelativeLayoutParameter>(child);
}

void Layout::setLayoutType(Type type) {
    _layoutType = type;
    for (Node* child : _children)
        supplyTheLayoutParameterLackToChild(dynamic_cast<Widget*>(child));
    _layoutDirty = true;
}

void Layout::forceDoLayout() {
    requestDoLayout();
    doLayout();
}

void Layout::doLayout() {
    if (!_layoutDirty)
        return;
    sortAllChildren();
    if (LayoutManager* manager = createLayoutManager())
        manager->doLayout(this);
    _layoutDirty = false;
}

LayoutManager* Layout::createLayoutManager() {
    switch (_layoutType) {
    case Type::VERTICAL:
        return LinearVerticalLayoutManager::create();
    case Type::HORIZONTAL:
        return LinearHorizontalLayoutManager::create();
    case Type::RELATIVE:
        return RelativeLayoutManager::create();
    case Type::ABSOLUTE:
        break;
    }
    return nullptr;
}

void Layout::refreshPercentChildren() {
    Helper::doLayout(this);
}

// Life

void Layout::setGlobalZOrder(float globalZOrder) {
    Widget::setGlobalZOrder(globalZOrder);
    if (_stencilClip)
        _stencilClip->getStencil()->setGlobalZOrder(globalZOrder);
    for (Node* child : _children)
        child->setGlobalZOrder(globalZOrder);
}

void Layout::setCameraMask(unsigned short mask, bool applyChildren) {
    Widget::setCameraMask(mask, applyChildren);
    if (_stencilClip)
        _stencilClip->getStencil()->setCameraMask(mask, applyChildren);
}

void Layout::onEnter() {
    if (isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        return;
    Widget::onEnter();
    if (_stencilClip)
        _stencilClip->getStencil()->onEnter();
    _layoutDirty = true;
    _worldRect.reset();
}

void Layout::onExit() {
    if (isTakenByScript(this, _scriptType, NodeEvent::EXIT))
        return;
    Widget::onExit();
    if (_stencilClip)
        _stencilClip->getStencil()->onExit();
}

void Layout::onSizeChanged() {
    Widget::onSizeChanged();
    setStencilClippingSize(_contentSize);
    _layoutDirty = true;
    _worldRect.reset();
    fitBackGroundImage();
    if (_solidLayer)
        _solidLayer->setContentSize(_contentSize);
    if (_gradientLayer)
        _gradientLayer->setContentSize(_contentSize);
}

void Layout::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    if (!_visible)
        return;
    adaptRenderers();
    doLayout();
    if (_clippingEnabled)
        visitClipped(renderer, parentTransform, parentFlags);
    else
        Widget::visit(renderer, parentTransform, parentFlags);
}

// Cloning

Widget* Layout::createCloneInstance() {
    return create();
}

void Layout::copySpecialProperties(Widget* model) {
    const auto* layout = dynamic_cast<Layout*>(model);
    if (!layout)
        return;
    setBackGroundImageScale9Enabled(layout->_imageScale9Enabled);
    setBackGroundImage(layout->_imageFileName, layout->_imageTexType);
    setBackGroundImageCapInsets(layout->_imageCapInsets);
    setBackGroundColorType(layout->_colorType);
    setBackGroundColor(layout->_solidColor);
    setBackGroundColor(layout->_gradientStartColor, layout->_gradientEndColor);
    setBackGroundColorOpacity(layout->_colorOpacity);
    setBackGroundColorVector(layout->_gradientVector);
    setLayoutType(layout->getLayoutType());
    setClippingEnabled(layout->_clippingEnabled);
    setClippingType(layout->_clippingType);
    _loopFocus = layout->_loopFocus;
    _passFocusToChild = layout->_passFocusToChild;
}

} // namespace engine::ui
