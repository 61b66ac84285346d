/*
 * Keeps event listeners grouped by listener ID and offers each event to the matching group in
 * order: negative fixed priorities, then listeners bound to scene nodes from the topmost node
 * down, then positive fixed priorities. Adding, removing or moving something only sets dirty
 * flags, and a group is sorted when the next event needs it. Callbacks may add and remove
 * listeners or dispatch further events, so while _inDispatch is above 0 additions wait in
 * _pendingAdds, removed listeners leave a null slot and their release waits in _pendingRemovals.
 * The outermost dispatchEvent() applies all of this through updateListeners().
 */
#include "engine/events/EventDispatcher.h"

#include "engine/base/Assert.h"
#include "engine/base/CallIfSet.h"
#include "engine/director/Director.h"
#include "engine/events/EventCustom.h"
#include "engine/events/EventListenerAcceleration.h"
#include "engine/events/EventListenerController.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/events/EventListenerFocus.h"
#include "engine/events/EventListenerKeyboard.h"
#include "engine/events/EventListenerMouse.h"
#include "engine/events/EventListenerTouchAllAtOnce.h"
#include "engine/events/EventListenerTouchOneByOne.h"
#include "engine/events/EventTouch.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <span>
#include <utility>

namespace engine {

namespace {

/// Touches have two IDs and a way of their own.
const EventListener::ListenerID& listenerIDOf(const Event& event) {
    // The reference points into the event itself, so it is good only as long as the event lives.
    if (event.getType() == Event::Type::CUSTOM)
        return static_cast<const EventCustom&>(event).getEventName();

    // Indexed by Event::Type, so the order must follow that enum. Slot 0 is TOUCH and must not be
    // asked for; deliver() branches off before that. CUSTOM has no slot because it returned above.
    static const EventListener::ListenerID* const ids[] = {
        nullptr,
        &EventListenerKeyboard::LISTENER_ID,
        &EventListenerAcceleration::LISTENER_ID,
        &EventListenerMouse::LISTENER_ID,
        &EventListenerFocus::LISTENER_ID,
        &EventListenerController::LISTENER_ID,
    };
    return *ids[static_cast<std::size_t>(event.getType())];
}

} // namespace

// removeAllEventListeners() spares the listeners of these three events.
EventDispatcher::EventDispatcher()
    : _internalCustomIds{"event_come_to_foreground", "event_come_to_background", "event_renderer_recreated"} {
}

EventDispatcher::~EventDispatcher() {
    // With the set emptied, the call below also removes the listeners it would otherwise spare.
    _internalCustomIds.clear();
    removeAllEventListeners();
}

void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node) {
    ENGINE_ASSERT(listener && node, "Invalid parameters.");
    ENGINE_ASSERT(!listener->isRegistered(), "The listener has been registered.");
    if (!listener->checkAvailable())
        return;
    // Must be set before addEventListener(), since forceAddEventListener() and takeOut() pick the
    // list by whether a node is set.
    listener->setAssociatedNode(node);
    listener->setFixedPriority(0);
    _listenersByNode[node].push_back(listener);
    // The listener stays silent until resumeEventListenersForTarget() is called for its node.
    if (!node->isRunning())
        listener->setPaused(true);
    addEventListener(listener);
}

void EventDispatcher::addEventListenerWithFixedPriority(EventListener* listener, int fixedPriority) {
    ENGINE_ASSERT(listener, "Invalid parameters.");
    ENGINE_ASSERT(!listener->isRegistered(), "The listener has been registered.");
    // The sign decides the place: -1 hears an event before the scene graph listeners, 1 after
    // them.
    ENGINE_ASSERT(
        fixedPriority != 0,
        "0 priority is forbidden for fixed priority since it's used for scene graph based priority.");
    if (!listener->checkAvailable())
        return;
    listener->setFixedPriority(fixedPriority);
    listener->setPaused(false);
    addEventListener(listener);
}

EventListenerCustom*
EventDispatcher::addCustomEventListener(const std::string& eventName,
                                        const std::function<void(EventCustom*)>& callback) {
    auto* listener = EventListenerCustom::create(eventName, callback);
    // Priority 1 puts it behind the scene graph listeners of the same event.
    addEventListenerWithFixedPriority(listener, 1);
    return listener;
}

