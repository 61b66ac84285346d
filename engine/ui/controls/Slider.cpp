#include "engine/ui/controls/Slider.h"

#include "engine/base/CallIfSet.h"
#include "engine/base/Held.h"
#include "engine/base/ObjectFactory.h"
#include "engine/events/Touch.h"
#include "engine/scene/Camera.h"

namespace engine::ui {

namespace {

constexpr int BAR_Z_ORDER = -2;
constexpr int BALL_Z_ORDER = -1;
/// In points. A touch comes through a camera, which rounds, and must not fall short of the percent it is on.
constexpr float TOUCH_TOLERANCE = 0.01f;

const ObjectFactory::TInfo registration("Slider", &Slider::createInstance);

bool isOver(const Node& node, const Vec2& point, const Camera* camera) {
    return isScreenPointInRect(point, camera, node.getWorldToNodeTransform(),
                               {Vec2::ZERO, node.getContentSize()}, nullptr);
}

} // namespace

Slider::Slider() {
    setTouchEnabled(true);
}

Slider* Slider::create() {
    auto* slider = new Slider;
    return finishCreate(slider, slider->init());
}

Slider* Slider::create(const std::string& barImage, const std::string& ballImage, TextureResType texType) {
    Slider* slider = create();
    if (slider) {
        slider->loadBarTexture(barImage, texType);
        slider->loadSlidBallTextureNormal(ballImage, texType);
    }
    return slider;
}

void Slider::initRenderer() {
    _bar.createRenderer(*this, BAR_Z_ORDER);
    _progress.createRenderer(*this, BAR_Z_ORDER);
    setupProgressBar();

    _ball = Node::create();
    _ball->setCascadeColorEnabled(true);
    _ball->setCascadeOpacityEnabled(true);
    _ballImages.createRenderersIn(*_ball);
    addProtectedChild(_ball, BALL_Z_ORDER);
}

// Value

void Slider::setPercent(int percent) {
    percent = std::max(0, std::min(percent, _maxPercent));
    if (_percent == percent)
        return;
    _percent = percent;
    updateVisualSlider();
    percentChangedEvent(EventType::PERCENT_CHANGED);
}

void Slider::percentChangedEvent(EventType event) {
    const Held<Slider> held(this);
    callIfSet(_eventCallback, this, event);
    sendGenericEvent(static_cast<int>(EventType::PERCENT_CHANGED));
}

// Touch

bool Slider::hitTest(const Vec2& point, const Camera* camera, Vec3*) const {
    return isOver(*getSlidBallNormalRenderer(), point, camera) || isOver(*_bar.getRenderer(), point, camera);
}

bool Slider::onTouchBegan(Touch* touch, Event* event) {
    if (!Widget::onTouchBegan(touch, event))
        return false;
    moveBallTo(_touchBeganPosition);
    percentChangedEvent(EventType::BALL_PRESSED);
    return true;
}

/// The ball stays pressed wherever the touch goes, and no container takes the drag away.
void Slider::onTouchMoved(Touch* touch, Event*) {
    _touchMovePosition = touch->getLocation();
    moveBallTo(_touchMovePosition);
}

void Slider::onTouchEnded(Touch* touch, Event* event) {
    Widget::onTouchEnded(touch, event);
    percentChangedEvent(EventType::BALL_RELEASED);
}

void Slider::onTouchCancelled(Touch* touch, Event* event) {
    Widget::onTouchCancelled(touch, event);
    percentChangedEvent(EventType::BALL_CANCELLED);
}

void Slider::moveBallTo(const Vec2& position) {
    if (_barLength > 0)
        setPercent(
            static_cast<int>(clampf(getPercentWithBallPos(position), 0, static_cast<float>(_maxPercent))));
}

float Slider::getPercentWithBallPos(const Vec2& position) const {
    Vec3 point;
    Widget::hitTest(position, _hitCamera, &point);
    return (point.x + TOUCH_TOLERANCE) / _barLength * static_cast<float>(_maxPercent);
}

// Size

void Slider::onSizeChanged() {
    Widget::onSizeChanged();
    _fitDirty = true;
}

void Slider::adaptRenderers() {
    if (!std::exchange(_fitDirty, false))
        return;
    barRendererScaleChangedWithSize();
    progressBarRendererScaleChangedWithSize();
    updateVisualSlider();
}

void Slider::barRendererScaleChangedWithSize() {
    _barLength = _contentSize.width;
    if (_unifySize)
        _bar.getRenderer()->setPreferredSize(_contentSize);
    else if (_ignoreSize)
        _bar.getRenderer()->setScale(1);
    else
        _bar.stretchTo(_contentSize);
    _bar.getRenderer()->setPosition(_contentSize * 0.5f);
}

void Slider::progressBarRendererScaleChangedWithSize() {
    if (_unifySize)
        _progress.getRenderer()->setPreferredSize(_contentSize);
    else
        _progress.stretchTo(_contentSize);
    _progress.getRenderer()->setPosition(0, _contentSize.height / 2);
}

void Slider::updateVisualSlider() {
    const float ratio = _maxPercent > 0 ? static_cast<float>(static_cast<double>(_percent) / _maxPercent) : 0;
    _ball->setPosition(_barLength * ratio, _contentSize.height / 2);
    _progress.showPart(ratio, {_barLength, _contentSize.height});
}

// Looks

void Slider::onPressStateChangedToNormal() {
    _ballImages.showNormal();
    getSlidBallNormalRenderer()->setScale(1);
}

void Slider::onPressStateChangedToPressed() {
    if (_ballImages.isLoaded(StateImages::PRESSED))
        return _ballImages.showPressed();
    _ballImages.showNormal();
    getSlidBallNormalRenderer()->setScale(1 + _zoomScale);
}

void Slider::onPressStateChangedToDisabled() {
    _ballImages.showDisabled();
    getSlidBallNormalRenderer()->setScale(1);
}

// Cloning

void Slider::copySpecialProperties(Widget* model) {
    const auto* slider = dynamic_cast<Slider*>(model);
    if (!slider)
        return;
    copySlicing(*slider);
    _bar.copyPicture(slider->_bar);
    setupBar();
    _progress.copyPicture(slider->_progress);
    setupProgressBar();
    _ballImages.copyPictures(slider->_ballImages);
    setBright(_bright); // now with the images

    setMaxPercent(slider->_maxPercent);
    setPercent(slider->_percent);
    _eventCallback = slider->_eventCallback;
    _genericEventCallback = slider->_genericEventCallback;
}

} // namespace engine::ui
