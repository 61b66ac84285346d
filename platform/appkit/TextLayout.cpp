/*
 * Wraps a Pango layout so that callers deal in pixels and character offsets, while Pango takes
 * bytes and its own finer units. The constructor sets text, wrapping and width before the font
 * size, because setFontSize() also measures the result into _extents. Positions given out or taken
 * in are relative to the corner of _extents, so 0, 0 is the corner of all that is drawn, ink
 * outside the lines included. The two functions at the end repair UTF-8 and turn Cairo drawing
 * into an RGBA bitmap.
 */
#include "platform/appkit/TextLayout.h"

#include <algorithm>
#include <map>

#include <pango/pangofc-fontmap.h>

namespace platform {

namespace {

/// Makes the fonts of a file known to the process. The name to ask for them, or nothing when it is no font
/// file.
std::string installFontFile(const std::string& path) {
    static std::map<std::string, std::string> names;
    const auto [entry, added] = names.try_emplace(path);
    // A path is tried once. A file that failed keeps its empty name, for which describeFont()
    // takes the system font.
    if (added) {
        int count = 0;
        const Owned<FcPattern> pattern(
            FcFreeTypeQuery(reinterpret_cast<const FcChar8*>(path.c_str()), 0, nullptr, &count));
        if (pattern && FcConfigAppFontAddFile(nullptr, reinterpret_cast<const FcChar8*>(path.c_str()))) {
            // Pango keeps what it has looked up, and would not find the new font without being
            // told.
            pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(pango_cairo_font_map_get_default()));
            const Owned<PangoFontDescription> font(
                pango_fc_font_description_from_pattern(pattern.get(), FALSE));
            // The map gets its own copy before the temporary owner frees Pango's string.
            entry->second = Owned<char>(pango_font_description_to_string(font.get())).get();
        }
    }
    return entry->second;
}

Owned<PangoFontDescription> describeFont(const std::string& font) {
    // A leading slash marks the path of a file; anything else is taken for the name of a family.
    const std::string name = font.starts_with('/') ? installFontFile(font) : font;
    return Owned<PangoFontDescription>(
        pango_font_description_from_string(name.empty() ? SYSTEM_FONT : name.c_str()));
}

PangoAlignment toPango(TextStyle::Horizontal horizontal) {
    switch (horizontal) {
    case TextStyle::Horizontal::LEFT:
        return PANGO_ALIGN_LEFT;
    case TextStyle::Horizontal::RIGHT:
        return PANGO_ALIGN_RIGHT;
    default:
        return PANGO_ALIGN_CENTER;
    }
}

/// Where something begins that takes up `used` of `available`, pushed to an end or centred.
int align(int available, int used, bool atStart, bool atEnd) {
    // With 40 used of 100 the place is 0, 60 or 30. When more is used than available, the last two
    // turn negative and the text sticks out.
    return atStart ? 0 : atEnd ? available - used : (available - used) / 2;
}

// The attributes belong to gaps, not characters: number 3 describes the place before the character
// at offset 3, and there is one more for the end of the text.
bool isStop(const PangoLogAttr& gap, TextLayout::Stop stop) {
    switch (stop) {
    case TextLayout::Stop::WORD_START:
        return gap.is_word_start;
    case TextLayout::Stop::WORD_END:
        return gap.is_word_end;
    case TextLayout::Stop::WORD_EDGE:
        return gap.is_word_start || gap.is_word_end;
    default:
        return gap.is_cursor_position;
    }
}

} // namespace

TextLayout::TextLayout(const std::string& text, const TextStyle& style)
    : _style(style), _font(describeFont(style.font)) {
    const Owned<PangoContext> context(pango_font_map_create_context(pango_cairo_font_map_get_default()));
    // Coloured fringes would be wrong on a bitmap that is blended later.
    const Owned<cairo_font_options_t> options(cairo_font_options_create());
    cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(context.get(), options.get());

    _layout.reset(pango_layout_new(context.get()));
    pango_layout_set_text(_layout.get(), makeValidUTF8(text).c_str(), -1);
    pango_layout_set_alignment(_layout.get(), toPango(style.horizontal));
    // A word is broken only where the text can't be made smaller instead.
    pango_layout_set_wrap(_layout.get(), style.shrink ? PANGO_WRAP_WORD : PANGO_WRAP_WORD_CHAR);
    // Without a width Pango breaks lines only where the text does.
    if (style.wrap && style.width > 0)
        pango_layout_set_width(_layout.get(), style.width * PANGO_SCALE);

    setFontSize(style.size);
    if (style.shrink && overflows())
        setFontSize(largestSizeThatFits());
}