void EventDispatcher::addEventListener(EventListener* listener) {
    // Balanced by the release in removeEventListener(), or in updateListeners() when the removal
    // happens during a delivery.
    listener->retain();
    listener->setRegistered(true);
    // Recorded even when the insertion below is put off, so that a callback can remove a listener
    // that is still waiting.
    _registeredListeners.insert(listener);
    // Growing a list now could move the storage that a running delivery walks through.
    if (_inDispatch > 0)
        _pendingAdds.push_back(listener);
    else
        forceAddEventListener(listener);
}

void EventDispatcher::forceAddEventListener(EventListener* listener) {
    // Creates the group when this is the first listener for the ID.
    EventListenerVector& listeners = _listenersById[listener->getListenerID()];
    if (listener->getAssociatedNode()) {
        listeners.sceneGraphListeners.push_back(listener);
        listeners.sceneGraphDirty = true;
    } else {
        listeners.fixedListeners.push_back(listener);
        listeners.fixedDirty = true;
    }
}

void EventDispatcher::removeEventListener(EventListener* listener) {
    // Makes a second removal, or one of a listener that was not added, do nothing.
    if (_registeredListeners.erase(listener) == 0)
        return;
    // Has to come before the node is cleared below, because takeOut() finds the right list by it.
    takeOut(listener);
    listener->setRegistered(false);
    dissociateNodeAndEventListener(listener);
    // During a delivery its callback may be running.
    if (_inDispatch > 0)
        _pendingRemovals.push_back(listener);
    else
        listener->release();
}

void EventDispatcher::removeEventListeners(const Listeners& listeners) {
    // Held, for the end of one may remove another.
    Vector<EventListener*> held;
    // A list copied during a delivery can contain null slots. The copy also matters because the
    // caller may pass the vector of _listenersByNode, which shrinks and finally disappears as its
    // listeners are removed.
    for (EventListener* listener : listeners)
        if (listener)
            held.pushBack(listener);
    for (EventListener* listener : held)
        removeEventListener(listener);
}

void EventDispatcher::takeOut(EventListener* listener) {
    // A listener that is still waiting has not reached a group, so there is no slot to clear.
    if (std::erase(_pendingAdds, listener) > 0)
        return;

    // The lookup is not checked: a registered listener is either waiting or in the group of its
    // ID. That holds only if its ID does not change while it is registered.
    const auto entry = _listenersById.find(listener->getListenerID());
    EventListenerVector& listeners = entry->second;
    const bool followsNode = listener->getAssociatedNode();
    Listeners& list = followsNode ? listeners.sceneGraphListeners : listeners.fixedListeners;
    const auto place = std::find(list.begin(), list.end(), listener);

    (followsNode ? listeners.sceneGraphDirty : listeners.fixedDirty) = true;
    // A running delivery holds spans over these lists, so the slot is emptied in place and nothing
    // shifts. Outside a delivery the slot goes at once; the dirty flag then makes gt0Index be
    // counted again. With priorities -2, -1 and 3 it is 2, and after removing -2 it must become 1.
    if (_inDispatch > 0) {
        *place = nullptr;
    } else {
        list.erase(place);
        if (listeners.empty())
            _listenersById.erase(entry);
    }
}

void EventDispatcher::dissociateNodeAndEventListener(EventListener* listener) {
    // A listener with a fixed priority has no node, so the search finds nothing and the method
    // ends here.
    const auto entry = _listenersByNode.find(listener->getAssociatedNode());
    if (entry == _listenersByNode.end())
        return;
    std::erase(entry->second, listener);
    if (entry->second.empty())
        _listenersByNode.erase(entry);
    listener->setAssociatedNode(nullptr);
}

void EventDispatcher::removeEventListenersForType(EventListener::Type listenerType) {
    // The order must follow EventListener::Type, whose value 1 maps to the first slot. A value of
    // 0 wraps round to a huge index, which the assertion catches.
    static const EventListener::ListenerID* const ids[] = {
        &EventListenerTouchOneByOne::LISTENER_ID, &EventListenerTouchAllAtOnce::LISTENER_ID,
        &EventListenerKeyboard::LISTENER_ID,      &EventListenerMouse::LISTENER_ID,
        &EventListenerAcceleration::LISTENER_ID,
    };
    const auto index = static_cast<std::size_t>(listenerType) - 1;
    ENGINE_ASSERT(index < std::size(ids), "Invalid listener type!");
    removeEventListenersForListenerID(*ids[index]);
}

