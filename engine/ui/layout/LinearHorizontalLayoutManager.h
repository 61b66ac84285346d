#pragma once

#include "engine/ui/layout/LayoutManager.h"

namespace engine::ui {

/// A row, from left to right.
class LinearHorizontalLayoutManager : public LayoutManager {
public:
    static LinearHorizontalLayoutManager* create();

    void doLayout(LayoutProtocol* layout) override;
};

} // namespace engine::ui
