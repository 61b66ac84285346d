/*
 * Calls a handler with a URL when a touch ends on the parent node. The constructor registers a
 * touch listener at the parent's place in the scene graph; the destructor must remove it, since
 * its callback captures this.
 */
#include "engine/ui/richtext/ListenerComponent.h"

#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/ui/Widget.h"

namespace engine {

ListenerComponent* ListenerComponent::create(Node* parent, const std::string& url, Handler handler) {
    return finishCreate(new ListenerComponent(parent, url, std::move(handler)), true);
}

ListenerComponent::ListenerComponent(Node* parent, const std::string& url, Handler handler)
    : _parent(parent),
      _url(url),
      _handler(std::move(handler)),
      _dispatcher(parent->getEventDispatcher()),
      _touchListener(EventListenerTouchAllAtOnce::create()) {
    _name = COMPONENT_NAME;
    _touchListener->onTouchesEnded = [this](const std::vector<Touch*>& touches, Event* event) {
        onTouchesEnded(touches, event);
    };
    _dispatcher->addEventListenerWithSceneGraphPriority(_touchListener, parent);
}

ListenerComponent::~ListenerComponent() {
    _dispatcher->removeEventListener(_touchListener);
}

void ListenerComponent::onTouchesEnded(const std::vector<Touch*>& touches, Event*) {
    const Held<ListenerComponent> held(this); // the handler may remove it, or the text that owns it
    // The area is in the node's own coordinates, hence each touch is converted before the test.
    const Rect area(Vec2::ZERO, _parent->getContentSize());
    for (Touch* touch : touches) {
        // Asked anew for each touch, because the handler may have hidden the node or removed this
        // component during the one before. _owner comes first so that _parent isn't used after a
        // removal.
        const bool shown =
            _owner && _parent->isRunning() && _parent->isVisible() && ui::Widget::isAncestorsVisible(_parent);
        if (shown && _handler && area.containsPoint(_parent->convertTouchToNodeSpace(touch)))
            _handler(_url);
    }
}

} // namespace engine