void EventDispatcher::removeEventListenersForListenerID(const EventListener::ListenerID& listenerID) {
    // Worked on as a copy, because each removal changes the lists it comes from.
    Listeners removed;
    if (const EventListenerVector* listeners = getListeners(listenerID)) {
        removed = listeners->sceneGraphListeners;
        removed.insert(removed.end(), listeners->fixedListeners.begin(), listeners->fixedListeners.end());
    }
    // Listeners added during the current delivery are in no group yet and would otherwise be
    // missed.
    std::copy_if(_pendingAdds.begin(), _pendingAdds.end(), std::back_inserter(removed),
                 [&](const EventListener* listener) { return listener->getListenerID() == listenerID; });
    removeEventListeners(removed);
}

void EventDispatcher::removeEventListenersForTarget(Node* target, bool recursive) {
    // Keeps the pointer of a node that may be about to go out of the set.
    _dirtyNodeSet.erase(target);
    const auto entry = _listenersByNode.find(target);
    if (entry != _listenersByNode.end())
        removeEventListeners(entry->second);
    if (recursive)
        for (Node* child : target->getChildren())
            removeEventListenersForTarget(child, true);
}

void EventDispatcher::removeCustomEventListeners(const std::string& customEventName) {
    // A custom event's name is its listener ID, as in listenerIDOf().
    removeEventListenersForListenerID(customEventName);
}

void EventDispatcher::removeAllEventListeners() {
    // The IDs are copied first, since removing the last listener of a group erases the map entry
    // being walked.
    std::vector<EventListener::ListenerID> ids;
    for (const auto& [id, listeners] : _listenersById)
        if (!_internalCustomIds.contains(id))
            ids.push_back(id);
    for (const auto& id : ids)
        removeEventListenersForListenerID(id);
}

// Paused listeners keep their places in the lists. canHear() is asked before each offer, so a
// pause also takes effect within a delivery that is under way.
void EventDispatcher::pauseEventListenersForTarget(Node* target, bool recursive) {
    const auto entry = _listenersByNode.find(target);
    if (entry != _listenersByNode.end())
        for (EventListener* listener : entry->second)
            listener->setPaused(true);
    if (recursive)
        for (Node* child : target->getChildren())
            pauseEventListenersForTarget(child, true);
}

void EventDispatcher::resumeEventListenersForTarget(Node* target, bool recursive) {
    const auto entry = _listenersByNode.find(target);
    if (entry != _listenersByNode.end())
        for (EventListener* listener : entry->second)
            listener->setPaused(false);
    // The node may have entered the scene or moved since the last sort, and listeners outside the
    // scene sort to the end. This marks the whole subtree even when recursive is false.
    setDirtyForNode(target);
    if (recursive)
        for (Node* child : target->getChildren())
            resumeEventListenersForTarget(child, true);
}

void EventDispatcher::setPriority(EventListener* listener, int fixedPriority) {
    EventListenerVector* listeners =
        _registeredListeners.contains(listener) ? getListeners(listener->getListenerID()) : nullptr;
    if (!listeners || listener->getFixedPriority() == fixedPriority)
        return;
    const Listeners& fixed = listeners->fixedListeners;
    // Only listeners already in the fixed list are changed; one bound to a node or still waiting
    // to be added keeps its priority.
    if (std::find(fixed.begin(), fixed.end(), listener) == fixed.end())
        return;
    listener->setFixedPriority(fixedPriority);
    // The list is sorted before the next delivery, while one already running through it keeps its
    // order.
    listeners->fixedDirty = true;
}

// Descends to all children because moving a node changes the drawing order of everything below it.
// Nodes without listeners are not recorded, as they have no group to sort.
void EventDispatcher::setDirtyForNode(Node* node) {
    if (_listenersByNode.contains(node))
        _dirtyNodeSet.insert(node);
    for (Node* child : node->getChildren())
        setDirtyForNode(child);
}

bool EventDispatcher::hasEventListener(const EventListener::ListenerID& listenerID) const {
    // During a delivery this lags behind: a waiting listener does not count yet, and a group with
    // only null slots still does.
    return _listenersById.contains(listenerID);
}

EventDispatcher::EventListenerVector*
EventDispatcher::getListeners(const EventListener::ListenerID& listenerID) {
    const auto entry = _listenersById.find(listenerID);
    return entry == _listenersById.end() ? nullptr : &entry->second;
}

