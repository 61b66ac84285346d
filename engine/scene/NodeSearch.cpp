/*
 * Searches a node's descendants by pattern, name or tag, and measures the area they cover. Both
 * findChild overloads share findBelow and differ only in the lookup they pass to it, while
 * findChildren collects what enumerateChildren reports.
 */
#include "engine/scene/NodeSearch.h"

#include "engine/math/AffineTransform.h"
#include "engine/scene/Node.h"

namespace engine::utils {

namespace {

/// Looks among the children first, then below each of them.
template <class Find>
Node* findBelow(Node* levelRoot, const Find& find) {
    // The node's own children are tested before any deeper level, but after that each branch is
    // searched to its end. With matches at A/c/x and B/x, and A before B, the result is A/c/x. The
    // start node itself is not tested.
    if (Node* child = find(levelRoot))
        return child;
    for (Node* child : levelRoot->getChildren())
        if (Node* found = findBelow(child, find))
            return found;
    return nullptr;
}

} // namespace

std::vector<Node*> findChildren(const Node& node, const std::string& name) {
    std::vector<Node*> found;
    node.enumerateChildren(name, [&found](Node* child) {
        found.push_back(child);
        // False keeps the enumeration going, so that all matches are collected. The vector holds
        // plain pointers and retains nothing.
        return false;
    });
    return found;
}

Node* findChild(Node* levelRoot, const std::string& name) {
    if (!levelRoot || name.empty())
        return nullptr;
    return findBelow(levelRoot, [&name](const Node* node) { return node->getChildByName(name); });
}

Node* findChild(Node* levelRoot, int tag) {
    if (!levelRoot || tag == Node::INVALID_TAG)
        return nullptr;
    return findBelow(levelRoot, [tag](const Node* node) { return node->getChildByTag(tag); });
}

Rect getCascadeBoundingBox(Node* node) {
    Rect box;
    // The first part replaces the empty box instead of merging with it, or the result would always
    // stretch to the origin.
    const auto include = [&box](const Rect& part) {
        if (box.size.width > 0 && box.size.height > 0)
            box.merge(part);
        else
            box = part;
    };

    for (Node* child : node->getChildren()) {
        // Hides the child's whole branch from the result. The node passed in by the caller is not
        // tested, so an invisible one is still measured.
        if (!child->isVisible())
            continue;
        // The recursion already answers in world coordinates, so the boxes can be merged without
        // converting them.
        const Rect childBox = getCascadeBoundingBox(child);
        if (childBox.size.width > 0 && childBox.size.height > 0)
            include(childBox);
    }
    const Size& size = node->getContentSize();
    // A node without an area, such as a mere container, adds nothing itself; if nothing has an
    // area, the box stays empty.
    if (size.width > 0 && size.height > 0)
        include(RectApplyAffineTransform({Vec2::ZERO, size}, node->getNodeToWorldAffineTransform()));
    return box;
}

} // namespace engine::utils
