#pragma once

#include "engine/base/Held.h"
#include "engine/scene/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

class Event;
class EventDispatcher;
class EventListenerTouchAllAtOnce;
class Touch;

/// Makes a node a link: every touch that ends on it while it can be seen hands a URL to the handler.
class ListenerComponent : public Component {
public:
    using Handler = std::function<void(const std::string& url)>;

    static constexpr const char* COMPONENT_NAME = "engine_ui_UIRichText_ListenerComponent";

    /// To be added to that same node.
    static ListenerComponent* create(Node* parent, const std::string& url, Handler handler);
    ~ListenerComponent() override;

    void onTouchesEnded(const std::vector<Touch*>& touches, Event* event);

private:
    ListenerComponent(Node* parent, const std::string& url, Handler handler);

    Node* _parent;
    std::string _url;
    Handler _handler;
    Held<EventDispatcher> _dispatcher;
    Held<EventListenerTouchAllAtOnce> _touchListener;
};

} // namespace engine
