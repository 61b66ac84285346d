/*
 * Shows part of a container through a clipped window, with the container's position as the content
 * offset. The layer has the container as its own child and passes other children on to it. A
 * direct offset is set at once and reported to the delegate; an animated one runs as an action on
 * the container, while a scheduled method reports its progress. Zooming scales the container and
 * then corrects the offset, so that the centre stays in place.
 */
#include "engine/ui/table/ScrollView.h"

#include "engine/actions/InstantActions.h"
#include "engine/actions/MoveActions.h"
#include "engine/actions/Sequence.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/Touch.h"
#include "engine/math/AffineTransform.h"

namespace engine::extension {

namespace {

constexpr Size DEFAULT_VIEW_SIZE(200, 200);
constexpr float INSET_RATIO = 0.2f; // of the view, by which a fling may overshoot
constexpr float MIN_SCALE = 1;
constexpr float MAX_SCALE = 1;

// With the anchor at the lower left corner, the container's position is that corner's offset, and
// the largest offset is zero.
void anchorAtCorner(Node* container) {
    container->setIgnoreAnchorPointForPosition(false);
    container->setAnchorPoint(Vec2::ZERO);
}

// The size on screen; the content size alone leaves out the zoom.
Size scaledSize(const Node* node) {
    const Size& size = node->getContentSize();
    return {size.width * node->getScaleX(), size.height * node->getScaleY()};
}

} // namespace

ScrollView::ScrollView() = default;

ScrollView::~ScrollView() {
    // The container may live on, and the action calls back.
    if (_animatedScroll)
        _container->stopAction(_animatedScroll);
}

ScrollView* ScrollView::create() {
    auto* view = new ScrollView;
    return finishCreate(view, view->init());
}

ScrollView* ScrollView::create(const Size& viewSize, Node* container) {
    auto* view = new ScrollView;
    return finishCreate(view, view->initWithViewSize(viewSize, container));
}

bool ScrollView::init() {
    return initWithViewSize(DEFAULT_VIEW_SIZE);
}

bool ScrollView::initWithViewSize(const Size& viewSize, Node* container) {
    if (!Layer::init())
        return false;
    // A container that is passed in keeps its own anchor, which maxContainerOffset allows for.
    _container = container ? container : Layer::create();
    if (!container)
        anchorAtCorner(_container);
    _container->setPosition(Vec2::ZERO);
    // _container must be set by now: addChild compares with it, and would otherwise try to add the
    // node to the container.
    addChild(_container);
    setViewSize(viewSize);
    setTouchEnabled(true);
    return true;
}

// Geometry

void ScrollView::setViewSize(const Size& size) {
    _viewSize = size;
    // The base class is called directly, because this class's setContentSize resizes the container
    // and not the window.
    Layer::setContentSize(size);
}

Rect ScrollView::getViewRect() const {
    return RectApplyTransform(Rect(Vec2::ZERO, _viewSize), getNodeToWorldTransform());
}

void ScrollView::setContainer(Node* container) {
    if (!container)
        return;
    const Held<Node> held(container); // it may be among what is removed
    // The first call empties the old container, the second takes the container itself off the
    // layer. Both must come before _container changes.
    removeAllChildrenWithCleanup(true);
    Layer::removeAllChildrenWithCleanup(true);
    _container = container;
    anchorAtCorner(container);
    addChild(container);
    setViewSize(_viewSize);
}

void ScrollView::setContentSize(const Size& size) {
    // Until initWithViewSize has set a container there is nothing to resize, and getContentSize
    // falls back to the layer's own size.
    if (!_container)
        return;
    _container->setContentSize(size);
    updateInset();
}

const Size& ScrollView::getContentSize() const {
    return _container ? _container->getContentSize() : _contentSize;
}

// The offset at which the content's lower left corner meets that of the view. The position refers
// to the anchor, so an anchor of 0.5 on content 400 wide gives 200.
Vec2 ScrollView::maxContainerOffset() const {
    if (_container->isIgnoreAnchorPointForPosition())
        return Vec2::ZERO;
    const Vec2& anchor = _container->getAnchorPoint();
    const Size content = scaledSize(_container);
    return {anchor.x * content.width, anchor.y * content.height};
}

// The offset at which the upper right corners meet: content of 500 in a view of 200, anchored at
// its corner, gives -300.
Vec2 ScrollView::minContainerOffset() const {
    return maxContainerOffset() + Vec2(_viewSize - scaledSize(_container));
}

// For that same content the overshoot is 40, so the insets run from -340 to 40. They depend on the
// container's size and must follow its changes.
void ScrollView::updateInset() {
    const Vec2 overshoot = _viewSize * INSET_RATIO;
    _maxInset = maxContainerOffset() + overshoot;
    _minInset = minContainerOffset() - overshoot;
}

bool ScrollView::isNodeVisible(Node* node) const {
    // The window is turned into the container's coordinates: an offset of -100 at a scale of 1
    // covers 100 to 300 in a view of 200.
    return (Rect(-getContentOffset(), _viewSize) / getZoomScale()).intersectsRect(node->getBoundingBox());
}

// Offset

void ScrollView::setContentOffset(const Vec2& offset, bool animated) {
    if (animated) {
        setContentOffsetInDuration(offset, BOUNCE_SECONDS);
        return;
    }
    Vec2 position = offset;
    if (!_bounceable) {
        const Vec2 min = minContainerOffset();
        const Vec2 max = maxContainerOffset();
        // The minimum wins when content is smaller than the view: content of 100 in a view of 200
        // has a minimum of 100 and a maximum of 0, and stays at 100. std::clamp must not be used
        // here, as it requires ordered limits.
        position = {std::max(min.x, std::min(max.x, offset.x)), std::max(min.y, std::min(max.y, offset.y))};
    }
    _container->setPosition(position);
    notifyScroll();
}

void ScrollView::notifyScroll() {
    // The delegate may let go of the view during the call.
    const Held<ScrollView> held(this);
    if (_delegate)
        _delegate->scrollViewDidScroll(this);
}

void ScrollView::setContentOffsetInDuration(const Vec2& offset, float seconds) {
    const Held<ScrollView> held(this);
    // Two moves at once would both set the container's position.
    if (_animatedScroll)
        stopAnimatedContentOffset();
    auto* finish = CallFuncN::create([this](Node* container) { stoppedAnimatedScroll(container); });
    _animatedScroll =
        _container->runAction(Sequence::create(MoveTo::create(seconds, offset), finish, nullptr));
    // The action moves the container without setContentOffset, so the delegate hears of the steps
    // through this schedule. The finish callback ends it after the move.
    schedule(static_cast<TimerSelector>(&ScrollView::performedAnimatedScroll));
}

void ScrollView::stopAnimatedContentOffset() {
    if (_animatedScroll)
        _container->stopAction(_animatedScroll);
    _animatedScroll = nullptr;
    // A stopped action does not reach its finish callback, so the clean-up is done by hand. The
    // delegate is told even if nothing was running.
    stoppedAnimatedScroll(_container);
}

void ScrollView::performedAnimatedScroll(float) {
    // A drag ends these reports by the first frame in which it is noticed.
    if (_dragging)
        unschedule(static_cast<TimerSelector>(&ScrollView::performedAnimatedScroll));
    else
        notifyScroll();
}

void ScrollView::stoppedAnimatedScroll(Node*) {
    unschedule(static_cast<TimerSelector>(&ScrollView::performedAnimatedScroll));
    notifyScroll();
}

// Zoom

void ScrollView::setZoomScale(float scale) {
    if (_container->getScale() == scale)
        return;
    const Held<ScrollView> held(this);
    // The centre is the touch point while _touchLength is set, and the middle of the view
    // otherwise.
    const Vec2 center = _touchLength != 0 ? _touchPoint : convertToWorldSpace(_viewSize * 0.5f);
    const Vec2 inContainer = _container->convertToNodeSpace(center);
    _container->setScale(std::clamp(scale, MIN_SCALE, MAX_SCALE));
    // The container point that was under the centre has moved with the scale; this shift brings it
    // back there.
    const Vec2 shift = center - _container->convertToWorldSpace(inContainer);
    if (_delegate)
        _delegate->scrollViewDidZoom(this);
    // Set through setContentOffset, so that the limits hold and the delegate is told of the scroll
    // after the zoom.
    setContentOffset(_container->getPosition() + shift);
}

void ScrollView::setZoomScale(float scale, bool animated) {
    setZoomScaleInDuration(scale, animated ? BOUNCE_SECONDS : 0);
}

void ScrollView::setZoomScaleInDuration(float scale, float seconds) {
    // No time means no action. Otherwise the tween calls updateTweenAction with the values in
    // between, and an unchanged scale starts nothing.
    if (seconds <= 0)
        setZoomScale(scale);
    else if (getZoomScale() != scale)
        runAction(ActionTween::create(seconds, "zoomScale", getZoomScale(), scale));
}

void ScrollView::updateTweenAction(float value, const std::string&) {
    setZoomScale(value);
}

// Children

void ScrollView::pause(Ref*) {
    // Stops the container and its direct children; the view itself is not paused by this. resume
    // undoes it in reverse order.
    _container->pause();
    for (Node* child : _container->getChildren())
        child->pause();
}

void ScrollView::resume(Ref*) {
    for (Node* child : _container->getChildren())
        child->resume();
    _container->resume();
}

void ScrollView::addChild(Node* child, int localZOrder, int tag) {
    // Only the container belongs to the layer itself. Without this test it would be added to
    // itself; the other overloads and removeChild make the same choice.
    if (child == _container)
        Layer::addChild(child, localZOrder, tag);
    else
        _container->addChild(child, localZOrder, tag);
}

void ScrollView::addChild(Node* child, int localZOrder, const std::string& name) {
    if (child == _container)
        Layer::addChild(child, localZOrder, name);
    else
        _container->addChild(child, localZOrder, name);
}

void ScrollView::removeChild(Node* child, bool cleanup) {
    if (child == _container)
        Layer::removeChild(child, cleanup);
    else
        _container->removeChild(child, cleanup);
}

void ScrollView::removeAllChildrenWithCleanup(bool cleanup) {
    // The container itself stays, so that new children still have a place to go.
    _container->removeAllChildrenWithCleanup(cleanup);
}

void ScrollView::visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) {
    // Leaving before the clip begins keeps begin and end paired. Between them, the container and
    // its children are drawn only within the view's world rectangle.
    if (!_visible)
        return;
    _clip.begin(renderer, getViewRect(), _globalZOrder);
    Layer::visit(renderer, parentTransform, parentFlags);
    _clip.end(renderer);
}

} // namespace engine::extension