EventDispatcher::EventListenerVector*
EventDispatcher::getSortedListeners(const EventListener::ListenerID& listenerID) {
    EventListenerVector* listeners = getListeners(listenerID);
    // A nested event of the same ID uses the order as it stands, since sorting would shuffle the
    // list under the outer delivery.
    if (!listeners || listeners->deliveries > 0)
        return listeners;
    if (listeners->fixedDirty)
        sortEventListenersOfFixedPriority(*listeners);
    // Without a running scene there is no drawing order, so the flag stays set for a later event.
    if (listeners->sceneGraphDirty)
        if (Scene* scene = Director::getInstance()->getRunningScene())
            sortEventListenersOfSceneGraphPriority(*listeners, scene);
    return listeners;
}

void EventDispatcher::updateDirtyFlagForSceneGraph() {
    // Empties the set in the same step. The nodes serve only as lookup keys here and are not
    // dereferenced.
    for (const Node* node : std::exchange(_dirtyNodeSet, {})) {
        const auto entry = _listenersByNode.find(node);
        if (entry == _listenersByNode.end())
            continue;
        // One node can have listeners of several IDs, and each of their groups needs sorting. A
        // listener still waiting to be added may have no group yet.
        for (const EventListener* listener : entry->second)
            if (EventListenerVector* listeners = getListeners(listener->getListenerID()))
                listeners->sceneGraphDirty = true;
    }
}

void EventDispatcher::sortEventListenersOfFixedPriority(EventListenerVector& listeners) {
    Listeners& fixed = listeners.fixedListeners;
    // Null slots must go first, because the comparison reads through the pointers.
    std::erase(fixed, nullptr);
    // Stable, so listeners of equal priority keep the order in which they were added.
    std::stable_sort(fixed.begin(), fixed.end(), [](const EventListener* a, const EventListener* b) {
        return a->getFixedPriority() < b->getFixedPriority();
    });
    // The number of negative priorities is also the index of the first positive one. Priorities 3,
    // -1, 1, -2 become -2, -1, 1, 3, and gt0Index becomes 2.
    listeners.gt0Index = std::count_if(fixed.begin(), fixed.end(), [](const EventListener* listener) {
        return listener->getFixedPriority() < 0;
    });
    listeners.fixedDirty = false;
}

// Numbers the nodes in drawing order and sorts the listeners by falling number. If the tree yields
// A, B, C with global Z orders 0, 1, 0, the stable sort gives A, C, B, numbered 1, 2, 3, and the
// listeners then come as B, C, A.
void EventDispatcher::sortEventListenersOfSceneGraphPriority(EventListenerVector& listeners,
                                                             Node* rootNode) const {
    std::vector<Node*> nodes;
    visitTarget(rootNode, nodes);
    std::stable_sort(nodes.begin(), nodes.end(), [](const Node* a, const Node* b) {
        return a->getGlobalZOrder() < b->getGlobalZOrder();
    });
    std::unordered_map<const Node*, std::size_t> priorities;
    // Numbers start at 1, which leaves 0 for nodes that the walk did not reach.
    for (const Node* node : nodes)
        priorities.emplace(node, priorities.size() + 1);

    // The node drawn last comes first, one outside the scene at the end.
    const auto priorityOf = [&priorities](const EventListener* listener) {
        const auto priority = priorities.find(listener->getAssociatedNode());
        return priority == priorities.end() ? 0 : priority->second;
    };
    Listeners& sceneGraph = listeners.sceneGraphListeners;
    std::erase(sceneGraph, nullptr);
    std::stable_sort(
        sceneGraph.begin(), sceneGraph.end(),
        [&](const EventListener* a, const EventListener* b) { return priorityOf(a) > priorityOf(b); });
    listeners.sceneGraphDirty = false;
}

/// Collects the nodes that have listeners.
void EventDispatcher::visitTarget(Node* node, std::vector<Node*>& nodesInDrawingOrder) const {
    // The loop below stops at the first child whose local Z order is not negative, so the children
    // must be in order by then. Children at -1 and 0 are collected before and after the node
    // itself.
    node->sortAllChildren();
    const Vector<Node*>& children = node->getChildren();
    auto child = children.begin();
    for (; child != children.end() && (*child)->getLocalZOrder() < 0; ++child)
        visitTarget(*child, nodesInDrawingOrder);
    if (_listenersByNode.contains(node))
        nodesInDrawingOrder.push_back(node);
    for (; child != children.end(); ++child)
        visitTarget(*child, nodesInDrawingOrder);
}

