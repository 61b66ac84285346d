#pragma once

#include "engine/events/EventListener.h"

#include <unordered_map>

namespace engine {

class Touch;

/// Is asked about each touch when it begins; the touches it claims by answering true are followed to their
/// end.
class EventListenerTouchOneByOne : public EventListener {
public:
    static inline const ListenerID LISTENER_ID = "__engine_touch_one_by_one";

    static EventListenerTouchOneByOne* create();
    bool init();

    /// With swallowing on, a claimed touch is kept from every listener behind this one.
    void setSwallowTouches(bool swallowTouches) { _swallowTouches = swallowTouches; }
    bool isSwallowTouches() const { return _swallowTouches; }

    bool checkAvailable() override;
    EventListenerTouchOneByOne* clone() override;

    std::function<bool(Touch*, Event*)> onTouchBegan;
    std::function<void(Touch*, Event*)> onTouchMoved;
    std::function<void(Touch*, Event*)> onTouchEnded;
    std::function<void(Touch*, Event*)> onTouchCancelled;

private:
    friend class EventDispatcher;

    void claim(const Touch* touch);
    void unclaim(const Touch* touch);
    bool hasClaimed(const Touch* touch) const;

    // Touch id to object id: a later touch can have the address of one whose end was missed.
    std::unordered_map<int, unsigned int> _claimedTouches;
    bool _swallowTouches = false;
};

} // namespace engine
