#include "engine/ui/editing/EditBox.h"

#include "engine/base/Held.h"
#include "engine/base/Log.h"
#include "engine/math/AffineTransform.h"
#include "engine/script/ScriptEngineManager.h"
#include "engine/script/ScriptHook.h"
#include "engine/ui/editing/EditBoxImpl.h"

#include <utility>

namespace engine::ui {

namespace {

constexpr float UPDATE_INTERVAL = 0.1f;
constexpr float GAP_ABOVE_KEYBOARD = 4;

} // namespace

EditBox::EditBox() = default;

EditBox::~EditBox() {
    _editBoxImpl.reset();
    unregisterScriptEditBoxHandler();
}

EditBox* EditBox::create(const Size& size, const std::string& normalImage, TextureResType texType) {
    return create(size, normalImage, "", "", texType);
}

EditBox* EditBox::create(const Size& size, const std::string& normalImage, const std::string& pressedImage,
                         const std::string& disabledImage, TextureResType texType) {
    auto* box = new EditBox;
    return finishCreate(box,
                        box->initWithSizeAndTexture(size, normalImage, pressedImage, disabledImage, texType));
}

EditBox* EditBox::create(const Size& size, Scale9Sprite* normal, Scale9Sprite* pressed,
                         Scale9Sprite* disabled) {
    auto* box = new EditBox;
    return finishCreate(box, box->initWithSizeAndBackgroundSprite(size, normal, pressed, disabled));
}

template <class LoadImages>
bool EditBox::initWithImages(const Size& size, LoadImages loadImages) {
    if (!Widget::init())
        return false;
    _editBoxImpl.reset(__createSystemEditBox(this));
    _editBoxImpl->initWithSize(size);
    _editBoxImpl->setInputMode(InputMode::ANY);
    loadImages();
    setContentSize(size);
    setTouchEnabled(true);
    return true;
}

bool EditBox::initWithSizeAndTexture(const Size& size, const std::string& normalImage,
                                     const std::string& pressedImage, const std::string& disabledImage,
                                     TextureResType texType) {
    return initWithImages(size, [&] { loadTextures(normalImage, pressedImage, disabledImage, texType); });
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, Scale9Sprite* normal, Scale9Sprite* pressed,
                                              Scale9Sprite* disabled) {
    const auto typeOf = [](const Scale9Sprite* sprite) {
        return sprite->getResourceType() == 0 ? TextureResType::IMAGE_FILE : TextureResType::SPRITE_FRAME;
    };
    return initWithImages(size, [&] {
        if (normal)
            loadTextureNormal(normal->getResourceName(), typeOf(normal));
        if (pressed)
            loadTexturePressed(pressed->getResourceName(), typeOf(pressed));
        if (disabled)
            loadTextureDisabled(disabled->getResourceName(), typeOf(disabled));
    });
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, const std::string& normalImage,
                                              TextureResType texType) {
    return initWithSizeAndTexture(size, normalImage, "", "", texType);
}

// Editing

void EditBox::openKeyboard() const {
    if (_editBoxImpl)
        _editBoxImpl->openKeyboard();
}

bool EditBox::onTouchBegan(Touch* touch, Event* event) {
    return !_editBoxImpl->takeTouch(event) && Widget::onTouchBegan(touch, event);
}

void EditBox::releaseUpEvent() {
    const Held<EditBox> held(this);
    Widget::releaseUpEvent();
    // A box that its callback has removed or hidden would take the keys unseen.
    if (_running && _visible)
        openKeyboard();
}

void EditBox::keyboardWillShow(IMEKeyboardNotificationInfo& info) {
    Rect box = RectApplyTransform(Rect(Vec2::ZERO, _contentSize), getNodeToWorldTransform());
    box.origin.y -= GAP_ABOVE_KEYBOARD;
    if (!box.intersectsRect(info.end)) {
        log("needn't to adjust view layout.");
        return;
    }
    _adjustHeight = info.end.getMaxY() - box.getMinY();
    if (_editBoxImpl)
        _editBoxImpl->doAnimationWhenKeyboardMove(info.duration, _adjustHeight);
}

void EditBox::keyboardWillHide(IMEKeyboardNotificationInfo& info) {
    if (_editBoxImpl)
        _editBoxImpl->doAnimationWhenKeyboardMove(info.duration, -_adjustHeight);
}

// As a node

void EditBox::setPosition(const Vec2& position) {
    Widget::setPosition(position);
    if (_editBoxImpl)
        _editBoxImpl->setPosition(position);
}

void EditBox::setAnchorPoint(const Vec2& anchorPoint) {
    Widget::setAnchorPoint(anchorPoint);
    if (_editBoxImpl)
        _editBoxImpl->setAnchorPoint(anchorPoint);
}

void EditBox::setContentSize(const Size& size) {
    Widget::setContentSize(size);
    if (_editBoxImpl)
        _editBoxImpl->setContentSize(size);
}

void EditBox::setVisible(bool visible) {
    const Held<EditBox> held(this); // hiding ends the editing
    Widget::setVisible(visible);
    if (_editBoxImpl)
        _editBoxImpl->setVisible(visible);
}

void EditBox::draw(Renderer* renderer, const Mat4& transform, std::uint32_t flags) {
    Widget::draw(renderer, transform, flags);
    if (_editBoxImpl)
        _editBoxImpl->draw(renderer, transform, flags & FLAGS_TRANSFORM_DIRTY);
}

void EditBox::onEnter() {
    if (isTakenByScript(this, _scriptType, NodeEvent::ENTER))
        return;
    Widget::onEnter();
    if (_editBoxImpl)
        _editBoxImpl->onEnter();
    const auto update = static_cast<TimerSelector>(&EditBox::updatePosition);
    if (!isScheduled(update))
        schedule(update, UPDATE_INTERVAL);
}

void EditBox::onExit() {
    if (isTakenByScript(this, _scriptType, NodeEvent::EXIT))
        return;
    Widget::onExit();
    if (_editBoxImpl)
        _editBoxImpl->closeKeyboard();
}

void EditBox::updatePosition(float dt) {
    if (_editBoxImpl)
        _editBoxImpl->updatePosition(dt);
}

// Scripts

void EditBox::registerScriptEditBoxHandler(int handler) {
    unregisterScriptEditBoxHandler();
    _scriptEditBoxHandler = handler;
}

void EditBox::unregisterScriptEditBoxHandler() {
    const int handler = std::exchange(_scriptEditBoxHandler, 0);
    if (handler == 0)
        return;
    if (ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine())
        script->removeHandlerBinding(handler);
}

} // namespace engine::ui
