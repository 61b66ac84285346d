#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Snapshot.h"

namespace engine {

/// One walk over a list of children that draws them in two goes, with room for their parent between them.
class ChildVisit {
public:
    ChildVisit(const Node* parent, const Vector<Node*>& children, Renderer* renderer, const Mat4& transform,
               std::uint32_t flags)
        : _parent(parent),
          _renderer(renderer),
          _transform(transform),
          _flags(flags),
          _children(children),
          _next(_children.begin()) {}

    /// Those with a local Z order below 0.
    void visitBehind() {
        while (_next != _children.end() && (*_next)->getLocalZOrder() < 0)
            visitNext();
    }
    /// All that are left.
    void visitInFront() {
        while (_next != _children.end())
            visitNext();
    }

private:
    void visitNext() {
        Node* child = *_next;
        ++_next;
        if (child->getParent() == _parent)
            child->visit(_renderer, _transform, _flags);
    }

    const Node* _parent;
    Renderer* _renderer;
    const Mat4& _transform;
    std::uint32_t _flags;
    Snapshot<Node> _children;
    Snapshot<Node>::Iterator _next;
};

} // namespace engine
