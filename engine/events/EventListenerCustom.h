/*
 * Declares the listener for named events, whose name and callback are both given at creation.
 */
#pragma once

#include "engine/events/EventListener.h"

namespace engine {

class EventCustom;

/// Hears the custom events of one name.
class EventListenerCustom : public EventListener {
public:
    static EventListenerCustom* create(const std::string& eventName,
                                       const std::function<void(EventCustom*)>& callback);
    // Being public, this allows an instance without create; it has no name or callback until init
    // is called.
    EventListenerCustom() = default;
    bool init(const ListenerID& listenerId, const std::function<void(EventCustom*)>& callback);

    bool checkAvailable() override;
    EventListenerCustom* clone() override;

private:
    std::function<void(EventCustom*)> _onCustomEvent;
};

} // namespace engine
