/*
 * Keeps, for each node with actions, one element with those actions, and steps them once per
 * update. The elements are in a sequence that update walks, and a map leads from a node to its
 * place there. Actions may add or remove others, even themselves, while they are stepped. For
 * this, _currentTarget marks the element being stepped, and an element that is dropped during the
 * walk stays as an empty one without a target until the walk removes it.
 */
#include "engine/actions/ActionManager.h"

#include "engine/actions/Action.h"
#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

// Releasing an action or a node can run any destructor, and that can call the manager again. So things leave
// the table first and are released last.

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() {
    removeAllActions();
}

ActionManager::Element* ActionManager::find(const Node* target) const {
    const auto entry = _byTarget.find(target);
    return entry == _byTarget.end() ? nullptr : &*entry->second;
}

// The paused argument counts only for a node that has no element yet; otherwise the element keeps
// its state. The action starts at once, even on a paused node, and merely isn't stepped.
void ActionManager::addAction(Action* action, Node* target, bool paused) {
    ENGINE_ASSERT(action != nullptr, "action can't be nullptr!");
    ENGINE_ASSERT(target != nullptr, "target can't be nullptr!");

    Element* element = find(target);
    if (!element) {
        // Held until deleteElement, so a node can't vanish while it has actions here.
        target->retain();
        element = &_elements.emplace_back(Element{target, paused, Vector<Action*>(4)});
        _byTarget[target] = std::prev(_elements.end());
    }
    ENGINE_ASSERT(!element->actions.contains(action), "action already be added!");
    element->actions.pushBack(action);
    action->startWithTarget(target);
}

// Expects an element that still has its target.
void ActionManager::deleteElement(Element* element) {
    // A null target tells update and the loops over all elements that this one is dead.
    Node* target = std::exchange(element->target, nullptr);
    Vector<Action*> actions = std::move(element->actions);
    const auto entry = _byTarget.find(target);
    const auto position = entry->second;
    _byTarget.erase(entry);
    // During an update the walk holds a position in the sequence, so the dead element is left for
    // it to erase. One that the walk has already passed goes in the next update.
    if (!_currentTarget)
        _elements.erase(position);

    while (!actions.empty())
        actions.popBack();
    target->release();
}

void ActionManager::removeAllActions() {
    // Each removal may take further nodes with it, so the targets are held while the table changes.
    Vector<Node*> targets;
    for (const Element& element : _elements)
        if (element.target)
            targets.pushBack(element.target);
    for (Node* target : targets)
        removeAllActionsFromTarget(target);
}

void ActionManager::removeAllActionsFromTarget(Node* target) {
    Element* element = find(target);
    if (!element)
        return;
    // The element being stepped can't go, as stepActions is still using it. It is only emptied
    // here, and update deletes it afterwards.
    if (element != _currentTarget)
        return deleteElement(element);
    // Tells stepActions that the action it is stepping was removed.
    element->currentAction = nullptr;
    Vector<Action*> actions = std::move(element->actions);
    while (!actions.empty())
        actions.popBack();
}

void ActionManager::removeAction(Action* action) {
    Element* element = action ? find(action->getOriginalTarget()) : nullptr;
    const long index = element ? element->actions.getIndex(action) : -1;
    if (index < 0)
        return;
    if (action == element->currentAction)
        element->currentAction = nullptr;
    // The walk in stepActions neither skips nor repeats an action.
    if (element->actionIndex >= index)
        --element->actionIndex;
    // The list may hold the last reference. This one puts off the destructor until the table is in
    // order again.
    action->retain();
    element->actions.erase(index);
    if (element->actions.empty() && element != _currentTarget)
        deleteElement(element);
    action->release();
}

// Collects the matches first, because each removal changes the list and can delete the element. If
// one removal takes another match with it, removeAction no longer finds that one and does nothing.
template <class Matches>
void ActionManager::removeMatching(Node* target, bool onlyFirst, Matches matches) {
    ENGINE_ASSERT(target != nullptr, "target can't be nullptr!");
    const Element* element = find(target);
    if (!element)
        return;
    Vector<Action*> matching;
    for (Action* action : element->actions) {
        if (action->getOriginalTarget() != target || !matches(action))
            continue;
        matching.pushBack(action);
        if (onlyFirst)
            break;
    }
    for (Action* action : matching)
        removeAction(action);
}