void TextLayout::setFontSize(int size) {
    // An absolute size is in pixels; the ordinary one would be in points and depend on the
    // resolution.
    pango_font_description_set_absolute_size(_font.get(), static_cast<double>(size) * PANGO_SCALE);
    pango_layout_set_font_description(_layout.get(), _font.get());
    PangoRectangle ink;
    pango_layout_get_pixel_extents(_layout.get(), &ink, &_extents);
    // Accents and slanted letters can reach out of their lines.
    const int right = std::max(_extents.x + _extents.width, ink.x + ink.width);
    const int bottom = std::max(_extents.y + _extents.height, ink.y + ink.height);
    _extents.x = std::min(_extents.x, ink.x);
    _extents.y = std::min(_extents.y, ink.y);
    _extents.width = right - _extents.x;
    _extents.height = bottom - _extents.y;
}

// Halves the range between a size that fits and one known not to, so the caller must have seen the
// full size overflow. From 20, where 13 is the answer, it tries 10, 15, 12, 13 and 14. The layout
// is left at the last size tried, so the result has to be set afterwards. Size 1 is returned even
// if that overflows too.
int TextLayout::largestSizeThatFits() {
    int fitting = 1;
    for (int tooLarge = _style.size; tooLarge - fitting > 1;) {
        const int size = (fitting + tooLarge) / 2;
        setFontSize(size);
        (overflows() ? tooLarge : fitting) = size;
    }
    return fitting;
}

bool TextLayout::overflows() const {
    // A side of 0 sets no limit.
    return (_style.width > 0 && width() > _style.width) || (_style.height > 0 && height() > _style.height);
}

TextLayout::Point TextLayout::placeIn(int boxWidth, int boxHeight) const {
    using Horizontal = TextStyle::Horizontal;
    using Vertical = TextStyle::Vertical;
    return {
        align(boxWidth, width(), _style.horizontal == Horizontal::LEFT,
              _style.horizontal == Horizontal::RIGHT),
        align(boxHeight, height(), _style.vertical == Vertical::TOP, _style.vertical == Vertical::BOTTOM)};
}

void TextLayout::draw(cairo_t* target, Point corner) const {
    cairo_set_source_rgba(target, _style.red / 255.0, _style.green / 255.0, _style.blue / 255.0,
                          _style.alpha / 255.0);
    // Pango draws from its own origin. If ink begins at -2, the origin moves 2 to the right so
    // that the ink starts at the corner.
    cairo_move_to(target, corner.x - _extents.x, corner.y - _extents.y);
    pango_cairo_show_layout(target, _layout.get());
}

int TextLayout::toIndex(int offset) const {
    const char* text = pango_layout_get_text(_layout.get());
    return static_cast<int>(g_utf8_offset_to_pointer(text, offset) - text);
}

int TextLayout::toOffset(int index) const {
    const char* text = pango_layout_get_text(_layout.get());
    return static_cast<int>(g_utf8_pointer_to_offset(text, text + index));
}

TextLayout::Box TextLayout::toBox(const PangoRectangle& rectangle) const {
    const int left = PANGO_PIXELS(rectangle.x);
    const int top = PANGO_PIXELS(rectangle.y);
    // Both edges are rounded and the size is their difference, so that neighbours meet. From 10.4
    // to 20.8 the box runs from 10 to 21, and the next one starts at 21; rounding the width by
    // itself would leave a gap.
    return {left - _extents.x, top - _extents.y, PANGO_PIXELS(rectangle.x + rectangle.width) - left,
            PANGO_PIXELS(rectangle.y + rectangle.height) - top};
}

// Pango's cursor has no width, so whoever paints it must choose one.
TextLayout::Box TextLayout::caretAt(int offset) const {
    PangoRectangle caret;
    pango_layout_get_cursor_pos(_layout.get(), toIndex(offset), &caret, nullptr);
    return toBox(caret);
}

