#pragma once

#include <string>
#include <vector>

namespace platform {

inline constexpr const char* SYSTEM_FONT = "sans-serif";

struct TextStyle {
    enum class Horizontal { LEFT, CENTRE, RIGHT };
    enum class Vertical { TOP, CENTRE, BOTTOM };

    /// A family, or the path of a font file. What is not installed is replaced by the system's sans-serif.
    std::string font;
    int size = 12; // pixels
    /// The box to fill, in pixels. A side of 0 is as long as the text.
    int width = 0;
    int height = 0;
    Horizontal horizontal = Horizontal::CENTRE;
    Vertical vertical = Vertical::TOP;
    bool wrap = true;
    /// Takes a smaller size until the text fits the box.
    bool shrink = false;
    unsigned char red = 255;
    unsigned char green = 255;
    unsigned char blue = 255;
    unsigned char alpha = 255;

    bool operator==(const TextStyle&) const = default;
};

/// A drawn text: RGBA with premultiplied alpha, rows from the top. Empty when there was nothing to draw.
struct TextBitmap {
    int width = 0;
    int height = 0;
    std::vector<unsigned char> pixels;
};

TextBitmap drawText(const std::string& text, const TextStyle& style);

} // namespace platform
