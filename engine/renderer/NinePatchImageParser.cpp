/*
 * Finds the stretchable middle of a nine-patch picture from the opaque black pixels along the top
 * row and left column of its frame. parseCapInset runs findMarks once for each direction, and that
 * asks isMark about one pixel after another. isMark alone knows where the frame lies in the image
 * and whether it is rotated.
 */
#include "engine/renderer/NinePatchImageParser.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/images/Image.h"
#include "engine/images/PixelFormat.h"

namespace engine {

// The suffix has six characters, so a name needs at least one more: "a.9.png" passes, ".9.png"
// doesn't.
bool NinePatchImageParser::isNinePatchImage(const std::string& fileName) {
    return fileName.size() > 6 && fileName.ends_with(".9.png");
}

NinePatchImageParser::NinePatchImageParser(Image* image, const Rect& frameRect, bool rotated) {
    setSpriteFrameInfo(image, frameRect, rotated);
}

void NinePatchImageParser::setSpriteFrameInfo(Image* image, const Rect& frameRect, bool rotated) {
    _image = image;
    _frameRect = frameRect;
    _rotated = rotated;
}

Rect NinePatchImageParser::parseCapInset() const {
    // isMark reads four bytes for each pixel, so another format must not get past this point.
    if (!_image || _image->getPixelFormat() != backend::PixelFormat::RGBA8888) {
        log("a nine-patch picture needs alpha, which its marks are told by");
        return Rect::ZERO;
    }
    const Marks across = findMarks(static_cast<int>(_frameRect.size.width), true);
    const Marks down = findMarks(static_cast<int>(_frameRect.size.height), false);
    return Rect(across.first, down.first, across.length, down.length) /
           Director::getInstance()->getContentScaleFactor();
}

NinePatchImageParser::Marks NinePatchImageParser::findMarks(int length, bool alongTop) const {
    int first = 0;
    int end = 0;
    // The corners are left out, which also lets 0 mean that no mark was found. Only the outermost
    // marks count, and gaps between them are included. With marks at 3 to 6, first is 3 and end is
    // 7, which gives a start of 2 inside the border and a length of 4.
    for (int i = 1; i < length - 1; ++i) {
        if (!(alongTop ? isMark(i, 0) : isMark(0, i)))
            continue;
        if (!first)
            first = i;
        end = i + 1;
    }
    // Counted from inside the border.
    return first ? Marks{static_cast<float>(first - 1), static_cast<float>(end - first)} : Marks{};
}

bool NinePatchImageParser::isMark(int x, int y) const {
    // A rotated frame was turned clockwise when it was put into its sheet.
    const int column = static_cast<int>(_frameRect.origin.x) +
                       (_rotated ? static_cast<int>(_frameRect.size.height) - 1 - y : x);
    // The frame's size is the unrotated one. In a rotated frame 20 pixels high at the image's
    // origin, the pixel (5, 0) is found at column 19, row 5.
    const int row = static_cast<int>(_frameRect.origin.y) + (_rotated ? x : y);
    if (column < 0 || row < 0 || column >= _image->getWidth() || row >= _image->getHeight())
        return false;
    // Widening the row keeps the product from overflowing int in a very large image.
    const unsigned char* pixel =
        _image->getData() + 4 * (static_cast<std::int64_t>(row) * _image->getWidth() + column);
    return pixel[0] == 0 && pixel[1] == 0 && pixel[2] == 0 && pixel[3] == 255;
}

} // namespace engine
