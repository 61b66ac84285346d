#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"
#include "engine/base/Value.h"

#include <cstdint>
#include <vector>

namespace engine {

class Animation;
class Sprite;
class SpriteFrame;

/// Plays an animation on a sprite.
class Animate : public ActionInterval {
public:
    /// The custom event that tells of each shown frame that has user info.
    static constexpr const char* FRAME_DISPLAYED_EVENT = "AnimationFrameDisplayedNotification";
    /// Its user data, which lives only while the event is delivered.
    struct FrameDisplayedInfo {
        Node* target;
        const ValueMap* userInfo;
    };

    static Animate* create(Animation* animation);
    /// Frames that the animation gets later are not shown.
    bool initWithAnimation(Animation* animation);
    ~Animate() override;
    Animate* clone() const override;
    Animate* reverse() const override;

    Animation* getAnimation() const { return _animation; }
    void setAnimation(Animation* animation);

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    void show(SpriteFrame* frame);

    Held<Animation> _animation;
    std::vector<float> _splitTimes; // when each frame begins, in shares of a loop
    std::int64_t _nextFrame = 0;
    std::int64_t _executedLoops = 0;
    Held<SpriteFrame> _originalFrame;
};

} // namespace engine
