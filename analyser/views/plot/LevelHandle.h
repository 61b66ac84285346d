#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

#include <string>

namespace engine {
class DrawNode;
class Sprite;
} // namespace engine

/// What the levels have in common that are dragged along the right edge of a plot: the thresholds of a
/// waterfall and the trigger level. Each has a handle, and while it moves a line with its value in a box.
namespace levelHandle {

/// Null when the image is missing.
engine::Sprite* create();
/// For a level beyond the plot it stays at the edge and points there.
void place(engine::Sprite& handle, const engine::Size& plot, float y);

float getFontSize();
/// Zero when the font is missing.
engine::Size getBoxSize();
/// Clear of the handle.
engine::Rect getBox(const engine::Sprite& handle, float plotWidth, float bottom, const engine::Size& size);
/// The level is as displayed, that is with the attenuation.
std::string getText(float level);
/// A line from the plot's left edge to `end`, which the box interrupts between square brackets.
void drawLineAndBox(engine::DrawNode& node, const engine::Vec2& end, const engine::Rect& box, float plotWidth,
                    const engine::Color4F& color);

} // namespace levelHandle
