#pragma once

#include "engine/base/Vector.h"
#include "engine/math/Size.h"

namespace engine {
class Node;
}

namespace engine::ui {

class LayoutManager;

/// A container as its layout manager sees it.
class LayoutProtocol {
public:
    virtual ~LayoutProtocol() = default;

    virtual LayoutManager* createLayoutManager() = 0;
    virtual Size getLayoutContentSize() const = 0;
    virtual const Vector<Node*>& getLayoutElements() const = 0;
    virtual void doLayout() = 0;
};

} // namespace engine::ui
