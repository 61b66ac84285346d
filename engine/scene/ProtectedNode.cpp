/*
 * Runs a second list of children through the same life cycle, drawing and cascades as the ordinary
 * one. Adding or reordering only marks the list as unsorted; the next visit sorts it before
 * anything is drawn. Most overrides let Node do its part first and then repeat the step for the
 * second list, which Node's own loops over _children do not reach. Removal goes through the same
 * helpers for detaching, with the protected list passed in.
 */
#include "engine/scene/ProtectedNode.h"

#include "engine/base/Log.h"
#include "engine/scene/ChildVisit.h"

namespace engine {

ProtectedNode* ProtectedNode::create() {
    auto* node = new ProtectedNode;
    return finishCreate(node, node->init());
}

ProtectedNode::~ProtectedNode() {
    // The list moves into a temporary that lives until the loop ends, so whatever cleanup() sets
    // off does not touch the list being walked.
    for (Node* child : Vector(std::move(_protectedChildren))) {
        child->cleanup();
        // A child held elsewhere can outlive this node and must not keep a pointer to it.
        child->setParent(nullptr);
    }
}

void ProtectedNode::addProtectedChild(Node* child) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nil");
    addProtectedChild(child, child->getLocalZOrder(), child->getTag());
}

void ProtectedNode::addProtectedChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "Argument must be non-nil");
    addProtectedChild(child, localZOrder, child->getTag());
}

// The shorter overloads end here, with the child's present Z order and tag filled in.
void ProtectedNode::addProtectedChild(Node* child, int localZOrder, int tag) {
    checkNewChild(child);
    if (_protectedChildren.empty())
        _protectedChildren.reserve(4);
    // The child goes to the end of the list whatever its Z order. Sorting waits for the next
    // visit, so many additions in a row cost one sort.
    _reorderProtectedDirty = true;
    _protectedChildren.pushBack(child);
    child->setLocalZOrder(localZOrder);
    child->setTag(tag);
    child->setGlobalZOrder(_globalZOrder);
    // Comes last, so that the child already has its tag and both orders when it is announced.
    childAdded(child);
}

Node* ProtectedNode::getProtectedChildByTag(int tag) {
    ENGINE_ASSERT(tag != INVALID_TAG, "Invalid tag");
    // If several children share the tag, the first in the list is returned, and sorting can change
    // which one that is. Without a match the result is null.
    for (Node* child : _protectedChildren)
        if (child->getTag() == tag)
            return child;
    return nullptr;
}

void ProtectedNode::removeProtectedChild(Node* child, bool cleanup) {
    detachChild(_protectedChildren, child, cleanup);
}

void ProtectedNode::removeProtectedChildByTag(int tag, bool cleanup) {
    if (Node* child = getProtectedChildByTag(tag))
        removeProtectedChild(child, cleanup);
    else
        log("engine: removeChildByTag(tag = %d): child not found!", tag);
}

void ProtectedNode::removeAllProtectedChildren() {
    removeAllProtectedChildrenWithCleanup(true);
}

void ProtectedNode::removeAllProtectedChildrenWithCleanup(bool cleanup) {
    detachAllChildren(_protectedChildren, cleanup);
}

void ProtectedNode::reorderProtectedChild(Node* child, int localZOrder) {
    ENGINE_ASSERT(child != nullptr, "Child must be non-nil");
    // Only the mark and the child's own values change here; its place in the list changes in
    // sortAllProtectedChildren().
    _reorderProtectedDirty = true;
    child->updateOrderOfArrival();
    child->setLocalZOrder(localZOrder);
}

void ProtectedNode::sortAllProtectedChildren() {
    if (!_reorderProtectedDirty)
        return;
    sortNodes(_protectedChildren);
    _reorderProtectedDirty = false;
}

void ProtectedNode::visitContent(Renderer* renderer, std::uint32_t flags) {
    sortAllChildren();
    sortAllProtectedChildren();
    // Both lists must be sorted by now. With one child of each kind on either side, the order is
    // ordinary, protected, node, protected, ordinary, so the protected ones lie next to the node's
    // own drawing.
    ChildVisit children(this, _children, renderer, _modelViewTransform, flags);
    ChildVisit protectedChildren(this, _protectedChildren, renderer, _modelViewTransform, flags);
    children.visitBehind();
    protectedChildren.visitBehind();
    if (isVisitableByVisitingCamera())
        draw(renderer, _modelViewTransform, flags);
    protectedChildren.visitInFront();
    children.visitInFront();
}

// What reaches the ordinary children reaches the protected ones after them.

void ProtectedNode::onEnter() {
    Node::onEnter();
    takeAlong(_protectedChildren);
}

void ProtectedNode::onEnterTransitionDidFinish() {
    Node::onEnterTransitionDidFinish();
    callAll(_protectedChildren, &Node::onEnterTransitionDidFinish);
}

void ProtectedNode::onExitTransitionDidStart() {
    Node::onExitTransitionDidStart();
    callAll(_protectedChildren, &Node::onExitTransitionDidStart);
}

void ProtectedNode::onExit() {
    Node::onExit();
    takeAlong(_protectedChildren);
}

void ProtectedNode::cleanup() {
    Node::cleanup();
    callAll(_protectedChildren, &Node::cleanup);
}

void ProtectedNode::setGlobalZOrder(float globalZOrder) {
    Node::setGlobalZOrder(globalZOrder);
    for (Node* child : _protectedChildren)
        child->setGlobalZOrder(globalZOrder);
}

void ProtectedNode::setCameraMask(unsigned short mask, bool applyChildren) {
    Node::setCameraMask(mask, applyChildren);
    // Without applyChildren the protected children keep their masks, and a camera may then see
    // them but not the node, or the other way round.
    if (applyChildren)
        for (Node* child : _protectedChildren)
            child->setCameraMask(mask, true);
}

// The building blocks look as the node does, whether it cascades or not.

void ProtectedNode::updateDisplayedOpacity(std::uint8_t parentOpacity) {
    // Has to come first, as it computes the _displayedOpacity handed on below. If the node then
    // shows 128, a protected child with a real 200 shows 100.
    Node::updateDisplayedOpacity(parentOpacity);
    for (Node* child : _protectedChildren)
        child->updateDisplayedOpacity(_displayedOpacity);
}

void ProtectedNode::updateDisplayedColor(const Color3B& parentColor) {
    // Sets the _displayedColor that the loop passes on, so it cannot move below it.
    Node::updateDisplayedColor(parentColor);
    for (Node* child : _protectedChildren)
        child->updateDisplayedColor(_displayedColor);
}

void ProtectedNode::disableCascadeOpacity() {
    Node::disableCascadeOpacity();
    // Node's version walks the ordinary list only, so the protected children get the neutral
    // factor here.
    for (Node* child : _protectedChildren)
        child->updateDisplayedOpacity(255);
}

void ProtectedNode::disableCascadeColor() {
    Node::disableCascadeColor();
    for (Node* child : _protectedChildren)
        child->updateDisplayedColor(Color3B::WHITE);
}

} // namespace engine
