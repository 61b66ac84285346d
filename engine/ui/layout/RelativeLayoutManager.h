#pragma once

#include "engine/ui/layout/LayoutManager.h"

namespace engine::ui {

/// Each widget stands at a place of the container or beside another widget. Widgets that refer to each other
/// in a ring stay where they are.
class RelativeLayoutManager : public LayoutManager {
public:
    static RelativeLayoutManager* create();

    void doLayout(LayoutProtocol* layout) override;
};

} // namespace engine::ui
