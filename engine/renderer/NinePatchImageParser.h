#pragma once

#include "engine/math/Rect.h"

#include <string>

namespace engine {

class Image;

/// Reads how a nine-patch picture stretches from the black marks in its one-pixel border.
class NinePatchImageParser {
public:
    static bool isNinePatchImage(const std::string& fileName);

    NinePatchImageParser() = default;
    NinePatchImageParser(Image* image, const Rect& frameRect, bool rotated);

    /// The frame is a part of the picture, in pixels. The image is borrowed and holds RGBA pixels.
    void setSpriteFrameInfo(Image* image, const Rect& frameRect, bool rotated);

    /// The middle part of the frame without its border, in points; empty when there are no marks.
    Rect parseCapInset() const;

private:
    struct Marks {
        float first = 0;
        float length = 0;
    };

    Marks findMarks(int length, bool alongTop) const;
    bool isMark(int x, int y) const;

    Image* _image = nullptr;
    Rect _frameRect;
    bool _rotated = false;
};

} // namespace engine
