#pragma once

#include "engine/base/Ref.h"

namespace engine::ui {

class LayoutProtocol;

/// Places the widgets of a container as their layout parameters ask, and changes no size. Children without
/// the right kind of parameter stay where they are.
class LayoutManager : public Ref {
public:
    virtual void doLayout(LayoutProtocol* layout) = 0;
};

} // namespace engine::ui
