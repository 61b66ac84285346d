/*
 * Builds the tree of nodes and keeps the lifecycle of each node in step with its place there.
 * Adding lists a child, sets its parent and calls follow, which has it enter if the parent runs.
 * Removing marks the child as leaving, has it exit through follow and detaches it last. Callbacks
 * run in the middle of both and may move nodes themselves, so loops that call them use snapshots,
 * and _leaving, _host and _parent are checked again afterwards. Sorting is put off: changes mark
 * the list, and sortAllChildren does the work.
 */
#include "engine/scene/Node.h"

#include "engine/actions/ActionManager.h"
#include "engine/base/CallIfSet.h"
#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/director/Scheduler.h"
#include "engine/events/EventDispatcher.h"
#include "engine/renderer/backend/ProgramState.h"
#include "engine/scene/ComponentContainer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Snapshot.h"
#include "engine/script/ScriptEngineManager.h"

namespace engine {

std::uint32_t Node::s_globalOrderOfArrival = 0;
int Node::__attachedNodeCount = 0;

Node::Node()
    : _director(Director::getInstance()),
      _scheduler(_director->getScheduler()),
      _actionManager(_director->getActionManager()),
      _eventDispatcher(_director->getEventDispatcher()) {
    // The destructor still uses these three, so the node holds a reference to each until then.
    _scheduler->retain();
    _actionManager->retain();
    _eventDispatcher->retain();
    if (ScriptEngineProtocol* script = ScriptEngineManager::getInstance()->getScriptEngine())
        _scriptType = script->getScriptKind();
}

Node::~Node() {
    setUserObject(nullptr);
    // Children that are still held elsewhere outlive this node and would otherwise point to freed
    // memory.
    for (Node* child : _children)
        child->_parent = nullptr;
    removeAllComponents();
    _componentContainer.reset();

    stopAllActions();
    unscheduleAllCallbacks();
    _actionManager->release();
    _scheduler->release();
    _eventDispatcher->removeEventListenersForTarget(this);
    ENGINE_ASSERT(!_running,
                  "Node still marked as running on node destruction! Was base class onExit() called in "
                  "derived class onExit() implementations?");
    _eventDispatcher->release();
    if (_programState)
        _programState->release();
}

Node* Node::create() {
    auto* node = new Node;
    return finishCreate(node, node->init());
}

bool Node::init() {
    return true;
}

std::string Node::getDescription() const {
    return "<Node | Tag = " + std::to_string(_tag);
}

void Node::setName(const std::string& name) {
    _name = name;
    // getChildByName compares hashes before names, so the hash has to change together with _name.
    _nameHash = std::hash<std::string>()(name);
}

void Node::setUserObject(Ref* userObject) {
    replaceHeld(_userObject, userObject);
}

Scene* Node::getScene() const {
    if (!_parent)
        return nullptr;
    // Starting at the parent means that a scene finds none. The result is also null when the
    // topmost node is not a Scene, as in a detached tree.
    Node* root = _parent;
    while (root->_parent)
        root = root->_parent;
    return dynamic_cast<Scene*>(root);
}

// Children

void Node::addChild(Node* child) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nil");
    addChild(child, child->getLocalZOrder(), child->getName());
}

void Node::addChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nil");
    addChild(child, localZOrder, child->getName());
}

void Node::addChild(Node* child, int localZOrder, int tag) {
    insertChild(child, localZOrder);
    // Set before childAdded, so that the callbacks run on entering already see the tag.
    child->setTag(tag);
    childAdded(child);
}

void Node::addChild(Node* child, int localZOrder, const std::string& name) {
    insertChild(child, localZOrder);
    child->setName(name);
    childAdded(child);
}

void Node::checkNewChild(const Node* child) const {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nil");
    ENGINE_ASSERT(child->getParent() == nullptr, "child already added. It can't be added again");
    // The walk starts with this node, so adding a node to itself or to one of its descendants is
    // caught. A cycle would make walks such as getScene endless.
    for (const Node* node = this; node; node = node->getParent())
        ENGINE_ASSERT(node != child, "A node cannot be the child of his own children");
}

void Node::insertChild(Node* child, int localZOrder) {
    checkNewChild(child);
    if (_children.empty())
        _children.reserve(4);
    _transformUpdated = true;
    _reorderDirty = true;
    _children.pushBack(child);
    child->_setLocalZOrder(localZOrder);
}

