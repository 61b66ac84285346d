/*
 * Finds descendants by a path of regular expressions, one for each level, and hands them to a
 * callback until it returns true. enumerateChildren turns the prefix "//" and the suffix "/.."
 * into a search mode and a longer path, parsePath compiles the parts, and search walks down one
 * level per part.
 */
#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "engine/scene/Snapshot.h"

#include <regex>

namespace engine {

namespace {

using Path = std::vector<std::regex>;
using Found = std::function<bool(Node*)>;

// Splits at each slash, even one inside a bracket expression: "a/b" gives two parts. Empty text
// still gives one empty part, so search can rely on path[0].
Path parsePath(const std::string& text) {
    Path path;
    for (std::size_t begin = 0, end = 0; end != std::string::npos; begin = end + 1) {
        end = text.find('/', begin);
        path.emplace_back(text.substr(begin, end - begin));
    }
    return path;
}

// Both return true as soon as the callback does.

bool search(const Node* node, const Path& path, std::size_t depth, const Found& found) {
    const bool last = depth + 1 == path.size();
    // The callback may change the tree, so the loop runs over a snapshot, and the parent test
    // passes over children that have been moved or removed since.
    const Snapshot<Node> children(node->getChildren());
    for (Node* child : children) {
        // The whole name has to match: "en" does not find "enemy".
        if (child->getParent() != node || !std::regex_match(child->getName(), path[depth]))
            continue;
        if (last ? found(child) : search(child, path, depth + 1, found))
            return true;
    }
    return false;
}

// Tries the full path from this node first, then from each child in turn, so the match may start
// at any depth.
bool searchEveryDepth(const Node* node, const Path& path, const Found& found) {
    if (search(node, path, 0, found))
        return true;
    const Snapshot<Node> children(node->getChildren());
    for (Node* child : children)
        if (child->getParent() == node && searchEveryDepth(child, path, found))
            return true;
    return false;
}

} // namespace

void Node::enumerateChildren(const std::string& name, const std::function<bool(Node*)>& callback) const {
    ENGINE_ASSERT(!name.empty(), "Invalid name");
    ENGINE_ASSERT(callback != nullptr, "Invalid callback function");

    const bool everyDepth = name.length() > 2 && name.starts_with("//");
    const bool belowChildren = name.length() > 3 && name.ends_with("/..");
    std::string pattern = everyDepth ? name.substr(2) : name;
    // "hero/.." becomes "[[:alnum:]]+/hero", which finds hero one level below children with
    // alphanumeric names. In "//.." prefix and suffix share a slash and only ".." is left here;
    // the minimum then keeps the unsigned length from wrapping.
    if (belowChildren)
        pattern = "[[:alnum:]]+/" +
                  pattern.substr(0, pattern.length() - std::min<std::size_t>(pattern.length(), 3));

    try {
        // All parts are compiled before the search starts, so a malformed one is logged without a
        // single call of the callback.
        const Path path = parsePath(pattern);
        if (everyDepth)
            searchEveryDepth(this, path, callback);
        else
            search(this, path, 0, callback);
    } catch (const std::regex_error& error) {
        log("engine: enumerateChildren: \"%s\" is no valid pattern: %s", name.c_str(), error.what());
    }
}

} // namespace engine