void EventDispatcher::dispatchEvent(Event* event) {
    if (!_enabled)
        return;
    // Must precede deliver(), which sorts only the groups flagged as dirty.
    updateDirtyFlagForSceneGraph();
    {
        // The inner block ends the guard before _inDispatch is read below, so a nested event sees
        // a count above 0 and leaves the cleaning up to the outermost one.
        const DispatchGuard guard(_inDispatch);
        deliver(event);
    }
    if (_inDispatch == 0)
        updateListeners();
}

void EventDispatcher::dispatchCustomEvent(const std::string& eventName, void* userData) {
    // Delivery ends before this method returns, and the event goes with it, so a listener must not
    // keep a pointer to it.
    EventCustom event(eventName);
    event.setUserData(userData);
    dispatchEvent(&event);
}

void EventDispatcher::deliver(Event* event) {
    if (event->getType() == Event::Type::TOUCH)
        return dispatchTouchEvent(static_cast<EventTouch*>(event));

    EventListenerVector* listeners = getSortedListeners(listenerIDOf(*event));
    if (!listeners)
        return;
    // Mouse events go through the cameras, as touches do; the other kinds reach scene graph
    // listeners directly.
    const bool throughCameras = event->getType() == Event::Type::MOUSE;
    dispatchEventToListeners(*listeners, throughCameras, [event](EventListener* listener) {
        event->setCurrentTarget(listener->getAssociatedNode());
        listener->_onEvent(event);
        return event->isStopped();
    });
}

void EventDispatcher::dispatchTouchEvent(EventTouch* event) {
    // Both pointers stay good through the callbacks, because groups are neither added to nor
    // erased from the map during a delivery.
    EventListenerVector* oneByOne = getSortedListeners(EventListenerTouchOneByOne::LISTENER_ID);
    EventListenerVector* allAtOnce = getSortedListeners(EventListenerTouchAllAtOnce::LISTENER_ID);

    // Collects what no listener swallowed. If the second of three touches is swallowed, the
    // listeners that take all touches at once get the first and third.
    std::vector<Touch*> remaining;
    for (Touch* touch : event->getTouches()) {
        bool swallowed = false;
        if (oneByOne)
            dispatchEventToListeners(*oneByOne, true, [&](EventListener* listener) {
                // A swallowed touch ends the round for this touch only, whereas a stopped event
                // ends the whole delivery.
                swallowed = offerTouch(static_cast<EventListenerTouchOneByOne*>(listener), touch, event);
                return swallowed || event->isStopped();
            });
        if (event->isStopped())
            return;
        if (!swallowed)
            remaining.push_back(touch);
    }

    if (allAtOnce && !remaining.empty())
        dispatchEventToListeners(*allAtOnce, true, [&](EventListener* listener) {
            offerTouches(static_cast<EventListenerTouchAllAtOnce*>(listener), remaining, event);
            return event->isStopped();
        });
}

/// True when the listener claims the touch and swallows it.
bool EventDispatcher::offerTouch(EventListenerTouchOneByOne* listener, Touch* touch, EventTouch* event) {
    using EventCode = EventTouch::EventCode;
    event->setCurrentTarget(listener->getAssociatedNode());
    if (event->getEventCode() == EventCode::BEGAN) {
        // A listener that declines the start of a touch does not claim it, and so is passed over
        // when that touch moves, ends or is cancelled.
        if (!callIfSet(listener->onTouchBegan, touch, event))
            return false;
        // The callback may have removed the listener, which then must not take on a new claim.
        if (listener->isRegistered())
            listener->claim(touch);
    } else {
        if (!listener->hasClaimed(touch))
            return false;
        if (event->getEventCode() == EventCode::MOVED) {
            callIfSet(listener->onTouchMoved, touch, event);
        } else {
            callIfSet(event->getEventCode() == EventCode::ENDED ? listener->onTouchEnded
                                                                : listener->onTouchCancelled,
                      touch, event);
            // The claim ends with the touch. Even if the callback removed the listener, the object
            // still exists here, as its release waits for updateListeners().
            listener->unclaim(touch);
        }
    }
    // One that its own callback removed no longer stands in the way.
    return listener->isRegistered() && listener->isSwallowTouches();
}

