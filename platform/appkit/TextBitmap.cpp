/*
 * Draws a text in one go: it lays the text out, gives a side that the style leaves open the length
 * of the text, at least 1, and paints the layout where its alignment puts it.
 */
#include "platform/appkit/TextBitmap.h"

#include "platform/appkit/TextLayout.h"

#include <algorithm>

namespace platform {

TextBitmap drawText(const std::string& text, const TextStyle& style) {
    if (text.empty() || style.size < 1)
        return {};
    const TextLayout layout(text, style);
    const int width = style.width > 0 ? style.width : std::max(layout.width(), 1);
    const int height = style.height > 0 ? style.height : std::max(layout.height(), 1);
    return paintBitmap(width, height,
                       [&](cairo_t* target) { layout.draw(target, layout.placeIn(width, height)); });
}

} // namespace platform
