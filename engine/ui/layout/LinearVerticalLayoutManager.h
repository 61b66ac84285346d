#pragma once

#include "engine/ui/layout/LayoutManager.h"

namespace engine::ui {

/// A column, from the top down.
class LinearVerticalLayoutManager : public LayoutManager {
public:
    static LinearVerticalLayoutManager* create();

    void doLayout(LayoutProtocol* layout) override;
};

} // namespace engine::ui