void EventDispatcher::offerTouches(EventListenerTouchAllAtOnce* listener, const std::vector<Touch*>& touches,
                                   EventTouch* event) {
    // Indexed by the event code, so the order must follow EventTouch::EventCode.
    EventListenerTouchAllAtOnce::TouchesCallback* const callbacks[] = {
        &listener->onTouchesBegan, &listener->onTouchesMoved, &listener->onTouchesEnded,
        &listener->onTouchesCancelled};
    event->setCurrentTarget(listener->getAssociatedNode());
    // The touches passed here lack the swallowed ones, while event->getTouches() still returns
    // them all.
    callIfSet(*callbacks[static_cast<std::size_t>(event->getEventCode())], touches, event);
}

bool EventDispatcher::canHear(const EventListener* listener) {
    // Null is the slot of a listener removed during this delivery.
    return listener && listener->isEnabled() && !listener->isPaused();
}

void EventDispatcher::dispatchEventToListeners(EventListenerVector& listeners, bool throughCameras,
                                               const Offer& offer) {
    // While this count is above 0, getSortedListeners() leaves the group unsorted, which keeps the
    // spans and gt0Index below valid.
    const DispatchGuard guard(listeners.deliveries);
    const auto offerAll = [&offer](std::span<EventListener* const> list) {
        // An offer that returns true ends the round, and through the returns below it also skips
        // the later groups.
        return std::any_of(list.begin(), list.end(), [&offer](EventListener* listener) {
            return canHear(listener) && offer(listener);
        });
    };

    const std::span<EventListener* const> fixed(listeners.fixedListeners);
    if (offerAll(fixed.first(listeners.gt0Index)))
        return;
    if (throughCameras ? offerThroughCameras(listeners.sceneGraphListeners, offer)
                       : offerAll(listeners.sceneGraphListeners))
        return;
    offerAll(fixed.subspan(listeners.gt0Index));
}

/// Offers the event once for each camera that sees the listener's node, the topmost camera first.
bool EventDispatcher::offerThroughCameras(const Listeners& listeners, const Offer& offer) {
    Scene* scene = Director::getInstance()->getRunningScene();
    if (!scene || listeners.empty())
        return false;

    // A node that a callback shows or removes does not get the event that led to it.
    Listeners hearing;
    std::copy_if(listeners.begin(), listeners.end(), std::back_inserter(hearing), canHear);
    // Held, for a callback may remove them.
    Vector<Camera*> cameras;
    for (Camera* camera : scene->getCameras())
        cameras.pushBack(camera);

    // Nested deliveries may change this too, so the outer value is put back at the end.
    Camera* const outerCamera = Camera::_visitingCamera;
    bool stopped = false;
    for (auto camera = cameras.crbegin(); camera != cameras.crend() && !stopped; ++camera) {
        if (!(*camera)->isVisible())
            continue;
        // Lets code called from the listener see which camera the current pass belongs to.
        Camera::_visitingCamera = *camera;
        const unsigned int flag = (*camera)->getCameraFlag();
        stopped = std::any_of(hearing.begin(), hearing.end(), [&](EventListener* listener) {
            const Node* node = listener->getAssociatedNode(); // null once the listener is removed
            // A node with mask 3 is offered the event by cameras with flags 1 and 2, so its
            // listener can be called twice unless an offer ends the round. canHear() is asked
            // again because an earlier callback may have paused the listener.
            return node && canHear(listener) && (node->getCameraMask() & flag) && offer(listener);
        });
    }
    Camera::_visitingCamera = outerCamera;
    return stopped;
}

/// Applies what callbacks changed.
void EventDispatcher::updateListeners() {
    for (EventListener* listener : std::exchange(_pendingAdds, {}))
        forceAddEventListener(listener);

    // Null slots arise only from removals during a delivery, and each of those also puts the
    // listener here.
    if (_pendingRemovals.empty())
        return;
    for (auto& [id, listeners] : _listenersById) {
        std::erase(listeners.fixedListeners, nullptr);
        std::erase(listeners.sceneGraphListeners, nullptr);
    }
    // takeOut() left emptied groups in place during the delivery, so they are dropped now.
    std::erase_if(_listenersById, [](const auto& entry) { return entry.second.empty(); });
    // Comes last, when no list refers to these listeners any more. The member is emptied before
    // the loop, so calls set off by a release find no leftovers.
    for (EventListener* listener : std::exchange(_pendingRemovals, {}))
        listener->release();
}

} // namespace engine
