#pragma once

#include <string>

namespace engine {

class Data;
struct FontDefinition;

/// Facts about the machine, and its own text drawing.
class Device {
public:
    /// The place of a text in its box: high digit top 1, bottom 2, centre 3; low digit left 1, right 2,
    /// centre 3.
    enum class TextAlign : unsigned char {
        TOP_LEFT = 0x11,
        TOP_RIGHT = 0x12,
        TOP = 0x13,
        BOTTOM_LEFT = 0x21,
        BOTTOM_RIGHT = 0x22,
        BOTTOM = 0x23,
        LEFT = 0x31,
        RIGHT = 0x32,
        CENTER = 0x33,
    };

    Device() = delete;

    /// Window points in one inch of the main screen; 96 when it does not tell its size.
    static int getDPI();
    static std::string getModelName();

    /// The name of a font file leads to the file; every other name is that of a font.
    static std::string findFont(const std::string& name);
    /// Draws a text into RGBA pixels, rows from the top. Empty when there is nothing to draw.
    static Data getTextureDataForText(const std::string& text, const FontDefinition& definition,
                                      TextAlign align, int& width, int& height, bool& hasPremultipliedAlpha);
};

} // namespace engine
