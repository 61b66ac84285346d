#pragma once

#include "platform/appkit/Owned.h"
#include "platform/appkit/TextBitmap.h"

#include <functional>
#include <string>
#include <vector>

namespace platform {

/// A text set in lines, measured before there is a bitmap to draw it into. Places are in pixels from its
/// upper left corner. An offset counts characters and names the gap before one.
class TextLayout {
public:
    struct Point {
        int x = 0;
        int y = 0;
    };
    struct Box {
        int x;
        int y;
        int width;
        int height;
    };

    /// What a search for a gap can stop at.
    enum class Stop { CHARACTER, WORD_START, WORD_END, WORD_EDGE };
    enum Way { BACK = -1, FORWARD = 1 };

    TextLayout(const std::string& text, const TextStyle& style);

    int width() const { return _extents.width; }
    int height() const { return _extents.height; }
    int length() const { return pango_layout_get_character_count(_layout.get()); }

    /// Where its corner lies in a box of that size, by the alignment of its style.
    Point placeIn(int boxWidth, int boxHeight) const;
    /// In the colour of its style, which stays the source of the target.
    void draw(cairo_t* target, Point corner) const;

    /// A box without width, as high as its line.
    Box caretAt(int offset) const;
    /// The nearest gap.
    int offsetAt(Point point) const;
    std::vector<Box> boxesBetween(int start, int end) const;
    /// The next such gap that way, or the end of the text. A letter and its accents are one character.
    int nextStop(int offset, Way way, Stop stop) const;
    /// The gap that the eye sees to the left (BACK) or right, whichever way the script runs.
    int gapBeside(int offset, Way way) const;

private:
    void setFontSize(int size);
    int largestSizeThatFits();
    bool overflows() const;

    int toIndex(int offset) const;
    int toOffset(int index) const;
    Box toBox(const PangoRectangle& rectangle) const;

    TextStyle _style;
    Owned<PangoFontDescription> _font;
    Owned<PangoLayout> _layout;
    PangoRectangle _extents{};
};

/// The text with U+FFFD in place of what is ill-formed.
std::string makeValidUTF8(const std::string& bytes);

/// What the function draws on a clear ground. Empty when a bitmap of that size can't be made.
TextBitmap paintBitmap(int width, int height, const std::function<void(cairo_t*)>& paint);

} // namespace platform
