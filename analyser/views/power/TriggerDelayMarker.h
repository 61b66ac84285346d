#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Node.h"

namespace engine {
class Label;
class LayerColor;
class Sprite;
} // namespace engine

/// Shows where the trigger stands in time: a mark that hangs from the middle of the power plot's upper edge,
/// which is the node's place, and below it a marker as far aside as the trigger is delayed. A delay that is
/// dragged has a marker of its own, and its value beside the mark.
class TriggerDelayMarker : public engine::Node {
public:
    static TriggerDelayMarker* create();
    bool init() override;

    // Markers are placed by the delay in widths of the plot, which is as wide as the node
    void show(float delay, const engine::Color3B& color);
    /// The opacity goes from 0 to 1, as that of the value.
    void showDragged(float delay, const engine::Color3B& color, float alpha);
    void showValue(float seconds, const engine::Color3B& color, float alpha);

    float getMarkHeight() const;

private:
    void place(engine::Sprite& marker, float delay, const engine::Color3B& color) const;

    // Children
    engine::Sprite* _mark = nullptr;
    engine::Sprite* _marker = nullptr;
    engine::Sprite* _draggedMarker = nullptr;
    engine::Label* _value = nullptr;
    engine::LayerColor* _valueBox = nullptr; // a child of the value
};
