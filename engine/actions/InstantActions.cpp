/*
 * Carries out changes that happen at once. The create() functions store the argument through an
 * init method, and update() calls the base first and then makes the change on _target, which must
 * be set by then. The two function-calling actions share one update() and differ only in
 * execute().
 */
#include "engine/actions/InstantActions.h"

#include "engine/base/Assert.h"
#include "engine/sprites/Sprite.h"

namespace engine {

namespace {

// Targets arrive as plain nodes, but flipping belongs to Sprite. The checked cast yields null for
// another kind of node, which the assertion reports.
Sprite* spriteOf(Node* target) {
    auto* sprite = dynamic_cast<Sprite*>(target);
    ENGINE_ASSERT(sprite != nullptr, "only a Sprite can be flipped");
    return sprite;
}

} // namespace

template <bool VISIBLE>
void SetVisibility<VISIBLE>::update(float t) {
    ActionInstant::update(t);
    _target->setVisible(VISIBLE);
}

// The body of update() is in this file only, so users of the header need both versions generated
// here to link.
template class SetVisibility<true>;
template class SetVisibility<false>;

void ToggleVisibility::update(float t) {
    ActionInstant::update(t);
    // Reads the state at the moment it runs, so the outcome depends on what other actions did to
    // the node before.
    _target->setVisible(!_target->isVisible());
}

RemoveSelf* RemoveSelf::create(bool withCleanup) {
    auto* action = new RemoveSelf;
    return finishCreate(action, action->init(withCleanup));
}

bool RemoveSelf::init(bool withCleanup) {
    _withCleanup = withCleanup;
    return true;
}

// Removal comes last, so this method touches neither the node nor its own members afterwards.
void RemoveSelf::update(float t) {
    ActionInstant::update(t);
    _target->removeFromParentAndCleanup(_withCleanup);
}

FlipX* FlipX::create(bool flipX) {
    auto* action = new FlipX;
    return finishCreate(action, action->initWithFlipX(flipX));
}

bool FlipX::initWithFlipX(bool flipX) {
    _flipX = flipX;
    return true;
}

void FlipX::update(float t) {
    ActionInstant::update(t);
    spriteOf(_target)->setFlippedX(_flipX);
}

FlipY* FlipY::create(bool flipY) {
    auto* action = new FlipY;
    return finishCreate(action, action->initWithFlipY(flipY));
}

bool FlipY::initWithFlipY(bool flipY) {
    _flipY = flipY;
    return true;
}

void FlipY::update(float t) {
    ActionInstant::update(t);
    spriteOf(_target)->setFlippedY(_flipY);
}

Place* Place::create(const Vec2& position) {
    auto* action = new Place;
    return finishCreate(action, action->initWithPosition(position));
}

bool Place::initWithPosition(const Vec2& position) {
    _position = position;
    return true;
}

void Place::update(float t) {
    ActionInstant::update(t);
    _target->setPosition(_position);
}

CallFunc* CallFunc::create(const std::function<void()>& function) {
    auto* action = new CallFunc;
    return finishCreate(action, action->initWithFunction(function));
}

bool CallFunc::initWithFunction(const std::function<void()>& function) {
    _function = function;
    return true;
}

void CallFunc::update(float t) {
    ActionInstant::update(t);
    execute();
}

// An empty function is skipped, since calling one would throw std::bad_function_call.
void CallFunc::execute() {
    if (_function)
        _function();
}

CallFuncN* CallFuncN::create(const std::function<void(Node*)>& function) {
    auto* action = new CallFuncN;
    return finishCreate(action, action->initWithFunction(function));
}

bool CallFuncN::initWithFunction(const std::function<void(Node*)>& function) {
    _nodeFunction = function;
    return true;
}

// Reached through CallFunc::update(), which calls execute() virtually. The function stored in the
// base stays empty and is not used.
void CallFuncN::execute() {
    if (_nodeFunction)
        _nodeFunction(_target);
}

} // namespace engine
