#pragma once

#include "engine/events/EventListener.h"

#include <functional>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace engine {

class EventCustom;
class EventListenerCustom;
class EventListenerTouchAllAtOnce;
class EventListenerTouchOneByOne;
class EventTouch;
class Touch;

/// Delivers events to listeners: first those with a negative fixed priority, then those attached to nodes,
/// the node drawn last first, then those with a positive fixed priority. Changes that callbacks make to the
/// listeners wait for the end of the outermost delivery, except that a removed listener hears nothing more.
class EventDispatcher : public Ref {
public:
    EventDispatcher();
    ~EventDispatcher() override;

    /// Holds the listener until it is removed. It hears events while the node is in the running scene, and
    /// goes with the node.
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    /// The priority is not 0, which stands for the scene's order.
    void addEventListenerWithFixedPriority(EventListener* listener, int fixedPriority);
    /// Registers a new listener with priority 1. Retain it to keep it longer than the dispatcher does.
    EventListenerCustom* addCustomEventListener(const std::string& eventName,
                                                const std::function<void(EventCustom*)>& callback);

    void removeEventListener(EventListener* listener);
    void removeEventListenersForType(EventListener::Type listenerType);
    void removeEventListenersForListenerID(const EventListener::ListenerID& listenerID);
    void removeEventListenersForTarget(Node* target, bool recursive = false);
    void removeCustomEventListeners(const std::string& customEventName);
    /// Spares those that wait for the program to come to the front, to leave it, or for a new renderer.
    void removeAllEventListeners();

    void pauseEventListenersForTarget(Node* target, bool recursive = false);
    void resumeEventListenersForTarget(Node* target, bool recursive = false);

    void setPriority(EventListener* listener, int fixedPriority);
    /// The place of the node or of one of its descendants in the drawing order may have changed.
    void setDirtyForNode(Node* node);

    bool hasEventListener(const EventListener::ListenerID& listenerID) const;

    /// A disabled dispatcher, as it is at first, delivers nothing.
    void setEnabled(bool enabled) { _enabled = enabled; }
    bool isEnabled() const { return _enabled; }

    void dispatchEvent(Event* event);
    void dispatchCustomEvent(const std::string& eventName, void* userData = nullptr);

private:
    using Listeners = std::vector<EventListener*>;
    using Offer = std::function<bool(EventListener*)>;

    /// The listeners of one ID. One that is removed during a delivery leaves a null behind.
    struct EventListenerVector {
        Listeners fixedListeners;
        Listeners sceneGraphListeners;
        std::size_t gt0Index = 0; // where the fixed priorities stop being negative
        bool fixedDirty = false;
        bool sceneGraphDirty = false;
        int deliveries = 0; // in progress; the order stays as it is until they end

        bool empty() const { return fixedListeners.empty() && sceneGraphListeners.empty(); }
    };

    /// Counts a delivery for as long as it takes.
    class DispatchGuard {
    public:
        explicit DispatchGuard(int& count) : _count(count) { ++_count; }
        ~DispatchGuard() { --_count; }
        DispatchGuard(const DispatchGuard&) = delete;
        DispatchGuard& operator=(const DispatchGuard&) = delete;

    private:
        int& _count;
    };

    void addEventListener(EventListener* listener);
    void forceAddEventListener(EventListener* listener);
    void removeEventListeners(const Listeners& listeners);
    void takeOut(EventListener* listener);
    void dissociateNodeAndEventListener(EventListener* listener);

    EventListenerVector* getListeners(const EventListener::ListenerID& listenerID);
    EventListenerVector* getSortedListeners(const EventListener::ListenerID& listenerID);
    void updateDirtyFlagForSceneGraph();
    static void sortEventListenersOfFixedPriority(EventListenerVector& listeners);
    void sortEventListenersOfSceneGraphPriority(EventListenerVector& listeners, Node* rootNode) const;
    void visitTarget(Node* node, std::vector<Node*>& nodesInDrawingOrder) const;

    void deliver(Event* event);
    void dispatchTouchEvent(EventTouch* event);
    /// Offers the event to one listener after the other until the function returns true.
    static void dispatchEventToListeners(EventListenerVector& listeners, bool throughCameras,
                                         const Offer& offer);
    static bool offerThroughCameras(const Listeners& listeners, const Offer& offer);
    static bool canHear(const EventListener* listener);
    static bool offerTouch(EventListenerTouchOneByOne* listener, Touch* touch, EventTouch* event);
    static void offerTouches(EventListenerTouchAllAtOnce* listener, const std::vector<Touch*>& touches,
                             EventTouch* event);
    void updateListeners();

    /// Known by their addresses, since a caller may name one that is gone.
    std::unordered_set<const EventListener*> _registeredListeners;
    std::unordered_map<EventListener::ListenerID, EventListenerVector> _listenersById;
    std::unordered_map<const Node*, Listeners> _listenersByNode;
    std::unordered_set<const Node*> _dirtyNodeSet;
    // What callbacks added and removed during a delivery.
    Listeners _pendingAdds;
    Listeners _pendingRemovals;
    int _inDispatch = 0;
    bool _enabled = false;
    /// Survive removeAllEventListeners.
    std::set<EventListener::ListenerID> _internalCustomIds;
};

} // namespace engine