void Node::childAdded(Node* child) {
    child->setParent(this);
    child->updateOrderOfArrival();
    child->follow();
    // The callbacks run by follow may have removed or moved the child; then the colour and opacity
    // of this parent no longer concern it.
    if (child->getParent() == this)
        cascadeToNewChild(child);
}

void Node::setParent(Node* parent) {
    _parent = parent;
    // Ends a removal in progress: dismissChild and detachChild take the cleared flag as a sign
    // that the child has been dealt with.
    _leaving = false;
    markTransformChanged();
}

Node* Node::getChildByTag(int tag) const {
    ENGINE_ASSERT(tag != INVALID_TAG, "Invalid tag");
    for (Node* child : _children)
        if (child->getTag() == tag)
            return child;
    return nullptr;
}

Node* Node::getChildByName(const std::string& name) const {
    ENGINE_ASSERT(!name.empty(), "Invalid name");
    const std::size_t hash = std::hash<std::string>()(name);
    for (Node* child : _children)
        if (child->_nameHash == hash && child->_name == name)
            return child;
    return nullptr;
}

void Node::removeFromParent() {
    removeFromParentAndCleanup(true);
}

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (_parent)
        _parent->removeChild(this, cleanup);
}

void Node::removeChild(Node* child, bool cleanup) {
    detachChild(_children, child, cleanup);
}

void Node::removeChildByTag(int tag, bool cleanup) {
    if (Node* child = getChildByTag(tag))
        removeChild(child, cleanup);
    else
        log("engine: removeChildByTag(tag = %d): child not found!", tag);
}

void Node::removeChildByName(const std::string& name, bool cleanup) {
    if (Node* child = getChildByName(name))
        removeChild(child, cleanup);
    else
        log("engine: removeChildByName(name = %s): child not found!", name.c_str());
}

void Node::removeAllChildren() {
    removeAllChildrenWithCleanup(true);
}

void Node::removeAllChildrenWithCleanup(bool cleanup) {
    detachAllChildren(_children, cleanup);
}

// Callers may still work on what is removed, and on what it is removed from, and what both have drawn is
// shown at the end of the frame. So they stay until then.

/// Tells the child that it leaves. Its callbacks may take it out themselves, and put it elsewhere.
void Node::dismissChild(Node* child, bool cleanup) {
    // When the child is still inside its callbacks, a second removal goes on: follow returns at
    // once, and this call does the cleanup and lets the caller detach the child.
    if (std::exchange(child->_leaving, true) && !child->_following) // it has been told
        return;
    child->follow();
    if (cleanup && child->_leaving)
        child->cleanup();
}

void Node::detachChild(Vector<Node*>& children, Node* child, bool cleanup) {
    if (!children.contains(child))
        return;
    stayForFrame();
    child->stayForFrame();
    dismissChild(child, cleanup);
    // A callback has already taken the child out, and perhaps put it under another parent; going
    // on would undo that.
    if (!child->_leaving)
        return;
    child->setParent(nullptr);
    children.eraseObject(child);
}

void Node::detachAllChildren(Vector<Node*>& children, bool cleanup) {
    stayForFrame();
    const Snapshot<Node> leaving(children);
    for (Node* child : leaving)
        if (child->getParent() == this)
            dismissChild(child, cleanup);

    Vector<Node*> added; // by the callbacks
    // Children are detached only after all have been told. One that is not leaving was added
    // meanwhile and stays in the list.
    for (Node* child : children) {
        if (child->_leaving) {
            child->stayForFrame();
            child->setParent(nullptr);
        } else {
            added.pushBack(child);
        }
    }
    children = std::move(added);
}

void Node::reorderChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "Child must be non-nil");
    _reorderDirty = true;
    // The new arrival number puts the child after the siblings that share its order.
    child->updateOrderOfArrival();
    child->_setLocalZOrder(localZOrder);
}

void Node::sortAllChildren() {
    if (!_reorderDirty)
        return;
    // The key has the local order in its upper 32 bits and the arrival number below. Order 0 with
    // arrival 9 thus comes after order 0 with arrival 5, but before order 1 with arrival 2.
    sortNodes(_children);
    _reorderDirty = false;
    _eventDispatcher->setDirtyForNode(this);
}

void Node::setLocalZOrder(int localZOrder) {
    // Returning early keeps the node's place among its equals, since reorderChild would give it a
    // new arrival number.
    if (getLocalZOrder() == localZOrder)
        return;
    if (_parent)
        _parent->reorderChild(this, localZOrder);
    else
        _setLocalZOrder(localZOrder);
    _eventDispatcher->setDirtyForNode(this);
}

