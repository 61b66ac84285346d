#pragma once

#include "analyser/state/AppState.h"
#include "engine/math/Rect.h"

#include <algorithm>
#include <array>

/// The entry for the screen type in use, out of one for each.
template <class T>
const T& forScreenType(const std::array<T, 4>& entries) {
    return entries.at(AppState::sharedInstance()->misc.screenType);
}

/// A width that is a fraction of the visible width on screen types 0 to 2 and fixed on the desktop.
float widthForScreenType(float fraction0, float fraction1, float fraction2, float desktopPoints);

/// The window without the bar; nothing high in a window that is lower than the bar.
engine::Rect getBoxAboveMenuBar();

/// Of the lines that divide menus and tables: two pixels of the window, in points.
float getDividerThickness(float engine::Size::*side);

/// What is left of a box within a margin at its sides and another above and below; at the least, nothing.
inline engine::Rect getInnerBox(const engine::Rect& box, const engine::Vec2& margin) {
    return {box.origin + margin, engine::Size(std::max(box.size.width - 2 * margin.x, 0.0f),
                                              std::max(box.size.height - 2 * margin.y, 0.0f))};
}
