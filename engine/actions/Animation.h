#pragma once

#include "engine/base/Held.h"
#include "engine/base/Value.h"
#include "engine/base/Vector.h"
#include "engine/math/Rect.h"

#include <string>

namespace engine {

class SpriteFrame;
class Texture2D;

/// One picture of an animation, and how long it shows.
class AnimationFrame : public Ref, public Clonable {
public:
    static AnimationFrame* create(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo);
    bool initWithSpriteFrame(SpriteFrame* spriteFrame, float delayUnits, const ValueMap& userInfo);
    ~AnimationFrame() override;
    AnimationFrame* clone() const override;

    SpriteFrame* getSpriteFrame() const { return _spriteFrame; }
    void setSpriteFrame(SpriteFrame* spriteFrame);
    float getDelayUnits() const { return _delayUnits; }
    void setDelayUnits(float delayUnits) { _delayUnits = delayUnits; }
    /// Sent with an event each time the picture is shown, unless it is empty.
    const ValueMap& getUserInfo() const { return _userInfo; }
    void setUserInfo(const ValueMap& userInfo) { _userInfo = userInfo; }

private:
    Held<SpriteFrame> _spriteFrame;
    float _delayUnits = 0;
    ValueMap _userInfo;
};

/// Pictures in the order in which an Animate shows them on a sprite.
class Animation : public Ref, public Clonable {
public:
    static Animation* create();
    bool init();
    static Animation* create(const Vector<AnimationFrame*>& frames, float delayPerUnit,
                             unsigned int loops = 1);
    bool initWithAnimationFrames(const Vector<AnimationFrame*>& frames, float delayPerUnit,
                                 unsigned int loops);
    /// Each picture shows for the same time, in seconds.
    static Animation* createWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay = 0,
                                             unsigned int loops = 1);
    bool initWithSpriteFrames(const Vector<SpriteFrame*>& frames, float delay, unsigned int loops);
    /// Shares the frames.
    Animation* clone() const override;

    // Each lasts one unit.
    void addSpriteFrame(SpriteFrame* spriteFrame);
    void addSpriteFrameWithFile(const std::string& filename);
    void addSpriteFrameWithTexture(Texture2D* texture, const Rect& rect);

    const Vector<AnimationFrame*>& getFrames() const { return _frames; }
    /// Leaves the duration as it is.
    void setFrames(const Vector<AnimationFrame*>& frames) { _frames = frames; }

    /// Of one loop, in seconds.
    float getDuration() const { return _totalDelayUnits * _delayPerUnit; }
    float getTotalDelayUnits() const { return _totalDelayUnits; }
    float getDelayPerUnit() const { return _delayPerUnit; }
    void setDelayPerUnit(float delayPerUnit) { _delayPerUnit = delayPerUnit; }
    unsigned int getLoops() const { return _loops; }
    void setLoops(unsigned int loops) { _loops = loops; }
    /// Whether the sprite gets its old picture back at the end.
    bool getRestoreOriginalFrame() const { return _restoreOriginalFrame; }
    void setRestoreOriginalFrame(bool restore) { _restoreOriginalFrame = restore; }

private:
    float _totalDelayUnits = 0;
    float _delayPerUnit = 0;
    Vector<AnimationFrame*> _frames;
    bool _restoreOriginalFrame = false;
    unsigned int _loops = 0;
};

} // namespace engine
