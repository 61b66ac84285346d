#pragma once

#include "engine/base/StringUtils.h"

#include <functional>

namespace engine::ui {

/// A text that is too wide for what is left of its row. Positions count characters.
struct LineBreak {
    const StringUtils::StringUTF8& text;
    /// Of the first so many characters. It is costly, hence the searches begin at an estimate.
    std::function<float(int count)> widthOf;
    float remainingWidth;
    /// A new row takes a word or a character even if that doesn't fit.
    bool onNewRow;

    /// From the width of the whole text, or from the font size where that could not be measured.
    int estimate(float wholeWidth, float fontSize) const;

    /// How many characters go on this row.
    int findSplitPositionForWord(int estimate) const;
    int findSplitPositionForChar(int estimate) const;
};

} // namespace engine::ui