void ActionManager::removeActionByTag(int tag, Node* target) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    removeMatching(target, true, [tag](const Action* action) { return action->getTag() == tag; });
}

void ActionManager::removeAllActionsByTag(int tag, Node* target) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    removeMatching(target, false, [tag](const Action* action) { return action->getTag() == tag; });
}

// One common bit is enough: flags of 6 remove actions that have 2 or 4 set. Flags of 0 match
// nothing.
void ActionManager::removeActionsByFlags(unsigned int flags, Node* target) {
    if (flags != 0)
        removeMatching(target, false, [flags](const Action* action) { return action->getFlags() & flags; });
}

Action* ActionManager::getActionByTag(int tag, const Node* target) const {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    if (const Element* element = find(target))
        for (Action* action : element->actions)
            if (action->getTag() == tag)
                return action;
    return nullptr;
}

long ActionManager::getNumberOfRunningActionsInTarget(const Node* target) const {
    const Element* element = find(target);
    return element ? element->actions.size() : 0;
}

long ActionManager::getNumberOfRunningActionsInTargetByTag(const Node* target, int tag) const {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    const Element* element = find(target);
    return element ? std::count_if(element->actions.begin(), element->actions.end(),
                                   [tag](const Action* action) { return action->getTag() == tag; })
                   : 0;
}

long ActionManager::getNumberOfRunningActions() const {
    long count = 0;
    // Dead elements have given up their actions and add 0.
    for (const Element& element : _elements)
        count += element.actions.size();
    return count;
}

void ActionManager::pauseTarget(Node* target) {
    if (Element* element = find(target))
        element->paused = true;
}

void ActionManager::resumeTarget(Node* target) {
    if (Element* element = find(target))
        element->paused = false;
}

// Returns just the nodes that this call paused. Given to resumeTargets, the result leaves those
// that were paused before as they are.
Vector<Node*> ActionManager::pauseAllRunningActions() {
    Vector<Node*> paused;
    for (Element& element : _elements) {
        if (element.target && !element.paused) {
            element.paused = true;
            paused.pushBack(element.target);
        }
    }
    return paused;
}

void ActionManager::resumeTargets(const Vector<Node*>& targetsToResume) {
    for (Node* target : targetsToResume)
        resumeTarget(target);
}

void ActionManager::stepActions(Element* element, float dt) {
    // The index is a member so that removeAction can correct it. If A of A, B, C ends at index 0,
    // the removal moves the index back by one, and the increment leads to 0 again, where B now is.
    for (element->actionIndex = 0; element->actionIndex < element->actions.size(); ++element->actionIndex) {
        Action* action = element->actions.at(element->actionIndex);
        element->currentAction = action;
        // The step may remove this very action, which is still needed below.
        action->retain();
        action->step(dt);
        // A null currentAction means that the action was removed during its own step, so it is
        // neither stopped nor removed again.
        if (element->currentAction && action->isDone()) {
            action->stop();
            removeAction(action);
        }
        element->currentAction = nullptr;
        action->release();
    }
}

void ActionManager::update(float dt) {
    for (auto position = _elements.begin(); position != _elements.end();) {
        Element* element = &*position;
        if (element->target) {
            _currentTarget = element;
            if (!element->paused)
                stepActions(element, dt);
            // A count of 1 means that the manager alone still holds the node, so its remaining
            // actions are dropped, finished or not.
            if (element->actions.empty() || element->target->getReferenceCount() == 1)
                deleteElement(element);
        }
        // The next position is taken after the step, so an element added at the end meanwhile is
        // still reached in this walk.
        position = element->target ? std::next(position) : _elements.erase(position);
    }
    // From here on, deleteElement erases elements at once again.
    _currentTarget = nullptr;
}

} // namespace engine
