/*
 * Pairs each kind of Cairo, Pango, Fontconfig and GLib object with the call that gives it back, so
 * that a unique_ptr can own it. The type of the pointer picks the overload, and a null pointer
 * never gets here, as unique_ptr skips it.
 */
#pragma once

#include <memory>

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>

namespace platform {

struct Release {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(cairo_font_options_t* options) const { cairo_font_options_destroy(options); }
    void operator()(PangoContext* context) const { g_object_unref(context); }
    void operator()(PangoLayout* layout) const { g_object_unref(layout); }
    void operator()(PangoLayoutIter* lines) const { pango_layout_iter_free(lines); }
    void operator()(PangoFontDescription* font) const { pango_font_description_free(font); }
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
    // Meant for strings that GLib or Pango allocated, not for those from new.
    void operator()(char* text) const { g_free(text); }
    void operator()(int* numbers) const { g_free(numbers); }
};

/// An object of the text libraries, given back to them in the end.
template <class T>
using Owned = std::unique_ptr<T, Release>;

} // namespace platform