int TextLayout::offsetAt(Point point) const {
    int index = 0;
    int trailingCharacters = 0;
    pango_layout_xy_to_index(_layout.get(), (point.x + _extents.x) * PANGO_SCALE,
                             (point.y + _extents.y) * PANGO_SCALE, &index, &trailingCharacters);
    // Pango names the character that was hit and how many characters to go past it. In the right
    // half of the b in "abc" that is index 1 and 1 more, so offset 2.
    return toOffset(index) + trailingCharacters;
}

std::vector<TextLayout::Box> TextLayout::boxesBetween(int start, int end) const {
    const int startIndex = toIndex(start);
    const int endIndex = toIndex(end);
    std::vector<Box> boxes;
    const Owned<PangoLayoutIter> lines(pango_layout_get_iter(_layout.get()));
    do {
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(lines.get());
        // A line that ends exactly at the start stays in, because its line break may be what is
        // selected. The continue still moves on to the next line, as it jumps to the loop's
        // condition.
        if (line->start_index >= endIndex || line->start_index + line->length < startIndex)
            continue;
        int top = 0;
        int bottom = 0;
        pango_layout_iter_get_line_yrange(lines.get(), &top, &bottom);
        int* edges = nullptr; // left and right in turn
        int count = 0;
        // Where left-to-right and right-to-left text mix, one selection can fall into several
        // ranges on a line.
        pango_layout_line_get_x_ranges(line, startIndex, endIndex, &edges, &count);
        const Owned<int> ownedEdges(edges);
        for (int i = 0; i < count; ++i)
            boxes.push_back(toBox({edges[2 * i], top, edges[2 * i + 1] - edges[2 * i], bottom - top}));
    } while (pango_layout_iter_next_line(lines.get()));
    return boxes;
}

// Goes at least one step, and both ends of the text count as stops. In "one two" the word ends
// after 0 are 3 and then 7.
int TextLayout::nextStop(int offset, Way way, Stop stop) const {
    int gapCount = 0;
    const PangoLogAttr* gaps = pango_layout_get_log_attrs_readonly(_layout.get(), &gapCount);
    do
        offset += way;
    while (offset > 0 && offset < length() && !isStop(gaps[offset], stop));
    return std::clamp(offset, 0, length());
}

int TextLayout::gapBeside(int offset, Way way) const {
    int index = 0;
    int trailingCharacters = 0;
    // Moves by what is seen, so in right-to-left text the left arrow goes forward in the text.
    // Pango reports -1 or G_MAXINT when the step would leave the text, and the offset then stays.
    pango_layout_move_cursor_visually(_layout.get(), TRUE, toIndex(offset), 0, way, &index,
                                      &trailingCharacters);
    const bool leftTheText = index < 0 || index == G_MAXINT;
    return leftTheText ? offset : toOffset(index) + trailingCharacters;
}

std::string makeValidUTF8(const std::string& bytes) {
    // Bytes that are no valid UTF-8 are replaced, not dropped. The string is copied before its
    // owner frees it.
    return Owned<char>(g_utf8_make_valid(bytes.data(), static_cast<gssize>(bytes.size()))).get();
}

TextBitmap paintBitmap(int width, int height, const std::function<void(cairo_t*)>& paint) {
    const Owned<cairo_surface_t> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Owned<cairo_t> target(cairo_create(surface.get()));
    paint(target.get());
    // A Cairo error sticks to the context, so this one check also covers a surface that could not
    // be made.
    if (cairo_status(target.get()) != CAIRO_STATUS_SUCCESS)
        return {};
    // Drawing may still be pending until the flush, and the bytes are read directly below.
    cairo_surface_flush(surface.get());

    // Cairo keeps blue first, the bitmap red.
    TextBitmap bitmap{width, height, std::vector<unsigned char>(std::size_t{4} * width * height)};
    const unsigned char* row = cairo_image_surface_get_data(surface.get());
    unsigned char* pixel = bitmap.pixels.data();
    // A row of the surface can be longer than its pixels, so the source advances by the stride
    // while the bitmap is packed.
    for (int y = 0; y < height; ++y, row += cairo_image_surface_get_stride(surface.get())) {
        for (int x = 0; x < width; ++x, pixel += 4) {
            const unsigned char* source = row + 4 * x;
            // The order holds where the low byte of Cairo's 32-bit pixel comes first. Cairo's
            // colours are premultiplied already, so moving the bytes is enough.
            pixel[0] = source[2];
            pixel[1] = source[1];
            pixel[2] = source[0];
            pixel[3] = source[3];
        }
    }
    return bitmap;
}

} // namespace platform
