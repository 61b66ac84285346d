#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Vector.h"

#include <list>
#include <unordered_map>

namespace engine {

class Action;
class Node;

/// Runs the actions of every node: steps them once a frame in the order in which their nodes first came, and
/// lets any of them add or remove actions meanwhile. Holds a reference on each action and on its node.
class ActionManager : public Ref {
public:
    ActionManager();
    ~ActionManager() override;

    /// paused counts only for a node that has no actions yet.
    virtual void addAction(Action* action, Node* target, bool paused);

    virtual void removeAllActions();
    virtual void removeAllActionsFromTarget(Node* target);
    virtual void removeAction(Action* action);
    virtual void removeActionByTag(int tag, Node* target);
    virtual void removeAllActionsByTag(int tag, Node* target);
    virtual void removeActionsByFlags(unsigned int flags, Node* target);

    virtual Action* getActionByTag(int tag, const Node* target) const;
    virtual long getNumberOfRunningActionsInTarget(const Node* target) const;
    virtual long getNumberOfRunningActions() const;
    virtual long getNumberOfRunningActionsInTargetByTag(const Node* target, int tag) const;

    virtual void pauseTarget(Node* target);
    virtual void resumeTarget(Node* target);
    /// Returns the nodes that this call paused.
    virtual Vector<Node*> pauseAllRunningActions();
    virtual void resumeTargets(const Vector<Node*>& targetsToResume);

    virtual void update(float dt);

    /// Whether the action that is in its step has been removed meanwhile.
    bool isCurrentActionRemoved() const { return _currentTarget && !_currentTarget->currentAction; }

private:
    struct Element {
        Node* target; // retained; null once the element is dead and waits for the walk to pass
        bool paused;
        Vector<Action*> actions;
        long actionIndex = 0;
        Action* currentAction = nullptr; // in its step, and not removed since
    };
    using Elements = std::list<Element>;

    Element* find(const Node* target) const;
    void deleteElement(Element* element);
    template <class Matches>
    void removeMatching(Node* target, bool onlyFirst, Matches matches);
    void stepActions(Element* element, float dt);

    Elements _elements;
    std::unordered_map<const Node*, Elements::iterator> _byTarget;
    Element* _currentTarget = nullptr;
};

} // namespace engine
