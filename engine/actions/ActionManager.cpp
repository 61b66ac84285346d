#include "engine/actions/ActionManager.h"

#include "engine/actions/Action.h"
#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

ActionManager::ActionManager() = default;

ActionManager::~ActionManager() { removeAllActions(); }

ActionManager::Element* ActionManager::find(const Node* target) const {
    const auto entry = _byTarget.find(target);
    return entry == _byTarget.end() ? nullptr : &*entry->second;
}

void ActionManager::addAction(Action* action, Node* target, bool paused) {
    ENGINE_ASSERT(action != nullptr, "action can't be nullptr!");
    ENGINE_ASSERT(target != nullptr, "target can't be nullptr!");

    Element* element = find(target);
    if (!element) {
        target->retain();
        element = &_elements.emplace_back(Element{target, paused, Vector<Action*>(4)});
        _byTarget[target] = std::prev(_elements.end());
    }
    ENGINE_ASSERT(!element->actions.contains(action), "action already be added!");
    element->actions.pushBack(action);
    action->startWithTarget(target);
}

// The element leaves the table before its node is released: the node's destructor then finds nothing here.
void ActionManager::deleteElement(Element* element) {
    Node* target = std::exchange(element->target, nullptr);
    const auto entry = _byTarget.find(target);
    const auto position = entry->second;
    _byTarget.erase(entry);
    while (!element->actions.empty())
        element->actions.popBack();
    if (!_currentTarget)
        _elements.erase(position);
    target->release();
}

void ActionManager::deleteElementWhenEmpty(Element* element) {
    if (element->actions.empty() && element != _currentTarget)
        deleteElement(element);
}

void ActionManager::keepCurrentAction(Element* element) {
    if (element->currentAction && !element->currentActionRetained) {
        element->currentAction->retain();
        element->currentActionRetained = true;
    }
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
    if (element->actions.contains(element->currentAction))
        keepCurrentAction(element);
    while (!element->actions.empty())
        element->actions.popBack();
    deleteElementWhenEmpty(element);
}

void ActionManager::removeAction(Action* action) {
    Element* element = action ? find(action->getOriginalTarget()) : nullptr;
    const long index = element ? element->actions.getIndex(action) : -1;
    if (index >= 0)
        removeActionAtIndex(index, element);
}

void ActionManager::removeActionAtIndex(long index, Element* element) {
    if (element->actions.at(index) == element->currentAction)
        keepCurrentAction(element);
    // The walk in stepActions neither skips nor repeats an action.
    if (element->actionIndex >= index)
        --element->actionIndex;
    element->actions.erase(index);
    deleteElementWhenEmpty(element);
}

template <class Matches>
void ActionManager::removeMatching(Node* target, bool onlyFirst, Matches matches) {
    ENGINE_ASSERT(target != nullptr, "target can't be nullptr!");
    Element* element = find(target);
    if (!element)
        return;
    long limit = element->actions.size();
    for (long i = 0; i < limit;) {
        const Action* action = element->actions.at(i);
        if (action->getOriginalTarget() != target || !matches(action)) {
            ++i;
            continue;
        }
        --limit;
        removeActionAtIndex(i, element); // the last removal may delete the element
        if (onlyFirst)
            return;
    }
}

void ActionManager::removeActionByTag(int tag, Node* target) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    removeMatching(target, true, [tag](const Action* action) { return action->getTag() == tag; });
}

void ActionManager::removeAllActionsByTag(int tag, Node* target) {
    ENGINE_ASSERT(tag != Action::INVALID_TAG, "Invalid tag value!");
    removeMatching(target, false, [tag](const Action* action) { return action->getTag() == tag; });
}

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
    for (element->actionIndex = 0; element->actionIndex < element->actions.size(); ++element->actionIndex) {
        Action* action = element->actions.at(element->actionIndex);
        element->currentAction = action;
        element->currentActionRetained = false;
        action->step(dt);
        if (!element->currentActionRetained && action->isDone()) {
            action->stop();
            removeAction(action);
        }
        element->currentAction = nullptr;
        if (element->currentActionRetained)
            action->release();
    }
}

void ActionManager::update(float dt) {
    for (Element& element : _elements) {
        if (!element.target)
            continue;
        _currentTarget = &element;
        if (!element.paused)
            stepActions(&element, dt);
        if (element.actions.empty() || element.target->getReferenceCount() == 1)
            deleteElement(&element);
    }
    _currentTarget = nullptr;
    _elements.remove_if([](const Element& element) { return !element.target; });
}

} // namespace engine
