#pragma once

#include "engine/math/Rect.h"

#include <string>
#include <vector>

namespace engine {

class Node;

namespace utils {

/// The nodes that Node::enumerateChildren finds for the name pattern.
std::vector<Node*> findChildren(const Node& node, const std::string& name);

/// The first descendant of that name or tag, children before grandchildren; null when there is none.
Node* findChild(Node* levelRoot, const std::string& name);
Node* findChild(Node* levelRoot, int tag);

/// The box around a node and all its visible descendants, in world coordinates.
Rect getCascadeBoundingBox(Node* node);

} // namespace utils
} // namespace engine
