/*
 * Builds animations from ready-made frames, sprite frames or image files, and keeps the sum of the
 * delay units from which the duration follows. Sprite frames, textures and files all end in
 * addSpriteFrame, which counts one unit for each. Ready-made frames bring their own delays and are
 * summed when the animation is initialised.
 */
#include "engine/actions/Animation.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/renderer/Texture2D.h"
#include "engine/renderer/TextureCache.h"
#include "engine/sprites/SpriteFrame.h"

namespace engine {

AnimationFrame* AnimationFrame::create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo) {
    auto* frame = new AnimationFrame;
    return finishCreate(frame, frame->initWithSpriteFrame(spriteFrame, delayUnits, userInfo));
}

bool AnimationFrame::initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits,
                                         const ValueMap& userInfo) {
    _spriteFrame = spriteFrame;
    _delayUnits = delayUnits;
    _userInfo = userInfo;
    return true;
}

AnimationFrame::~AnimationFrame() = default;

AnimationFrame* AnimationFrame::clone() const {
    // The picture is cloned along with the frame, and a frame without a picture yields another
    // without one.
    return create(_spriteFrame ? _spriteFrame->clone() : nullptr, _delayUnits, _userInfo);
}

void AnimationFrame::setSpriteFrame(SpriteFrame* spriteFrame) {
    _spriteFrame = spriteFrame;
}

Animation* Animation::create() {
    auto* animation = new Animation;
    return finishCreate(animation, animation->init());
}

// An animation made this way lasts 0 seconds until it has both frames and a delay per unit.
bool Animation::init() {
    _loops = 1;
    _delayPerUnit = 0;
    return true;
}

Animation* Animation::create(const Vector<AnimationFrame*>& frames, float delayPerUnit, unsigned int loops) {
    auto* animation = new Animation;
    return finishCreate(animation, animation->initWithAnimationFrames(frames, delayPerUnit, loops));
}

bool Animation::initWithAnimationFrames(const Vector<AnimationFrame*>& frames, float delayPerUnit,
                                        unsigned int loops) {
    _delayPerUnit = delayPerUnit;
    _loops = loops;
    setFrames(frames);
    // Adds to the total rather than setting it, so it relies on a fresh object whose total is 0.
    // Delays of 1, 2 and 1 units at 0.5 seconds per unit make 4 units, or 2 seconds a loop.
    for (const AnimationFrame* frame : frames)
        _totalDelayUnits += frame->getDelayUnits();
    return true;
}

Animation* Animation::createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay,
                                             unsigned int loops) {
    auto* animation = new Animation;
    return finishCreate(animation, animation->initWithSpriteFrames(frames, delay, loops));
}

// Each picture counts as one unit, so the delay per unit is also the time per picture: 3 pictures
// at 0.2 seconds last 0.6.
bool Animation::initWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned int loops) {
    _delayPerUnit = delay;
    _loops = loops;
    for (SpriteFrame* frame : frames)
        addSpriteFrame(frame);
    return true;
}

Animation* Animation::clone() const {
    // Sums the delays anew, so a delay that was changed on a shared frame counts in the copy's
    // total, while the total here stays as it was.
    Animation* copy = create(_frames, _delayPerUnit, _loops);
    copy->setRestoreOriginalFrame(_restoreOriginalFrame);
    return copy;
}

void Animation::addSpriteFrame(SpriteFrame* spriteFrame) {
    _frames.pushBack(AnimationFrame::create(spriteFrame, 1, ValueMapNull));
    // The total must grow with the list, since the duration is worked out from it and not from the
    // frames.
    _totalDelayUnits += 1;
}

void Animation::addSpriteFrameWithFile(const std::string& filename) {
    Texture2D* texture = Director::getInstance()->getTextureCache()->addImage(filename);
    // The rectangle spans the texture's whole content size. After a failed load neither the frames
    // nor the duration change.
    if (texture)
        addSpriteFrameWithTexture(texture, {Vec2::ZERO, texture->getContentSize()});
    else
        log("engine: Animation: couldn't load '%s'; it is left out of the animation", filename.c_str());
}

void Animation::addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect) {
    addSpriteFrame(SpriteFrame::createWithTexture(texture, rect));
}

} // namespace engine