void Node::setGlobalZOrder(float globalZOrder) {
    if (_globalZOrder == globalZOrder)
        return;
    _globalZOrder = globalZOrder;
    _eventDispatcher->setDirtyForNode(this);
}

// Life

void Node::callAll(const Vector<Node*>& children, void (Node::*callback)()) {
    // The snapshot lets a callback change the list during the loop, and the parent check skips
    // children that an earlier callback has removed.
    const Snapshot<Node> called(children);
    for (Node* child : called)
        if (child->getParent() == this)
            (child->*callback)();
}

/// Has the node enter and exit until it is where its parent is. One of its callbacks may move it: then the
/// first call goes on when that has returned.
void Node::follow() {
    if (std::exchange(_following, true))
        return;
    // A parent that is still entering counts too, because its _running turns true only after its
    // children have entered.
    const auto findHost = [this] {
        return _parent && !_leaving && (_parent->_running || _parent->_entering) ? _parent : nullptr;
    };
    // If onEnter under A moves the node to a running B, the nested follow returns at once. Here
    // _host is then A but the target is B, so the next round exits and the one after it enters
    // under B.
    while (_host != findHost()) {
        if (const Node* host = std::exchange(_host, nullptr)) {
            if (_leaving || _parent != host) // otherwise the parent, which exits too, has told it
                onExitTransitionDidStart();
            onExit();
        } else {
            _host = _parent;
            onEnter();
            // Skipped while the parent is still in transition; its own onEnterTransitionDidFinish
            // passes the call on later.
            if (_host == _parent && _parent->_transitionFinished)
                onEnterTransitionDidFinish();
        }
    }
    _following = false;
}

void Node::setOnEnterCallback(std::function<void()> callback) {
    _onEnterCallback = std::move(callback);
}

void Node::setOnExitCallback(std::function<void()> callback) {
    _onExitCallback = std::move(callback);
}

void Node::setOnEnterTransitionDidFinishCallback(std::function<void()> callback) {
    _onEnterTransitionDidFinishCallback = std::move(callback);
}

void Node::setOnExitTransitionDidStartCallback(std::function<void()> callback) {
    _onExitTransitionDidStartCallback = std::move(callback);
}

void Node::onEnter() {
    // Counts only a change of state, as onExit does, so a repeated call does not shift the number.
    if (!_running)
        ++__attachedNodeCount;
    callIfSet(_onEnterCallback);
    if (_componentContainer)
        _componentContainer->onEnter();
    // Cleared before the children enter; otherwise, when a node enters again, follow would tell
    // them at once that the transition had finished.
    _transitionFinished = false;
    _entering = true;
    takeAlong(_children);
    _entering = false;
    resume();
    _running = true;
}

void Node::onEnterTransitionDidFinish() {
    callIfSet(_onEnterTransitionDidFinishCallback);
    // Set before the children are called: a child that one of their callbacks adds is missing from
    // the snapshot and gets the call through follow instead.
    _transitionFinished = true;
    callAll(_children, &Node::onEnterTransitionDidFinish);
}

void Node::onExitTransitionDidStart() {
    callIfSet(_onExitTransitionDidStartCallback);
    callAll(_children, &Node::onExitTransitionDidStart);
}

void Node::onExit() {
    if (_running)
        --__attachedNodeCount;
    callIfSet(_onExitCallback);
    if (_componentContainer)
        _componentContainer->onExit();
    pause();
    // Has to come before the children are taken along, because their follow exits only once this
    // node no longer runs.
    _running = false;
    takeAlong(_children);
}

void Node::cleanup() {
    stopAllActions();
    unscheduleAllCallbacks();
    callAll(_children, &Node::cleanup);
}

// Components

Component* Node::getComponent(const std::string& name) const {
    return _componentContainer ? _componentContainer->get(name) : nullptr;
}

bool Node::addComponent(Component* component) {
    // The container is made for the first component, so a node without components carries just a
    // null pointer.
    if (!_componentContainer)
        _componentContainer = std::make_unique<ComponentContainer>(this);
    scheduleUpdate();
    return _componentContainer->add(component);
}

bool Node::removeComponent(const std::string& name) {
    return _componentContainer && _componentContainer->remove(name);
}

bool Node::removeComponent(Component* component) {
    return _componentContainer && _componentContainer->remove(component);
}

void Node::removeAllComponents() {
    if (_componentContainer)
        _componentContainer->removeAll();
}

} // namespace engine
