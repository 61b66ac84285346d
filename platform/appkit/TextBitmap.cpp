#include "platform/appkit/TextBitmap.h"

#include <algorithm>
#include <map>
#include <memory>

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

namespace platform {

namespace {

struct Release {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(cairo_font_options_t* options) const { cairo_font_options_destroy(options); }
    void operator()(PangoContext* context) const { g_object_unref(context); }
    void operator()(PangoLayout* layout) const { g_object_unref(layout); }
    void operator()(PangoFontDescription* font) const { pango_font_description_free(font); }
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
    void operator()(char* text) const { g_free(text); }
};

template <class T>
using Owned = std::unique_ptr<T, Release>;

/// Makes the fonts of a file known to the process. The name to ask for them, or nothing when it is no font
/// file.
std::string installFontFile(const std::string& path) {
    static std::map<std::string, std::string> names;
    const auto [entry, added] = names.try_emplace(path);
    if (added) {
        int count = 0;
        const Owned<FcPattern> pattern(
            FcFreeTypeQuery(reinterpret_cast<const FcChar8*>(path.c_str()), 0, nullptr, &count));
        if (pattern && FcConfigAppFontAddFile(nullptr, reinterpret_cast<const FcChar8*>(path.c_str()))) {
            pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(pango_cairo_font_map_get_default()));
            const Owned<PangoFontDescription> font(
                pango_fc_font_description_from_pattern(pattern.get(), FALSE));
            entry->second = Owned<char>(pango_font_description_to_string(font.get())).get();
        }
    }
    return entry->second;
}

Owned<PangoFontDescription> describeFont(const std::string& font) {
    const std::string name = font.starts_with('/') ? installFontFile(font) : font;
    return Owned<PangoFontDescription>(
        pango_font_description_from_string(name.empty() ? "sans-serif" : name.c_str()));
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

/// A text set in lines, measured before there is a bitmap to draw it into.
class TextLayout {
public:
    TextLayout(const std::string& text, const TextStyle& style) : _font(describeFont(style.font)) {
        const Owned<PangoContext> context(pango_font_map_create_context(pango_cairo_font_map_get_default()));
        // Coloured fringes would be wrong on a bitmap that is blended later.
        const Owned<cairo_font_options_t> options(cairo_font_options_create());
        cairo_font_options_set_antialias(options.get(), CAIRO_ANTIALIAS_GRAY);
        pango_cairo_context_set_font_options(context.get(), options.get());

        _layout.reset(pango_layout_new(context.get()));
        const Owned<char> validText(g_utf8_make_valid(text.data(), static_cast<gssize>(text.size())));
        pango_layout_set_text(_layout.get(), validText.get(), -1);
        pango_layout_set_alignment(_layout.get(), toPango(style.horizontal));
        // A word is broken only where the text can't be made smaller instead.
        pango_layout_set_wrap(_layout.get(), style.shrink ? PANGO_WRAP_WORD : PANGO_WRAP_WORD_CHAR);
        if (style.wrap && style.width > 0)
            pango_layout_set_width(_layout.get(), style.width * PANGO_SCALE);

        setFontSize(style.size);
        if (style.shrink && overflows(style))
            setFontSize(largestSizeThatFits(style));
    }

    int width() const { return _extents.width; }
    int height() const { return _extents.height; }

    void draw(cairo_t* target, double x, double y) const {
        cairo_move_to(target, x - _extents.x, y - _extents.y);
        pango_cairo_show_layout(target, _layout.get());
    }

private:
    void setFontSize(int size) {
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

    int largestSizeThatFits(const TextStyle& style) {
        int fitting = 1;
        for (int tooLarge = style.size; tooLarge - fitting > 1;) {
            const int size = (fitting + tooLarge) / 2;
            setFontSize(size);
            (overflows(style) ? tooLarge : fitting) = size;
        }
        return fitting;
    }

    bool overflows(const TextStyle& style) const {
        return (style.width > 0 && width() > style.width) || (style.height > 0 && height() > style.height);
    }

    Owned<PangoFontDescription> _font;
    Owned<PangoLayout> _layout;
    PangoRectangle _extents{};
};

/// Where something begins that takes up `used` of `available`, pushed to an end or centred.
double placeIn(int available, int used, bool atStart, bool atEnd) {
    return atStart ? 0 : atEnd ? available - used : (available - used) / 2;
}

} // namespace

TextBitmap drawText(const std::string& text, const TextStyle& style) {
    if (text.empty() || style.size < 1)
        return {};
    const TextLayout layout(text, style);
    const int width = style.width > 0 ? style.width : std::max(layout.width(), 1);
    const int height = style.height > 0 ? style.height : std::max(layout.height(), 1);

    const Owned<cairo_surface_t> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Owned<cairo_t> target(cairo_create(surface.get()));
    cairo_set_source_rgba(target.get(), style.red / 255.0, style.green / 255.0, style.blue / 255.0,
                          style.alpha / 255.0);
    layout.draw(target.get(),
                placeIn(width, layout.width(), style.horizontal == TextStyle::Horizontal::LEFT,
                        style.horizontal == TextStyle::Horizontal::RIGHT),
                placeIn(height, layout.height(), style.vertical == TextStyle::Vertical::TOP,
                        style.vertical == TextStyle::Vertical::BOTTOM));
    if (cairo_status(target.get()) != CAIRO_STATUS_SUCCESS)
        return {};
    cairo_surface_flush(surface.get());

    // Cairo keeps blue first, the bitmap red.
    TextBitmap bitmap{width, height, std::vector<unsigned char>(std::size_t{4} * width * height)};
    const unsigned char* row = cairo_image_surface_get_data(surface.get());
    unsigned char* pixel = bitmap.pixels.data();
    for (int y = 0; y < height; ++y, row += cairo_image_surface_get_stride(surface.get())) {
        for (int x = 0; x < width; ++x, pixel += 4) {
            const unsigned char* source = row + 4 * x;
            pixel[0] = source[2];
            pixel[1] = source[1];
            pixel[2] = source[0];
            pixel[3] = source[3];
        }
    }
    return bitmap;
}

} // namespace platform
