/*
 * Connects a node with the three services that drive it: the scheduler for timers, the action
 * manager for actions and the event dispatcher for listeners. The methods keep no lists of their
 * own; they pass the node along as the target under which the service files its entries. New
 * timers and actions start paused while the node is not running, and resume() sets them going.
 * Replacing a service first clears the node's entries from the old one.
 */
#include "engine/actions/Action.h"
#include "engine/actions/ActionManager.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/scene/ComponentContainer.h"
#include "engine/scene/Node.h"

namespace engine {

// Timers

void Node::scheduleUpdate() {
    scheduleUpdateWithPriority(0);
}

void Node::scheduleUpdateWithPriority(int priority) {
    // The last argument is the paused flag, here and in the calls below: a node that is not
    // running gets its timer, but the timer waits for resume().
    _scheduler->scheduleUpdate(this, priority, !_running);
}

void Node::unscheduleUpdate() {
    _scheduler->unscheduleUpdate(this);
}

void Node::schedule(TimerSelector selector) {
    schedule(selector, 0, REPEAT_FOREVER, 0);
}

void Node::schedule(TimerSelector selector, float interval) {
    schedule(selector, interval, REPEAT_FOREVER, 0);
}

void Node::schedule(TimerSelector selector, float interval, unsigned int repeat, float delay) {
    ENGINE_ASSERT(selector != nullptr, "Argument must be non-nil");
    // Zero passes this check, and the overloads without an interval depend on that.
    ENGINE_ASSERT(interval >= 0, "Argument must be positive");
    _scheduler->schedule(selector, this, interval, repeat, delay, !_running);
}

void Node::scheduleOnce(TimerSelector selector, float delay) {
    // The repeat count leaves out the first run, so 0 means one call after the delay.
    schedule(selector, 0, 0, delay);
}

void Node::schedule(const std::function<void(float)>& callback, const std::string& key) {
    schedule(callback, 0, key);
}

// The key names the timer, as a std::function cannot be compared; unschedule and isScheduled need
// the same key to find it again.
void Node::schedule(const std::function<void(float)>& callback, float interval, const std::string& key) {
    _scheduler->schedule(callback, this, interval, !_running, key);
}

void Node::schedule(const std::function<void(float)>& callback, float interval, unsigned int repeat,
                    float delay, const std::string& key) {
    _scheduler->schedule(callback, this, interval, repeat, delay, !_running, key);
}

void Node::scheduleOnce(const std::function<void(float)>& callback, float delay, const std::string& key) {
    schedule(callback, 0, 0, delay, key);
}

void Node::unschedule(TimerSelector selector) {
    _scheduler->unschedule(selector, this);
}

void Node::unschedule(const std::string& key) {
    _scheduler->unschedule(key, this);
}

void Node::unscheduleAllCallbacks() {
    _scheduler->unscheduleAllForTarget(this);
}

bool Node::isScheduled(TimerSelector selector) const {
    return _scheduler->isScheduled(selector, this);
}

bool Node::isScheduled(const std::string& key) const {
    return _scheduler->isScheduled(key, this);
}

// Hands the elapsed time on to the components; a node without a container has nothing to do here.
void Node::update(float dt) {
    if (_componentContainer)
        _componentContainer->visit(dt);
}

// Actions

Action* Node::runAction(Action* action) {
    ENGINE_ASSERT(action != nullptr, "Argument must be non-nil");
    _actionManager->addAction(action, this, !_running);
    return action;
}

void Node::stopAllActions() {
    _actionManager->removeAllActionsFromTarget(this);
}

void Node::stopAction(Action* action) {
    // The action alone identifies what to remove. The calls by tag or flags also pass the node,
    // and so are limited to its own actions.
    _actionManager->removeAction(action);
}

void Node::stopActionByTag(int tag) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag");
    _actionManager->removeActionByTag(tag, this);
}

void Node::stopAllActionsByTag(int tag) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag");
    _actionManager->removeAllActionsByTag(tag, this);
}

void Node::stopActionsByFlags(unsigned int flags) {
    // With no flag given there is nothing to match, and the manager is not asked.
    if (flags != 0)
        _actionManager->removeActionsByFlags(flags, this);
}

Action* Node::getActionByTag(int tag) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag");
    return _actionManager->getActionByTag(tag, this);
}

std::int64_t Node::getNumberOfRunningActions() const {
    return _actionManager->getNumberOfRunningActionsInTarget(this);
}

// Unlike the other calls by tag, this one accepts INVALID_TAG, and the manager's method takes the
// node before the tag.
std::int64_t Node::getNumberOfRunningActionsByTag(int tag) const {
    return _actionManager->getNumberOfRunningActionsInTargetByTag(this, tag);
}

// What runs the node

void Node::resume() {
    _scheduler->resumeTarget(this);
    _actionManager->resumeTarget(this);
    _eventDispatcher->resumeEventListenersForTarget(this);
}

// Pauses what is registered now and leaves _running as it is: a timer or action added afterwards
// to a running node is still handed over as not paused.
void Node::pause() {
    _scheduler->pauseTarget(this);
    _actionManager->pauseTarget(this);
    _eventDispatcher->pauseEventListenersForTarget(this);
}

void Node::setScheduler(Scheduler* scheduler) {
    if (scheduler == _scheduler)
        return;
    // This has to come before the swap, because afterwards the node no longer reaches the old
    // scheduler. The timers are dropped, not moved to the new one. The two setters below follow
    // the same order for actions and listeners.
    unscheduleAllCallbacks();
    replaceHeld(_scheduler, scheduler);
}

void Node::setActionManager(ActionManager* actionManager) {
    if (actionManager == _actionManager)
        return;
    stopAllActions();
    replaceHeld(_actionManager, actionManager);
}

void Node::setEventDispatcher(EventDispatcher* dispatcher) {
    if (dispatcher == _eventDispatcher)
        return;
    _eventDispatcher->removeEventListenersForTarget(this);
    replaceHeld(_eventDispatcher, dispatcher);
}

} // namespace engine
