/*
 * Shows the frames of an Animation on a sprite as time passes. Initialisation works out at which
 * share of a loop each frame begins, and startWithTarget sets the frame and loop counters back to
 * zero. From then on update shows the frames whose beginning has been reached, and stop puts back
 * the first picture if one was kept.
 */
#include "engine/actions/Animate.h"

#include "engine/actions/Animation.h"
#include "engine/base/Assert.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/sprites/Sprite.h"
#include "engine/sprites/SpriteFrame.h"

#include <algorithm>
#include <cmath>

namespace engine {

Animate* Animate::create(Animation* animation) {
    auto* animate = new Animate;
    return finishCreate(animate, animate->initWithAnimation(animation));
}

bool Animate::initWithAnimation(Animation* animation) {
    ENGINE_ASSERT(animation != nullptr, "Animate: argument Animation must be non-nullptr");
    _animation = animation;
    _splitTimes.clear();
    float units = 0;
    for (const AnimationFrame* frame : animation->getFrames()) {
        if (!frame->getSpriteFrame())
            log("engine: Animate: a frame of the animation has no picture and will not be shown");
        // Stored before the frame's own delay is added, so the first frame begins at 0. Delays of
        // 1, 2 and 1 units out of a total of 4 give 0, 0.25 and 0.75.
        _splitTimes.push_back(units / animation->getTotalDelayUnits());
        units += frame->getDelayUnits();
    }
    return initWithDuration(animation->getDuration() * static_cast<float>(animation->getLoops()));
}

Animate::~Animate() = default;

Animate* Animate::clone() const {
    return create(_animation->clone());
}

Animate* Animate::reverse() const {
    const Vector<AnimationFrame*>& frames = _animation->getFrames();
    Vector<AnimationFrame*> reversed(frames.size());
    // The frames are cloned, so later changes to a reversed frame's delay or user info leave this
    // animation's frames alone.
    for (auto frame = frames.crbegin(); frame != frames.crend(); ++frame)
        reversed.pushBack((*frame)->clone());
    Animation* animation = Animation::create(reversed, _animation->getDelayPerUnit(), _animation->getLoops());
    animation->setRestoreOriginalFrame(_animation->getRestoreOriginalFrame());
    return create(animation);
}

void Animate::setAnimation(Animation* animation) {
    _animation = animation;
}

void Animate::startWithTarget(Node* target) {
    const auto* sprite = dynamic_cast<Sprite*>(target);
    ENGINE_ASSERT(sprite != nullptr, "only a Sprite can be animated");
    ActionInterval::startWithTarget(target);
    // Null when the animation does not ask for it, which makes stop leave the last picture in
    // place.
    _originalFrame = _animation->getRestoreOriginalFrame() ? sprite->getSpriteFrame() : nullptr;
    _nextFrame = 0;
    _executedLoops = 0;
}

void Animate::stop() {
    if (_target && _originalFrame)
        show(_originalFrame);
    ActionInterval::stop();
}

void Animate::update(float t) {
    if (!_target)
        return;
    // The last update ends the loop that is under way.
    if (t < 1) {
        // Progress covers all loops together. With 3 loops, t = 0.5 becomes 1.5: the whole part 1
        // exceeds the 0 loops executed, so the frames start over, and 0.5 is the place within the
        // second loop.
        t *= static_cast<float>(_animation->getLoops());
        if (static_cast<std::int64_t>(t) > _executedLoops) {
            _nextFrame = 0;
            ++_executedLoops;
        }
        t = std::fmod(t, 1.0f);
    }

    const Vector<AnimationFrame*>& frames = _animation->getFrames();
    // The animation's frames can change after initialisation, so the shorter of the two lists sets
    // the limit for both.
    const auto count = std::min(frames.size(), static_cast<std::int64_t>(_splitTimes.size()));
    // One step may pass several beginnings; each frame is still shown in turn, so its event is not
    // lost. With beginnings 0, 0.25 and 0.75, a first step to 0.5 shows two frames and leaves
    // _nextFrame at 2.
    while (_nextFrame < count && _splitTimes[static_cast<std::size_t>(_nextFrame)] <= t) {
        const AnimationFrame* frame = frames.at(_nextFrame++);
        if (!frame->getSpriteFrame())
            continue;
        show(frame->getSpriteFrame());
        if (!frame->getUserInfo().empty()) {
            FrameDisplayedInfo info{_target, &frame->getUserInfo()};
            Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(FRAME_DISPLAYED_EVENT, &info);
        }
    }
}

// Keeps the sprite's blend function across the change of picture, whatever setSpriteFrame does to
// it. The cast is unchecked: both callers first make sure that there is a target, and
// startWithTarget asserts that it is a Sprite.
void Animate::show(SpriteFrame* frame) {
    auto* sprite = static_cast<Sprite*>(_target);
    const BlendFunc blendFunc = sprite->getBlendFunc();
    sprite->setSpriteFrame(frame);
    sprite->setBlendFunc(blendFunc);
}

} // namespace engine
