/*
 * Keeps the mapping between design points, frame units and pixels, and turns pointers into
 * touches. Both size setters end in updateDesignResolutionSize, which derives the scales and the
 * viewport rectangle and passes the new size to the director; viewport, scissor and touch code
 * then read these values. A pointer holds one slot of a fixed array from its begin to its end or
 * cancel, and the slot's index goes into the touch.
 */
#include "engine/window/GLView.h"

#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/Touch.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/Types.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

// Shared by all views, since it has to be filled before a window exists; GLViewImpl::initWithRect
// reads it.
GLContextAttrs contextAttributes;

} // namespace

void GLView::setGLContextAttrs(const GLContextAttrs& attributes) {
    contextAttributes = attributes;
}

const GLContextAttrs& GLView::getGLContextAttrs() {
    return contextAttributes;
}

GLView::~GLView() {
    // Pointers may still be down when the view goes. Their touches are released without an end or
    // cancel event.
    for (const TouchSlot& slot : _touches)
        if (slot.touch)
            slot.touch->release();
}

void GLView::setFrameSize(float width, float height) {
    if (width <= 0 || height <= 0)
        return;
    _frameSize = {width, height};
    // Divides by the scales from before the change. At scale 2, a frame that grows from 960x640 to
    // 1200x640 turns a 480x320 design area into 600x320, and the update below arrives at scale 2
    // again.
    _designResolutionSize = {width / _scaleX, height / _scaleY};
    updateDesignResolutionSize();
}

void GLView::setDesignResolutionSize(float width, float height, ResolutionPolicy policy) {
    ENGINE_ASSERT(policy != ResolutionPolicy::UNKNOWN, "should set resolutionPolicy");
    if (width <= 0 || height <= 0)
        return;
    _designResolutionSize = {width, height};
    // With no frame size yet, the design size stands in for it. Otherwise the scales would become
    // 0, and later divisions by them would fail.
    if (_frameSize.width == 0)
        _frameSize = _designResolutionSize;
    _resolutionPolicy = policy;
    updateDesignResolutionSize();
}

void GLView::updateDesignResolutionSize() {
    // Both callers have refused sizes of 0 or less, so the design size can be divided by.
    _scaleX = _frameSize.width / _designResolutionSize.width;
    _scaleY = _frameSize.height / _designResolutionSize.height;
    switch (_resolutionPolicy) {
    case ResolutionPolicy::NO_BORDER:
        // The larger scale covers the window: a frame of 1000x600 and a design of 500x400 give 2
        // and 1.5, so 2 is used and the area becomes 1000x800.
        _scaleX = _scaleY = std::max(_scaleX, _scaleY);
        break;
    case ResolutionPolicy::SHOW_ALL:
        // The smaller scale keeps all in view: with the same sizes, 1.5 gives an area of 750x600
        // with bars of 125 at the left and right.
        _scaleX = _scaleY = std::min(_scaleX, _scaleY);
        break;
    case ResolutionPolicy::FIXED_HEIGHT:
        _scaleX = _scaleY;
        // Rounded up so that the area does not end short of the window's edge: 1000 / 1.5 is 666.7
        // and becomes 667.
        _designResolutionSize.width = std::ceil(_frameSize.width / _scaleX);
        break;
    case ResolutionPolicy::FIXED_WIDTH:
        _scaleY = _scaleX;
        _designResolutionSize.height = std::ceil(_frameSize.height / _scaleY);
        break;
    case ResolutionPolicy::EXACT_FIT:
    case ResolutionPolicy::UNKNOWN:
        break;
    }
    const Size used(_designResolutionSize.width * _scaleX, _designResolutionSize.height * _scaleY);
    // Centres the area. The origin is negative where the area is larger than the window: a height
    // of 800 in 600 starts at -100.
    _viewPortRect = {(_frameSize.width - used.width) / 2, (_frameSize.height - used.height) / 2, used.width,
                     used.height};

    Director* director = Director::getInstance();
    // Stored before the projection is set again, so that setProjection already finds the new size.
    director->_winSize = _designResolutionSize;
    director->_statsLabelsDirty = true;
    director->setProjection(director->getProjection());
}

Size GLView::getVisibleSize() const {
    // Only without borders does a part of the design area lie outside the window.
    return _resolutionPolicy == ResolutionPolicy::NO_BORDER
               ? Size(_frameSize.width / _scaleX, _frameSize.height / _scaleY)
               : _designResolutionSize;
}

Vec2 GLView::getVisibleOrigin() const {
    // Half of what is cut off lies on each side. A design height of 400 of which 300 are visible
    // gives an origin of 50; with the other policies the result is 0.
    const Size hidden = _designResolutionSize - getVisibleSize();
    return {hidden.width / 2, hidden.height / 2};
}

Rect GLView::getVisibleRect() const {
    return {getVisibleOrigin(), getVisibleSize()};
}

Rect GLView::getSafeAreaRect() const {
    return getVisibleRect();
}

Rect GLView::toPixels(float x, float y, float width, float height) const {
    // The viewport origin is in frame units, so it is added after scaling and before the retina
    // factor. With scale 1.5, origin 125 and factor 2, x = 10 becomes (15 + 125) * 2 = 280. Width
    // and height take no offset.
    return {(x * _scaleX + _viewPortRect.origin.x) * _retinaFactor,
            (y * _scaleY + _viewPortRect.origin.y) * _retinaFactor, width * _scaleX * _retinaFactor,
            height * _scaleY * _retinaFactor};
}

