#pragma once

#include "engine/ui/layout/LayoutParameter.h"

namespace engine::ui {

/// The place of a widget in a row or a column.
class LinearLayoutParameter : public LayoutParameter {
public:
    /// Only the direction across the line counts. Without one, a widget stands at the top or at the left.
    enum class LinearGravity { NONE, LEFT, TOP, RIGHT, BOTTOM, CENTER_VERTICAL, CENTER_HORIZONTAL };

    static LinearLayoutParameter* create();

    void setGravity(LinearGravity gravity) { _gravity = gravity; }
    LinearGravity getGravity() const { return _gravity; }

    LayoutParameter* createCloneInstance() override;
    void copyProperties(LayoutParameter* model) override;

protected:
    LinearLayoutParameter() : LayoutParameter(Type::LINEAR) {}

private:
    LinearGravity _gravity = LinearGravity::NONE;
};

} // namespace engine::ui
