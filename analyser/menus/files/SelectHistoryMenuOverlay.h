#pragma once

#include "engine/scene/Layer.h"

#include <array>

namespace engine {
class Sprite;
namespace ui {
class Button;
}
} // namespace engine

/// What SelectHistoryMenu shows: three buttons at the top left and a marker in each right corner.
class SelectHistoryMenuOverlay : public engine::Layer {
public:
    static SelectHistoryMenuOverlay* create();
    bool init() override;

    /// Keeps them in their corners, whatever the size.
    void update(float dt) override;

private:
    SelectHistoryMenuOverlay() = default;

    std::array<engine::ui::Button*, 3> _buttons{}; // children, as the next
    std::array<engine::Sprite*, 2> _bubbles{};     // the lower one first
};