void GLView::setViewPortInPoints(float x, float y, float width, float height) {
    const Rect pixels = toPixels(x, y, width, height);
    // Where points are no whole pixels, cutting the fraction off could lose a column and blur the picture.
    Camera::setDefaultViewport({static_cast<int>(std::lround(pixels.origin.x)),
                                static_cast<int>(std::lround(pixels.origin.y)),
                                static_cast<unsigned int>(std::lround(pixels.size.width)),
                                static_cast<unsigned int>(std::lround(pixels.size.height))});
}

void GLView::setScissorInPoints(float x, float y, float width, float height) {
    const Rect pixels = toPixels(x, y, width, height);
    // Fractions are cut off here, not rounded as for the viewport: 10.7 becomes 10.
    Director::getInstance()->getRenderer()->setScissorRect(
        std::trunc(pixels.origin.x), std::trunc(pixels.origin.y), std::trunc(pixels.size.width),
        std::trunc(pixels.size.height));
}

bool GLView::isScissorEnabled() const {
    return Director::getInstance()->getRenderer()->getScissorTest();
}

Rect GLView::getScissorRect() const {
    const ScissorRect& pixels = Director::getInstance()->getRenderer()->getScissorRect();
    // Undoes the steps of toPixels in reverse order. The result can differ slightly from the
    // values given to setScissorInPoints, which cut off the fractions of pixels.
    return {(pixels.x / _retinaFactor - _viewPortRect.origin.x) / _scaleX,
            (pixels.y / _retinaFactor - _viewPortRect.origin.y) / _scaleY,
            pixels.width / _retinaFactor / _scaleX, pixels.height / _retinaFactor / _scaleY};
}

void GLView::renderScene(Scene* scene, Renderer* renderer) {
    ENGINE_ASSERT(scene, "Invalid Scene");
    ENGINE_ASSERT(renderer, "Invalid Renderer");
    scene->render(renderer, Mat4::IDENTITY, nullptr);
}

GLView::TouchSlot* GLView::findSlot(std::intptr_t pointer) {
    const auto slot = std::find_if(_touches.begin(), _touches.end(), [pointer](const TouchSlot& candidate) {
        // The touch must be tested too: a freed slot keeps its old pointer id, and an unused one
        // has id 0, which may be a real pointer.
        return candidate.touch && candidate.pointer == pointer;
    });
    return slot == _touches.end() ? nullptr : &*slot;
}

void GLView::moveTouch(const TouchSlot& slot, float x, float y) {
    // The index is found from the slot's address, so slot must be the element inside _touches and
    // not a copy. The y axis keeps running down from the top.
    slot.touch->setTouchInfo(static_cast<int>(&slot - _touches.data()),
                             (x - _viewPortRect.origin.x) / _scaleX, (y - _viewPortRect.origin.y) / _scaleY);
}

void GLView::dispatchTouches(EventTouch::EventCode code, const std::vector<Touch*>& touches) {
    if (touches.empty())
        return;
    EventTouch event(code, touches);
    Director::getInstance()->getEventDispatcher()->dispatchEvent(&event);
}

void GLView::handleTouchesBegin(int count, const std::intptr_t ids[], const float xs[], const float ys[]) {
    std::vector<Touch*> touches;
    for (int i = 0; i < count; ++i) {
        // A second begin for a pointer that is already down is passed over, so that one pointer
        // never holds two slots.
        if (findSlot(ids[i]))
            continue;
        const auto slot = std::find_if(_touches.begin(), _touches.end(),
                                       [](const TouchSlot& candidate) { return !candidate.touch; });
        // With all 15 slots taken the new pointer is dropped, and its later moves and its end are
        // logged and skipped by changeTouches.
        if (slot == _touches.end()) {
            log("The touches is more than MAX_TOUCHES, unusedIndex = %d", -1);
            continue;
        }
        *slot = {ids[i], new Touch};
        // The slot now holds the touch until forgetTouches or the destructor releases it. Its
        // position is set before listeners see it.
        moveTouch(*slot, xs[i], ys[i]);
        touches.push_back(slot->touch);
    }
    dispatchTouches(EventTouch::EventCode::BEGAN, touches);
}

void GLView::changeTouches(EventTouch::EventCode code, int count, const std::intptr_t ids[], const float xs[],
                           const float ys[]) {
    std::vector<Touch*> touches;
    for (int i = 0; i < count; ++i) {
        const TouchSlot* slot = findSlot(ids[i]);
        if (!slot) {
            log("no touch is down for the pointer %ld", static_cast<long>(ids[i]));
            continue;
        }
        moveTouch(*slot, xs[i], ys[i]);
        touches.push_back(slot->touch);
    }
    dispatchTouches(code, touches);
}

void GLView::handleTouchesMove(int count, const std::intptr_t ids[], const float xs[], const float ys[]) {
    changeTouches(EventTouch::EventCode::MOVED, count, ids, xs, ys);
}

void GLView::handleTouchesEnd(int count, const std::intptr_t ids[], const float xs[], const float ys[]) {
    // Listeners run while the slots still hold their touches; releasing first would leave
    // changeTouches nothing to find.
    changeTouches(EventTouch::EventCode::ENDED, count, ids, xs, ys);
    forgetTouches(count, ids);
}

void GLView::handleTouchesCancel(int count, const std::intptr_t ids[], const float xs[], const float ys[]) {
    changeTouches(EventTouch::EventCode::CANCELLED, count, ids, xs, ys);
    forgetTouches(count, ids);
}

void GLView::forgetTouches(int count, const std::intptr_t ids[]) {
    // The slot is emptied before the release, so an id that occurs twice in the list is released
    // once, and unknown ids are skipped.
    for (int i = 0; i < count; ++i)
        if (TouchSlot* slot = findSlot(ids[i]))
            std::exchange(slot->touch, nullptr)->release();
}

} // namespace engine
