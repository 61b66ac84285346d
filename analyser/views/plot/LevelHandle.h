#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/scene/Node.h"

namespace engine {
class DrawNode;
class Label;
class Sprite;
} // namespace engine

/// A level that is dragged along the right edge of a plot, which the node fills: a threshold of a waterfall
/// or the trigger level. It has a handle, and while it moves a line with its value in a box.
class LevelHandle : public engine::Node {
public:
    static LevelHandle* create();
    bool init() override;

    static float getFontSize();
    /// Of the box; zero when the font is missing.
    static engine::Size measureBox();

    // Opacities go from 0 to 1
    /// Without line and box. For a level beyond the plot the handle stays at the edge and points there.
    void show(float y, const engine::Color3B& color, float alpha = 1);
    /// The level is as displayed, that is with the attenuation.
    void showValue(float level, float boxBottom, float alpha);

    /// The point is in the node's coordinates.
    bool isHandleAt(const engine::Vec2& point) const;
    float getHandleWidth() const;
    float getLineY() const;
    float getBoxHeight() const { return _boxSize.height; }

private:
    engine::Size _boxSize;
    // Children
    engine::DrawNode* _lines = nullptr;
    engine::Label* _value = nullptr;
    engine::Sprite* _handle = nullptr;
};
